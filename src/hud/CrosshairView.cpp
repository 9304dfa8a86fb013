#include "hud/CrosshairView.h"
#include "GameFramework/UI/OceanUI.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/ui/Picture.h"
#include "frontend/CanvasManager.h"
#include "player/Player.h"
#include "player/PlayerAimAssist.h"
#include "player/PlayerCamera.h"

FIELDS(CrosshairView, _normalColor, _lockedColor, _barSize, _gap, _lockedScale, _animationSpeed)

// White bars must show on white sand.
static constexpr Color EdgeColor{OceanUI::Ink.r, OceanUI::Ink.g, OceanUI::Ink.b, 0.45f};
static constexpr float EdgeWidth = 3;

static Picture* AddBar(const char* name, Object& parent, Vec2 position, Vec2 size) {
    auto* bar = Object::Create(name, &parent)->Add<Picture>();
    OceanUI::Place(bar->GetRect(), position, size);
    bar->SetTakesPointer(false);
    return bar;
}

void CrosshairView::OnCreate() {
    _mark = Object::Create("Mark", &object);
    OceanUI::Place(ScreenRect::Of(*_mark), {}, {64, 64});
    for (Vec2 way : {Vec2{0, 1}, Vec2{0, -1}, Vec2{-1, 0}, Vec2{1, 0}}) {
        Vec2 size = way.x == 0 ? _barSize : Vec2{_barSize.y, _barSize.x};
        Picture* edge = AddBar("Edge", *_mark, way * (_gap + _barSize.y / 2), size + Vec2{1, 1} * EdgeWidth);
        edge->SetColor(EdgeColor);
        _bars.push_back(AddBar("Bar", edge->object, {}, size));
        _bars.back()->SetColor(_normalColor);
    }
}

void CrosshairView::OnFrame() {
    if (const Player* player = *Player::LocalPlayer) {
        const PlayerAimAssist& aim = *player->Camera()->AimAssist();
        _mark->SetActive(aim.NeedsCrosshair() && !CanvasManager::IsDark());
        _locked = aim.HasTarget();
    }
    float share = 1 - std::exp(-_animationSpeed * Time::RealDelta());
    Vec3 scale = Vec3::One * (_locked ? _lockedScale : 1);
    _mark->SetLocalScale(Lerp(_mark->LocalScale(), scale, share));
    for (const Ref<Picture>& bar : _bars)
        bar->SetColor(Lerp(bar->GetColor(), _locked ? _lockedColor : _normalColor, share));
}
