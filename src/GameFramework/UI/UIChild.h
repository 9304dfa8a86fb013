#pragma once
#include "GameFramework/CommonBaseComponent.h"
#include <any>

namespace GameFramework {

// A part of a window, with a template of its own: UIManager::LoadUIChild<BagSlots>(*_page). The window opens and closes
// its parts.
class UIChild : public CommonBaseComponent {
    COMPONENT(UIChild, CommonBaseComponent)
public:
    // The arguments that a window or a part is opened with: std::any_cast<int>(datas.at(0)).
    using Datas = std::vector<std::any>;

    bool IsOpen() const { return object.IsSwitchedOn(); }
    virtual void Open(const Datas& datas);
    virtual void Close();

protected:
    void OnInit() override { RegisterEvents(); }
    void OnDestroy() override { UnregisterEvents(); }
    virtual void RegisterEvents() {}
    // For listeners that must be removed by hand. An Event does that itself when its listener is destroyed.
    virtual void UnregisterEvents() {}
};

} // namespace GameFramework
