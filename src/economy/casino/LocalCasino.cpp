#include "economy/casino/LocalCasino.h"
#include "GameFramework/UI/Appear.h"
#include "audio/AudioManager.h"
#include "economy/casino/BetButton.h"
#include "economy/casino/CasinoLamps.h"
#include "economy/casino/CasinoManager.h"
#include "effects/ParticleManager.h"
#include "engine/core/Format.h"
#include "engine/data/Palette.h"
#include "engine/math/Math.h"
#include "engine/scene/Tween.h"
#include "engine/sound/AudioSource.h"
#include "engine/ui/Label.h"
#include "texts/LocalizationManager.h"
#include "world/WorldText.h"

FIELDS(LocalCasino, _wheel, _ball, _stakes, _effectsPos, _curWorthText, _placeBetsHereText, _ballSource,
       _lamps)

static constexpr float LoudestSpeed = 5; // of the ball, in metres a second
static constexpr float SpinPace = 10;

void LocalCasino::OnStart() {
    for (BetButton* button : object.AllInChildren<BetButton>()) _betButtons.push_back(button);
    SetPrompt(LocalizationManager::PlaceItemsLocalized(), Color::White);
    SetTotalWorthText(object.Get<CasinoManager>()->TotalWorth());
    UpdateButtons();
    ShowSpin();
}

// ---- Wheel and ball

void LocalCasino::OnFrame() {
    const RouletteBet& bet = object.Get<CasinoManager>()->Bet();
    if (_start != bet.start) {
        _start = bet.start;
        _spin = RouletteSpin(_start);
    }
    if (_spin.AdvanceTo(bet.SecondsSinceThrow())) ShowSpin();
}

void LocalCasino::ShowSpin() {
    _wheel->SetLocalRotation(Quat::AngleAxis(_spin.WheelYaw(), Vec3::Up));
    _ball->SetLocalPosition(_spin.Ball());
    _ballSource->SetVolume(Clamp01(_spin.BallSpeed() / LoudestSpeed));
    if (std::exchange(_knocks, _spin.Knocks()) != _spin.Knocks())
        AudioManager::PlayRandomClipAt("Wood_", 1, 3, _ball->Position(), true, AudioDistance::Short, 0.4f);
}

// ---- What is bet

void LocalCasino::UpdateButtons() {
    const auto* bank = object.Get<CasinoManager>();
    for (const Ref<BetButton>& button : _betButtons) {
        bool isChosen = !bank->IsBetting() || button->Color() == bank->Bet().color;
        button->Show(bank->HasPlacedBet() && isChosen, !bank->IsBetting());
    }
}

void LocalCasino::SetTotalWorthText(int worth) {
    _targetBetWorth = worth;
    bool won = std::exchange(_hasWon, false);
    if (won) WorldText::Show(Format(LocalizationManager::Text("YouWon"), worth), 0.13f, _stakes->Position());
    _worthRoutine.Stop();
    _worthRoutine = CountWorth(won);
    UpdateButtons();
}

// Fast at first, then slower and slower.
Routine LocalCasino::CountWorth(bool won) {
    const float share = won ? 0.05f : 0.1f, delay = won ? 0.3f : 0.15f;
    const float pulse = 1.25f;
    _curWorthText->SetColor(won ? PaletteColor("gold") : Color::White);
    while (_curBetWorth != _targetBetWorth) {
        float next = Lerp(static_cast<float>(_curBetWorth), static_cast<float>(_targetBetWorth), share);
        _curBetWorth = ToInt(_targetBetWorth < _curBetWorth ? std::floor(next) : std::ceil(next));
        _curWorthText->SetText(Format("${0}", _curBetWorth));
        if (won) {
            Object* text = &_curWorthText->object;
            AudioManager::PlayClipAt("UIHover", text->Position(), true, AudioDistance::VeryShort, 1, 0.02f);
            Tween::Cancel(text);
            text->SetLocalScale(Vec3::One * pulse);
            Tween::Scale(text, Vec3::One, 0.4f).Ease(Ease::OutQuad);
        }
        auto left = static_cast<float>(std::abs(int64_t{_targetBetWorth} - _curBetWorth));
        co_await Seconds{delay / std::max(left, 1.0f)};
    }
}

void LocalCasino::SetPrompt(const std::string& text, Color color) {
    _placeBetsHereText->SetText(text);
    _placeBetsHereText->SetColor(color);
    Appear::PopUp(&_placeBetsHereText->object);
}

// ---- A bet

void LocalCasino::OnRouletteStart(BetColor color) {
    SetPrompt(Format("{0} {1}", LocalizationManager::BetOnLocalized(), BetButton::NameOf(color)),
              BetButton::PaintOf(color));
    _lamps->Blink(SpinPace);
}

void LocalCasino::OnRouletteEnd(BetColor color, bool won) {
    SetPrompt(LocalizationManager::PlaceItemsLocalized(), Color::White);
    _lamps->Blink(CasinoLamps::IdlePace);
    _hasWon = won;
    WorldText::Show(Format("{0} {1}", BetButton::NameOf(_spin.GetRouletteColorFromBall()), _spin.Pocket()),
                    0.18f, _wheel->Position() + Vec3::Up * 0.5f);
    Vec3 place = _effectsPos->Position();
    if (won) {
        OnWon(color);
        AudioManager::PlayClipAt("Confetti", place, false, AudioDistance::Medium, 1, 0.1f);
        AudioManager::PlayClipAt("Win", place, false, AudioDistance::Medium, 1, 0.1f);
        ParticleManager::Play(EnumName(static_cast<int>(color), EnumNames(color)) + "Confetti", place,
                              Vec3::Up);
    } else {
        AudioManager::PlayClipAt("Error", object.Position(), false, AudioDistance::Short, 0.5f, 0.1f);
        WorldText::Show(LocalizationManager::YouLostLocalized(), 0.2f, place + Vec3::Up * 0.2f);
    }
}
