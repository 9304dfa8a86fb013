#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <deque>

class Button;
class CanvasGroup;
class Control;
class Label;
class ScreenRect;
class TextField;

// The chat at the side of the screen: the last lines for some seconds, and more lines while the player types. The game
// writes messages here, too. Players' messages go through OnlineChatManager. Stands in the scene "Game".
class ChatManager : public Component {
    COMPONENT(ChatManager, Component)
public:
    static inline SessionStatic<bool> IsTyping{false};

    // A player who closes the chat sees the last lines for a while longer.
    static void ToggleChat(bool to, bool openedManually);
    static void ToggleChatFromUI(); // does nothing behind the pause screen or the journal
    static void OnPause();
    static void ToggleChatCanvas(bool visible);

    // A player's message, shown without markup.
    static void ChatMessage(uint64_t from, const std::string& message);
    static void ChatMessage(const std::string& message); // the game's message, with markup

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void SendTypedMessage();
    void Add(const std::string& message);
    void Clear();
    float WantedHeight() const;

    struct Line {
        std::string text;
        float height = 0;
        double recentUntil = 0;
    };
    static constexpr size_t MostLines = 50;

    static inline Static<Ref<ChatManager>> _instance;

    Ref<CanvasGroup> _chatGroup;
    Ref<ScreenRect> _chatMask; // its height decides how many lines are visible
    Ref<Label> _messageText;
    Ref<TextField> _chatInputField;
    Ref<Button> _outside; // covers the screen while the player types; a tap on it ends that
    int _messagesWhenOpen = 5;

    std::deque<Line> _lines; // oldest first
    float _mostHeight = 0;   // height of all lines that may be visible at once
    float _height = 0;       // height that the mask is growing or shrinking to
    double _openUntil = 0;
    Ref<Control> _prevSelectedObject;
};
