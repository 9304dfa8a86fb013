#include "engine/input/TextInput.h"
#include "engine/core/Ref.h"
#include "engine/core/World.h"
#include "engine/input/RawInput.h"
#include "engine/input/SdlInput.h"

namespace {
struct Focus {
    Ref<Tracked> owner;
    TextReader* reader = nullptr;
};
} // namespace

static Static<Focus> focus;

void TextInput::Begin(Tracked* owner, TextReader* reader) {
    *focus = {owner, reader};
    RawInput::ReleaseKeys();
    SdlInput::ReadText(true);
}

void TextInput::End(const Tracked* field) {
    if (!field || focus->owner.Get() != field) return;
    *focus = {};
    SdlInput::ReadText(false);
}

bool TextInput::IsActive() { return focus->owner; }
void TextInput::SetPlace(Vec2 corner, Vec2 size) { SdlInput::PlaceText(corner, size); }

TextReader* TextInput::Reader() {
    if (!focus->reader || focus->owner) return focus->reader;
    // The field was destroyed without calling End.
    *focus = {};
    SdlInput::ReadText(false);
    return nullptr;
}
