#pragma once
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <deque>

class CanvasGroup;
class Control;
class Label;
class ScreenRect;
class TextField;

// What is said, at the side of the screen: the latest lines for some seconds, more of them while the player types. The
// game itself speaks here too. What players say goes through OnlineChatManager. Stands in the scene "Game".
class ChatManager : public Component {
    COMPONENT(ChatManager, Component)
public:
    static inline SessionStatic<bool> IsTyping{false};

    // Whoever closes it by hand sees the latest lines a while longer.
    static void ToggleChat(bool to, bool openedManually);
    static void ToggleChatFromUI(); // not from behind the pause screen, nor from the journal
    static void OnPause();
    static void ToggleChatCanvas(bool visible);

    static void ChatMessage(uint64_t from, const std::string& message); // a player's words, shown as they are
    static void ChatMessage(const std::string& message);                // the game's, with markup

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
    Ref<ScreenRect> _chatMask; // its height decides how many lines show
    Ref<Label> _messageText;
    Ref<TextField> _chatInputField;
    int _messagesWhenOpen = 5;

    std::deque<Line> _lines; // oldest first
    float _mostHeight = 0;   // of all that may show at once
    float _height = 0;       // of the mask, when it has got there
    double _openUntil = 0;
    Ref<Control> _prevSelectedObject;
};
