#include "hud/WorldMark.h"
#include "GameFramework/UI/UIManager.h"
#include "core/GameInfo.h"
#include "engine/core/Format.h"
#include "engine/graphics/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "player/Player.h"
#include "texts/LocalizationManager.h"
#include <cmath>

FIELDS(WorldMark, _text)

void WorldMark::Point(const std::string& label, Vec3 place) {
    const Camera* camera = *GameInfo::CurCamera;
    if (!camera || !Player::LocalPlayer || GameFramework::UIManager::Front()) return Hide();
    object.SetActive(true);
    const Object& eyes = camera->object;
    Vec3 pixel = camera->ToScreen(place);
    Vec2 screen = Canvas::ScreenSize();
    // When players look at their feet, a place in front of them is out of view, but they don't have to turn round.
    bool isAhead = Dot(place - eyes.Position(), Cross(eyes.Right(), Vec3::Up)) > 0;
    bool isBehind = pixel.z <= 0 && !isAhead;
    Write(label, static_cast<int>(std::lround(Distance(place, Player::LocalPlayer->Position()))), isBehind);
    if (isBehind)
        pixel = {pixel.x > screen.x / 2 ? 0 : screen.x, screen.y / 2, 0}; // the side to turn to
    else if (pixel.z <= 0)
        pixel = {screen.x - pixel.x, eyes.Forward().y < 0 ? screen.y : 0, 0};
    object.SetPosition({pixel.x, pixel.y, 0});
}

void WorldMark::Write(const std::string& label, int metres, bool isBehind) {
    if (metres == _metres && isBehind == _isBehind && label == _label) return;
    _metres = metres;
    _isBehind = isBehind;
    _label = label;
    const std::string& text = LocalizationManager::Text(isBehind ? "TargetBehind" : "TargetDistance");
    _text->SetText(Format(text, label, metres));
}
