/*
 * Shows an option by switching between two objects that carry the same text. A click only raises
 * onItemClick; the listener decides whether SetSelected follows.
 */
#include "GameFramework/UI/CommonOptionItemLite.h"
#include "GameFramework/UI/UIReference.h"
#include "GameFramework/UI/UiTools.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

namespace GameFramework {

FIELDS(CommonOptionItemLite, m_Normal, m_Selected, m_NormalLabel, m_SelectedLabel)

void CommonOptionItemLite::OnCreate() {
    const auto* parts = Get<UIReference>();
    // Parts from UIReference are used only if m_Normal isn't set yet. Their order there matters.
    if (parts && !m_Normal) {
        m_Normal = parts->GetObject(0);
        m_NormalLabel = parts->GetPart<Label>(1);
        m_Selected = parts->GetObject(2);
        m_SelectedLabel = parts->GetPart<Label>(3);
    }
    UiTools::AddMissingComponent<Button>(object)->OnClicked.Add(this, [this] { onItemClick(*this); });
}

void CommonOptionItemLite::SetInfo(int id, const std::string& text) {
    _id = id;
    m_NormalLabel->SetText(text);
    m_SelectedLabel->SetText(text);
    // An item may be reused for another option, so the look of its last selection must go.
    SetSelected(false);
}

void CommonOptionItemLite::SetSelected(bool on) {
    m_Selected->SetActive(on);
    m_Normal->SetActive(!on);
}

} // namespace GameFramework
