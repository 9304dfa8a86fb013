/*
 * Looks up listed objects and texts by index, with an empty value for numbers outside the list.
 */
#include "GameFramework/UI/UIReference.h"

namespace GameFramework {

FIELDS(UIReference, objs, configs)

template<class List> static typename List::value_type EntryAt(const List& list, int index) {
    // With two entries, -1 and 2 both give the empty value.
    return index >= 0 && static_cast<size_t>(index) < list.size() ? list[index] : typename List::value_type();
}

Object* UIReference::GetObject(int index) const { return EntryAt(objs, index); }
std::string UIReference::GetConfig(int index) const { return EntryAt(configs, index); }

} // namespace GameFramework
