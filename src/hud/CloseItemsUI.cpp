#include "hud/CloseItemsUI.h"
#include "GameFramework/ItemCloneManager.h"
#include "core/GameInfo.h"
#include "creatures/Bird.h"
#include "engine/graphics/Camera.h"
#include "engine/scene/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "items/ItemManager.h"
#include "player/DeadPlayer.h"
#include "player/Player.h"

FIELDS(CloseItemsUI, _dotTemplate, _closeItemsAmount, _aliveColor)

static constexpr double RefreshInterval = 0.1; // seconds

void CloseItemsUI::OnStart() {
    for (int i = 0; i < _closeItemsAmount; i++) {
        Object* dot = ItemCloneManager::CreateItem(_dotTemplate, _dotTemplate->Parent());
        _closeItemsDots.push_back({dot->Get<Picture>(), nullptr});
    }
}

static bool MayHaveDot(const Item* item) {
    return item && item->object.IsActive() && item->IsFree() && !item->IgnoredByCloseDots() &&
           !(item->IsAlive() && item->Get<Bird>());
}

void CloseItemsUI::FindClosest() {
    _nextClosestItemsRefreshTime = Time::Real() + RefreshInterval;
    _candidates.clear();
    Vec3 player = Player::LocalPlayer->Position();
    for (Item* item : *ItemManager::Items)
        if (MayHaveDot(item))
            _candidates.push_back(
                {item, item->Get<Creature>() != nullptr, Distance(item->object.Position(), player)});
    auto end = _candidates.begin() + std::min(_candidates.size(), _closeItemsDots.size());
    std::partial_sort(_candidates.begin(), end, _candidates.end(),
                      [](const Candidate& a, const Candidate& b) {
                          return std::tie(a.isCreature, a.distance) < std::tie(b.isCreature, b.distance);
                      });
    for (size_t i = 0; i < _closeItemsDots.size(); i++)
        _closeItemsDots[i].item = i < _candidates.size() ? _candidates[i].item : nullptr;
}

Color CloseItemsUI::ColorOf(const Item& item) const {
    if (item.IsAlive()) return _aliveColor;
    return item.Get<DeadPlayer>() ? GameInfo::Instance->OrangeColor : Color::White;
}

static bool IsOnScreen(Vec3 pixel) {
    Vec2 screen = Canvas::ScreenSize();
    return pixel.z > 0 && pixel.x >= 0 && pixel.y >= 0 && pixel.x <= screen.x && pixel.y <= screen.y;
}

void CloseItemsUI::OnLateFrame() {
    bool isOn = _dotsEnabled && Player::LocalPlayer && GameInfo::CurCamera;
    if (isOn && Time::Real() >= _nextClosestItemsRefreshTime) FindClosest();
    for (const Dot& dot : _closeItemsDots) {
        bool isShown = isOn && MayHaveDot(dot.item);
        Vec3 pixel = isShown ? GameInfo::CurCamera->ToScreen(dot.item->object.Position()) : Vec3();
        isShown = isShown && IsOnScreen(pixel);
        dot.picture->SetColor(isShown ? ColorOf(*dot.item) : Color::Clear);
        if (isShown) dot.picture->object.SetPosition({pixel.x, pixel.y, 0});
    }
}
