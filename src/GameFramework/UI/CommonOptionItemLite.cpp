#include "GameFramework/UI/CommonOptionItemLite.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

namespace GameFramework {

FIELDS(CommonOptionItemLite, m_Normal, m_Selected, m_NormalLabel, m_SelectedLabel)

void CommonOptionItemLite::OnCreate() {
    Get<Button>()->OnClicked.Add(this, [this] { onItemClick(*this); });
}

void CommonOptionItemLite::SetInfo(int id, const std::string& text) {
    _id = id;
    m_NormalLabel->SetText(text);
    m_SelectedLabel->SetText(text);
    SetSelected(false);
}

void CommonOptionItemLite::SetSelected(bool on) {
    m_Selected->SetActive(on);
    m_Normal->SetActive(!on);
}

} // namespace GameFramework
