#include "texts/CheckSensitiveWord.h"
#include "engine/ui/TextField.h"
#include "texts/SensitiveWordUtil.h"

FIELDS(CheckSensitiveWord)

void CheckSensitiveWord::OnStart() {
    auto* field = Get<TextField>();
    if (!field) return;
    field->OnEnd.Add(this, [field = Ref(field)](const std::string& text) {
        field->SetText(SensitiveWordUtil::ReplaceSensitiveWords(text));
    });
}

bool CheckSensitiveWord::HasSensitiveWord(std::string_view text) {
    return SensitiveWordUtil::ContainsSensitiveWord(text);
}
