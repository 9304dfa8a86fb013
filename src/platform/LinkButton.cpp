#include "platform/LinkButton.h"
#include "engine/platform/Browser.h"
#include "engine/ui/Control.h"

FIELDS(LinkButton, _address)

void LinkButton::OnCreate() {
    object.SetActive(Browser::CanOpen(_address));
    Get<Button>()->OnClicked.Add(this, [this] { Browser::Open(_address); });
}
