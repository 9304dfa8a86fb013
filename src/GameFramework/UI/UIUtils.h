#pragma once
#include "engine/scene/Template.h"
#include "engine/ui/Layout.h"

class Button;

namespace GameFramework {

// Lists on the screen that show what code has.
class UIUtils {
public:
    // One entry for each of the datas: setInfo(entry, data) fills it in. Entries are kept for the next time, so what they
    // do when they are clicked is to be replaced, not added. An empty list hides its parent.
    template<class T, class Datas, class SetInfo> static void LoadItems(const Template* plan, Object& parent,
                                                                        std::vector<Ref<T>>& items,
                                                                        const Datas& datas, SetInfo setInfo) {
        parent.SetActive(std::begin(datas) != std::end(datas));
        size_t count = 0;
        for (const auto& data : datas) {
            if (count == items.size()) items.push_back(Instantiate(plan, &parent)->template Get<T>());
            T& item = *items[count++];
            item.object.SetActive(true);
            setInfo(item, data);
        }
        for (size_t i = count; i < items.size(); i++) items[i]->object.SetActive(false);
        Layout::ArrangeNow(parent);
    }

    struct Choice {
        std::string name;
        std::function<void()> choose;
    };
    // A list of buttons with these names. They do nothing any more when their owner is gone.
    static void LoadButtons(const Template* plan, Object& parent, std::vector<Ref<Button>>& buttons,
                            const std::vector<Choice>& choices, Component* owner);
};

} // namespace GameFramework
