#pragma once
#include "engine/core/Event.h"
#include "engine/scene/Component.h"

class ScreenRect;
class Template;

namespace GameFramework {
class CommonOptionItemLite;

// A row of options, one of which is always selected. A bar, if there is one, moves below the selected option.
class CommonOptionsLite : public Component {
    COMPONENT(CommonOptionsLite, Component)
public:
    struct Option {
        int id;
        std::string text;
    };
    using Customize = std::function<void(CommonOptionItemLite& item, const Option& option)>;
    // Selects the option with that id, or else the first one, and calls onSelected. `customize` may change the look of
    // each option.
    void SetOptions(const std::vector<Option>& options, int selectedId = 0, const Customize& customize = {});
    Event<int> onSelected; // gets the id of the newly selected option

    CommonOptionItemLite* current() const;
    // Returns false, and does nothing, if the option is already selected. `force` selects it again.
    bool SetCurrent(CommonOptionItemLite* item, bool force = false);

protected:
    void OnCreate() override; // options that the data file has are used first

private:
    void Select(CommonOptionItemLite* item, bool force);

    Ref<Object> m_OptionRoot;
    Template* m_OptionObj = nullptr;
    Ref<ScreenRect> m_SelectTrans;
    float expandWidth = 0; // how much wider than the option the bar is

    std::vector<Ref<CommonOptionItemLite>> items; // all that were ever made; the unused ones are hidden
    Ref<CommonOptionItemLite> _current;
};

} // namespace GameFramework
