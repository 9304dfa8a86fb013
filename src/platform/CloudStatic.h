#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>
#include <map>
#include <optional>

struct HttpAnswer;

// What who publishes the game tells all players, and keeps for each of them. He writes the address of his web server into
// the data file; without one nobody is asked and nothing is sent.
//     GET  ADDRESS/titledata     texts by key, for everybody
//     POST ADDRESS/login         answers {"cloudId": "…"}; a new player gets an account
//     POST ADDRESS/event         {"eventName": "…", "eventData": {…}}
//     GET, POST ADDRESS/userdata, ADDRESS/files/NAME     the player's own
// All but the first come with the player's key, "Authorization: Bearer …". Stands in the scene "Game".
class CloudStatic : public Component {
    COMPONENT(CloudStatic, Component)
public:
    using Texts = std::map<std::string, std::string>;

    // Only a safe address (see Http.h). Logs the player in.
    static void Start(const std::string& address);
    static inline Static<std::string> cloudId; // empty until then

    static std::string GetTitleData(const std::string& key); // "" when it isn't there, or not yet
    static inline Static<Event<>> OnTitleData;
    static void ReceiveTitleData(const std::string& answer);

    // Tells what happened, with who plays and on what; `state` names what `parma` is. Without a login only the log hears of it.
    static void SendEvent(const std::string& eventName, const std::string& state, const std::string& parma);

    // These need a login too, and answer false or nothing when that or the server is missing.
    static void SetUserData(const Texts& data, std::function<void(bool)> completeFunc);
    static void GetUserData(std::function<void(const std::optional<Texts>&)> completeFunc);
    static void UploadFile(const std::string& fileName, std::string content,
                           std::function<void(bool)> completeFunc);
    static void LoadFiles(const std::string& fileName,
                          std::function<void(const std::optional<std::string>&)> completeFunc);

protected:
    void OnCreate() override { _instance = this; }
    void OnStart() override { Start(_address); }

private:
    using OnAnswer = std::function<void(const HttpAnswer&)>;
    static void Ask(const std::string& path, std::optional<std::string> content, OnAnswer onAnswer);

    static inline Static<Ref<CloudStatic>> _instance;
    static inline Static<Texts> titleDataDic;

    std::string _address;
};
