#include "platform/CloudStatic.h"
#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/platform/Browser.h"
#include "engine/storage/Http.h"

FIELDS(CloudStatic, _address)

void CloudStatic::OnStart() {
    if (!Browser::CanOpen(_address)) return;
    Http::Get(_address, this, [](const HttpAnswer& answer) {
        if (answer.problem.empty()) return ReceiveTitleData(answer.content);
        LogWarning("There is no news for players: {}", answer.problem);
    });
}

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
