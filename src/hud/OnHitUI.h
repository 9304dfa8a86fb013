#pragma once
#include "GameFramework/TurnList.h"
#include "engine/scene/Component.h"

// What tells the local player that a hit counted: a mark where it was, and the damage that rises from it. Both come
// from pools; when all are in use, the oldest is used again.
class OnHitUI : public Component {
    COMPONENT(OnHitUI, Component)
public:
    static constexpr int LateOrder = 100; // the view has turned by then

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    struct Sign {
        Ref<Object> object;
        Vec3 place; // in the world
        float rise = 0;
    };
    void AddHitMarker(Vec3 pos, bool killed);
    void AddDamageNumber(Vec3 pos, int damage, bool killed);
    static void Fill(TurnList<Sign>& signs, const Object& original, int count);
    static void Pop(Sign& sign, Vec3 place, float seconds);
    void Follow(Sign& sign) const;

    Ref<Object> _hitMarkerTemplate, _damageTextTemplate;
    int _totalHitMarkers = 10, _totalDamageTexts = 20;
    float _damageTextRot = 25; // degrees, at most
    float _hitMarkerTime = 0.25f, _damageTextTime = 0.5f;
    Vec2 _damageTextUpPos{20, 90}; // units above the hit, when the text appears and at the end

    TurnList<Sign> _hitMarkers, _damageTexts;
};
