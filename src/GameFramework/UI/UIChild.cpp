/*
 * Shows and hides a part by switching its whole object; the arguments go unused here.
 */
#include "GameFramework/UI/UIChild.h"

namespace GameFramework {

FIELDS(UIChild)

void UIChild::Open(const Datas&) { object.SetActive(true); }

void UIChild::Close() { object.SetActive(false); }

} // namespace GameFramework
