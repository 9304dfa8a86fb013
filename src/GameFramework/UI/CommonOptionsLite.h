#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

class ScreenRect;
class Template;

namespace GameFramework {
class CommonOptionItemLite;

// A row of options, one of which is always selected. Under that one lies a bar, if there is one.
class CommonOptionsLite : public Component {
    COMPONENT(CommonOptionsLite, Component)
public:
    struct Option {
        int id;
        std::string text;
    };
    // Selects the one of that id, or the first, and tells it.
    void SetOptions(const std::vector<Option>& options, int selectedId = 0);
    Event<int> onSelected; // with the id, when another one is

    CommonOptionItemLite* current() const;
    // False when it already was, unless that doesn't matter.
    bool SetCurrent(CommonOptionItemLite* item, bool force = false);

private:
    void Select(CommonOptionItemLite* item, bool force);

    Ref<Object> m_OptionRoot;
    Template* m_OptionObj = nullptr;
    Ref<ScreenRect> m_SelectTrans;
    float expandWidth = 0; // that the bar has more than the option

    std::vector<Ref<CommonOptionItemLite>> items; // also those that aren't needed now
    Ref<CommonOptionItemLite> _current;
};

} // namespace GameFramework
