#include "engine/graphics/Renderer.h"
#include "engine/graphics/WorldPainter.h"

FIELDS(Renderer, _material, _castsShadow)

void Renderer::OnEnable() { WorldPainter::Get().renderers.push_back(this); }
void Renderer::OnDisable() { std::erase(WorldPainter::Get().renderers, this); }

Material* Renderer::GetMaterial() const {
    return _own ? _own.get() : _material ? _material : &Material::Default();
}

void Renderer::SetMaterial(Material* material) {
    _material = material;
    _own = nullptr;
    _isCopy = false;
}

void Renderer::SetMaterial(std::shared_ptr<Material> material) {
    _own = std::move(material);
    _isCopy = false;
}

Material& Renderer::OwnMaterial() {
    if (!_isCopy) _own = GetMaterial()->Copy();
    _isCopy = true;
    return *_own;
}

void Renderer::PreferMaterial(std::string_view path) {
    if (!_own && !_material) _material = Assets::Load<Material>(path);
}

const Bounds& Renderer::WorldBounds() const {
    if (IsInWorldSpace()) return _bounds = GetBounds();
    const Mat4& pose = object.Matrix();
    if (_poseVersion == object.PoseVersion()) return _bounds;
    _poseVersion = object.PoseVersion();
    return _bounds = GetBounds().Transformed(pose);
}
