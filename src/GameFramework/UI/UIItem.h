#pragma once
#include "GameFramework/CommonBaseComponent.h"
#include "engine/ui/Control.h"

namespace GameFramework {

// A row T of a list on the screen, which shows one value V. UIUtils::LoadItems fills the list.
//     class CatchRow : public UIItem<CatchRow, const Creature*> {
//         COMPONENT(CatchRow, UIItem)
//         void SetInfo(const Creature* const& creature) override;
template<class T, class V> class UIItem : public CommonBaseComponent {
public:
    static constexpr const ComponentType& TypeInfo = CommonBaseComponent::TypeInfo;

    std::function<void(T& item)> onItemClick;

    const V& info() const { return _info; }
    virtual void SetInfo(const V& info) { _info = info; }

protected:
    void OnInit() override {
        if (auto* button = Get<Button>()) button->OnClicked.Add(this, [this] { OnItemClick(); });
    }
    virtual void OnItemClick() {
        if (onItemClick) onItemClick(static_cast<T&>(*this));
    }

private:
    V _info{};
};

} // namespace GameFramework
