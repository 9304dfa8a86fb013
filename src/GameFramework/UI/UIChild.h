#pragma once
#include "GameFramework/CommonBaseComponent.h"
#include <any>

namespace GameFramework {

// A part of a window with a template of its own: UIManager::LoadUIChild<BagSlots>(*_page). Its window opens and closes it.
class UIChild : public CommonBaseComponent {
    COMPONENT(UIChild, CommonBaseComponent)
public:
    // What a window or a part of one is opened with: std::any_cast<int>(datas.at(0)).
    using Datas = std::vector<std::any>;

    bool IsOpen() const { return object.IsSwitchedOn(); }
    virtual void Open(const Datas& datas);
    virtual void Close();

protected:
    void OnInit() override { RegisterEvents(); }
    void OnDestroy() override { UnregisterEvents(); }
    virtual void RegisterEvents() {}
    // For what doesn't end by itself: an Event forgets listeners that are gone.
    virtual void UnregisterEvents() {}
};

} // namespace GameFramework
