#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>

class Button;
class Label;

// Asks whether the player is sure:
//     CommonTipsUI::Show("删除存档", "存档1 将永远消失。", [this] { Delete(); });
class CommonTipsUI : public Component {
    COMPONENT(CommonTipsUI, Component)
public:
    static inline Static<Ref<CommonTipsUI>> Instance; // the newest one

    // Any answer closes the question. A new question replaces one that isn't answered yet.
    static void Show(const std::string& title, const std::string& content,
                     std::function<void()> onConfirm = {}, std::function<void()> onCancel = {});

    // Whether the question with this title is still open.
    static bool IsAsking(const std::string& title);
    // Answers no, for example on Escape. False if no question is open.
    static bool Decline();

protected:
    void OnCreate() override;

private:
    void Answer(std::function<void()>& action);

    Ref<Object> _dialog;
    Ref<Label> titleText, contentText;
    Ref<Button> confirmButton, cancelButton;
    std::function<void()> _onConfirm, _onCancel;
};
