/*
 * Keeps the index of the shown child and passes each new one on to
 * ComponentExtension::ActiveChild.
 */
#include "GameFramework/UI/StateWidget.h"
#include "GameFramework/ComponentExtension.h"
#include "engine/scene/Methods.h"

namespace GameFramework {

FIELDS(StateWidget, m_State)
METHODS(StateWidget, SetState)

void StateWidget::SetState(int state) {
    m_State = state;
    ComponentExtension::ActiveChild(&object, state);
}

} // namespace GameFramework
