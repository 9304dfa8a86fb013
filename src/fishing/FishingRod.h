#pragma once
#include "engine/math/Curve.h"
#include "items/Tool.h"

class AudioSource;
class Bait;
class BaitInfo;
class FishingLine;
class RodModel;
class Template;

// Drawn back and let go it throws its bait; then it reels in, with whatever has bitten. The holder's peer moves bait and
// line and tells the others, who show both. What bites is for the host to say; Bait tells when it is time.
//
// Line goes out and comes in by steps. The kinds of rods differ in how it goes out.
class FishingRod : public Tool {
    COMPONENT(FishingRod, Tool)
public:
    static constexpr int LateOrder = 12; // it has been put before the eyes, and hands will follow it

    const Ref<::Bait>& Bait() const { return _bait; }
    static FishingRod* HeldBy(const Player& player); // if he has one in his hands
    // By its place in GameInfo::AllBaits; the rod's own in place of none.
    const BaitInfo* GetBait(uint8_t index) const;
    const BaitInfo* GetCurBait() const; // that its holder has selected
    Vec3 TipPosition() const;
    bool IsInHand() const;
    bool WasJustEquipped() const; // nothing that the bait does is worth telling yet

    // Lets go what hangs on the line. The holder's peer asks the host for it.
    void ReleaseItem(const Item* item);
    void ServerReleaseItem();

    // Of a catch that is thrown about on the line: see GameInfo.
    Vec2 MinMaxFishVelForDamage() const { return _minMaxFishVelForDamage; }
    float VelDamageMulti() const { return _velDamageMulti; }

    // Whether something bites, with bait that must be dragged, also while it rests.
    virtual bool CatchesAtRest() const { return false; }
    virtual bool CanStartPullBack() const { return true; }
    HeldUses Uses() const override;

    // From the holder's peer, by way of the host.
    ObserverCall<Vec3, int, float> ReceiveBaitPosAndLineLength{this, 3, &FishingRod::OnBaitPosAndLineLength};
    ObserverCall<float, bool> ReceiveRodPullBack{this, 4, &FishingRod::OnRodPullBack};

protected:
    void OnCreate() override;
    void OnStep() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroy() override;
    void OnServerStop() override;
    void OnPickUp() override;
    void OnDrop() override;
    void PrimaryInput(const InputContext&) override;
    void PrimaryInputCancel(const InputContext&) override { _isReelingIn = false; }
    void SecondaryInput(const InputContext&) override;
    void SecondaryInputCanceled(const InputContext&) override;

    // How long the line is after another step of its way out.
    virtual float PayOut(float length) const = 0;
    float BaitDistance() const; // from the tip
    bool IsReelingOut() const { return _isReelingOut; }
    float _lineThrowSpeed = 1; // metres of slack behind the bait

private:
    void Land(Item& released) const;
    void TickUpdate();
    void OnBaitPosAndLineLength(Vec3 baitPos, int curLineLengthMulti, float curBaitForce);
    void OnRodPullBack(float rodRot, bool isReelingOut);

    // ---- Casting
    void SetRodRot(float to);
    void LaunchCastBait(float power);
    // ---- Reeling
    void ResetBait();
    void HoldReel();
    int MostSteps() const;
    void DecreaseLineLength(int amount);
    void MoveLine();
    void RescueBait();
    // ---- Looks and sounds
    void ChangeBait();
    void FollowBait();
    void SoundReel();

    // ---- Template; metres and seconds
    Template* _baitTemplate = nullptr;
    BaitInfo* DefaultBait = nullptr; // while its holder has selected none
    float _minLineLength = 0.7f, _maxLineLength = 40;
    float _lineReelStepLength = 0.75f;
    float _lineReelDamping = 0.25f; // until the line has come in by a step
    float _holdReelSpeed = 5;       // steps a second
    float _reelMultiIncreaseSpeed = 0.35f, _reelMultiDecreaseSpeed = 0.5f; // by each quick tap, a second
    float _baitStuckTimeToTP = 0.6f;
    Curve _baitDragByLineLength = Curve::Linear(0, 8, 2, 0); // in air; it would swing for ever near the tip
    float _castingRodRotBackSpeed = 1.5f, _castingRodRotSpeed = 5; // of the whole way, a second
    float _releaseBaitRotPercent = 0.375f; // of how far it was drawn back: there the bait leaves it
    Curve _castingRotCurve = Curve::Linear(0, 0, 1, 1);
    float _castVol = 1, _reelVol = 0.5f;
    Vec2 _minMaxFishVelForDamage{4, 20};
    float _velDamageMulti = 0.5f;

    // ---- Parts
    Ref<::Bait> _bait;
    Ref<RodModel> _rod;
    Ref<FishingLine> _line;
    std::vector<Ref<AudioSource>> _reelSounds; // on the way in and out

    // ---- State
    double _timeOfEquip = 0;
    bool _isBaitLost = false;    // it appears before its holder
    int _curLineLengthMulti = 0; // steps that the line is out
    float _lineReelVelRef = 0;   // metres a second, less than 0 on its way in
    bool _isReelingIn = false, _isReelingOut = false;
    double _reelingUntil = 0;
    float _holdReelTimer = 0; // 0..1, of the next step
    float _curReelSpeedMulti = 1;
    float _longestLine = 0; // since the bait was thrown
    float _baitStuckTimer = 0;
    bool _isPullingBack = false;
    float _curRodRot = 0; // how far it is drawn back, 0..1
    bool _isRotGrowing = false;
    float _releasePoint = 0; // how far it was when it was let go, until the bait flies

    // ---- As the holder's peer has told
    Vec3 _receivedBaitPos;
    float _receivedBaitForce = 0;
    float _receivedRodRot = 0;
};

// For afar: its line runs freely until it is reeled in.
class FishingRodCast : public FishingRod {
    COMPONENT(FishingRodCast, FishingRod)
public:
    bool CatchesAtRest() const override { return true; }
    bool CanStartPullBack() const override { return !IsReelingOut(); }

private:
    float PayOut(float length) const override;
};

// For the shore: it lets the line down at its own pace.
class FishingRodCrab : public FishingRod {
    COMPONENT(FishingRodCrab, FishingRod)
private:
    float PayOut(float length) const override;

    float _reelOutSpeed = 3; // metres a second
};
