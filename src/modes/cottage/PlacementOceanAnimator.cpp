#include "modes/cottage/PlacementOceanAnimator.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/WaterRenderer.h"
#include "engine/scene/Time.h"

FIELDS(PlacementOceanAnimator, _surface, _camera, _underwater)

// Metres; from this height above the surface, the water still fills the picture.
static constexpr float EyeMargin = 0.1f;

void PlacementOceanAnimator::OnCreate() {
    Time::RestartPicture();
    static const ShaderProperty offset("_Wave_Offset");
    _material = &_surface->Get<WaterRenderer>()->OwnMaterial();
    _material->Set(offset, 0.0f);
    _waves = SeaWaves(*_material);
}

float PlacementOceanAnimator::SurfaceHeightAt(Vec3 position) const {
    return _surface->Position().y +
           static_cast<float>(_waves.HeightAt(position, Time::ForPicture())) * _surface->Scale().x;
}

void PlacementOceanAnimator::OnLateFrame() {
    static const ShaderProperty time("_Fake_Time");
    _material->Set(time, static_cast<float>(Time::ForPicture()));
    Vec3 eyes = _camera->Position();
    SetUnderwater(eyes.y < SurfaceHeightAt(eyes) + EyeMargin);
}

void PlacementOceanAnimator::SetUnderwater(bool isUnderwater) {
    if (isUnderwater == _isUnderwater) return;
    _isUnderwater = isUnderwater;
    if (_surface) _surface->SetActive(!isUnderwater);
    if (isUnderwater) _aboveWater = Environment::Now;
    Environment::Now = isUnderwater ? _underwater : _aboveWater;
}
