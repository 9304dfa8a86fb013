/*
 * Registers the component without fields; its behaviour comes from MonoSingleton.
 */
#include "GameFramework/UI/GameUIManager.h"

FIELDS(GameUIManager)
