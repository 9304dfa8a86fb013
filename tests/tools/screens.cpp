// Saves a picture of all parts that screens are built from: screens OUT.png [PAGE] [WIDTH HEIGHT]
#include "GameFramework/UI/CommonTipsUI.h"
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
#include <cstdio>
#include <cstdlib>

static void ShowWidgets() {
    auto* canvas = Object::Create("Screen")->Add<Canvas>();
    canvas->SetReference({1920, 1080}, 0.5f);
    auto* back = Object::Create("Back", &canvas->object)->Add<TexturePicture>();
    back->SetTexture(Assets::Load<Texture>("ArenaUI/MenuHarborBackground"));
    back->object.Add<AspectFitter>()->_covers = true;
    back->object.Get<AspectFitter>()->_ratio = 1672 / 941.f;
    Instantiate(Assets::Load<Template>("Screens/Widgets"), &canvas->object);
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
    static constexpr void (*pages[])() = {[] {},   ShowTips,  ShowNotices,    AskTwice,
                                          AskLong, ShowError, SteerToAButton, Type};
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
    ShowWidgets();
    pages[page]();
    for (int i = 0; i < 25; i++) FrameLoop::Run(1 / 30.0f);
    return TakeScreenshot().SavePng(arguments[1]) ? 0 : 1;
}
