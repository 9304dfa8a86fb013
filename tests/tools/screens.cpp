// Shows all that screens are built from, to be looked at:  screens OUT.png [PAGE] [WIDTH HEIGHT]
#include "GameFramework/UI/CommonTipsUI.h"
#include "GameFramework/UI/GuideUIStyle.h"
#include "GameFramework/UI/OceanUI.h"
#include "GameFramework/UI/OceanUISprites.h"
#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/TopCanvasManager.h"
#include "engine/core/World.h"
#include "engine/graphics/Screenshot.h"
#include "engine/graphics/Texture.h"
#include "engine/input/RawInput.h"
#include "engine/platform/Window.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Picture.h"
#include "engine/ui/TextField.h"
#include "hud/DripText.h"
#include <cstdio>
#include <cstdlib>

static Object& Screen() {
    auto* canvas = Object::Create("Screen")->Add<Canvas>();
    canvas->SetReference({1920, 1080}, 0.5f);
    auto* back = Object::Create("Back", &canvas->object)->Add<TexturePicture>();
    back->SetTexture(Assets::Load<Texture>("ArenaUI/MenuHarborBackground"));
    back->object.Add<AspectFitter>()->_covers = true;
    back->object.Get<AspectFitter>()->_ratio = 1672 / 941.f;
    return canvas->object;
}

static Object* AddPart(Object& parent, const char* plan, Vec2 position) {
    Object* part = Instantiate(Assets::Load<Template>(std::string("Screens/") + plan), &parent);
    ScreenRect::Of(*part).SetPosition(position);
    return part;
}

static void AddWindow(Object& screen) {
    Object& window = OceanUI::Panel(screen, "Window", {-375, 0}, {890, 900}, "plain")->object;
    OceanUI::Frame(window, "设置", 3);
    OceanUI::Button(window, "×", {390, 395}, {76, 76}, {});
    const char* rows[] = {"世界名称", "显示伤害数字", "阴影", "灵敏度", "音乐"};
    float y = 225;
    for (const char* title : rows) {
        Object& row = OceanUI::Panel(window, title, {0, y}, {800, 100}, "white")->object;
        OceanUI::Text(row, title, {-190, 0}, {360, 60}, OceanUI::TextSize);
        y -= 112;
    }
    AddPart(*window.Find(rows[0]), "TextField", {140, 0})->Get<TextField>()->SetText("我的第一座岛屿");
    AddPart(*window.Find(rows[1]), "Toggle", {320, 0})->Get<Toggle>()->SetOn(true);
    AddPart(*window.Find(rows[2]), "Toggle", {320, 0});
    AddPart(*window.Find(rows[3]), "Slider", {175, 0})->Get<Slider>()->SetValue(0.3f);
    AddPart(*window.Find(rows[4]), "Slider", {175, 0})->Get<Slider>()->SetValue(1);
    OceanUI::Button(window, "返回主菜单", {-275, -365}, {250, 84}, {});
    OceanUI::Button(window, "自定义键位", {0, -365}, {250, 84}, {})->SetInteractable(false);
    OceanUI::Button(window, "保存", {275, -365}, {250, 84}, {}, true);
}

static void AddShapes(Object& screen) {
    float y = 405;
    for (const char* kind : {"cream", "blue", "navy", "white", "plain"}) {
        Object& panel = OceanUI::Panel(screen, kind, {280, y}, {370, 90}, kind)->object;
        Label* text = OceanUI::Text(panel, "捡起 金色海马 ×3", {0, 0}, {310, 60}, OceanUI::TextSize);
        if (std::string(kind) == "blue" || std::string(kind) == "navy") text->SetColor(Color::White);
        y -= 102;
    }
    Object& paper = OceanUI::Panel(screen, "Paper", {280, -255}, {370, 390}, "white")->object;
    y = 140;
    for (float letters : {OceanUI::TitleSize, OceanUI::HeadingSize, OceanUI::TextSize, OceanUI::SmallSize}) {
        OceanUI::Text(paper, "五座岛屿 128", {0, y}, {310, 60}, letters);
        y -= 68;
    }
    OceanUI::Text(paper, "稀有的金色海马", {0, y - 8}, {310, 70}, OceanUI::TitleSize)
        ->object.Add<DripText>()
        ->SetDrip(true);
    for (int i = 0; i < 16; i++) {
        Vec2 cell{static_cast<float>(i % 3), static_cast<float>(i / 3)};
        GuideUIStyle::AddIcon(screen, i, Vec2{540, 395} + cell * Vec2{115, -158}, {104, 104});
    }
}

static void ShowTips() {
    for (const char* text : {"请输入房间名称", "进入游戏失败，请重试", "Not enough golds",
                             "存档1 <b>已保存</b>", "好", "第六条"})
        SecondTipUI::Show(text);
}

static void SteerToAButton() {
    for (Key key : {Key("downArrow"), Key("rightArrow")}) {
        RawInput::SetKey(key, true);
        FrameLoop::Run(0.01f);
        RawInput::SetKey(key, false);
        FrameLoop::Run(0.01f);
    }
}

static void Type() {
    auto* field = Scenes::FindFirst<TextField>();
    field->Activate();
    RawInput::TypeText("，还有一个很长很长的名字");
}

static void ShowNotices() {
    auto* top = TopCanvasManager::Existing();
    top->ShowPopupConnection("正在连接…", 60);
    top->ShowPopupTip({.tipStr = "领取今天的礼物？",
                       .titleStr = "每日奖励",
                       .extraText = "明天还有一份",
                       .showBtnTag = true});
}

static void AskTwice() {
    CommonTipsUI::Show("第一个问题", "会被第二个取代");
    CommonTipsUI::Show("删除存档", "“存档1”将永远消失，里面的鱼也是。确定要删除吗？");
}

static void AskLong() { CommonTipsUI::Show("Have you confirmed the exchange?", "Tips"); }
static void ShowError() {
    TopCanvasManager::Existing()->ShowPopupError("无法连接到服务器。请检查网络，然后再试一次。", {});
}

int main(int count, char** arguments) {
    static constexpr void (*pages[])() = {[] {}, ShowTips, ShowNotices, AskTwice, AskLong, ShowError, SteerToAButton, Type};
    if (count < 2) {
        std::puts("screens OUT.png [PAGE] [WIDTH HEIGHT]");
        return 1;
    }
    size_t page = count > 2 ? static_cast<size_t>(std::atoi(arguments[2])) : 0;
    int width = count > 4 ? std::atoi(arguments[3]) : 1920,
        height = count > 4 ? std::atoi(arguments[4]) : 1080;
    World world;
    if (page >= std::size(pages) || !Window::OpenHidden(width, height)) return 1;
    Canvas::SetScreenSize({static_cast<float>(width), static_cast<float>(height)});
    Scenes::LoadNow("Game");
    Object& screen = Screen();
    AddWindow(screen);
    AddShapes(screen);
    pages[page]();
    for (int i = 0; i < 25; i++) FrameLoop::Run(1 / 30.0f);
    return TakeScreenshot().SavePng(arguments[1]) ? 0 : 1;
}
