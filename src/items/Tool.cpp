#include "items/Tool.h"
#include "core/RigidbodySync.h"
#include "core/SaveManager.h"
#include "core/Server.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/physics/Collider.h"
#include "items/HeldUses.h"
#include "player/Player.h"
#include "player/PlayerToolMovement.h"

FIELDS(Tool, _swayPosForce, _swayRotForce, _maxSwayPos, _maxSwayRot, _tiltAmount, _fallForce, _sprintPos,
       _sprintRot, _lookSpeed, _maxLookAmount, _inspectAudioSeq)

void Tool::OnCreate() {
    Item::OnCreate();
    _anim = Get<ClipPlayer>();
}

HeldUses Tool::Uses() const { return {.hint = SaveManager::HasSkin(ID()) ? "HeldToolHint" : ""}; }

ClipPlayer& Tool::Anim() const { return *_anim; }

// The view carries the tool, on every peer.
void Tool::OnPickUp() {
    Item::OnPickUp();
    ToggleColliders(false);
    RigidbodySync()->SetCarried(true);
    Holder()->ToolMovement()->SetTool(this);
}

void Tool::OnDrop() {
    Holder()->ToolMovement()->ClearTool(this);
    RigidbodySync()->SetCarried(false);
    ToggleColliders(true);
    PlayIdleAnim();
    Item::OnDrop();
}

void Tool::ToggleColliders(bool enabled) {
    for (Collider* collider : object.AllInChildren<Collider>())
        if (!collider->IsTrigger()) collider->SetEnabled(enabled);
}

// ---- Clips

void Tool::InspectInput(const InputContext& input) {
    Item::InspectInput(input);
    PlayInspectAnim(true);
}

void Tool::PlayInspectAnim(bool calledFromLocal) {
    bool hasPlayedIt = IsHeldHere() && !calledFromLocal;
    if (!Holder() || hasPlayedIt || _anim->Length("Inspect") == 0) return;
    if (calledFromLocal) Server::Instance->InspectTool(this);
    _anim->Play("Inspect");
    AudioSequenceManager::PlayPlayerSequence(_inspectAudioSeq, Holder(), &object);
}

void Tool::PlayIdleAnim() {
    _anim->Play("Idle");
    AudioSequenceManager::CancelAllActiveSequencesFromOwner(&object);
}
