#include "guide/TutorialBox.h"
#include "GameFramework/SoundManager.h"
#include "engine/input/RawInput.h"
#include "engine/scene/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "guide/Tutorial.h"

FIELDS(TutorialBox, _image, _titleText, _descriptionText, _finishedColor)

static constexpr float PraiseSeconds = 3, ShrinkSeconds = 0.5f;

void TutorialBox::Initialize(const Tutorial& lesson) {
    _lesson = &lesson;
    _titleText->SetText(lesson.TutorialTitle());
}

void TutorialBox::OnFrame() {
    if (!_lesson || _writtenFor == RawInput::Style()) return;
    _writtenFor = RawInput::Style();
    _descriptionText->SetText(_lesson->TutorialDescription());
}

Routine TutorialBox::Finish(const Tutorial& lesson) {
    _lesson = nullptr;
    GameFramework::SoundManager::PlaySuccess();
    _image->SetColor(_finishedColor);
    const std::string &title = lesson.OnFinishedTitle(), &description = lesson.OnFinishedDescription();
    if (!title.empty()) _titleText->SetText(title);
    if (!description.empty()) _descriptionText->SetText(description);
    if (!title.empty() || !description.empty()) co_await Seconds{PraiseSeconds};
    Tween::Scale(&object, {}, ShrinkSeconds).Ease(Ease::OutQuad).OnDone([this] { Destroy(&object); });
}
