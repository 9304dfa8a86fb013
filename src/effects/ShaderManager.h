#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <array>

class Material;
class Renderer;
struct ItemSkin;

// Passes values to the shaders. The values have the same names here and in data/Shaders.
class ShaderManager : public Component {
    COMPONENT(ShaderManager, Component)
public:
    // ---- The look of a single renderer
    // For people: the colors of skin and clothes.
    static void SetPlayerColors(Renderer& renderer, Color skin, const std::array<Color, 3>& colors = {});
    // For items: 0 is raw, 1 done, 2 burnt.
    static void SetItemCookness(Renderer& renderer, float to);
    static void ApplyItemSkin(const ItemSkin& itemSkin, Renderer& renderer);
    static std::shared_ptr<Material> MakeSkin(const ItemSkin& itemSkin); // for pictures of items

    // ---- Effects over the whole picture
    // Colors the picture from its edges inwards; `intensity` goes up to 3.
    static void UpdateVignette(float intensity, Color color);
    static void UpdateSniperUI(Vec2 aimPos, float scale);

    // ---- The map and the radar, in map units, degrees and turns
    static void UpdateMapZoom(float zoom);
    static void UpdatePlayerOffset(Vec2 offset);
    static void UpdatePlayerRotation(float rot);
    static void UpdateRadarRotation(float rot);
    static void UpdateUnknownIslands(const std::array<Vec2, 4>& places); // which the map leaves out

    static void OnPause(bool isPaused);

    // A low sun changes the colors of sky, fog and sea. It never rains then.
    static void ToggleSunset(bool sunset);

protected:
    void OnCreate() override;
    void OnEnable() override { OnPause(false); }
    void OnDestroy() override { OnPause(false); }
    void OnFrame() override;

private:
    static inline Static<Ref<ShaderManager>> _instance;

    Ref<Object> _mainLight, _rain;
    Vec3 _sunsetRot{6, 60, 0};
    Quat _mainLightOrgRot;
};
