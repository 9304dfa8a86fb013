#include "texts/LocalizedString.h"
#include "engine/core/Format.h"
#include "texts/LocalizationManager.h"

const std::string& LocalizedString::Text() const { return LocalizationManager::Text(_key); }

const std::string& LocalizedString::TextForHands() const { return LocalizationManager::TextForHands(_key); }

bool ValueTraits<LocalizedString>::Read(LocalizedString& value, const Json& json, ReadContext& context) {
    if (!LocalizationManager::Has(json.Text()))
        return context.Report(json, Format("there is no text \"{}\"", json.Text()));
    value._key = json.Text();
    return true;
}
