#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

class Label;

namespace GameFramework {

// One option of a CommonOptionsLite; looks different while it is selected.
class CommonOptionItemLite : public Component {
    COMPONENT(CommonOptionItemLite, Component)
public:
    Event<CommonOptionItemLite&> onItemClick;

    int id() const { return _id; }
    void SetInfo(int id, const std::string& text);
    void SetSelected(bool on);

protected:
    void OnCreate() override;

private:
    Ref<Object> m_Normal, m_Selected;
    Ref<Label> m_NormalLabel, m_SelectedLabel;
    int _id = 0;
};

} // namespace GameFramework
