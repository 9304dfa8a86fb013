/*
 * Fills a row of items from a list of options and keeps track of the current one. SetOptions and
 * clicks both go through Select, which raises onSelected only if SetCurrent accepts the item.
 * Calling SetCurrent directly changes the selection without the event.
 */
#include "GameFramework/UI/CommonOptionsLite.h"
#include "GameFramework/UI/CommonOptionItemLite.h"
#include "GameFramework/UI/UIUtils.h"
#include "GameFramework/UI/UiTools.h"

namespace GameFramework {

FIELDS(CommonOptionsLite, m_OptionRoot, m_OptionObj, m_SelectTrans, expandWidth)

CommonOptionItemLite* CommonOptionsLite::current() const { return _current; }

void CommonOptionsLite::OnCreate() {
    for (Object* child : m_OptionRoot->Children())
        items.push_back(UiTools::AddMissingComponent<CommonOptionItemLite>(*child));
}

void CommonOptionsLite::SetOptions(const std::vector<Option>& options, int selectedId,
                                   const Customize& customize) {
    CommonOptionItemLite *first = nullptr, *wanted = nullptr;
    UIUtils::LoadWidgets(m_OptionObj, *m_OptionRoot, items, options,
                         [&](CommonOptionItemLite& item, const Option& option) {
                             item.SetInfo(option.id, option.text);
                             // Items are reused by later calls. Without this, each call would add
                             // one more handler to them.
                             item.onItemClick.Clear();
                             item.onItemClick.Add(this, [this](auto& clicked) { Select(&clicked, false); });
                             if (customize) customize(item, option);
                             if (!first) first = &item;
                             // If several options have this id, the last of them is selected.
                             if (option.id == selectedId) wanted = &item;
                         });
    // Forced, because the item may be the current one already, although SetInfo has just made it
    // look unselected. Without options both pointers are null, and onSelected isn't raised.
    Select(wanted ? wanted : first, true);
}

void CommonOptionsLite::Select(CommonOptionItemLite* item, bool force) {
    if (SetCurrent(item, force)) onSelected(item->id());
}

bool CommonOptionsLite::SetCurrent(CommonOptionItemLite* item, bool force) {
    if (!item || (item == _current && !force)) return false;
    if (_current) _current->SetSelected(false);
    _current = item;
    item->SetSelected(true);
    if (m_SelectTrans) {
        auto& place = ScreenRect::Of(item->object);
        // Only the width and the horizontal place follow the option: with an expandWidth of 20, an
        // option 200 wide makes the bar 220 wide.
        m_SelectTrans->SetSize({place.Size().x + expandWidth, m_SelectTrans->Size().y});
        m_SelectTrans->SetPosition({place.Position().x, m_SelectTrans->Position().y});
    }
    return true;
}

} // namespace GameFramework
