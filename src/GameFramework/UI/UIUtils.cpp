#include "GameFramework/UI/UIUtils.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

namespace GameFramework {

void UIUtils::LoadButtons(const Template* plan, Object& parent, std::vector<Ref<Button>>& buttons,
                          const std::vector<Choice>& choices, Component* owner) {
    LoadItems(plan, parent, buttons, choices, [owner](Button& button, const Choice& choice) {
        button.object.SetName(choice.name);
        button.object.GetInChildren<Label>(true)->SetText(choice.name);
        button.OnClicked.Clear();
        button.OnClicked.Add(owner, choice.choose);
    });
}

} // namespace GameFramework
