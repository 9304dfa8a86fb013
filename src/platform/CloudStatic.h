#pragma once
#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include <functional>
#include <map>
#include <optional>

struct HttpAnswer;

// Talks to the publisher's web server, which has news for all players and keeps data for each player. The publisher
// writes the server's address into the data file. Without an address, nothing is sent.
//     GET  ADDRESS/titledata     texts by key, the same for all players
//     POST ADDRESS/login         answers {"cloudId": "…"}; a new player gets an account
//     POST ADDRESS/event         {"eventName": "…", "eventData": {…}}
//     GET, POST ADDRESS/userdata, ADDRESS/files/NAME     data of this player
// All requests except the first contain the player's key: "Authorization: Bearer …". Stands in the scene "Game".
class CloudStatic : public Component {
    COMPONENT(CloudStatic, Component)
public:
    using Texts = std::map<std::string, std::string>;

    // Asks for the news and logs the player in. Does nothing if the address isn't safe; see Http.h.
    static void Start(const std::string& address);
    static inline Static<std::string> cloudId; // empty before the login

    static std::string GetTitleData(const std::string& key); // "" if there is no such text, or no answer yet
    static inline Static<Event<>> OnTitleData;
    static void ReceiveTitleData(const std::string& answer);

    // Tells the server that something has happened. `state` is the name of the value `parma`. The player's name and the
    // device are added. Without a login, only a warning is logged.
    static void SendEvent(const std::string& eventName, const std::string& state, const std::string& parma);

    // These call `completeFunc` with false or nothing if the player isn't logged in or the server doesn't answer.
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
