/*
 * Adds callbacks to the press and release events of the UIEventListener of the button's object,
 * registered under the button itself. Callbacks added earlier stay.
 */
#include "GameFramework/UI/ButtonPointerExt.h"
#include "GameFramework/UI/UIEventListener.h"
#include "engine/ui/Control.h"

using GameFramework::UIEventListener;

void ButtonPointerExt::AddPointerDown(Button& button, Callback callback) {
    UIEventListener::Of(button.object, false).onDown.Add(&button, std::move(callback));
}

void ButtonPointerExt::AddPointerUp(Button& button, Callback callback) {
    UIEventListener::Of(button.object, false).onUp.Add(&button, std::move(callback));
}
