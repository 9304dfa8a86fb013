#include "hud/CrosshairView.h"
#include "GameFramework/UI/OceanUI.h"
#include "engine/core/Format.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"
#include "engine/ui/Picture.h"

FIELDS(CrosshairView, _normalColor, _lockedColor, _barSize, _gap, _lockedScale, _animationSpeed)

void CrosshairView::OnCreate() {
    _mark = Object::Create("Mark", &object);
    OceanUI::Place(ScreenRect::Of(*_mark), {}, {64, 64});
    for (Vec2 way : {Vec2{0, 1}, Vec2{0, -1}, Vec2{-1, 0}, Vec2{1, 0}}) {
        auto* bar = Object::Create(Format("Bar{}", _bars.size()), _mark)->Add<Picture>();
        bool isUpright = way.x == 0;
        OceanUI::Place(bar->GetRect(), way * (_gap + _barSize.y / 2),
                       isUpright ? _barSize : Vec2{_barSize.y, _barSize.x});
        bar->SetColor(_normalColor);
        bar->SetTakesPointer(false);
        _bars.push_back(bar);
    }
}

void CrosshairView::OnFrame() {
    float share = 1 - std::exp(-_animationSpeed * Time::RealDelta());
    Vec3 scale = Vec3::One * (_locked ? _lockedScale : 1);
    _mark->SetLocalScale(Lerp(_mark->LocalScale(), scale, share));
    for (const Ref<Picture>& bar : _bars)
        bar->SetColor(Lerp(bar->GetColor(), _locked ? _lockedColor : _normalColor, share));
}
