#include "effects/ShaderManager.h"
#include "GameFramework/Setter.h"
#include "effects/ItemSkin.h"
#include "engine/graphics/GraphicsSettings.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/RawInput.h"
#include "engine/ui/Canvas.h"

FIELDS(ShaderManager, _mainLight, _rain, _sunsetRot)

static const ShaderProperty SkinColor("_SkinColor"), PrimaryColor("_PrimaryColor"),
    SecondColor("_SecondColor"), ThirdColor("_ThirdColor"), Cookness("_Cookness"),
    SniperAimPos("_SniperAimPos"), SniperScale("_SniperScale"), MapZoom("_MapZoom"),
    PlayerOffset("_PlayerOffset"), PlayerRotation("_PlayerRotation"), RadarRotation("_RadarRotation"),
    Unknown1("_Unknown1"), Unknown2("_Unknown2"), MousePosition("_MousePosition"), Paused("_Paused");

void ShaderManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    _mainLightOrgRot = _mainLight->LocalRotation();
}

void ShaderManager::OnFrame() {
    Vec2 pointer = RawInput::PointerPosition(), screen = Canvas::ScreenSize();
    Shader::Globals().Set(MousePosition, Vec2{pointer.x / screen.x, pointer.y / screen.y});
}

void ShaderManager::OnPause(bool isPaused) { Shader::Globals().Set(Paused, isPaused ? 1.0f : 0.0f); }

void ShaderManager::ToggleSunset(bool sunset) {
    if (!_instance) return;
    Quat rotation = sunset ? Quat::Euler(_instance->_sunsetRot) : _instance->_mainLightOrgRot;
    _instance->_mainLight->SetLocalRotation(rotation);
    if (_instance->_rain) _instance->_rain->SetActive(!sunset);
}

// ---- Renderers

void ShaderManager::SetPlayerColors(Renderer& renderer, Color skin, const std::array<Color, 3>& colors) {
    renderer.Values().Set(SkinColor, skin);
    renderer.Values().Set(PrimaryColor, colors[0]);
    renderer.Values().Set(SecondColor, colors[1]);
    renderer.Values().Set(ThirdColor, colors[2]);
}

// Simple materials are faster to draw. An item gets the material with changeable looks only when it needs it.
static bool MakeChangeable(Renderer& renderer) {
    if (renderer.GetMaterial() == &Material::Default())
        renderer.SetMaterial(Assets::Load<Material>("Materials/Item"));
    return renderer.GetMaterial()->Has(Cookness);
}

void ShaderManager::SetItemCookness(Renderer& renderer, float to) {
    if (MakeChangeable(renderer)) renderer.Values().Set(Cookness, to);
}

static void Apply(const ItemSkin& itemSkin, Material& material) {
    static constexpr std::string_view Noises[] = {"_SKIN_TYPE_GRADIENT_NOISE", "_SKIN_TYPE_CHECKERBOARD",
                                                  "_SKIN_TYPE_VORONOI"};
    static constexpr std::string_view Surfaces[] = {
        "_SKIN_AFFECTS_ONLY_METALLIC", "_SKIN_AFFECTS_ONLY_METALLIC_NOISE", "_SKIN_AFFECTS_EVERYTHING"};

    for (size_t i = 0; i < std::size(Noises); i++) {
        material.keywords.Set(Noises[i], i == static_cast<size_t>(itemSkin.noiseType));
        material.keywords.Set(Surfaces[i], i == static_cast<size_t>(itemSkin.skinAffects));
    }
    auto set = [&](std::string_view name, auto value) { material.Set(ShaderProperty(name), value); };
    set("_Use_Skin", itemSkin.useSkin ? 1.0f : 0.0f);
    set("_Rainbow_Skin", itemSkin.isRainbowSkin ? 1.0f : 0.0f);
    set("_Color_Offset", itemSkin.colorOffset);
    set("_Color_Offset_2", itemSkin.colorOffset2);
    set("_Skin_Smooth_Step", itemSkin.skinSmoothStep);
    set("_Skin_UV_Scale", itemSkin.skinUVScale);
    set("_Skin_Noise_Scale", itemSkin.skinNoiseScale);
    set("_Noise_Rotation", itemSkin.noiseRotation);
    set("_UV_Rotation", itemSkin.uvRotation);
    set("_MetallicMetallicness", itemSkin.metallicMetallicness);
    set("_MetallicSmoothness", itemSkin.metallicSmoothness);
    set("_PlasticMetallicness", itemSkin.plasticMetallicness);
    set("_PlasticSmoothness", itemSkin.plasticSmoothness);
}

void ShaderManager::ApplyItemSkin(const ItemSkin& itemSkin, Renderer& renderer) {
    if (MakeChangeable(renderer)) Apply(itemSkin, renderer.OwnMaterial());
}

std::shared_ptr<Material> ShaderManager::MakeSkin(const ItemSkin& itemSkin) {
    std::shared_ptr<Material> material = Assets::Load<Material>("Materials/Item")->Copy();
    Apply(itemSkin, *material);
    return material;
}

// ---- Effects over the whole picture

void ShaderManager::UpdateVignette(float intensity, Color color) {
    PostEffects::Now->vignette = intensity;
    PostEffects::Now->vignetteColor = color;
}

void ShaderManager::UpdateSniperUI(Vec2 aimPos, float scale) {
    Shader::Globals().Set(SniperAimPos, aimPos);
    Shader::Globals().Set(SniperScale, scale);
}

void ShaderManager::UpdateMapZoom(float zoom) { Shader::Globals().Set(MapZoom, zoom); }
void ShaderManager::UpdatePlayerOffset(Vec2 offset) { Shader::Globals().Set(PlayerOffset, offset); }
void ShaderManager::UpdatePlayerRotation(float rot) { Shader::Globals().Set(PlayerRotation, rot); }
void ShaderManager::UpdateRadarRotation(float rot) { Shader::Globals().Set(RadarRotation, rot); }
void ShaderManager::UpdateUnknownIslands(const std::array<Vec2, 4>& places) {
    Shader::Globals().Set(Unknown1, Vec4{places[0].x, places[0].y, places[1].x, places[1].y});
    Shader::Globals().Set(Unknown2, Vec4{places[2].x, places[2].y, places[3].x, places[3].y});
}
