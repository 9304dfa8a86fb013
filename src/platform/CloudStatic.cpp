#include "platform/CloudStatic.h"
#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/data/MapValue.h"
#include "engine/storage/Http.h"
#include "platform/ChannelSDKManager.h"
#include "platform/GameDataStatic.h"
#include <sys/utsname.h>

FIELDS(CloudStatic, _address)

// The server knows the player by this key alone. Anybody who has the key can log in as this player, so it is stored in
// the encrypted file and never sent to other players.
static std::string Key() {
    static constexpr std::string_view name = "CloudKey";
    std::string key;
    if (GameDataStatic::saveFileSettings->Read(name, key)) return key;
    key = GameDataStatic::NewId();
    GameDataStatic::saveFileSettings->Write(name, key);
    return key;
}

static std::string Device() {
    utsname system{};
    uname(&system);
    return Format("{}|{}|{}", system.machine, system.nodename, system.sysname);
}

template<class T> static std::string ToJson(const T& value) {
    JsonWriter writer;
    ValueTraits<T>::Write(value, writer);
    return writer.Take();
}

static bool IsDone(const HttpAnswer& answer) {
    if (!answer.problem.empty()) LogWarning("The publisher's server can't help: {}", answer.problem);
    return answer.problem.empty();
}

void CloudStatic::Ask(const std::string& path, std::optional<std::string> content, OnAnswer onAnswer) {
    if (cloudId->empty() && path != "login") return onAnswer({.problem = "nobody is logged in"});
    Http::Send({_instance->_address + "/" + path, std::move(content), Key()}, *_instance,
               std::move(onAnswer));
}

void CloudStatic::Start(const std::string& address) {
    if (!Http::IsSafe(address)) return;
    _instance->_address = address;
    Http::Get(address + "/titledata", *_instance, [](const HttpAnswer& answer) {
        if (IsDone(answer)) ReceiveTitleData(answer.content);
    });
    Ask("login", "", [](const HttpAnswer& answer) {
        Json json;
        if (IsDone(answer) && Json::Parse(answer.content, json).empty()) cloudId = json["cloudId"].Text();
    });
}

// ---- The same for all players

void CloudStatic::ReceiveTitleData(const std::string& answer) {
    Json json;
    if (std::string problem = Json::Parse(answer, json); !problem.empty() || !json.IsRecord())
        return LogWarning("The news for players can't be read: {}", problem);
    titleDataDic->clear();
    for (const Json& entry : json.Items()) titleDataDic->emplace(entry.Key(), entry.Text());
    OnTitleData();
}

std::string CloudStatic::GetTitleData(const std::string& key) {
    auto entry = titleDataDic->find(key);
    return entry == titleDataDic->end() ? "" : entry->second;
}

// ---- Data of this player

void CloudStatic::SendEvent(const std::string& eventName, const std::string& state,
                            const std::string& parma) {
    Texts eventData{{"version", App::Version()},
                    {"username", ChannelSDKManager::uName},
                    {"openid", ChannelSDKManager::uid},
                    {"channel", std::string(ChannelSDKManager::uChannel)},
                    {"cloudId", cloudId},
                    {"dev", Device()}};
    if (!eventData.emplace(state, parma).second)
        return LogWarning("The event {} wasn't sent: \"{}\" has another meaning there", eventName, state);
    Ask("event", R"({"eventName":)" + ToJson(eventName) + R"(,"eventData":)" + ToJson(eventData) + "}",
        &IsDone);
}

void CloudStatic::SetUserData(const Texts& data, std::function<void(bool)> completeFunc) {
    Ask("userdata", ToJson(data), [completeFunc](const HttpAnswer& answer) { completeFunc(IsDone(answer)); });
}

void CloudStatic::GetUserData(std::function<void(const std::optional<Texts>&)> completeFunc) {
    Ask("userdata", {}, [completeFunc](const HttpAnswer& answer) {
        Json json;
        Texts data;
        ReadContext context("The player's data on the server", false);
        bool isThere = IsDone(answer) && Json::Parse(answer.content, json).empty() &&
                       ValueTraits<Texts>::Read(data, json, context);
        completeFunc(isThere ? std::optional(data) : std::nullopt);
    });
}

void CloudStatic::UploadFile(const std::string& fileName, std::string content,
                             std::function<void(bool)> completeFunc) {
    Ask("files/" + fileName, std::move(content),
        [completeFunc](const HttpAnswer& answer) { completeFunc(IsDone(answer)); });
}

void CloudStatic::LoadFiles(const std::string& fileName,
                            std::function<void(const std::optional<std::string>&)> completeFunc) {
    Ask("files/" + fileName, {}, [completeFunc](const HttpAnswer& answer) {
        completeFunc(IsDone(answer) ? std::optional(answer.content) : std::nullopt);
    });
}
