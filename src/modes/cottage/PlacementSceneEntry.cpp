#include "modes/cottage/PlacementSceneEntry.h"
#include "engine/scene/Scene.h"
#include "frontend/MainMenuManager.h"
#include "modes/cottage/PlacementMenuSession.h"

void PlacementSceneEntry::EnterFromMenu() {
    if (!MainMenuManager::MayLeaveMenu()) return;
    Object* session = Object::Create("Cottage menu session");
    Scenes::Persist(session);
    session->Add<PlacementMenuSession>();
}

void PlacementSceneEntry::ReturnToMenu() {
    if (PlacementMenuSession::Instance) PlacementMenuSession::Instance->Return();
}

bool PlacementSceneEntry::IsBusy() { return *PlacementMenuSession::Instance; }
