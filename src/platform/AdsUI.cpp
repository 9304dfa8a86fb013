#include "platform/AdsUI.h"
#include "GameFramework/UI/CommonTipsUI.h"
#include "creatures/bosses/BossManager.h"
#include "economy/MoneyManager.h"
#include "economy/SellBox.h"
#include "engine/scene/Time.h"
#include "engine/ui/Control.h"
#include "items/Item.h"
#include "platform/AdsManager.h"
#include "platform/AdsShopItem.h"
#include "platform/BuffInfoItem.h"
#include "player/Player.h"
#include "player/PlayerAimAssist.h"
#include "player/PlayerHolding.h"
#include "player/PlayerInventory.h"
#include "player/PlayerVitals.h"
#include "texts/LocalizationManager.h"

FIELDS(AdsUI, AddTimeButton_Normal, RecoverHpButton, QuickSaleButton, SlotUnlockButton, InvincibilityButton,
       SaleButton, _autoAimToggle, _buffInfoItems)

static constexpr float ShowNormalButtonSeconds = 10, AddBossTimeSeconds = 300;
static constexpr std::string_view BossTimeEvent = "boss_add_time_pop";
static constexpr float ShowRecoverHpPercent = 0.3f, QuickSaleBuffDuration = 300;
static constexpr double QuickSaleOfferSeconds = 60, QuickSaleCooldownSeconds = 600;

static bool HasBuff(PlayerBuffType type) { return PlayerBuffManager::Instance()->HasBuff(type); }

// ---- When each of them helps

static bool IsBossLeaving() {
    return BossManager::Boss && !BossManager::BossAddTimeUsed &&
           BossManager::GetBossRemainingSeconds() <= ShowNormalButtonSeconds;
}

static bool IsWeak(const Player& player) {
    return player.Vitals()->IsAlive() && player.Vitals()->HealthPercent() < ShowRecoverHpPercent;
}

static Item* ThingToSell(const Player& player) {
    Item* held = player.Holding()->HeldItem();
    return held && !held->IsStopping() && !SellBox::ObstacleTo(*held) ? held : nullptr;
}

static void SellHeldThing() {
    Item* held = *Player::LocalPlayer ? ThingToSell(**Player::LocalPlayer) : nullptr;
    if (!held || !HasBuff(PlayerBuffType::QuickSale)) return;
    MoneyManager::SellItem(*held);
    held->DestroyItem(DestroyReason::NPC);
}

// ---- The offers

static void Offer(const Ref<Button>& button, std::string_view eventName, void (*grant)()) {
    button->OnClicked.Add(&*button, [eventName, grant] { AdsManager::ShowAds(grant, eventName); });
}

static void KeepBoss() { BossManager::AddBossStayTime(AddBossTimeSeconds); }

// The fight stands still until there is an answer.
static void AskForBossTime() {
    Time::SetScale(0);
    CommonTipsUI::Show(
        LocalizationManager::Text("BossLeaves"), LocalizationManager::Text("BossLeavesQuestion"),
        [] {
            Time::SetScale(1);
            AdsManager::ShowAds(KeepBoss, BossTimeEvent);
        },
        [] {
            Time::SetScale(1);
            BossManager::RemoveBoss();
        });
}

void AdsUI::OnCreate() {
    Offer(AddTimeButton_Normal, BossTimeEvent, KeepBoss);
    Offer(RecoverHpButton, "player_hp_recover",
          [] { AdsShopItem::GrantReward(AdsShopRewardType::HealthRegen); });
    Offer(QuickSaleButton, "player_quick_sale", [] {
        PlayerBuffManager::Instance()->ApplyBuff(PlayerBuffType::QuickSale, QuickSaleBuffDuration, 0);
    });
    Offer(SlotUnlockButton, "player_slot_unlock", [] {
        if (Player* player = *Player::LocalPlayer) player->Inventory()->TryUnlockNextSlotFromAd();
    });
    Offer(InvincibilityButton, "player_invincibility",
          [] { AdsShopItem::GrantReward(AdsShopRewardType::Invincibility); });
    SaleButton->OnClicked.Add(this, &SellHeldThing);
    _autoAimToggle->SetOnSilently(PlayerAimAssist::IsEnabled());
    _autoAimToggle->OnChanged.Add(this, &PlayerAimAssist::SetEnabled);
}

void AdsUI::OnFrame() {
    for (const Ref<BuffInfoItem>& item : _buffInfoItems) item->Refresh();

    const Player* player = *Player::LocalPlayer;
    bool mayOffer = player && AdsFeatures::Enabled();
    bool mayQuickSell = mayOffer && HasBuff(PlayerBuffType::QuickSale);
    auto offer = [mayOffer](const Ref<Button>& button, bool helps) {
        button->object.SetActive(mayOffer && helps);
    };
    offer(AddTimeButton_Normal, IsBossLeaving());
    offer(RecoverHpButton, mayOffer && IsWeak(*player));
    offer(SlotUnlockButton, mayOffer && player->Inventory()->CanUnlockMoreSlots());
    offer(InvincibilityButton, !HasBuff(PlayerBuffType::Invincibility));
    offer(SaleButton, mayQuickSell && ThingToSell(*player));
    bool isWaiting = Time::Scale() == 0; // for another answer, or the end of an ad
    if (player && player->Vitals()->IsAlive() && !isWaiting && BossManager::IsHoldingBossClearForAddTimePop())
        AskForBossTime();
    UpdateQuickSaleOffer(mayOffer && !mayQuickSell && !player->Inventory()->CanStorePickup());
    offer(QuickSaleButton, _quickSaleOfferActive);
}

// Whoever has no room left hears of it for a while, and if that doesn't interest him, not again soon.
void AdsUI::UpdateQuickSaleOffer(bool mayOffer) {
    double now = Time::Real();
    if (_quickSaleOfferActive && mayOffer && now >= _quickSaleOfferExpireAt) {
        _quickSaleOfferActive = false;
        _quickSaleCooldownUntil = now + QuickSaleCooldownSeconds;
    }
    mayOffer = mayOffer && now >= _quickSaleCooldownUntil;
    if (mayOffer && !_quickSaleOfferActive) _quickSaleOfferExpireAt = now + QuickSaleOfferSeconds;
    _quickSaleOfferActive = mayOffer;
}
