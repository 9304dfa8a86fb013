#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"

class Button;
class Label;
class NPC;
class ScreenRect;

// What islanders say. A player who talks to one reads it line by line below the islander's face, and does nothing else
// meanwhile. What islanders say by the way stands in a bubble over their heads.
class NpcUI : public Component {
    COMPONENT(NpcUI, Component)
public:
    static constexpr int LateOrder = 100; // the view has turned by then
    static inline SessionStatic<bool> IsTalking{false};

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    void SetNpcText(const std::string& to, NPC* speaker, bool isLastLine);
    void SetNpcBubbleText(const std::string& to, NPC* speaker);
    void Close();
    void Continue();
    void HideBubble();

    Ref<Object> _panelRoot;
    Ref<Label> _npcText, _npcName;
    Ref<Object> _continueMark, _endMark; // shown if there are more lines, or if this is the last one
    Ref<Button> _continueButton, _closeButton;
    Ref<ScreenRect> _bubbleRoot;
    Ref<Label> _bubbleText;
    float _continueCooldown = 0.2f, _bubbleShowTime = 5;

    Ref<NPC> _speaker, _bubbleSpeaker;
    bool _isLastLine = false;
    double _nextContinueTime = 0; // real time
};
