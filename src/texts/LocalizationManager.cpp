#include "texts/LocalizationManager.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/data/Asset.h"
#include "engine/input/RawInput.h"
#include <map>

namespace {
struct TextTable : Asset {
    static const AssetKind Kind;
    std::map<std::string, std::string, std::less<>> texts;
};
} // namespace

const AssetKind TextTable::Kind{".texts.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
                                    Json json;
                                    if (!file.Parse(json)) return nullptr;
                                    ReadContext context(file.name);
                                    auto table = std::make_unique<TextTable>();
                                    for (const Json& item : json.Items()) {
                                        auto [text, isNew] = table->texts.try_emplace(item.Key());
                                        if (!isNew) context.Report(item, "the key stands there twice");
                                        ValueTraits<std::string>::Read(text->second, item, context);
                                    }
                                    return table;
                                }};

static const std::string* Find(std::string_view key) {
    static const TextTable* const tables[] = {Assets::Load<TextTable>("Texts/zh-CN"),
                                              Assets::Load<TextTable>("Texts/zh-CN-Islanders")};
    for (const TextTable* table : tables) {
        if (!table) continue;
        if (auto found = table->texts.find(key); found != table->texts.end()) return &found->second;
    }
    return nullptr;
}

bool LocalizationManager::Has(std::string_view key) { return Find(key); }

const std::string& LocalizationManager::TextForHands(std::string_view key) {
    InputStyle style = RawInput::Style();
    if (style == InputStyle::Touch) return Text(key);
    std::string special = Format("{} {}", key, style == InputStyle::Keys ? "Keys" : "Gamepad");
    return Text(Has(special) ? special : key);
}

const std::string& LocalizationManager::Text(std::string_view key) {
    static const std::string none;
    const std::string* text = Find(key);
    if (!text && !key.empty()) LogError("There is no text \"{}\"", key);
    return text ? *text : none;
}

std::string LocalizationManager::Duration(float seconds) {
    auto whole = static_cast<int>(std::max(seconds, 0.0f));
    return Format("{0}{1}{2:D2}{3}{4:D2}{5}", whole / 3600, HoursLocalized(), whole / 60 % 60,
                  MinutesLocalized(), whole % 60, SecondsLocalized());
}
