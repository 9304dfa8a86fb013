#include "GameFramework/UI/SecondTipUI.h"
#include "GameFramework/UI/TopCanvasManager.h"
#include "engine/core/Log.h"

void SecondTipUI::Show(const std::string& text) {
    if (auto* top = TopCanvasManager::Existing())
        top->ShowTip(text);
    else
        LogInfo("Tip: {}", text);
}
