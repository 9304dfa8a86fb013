#include "support/Fighter.h"
#include "GameFramework/Chance.h"
#include "core/GameInfo.h"
#include "creatures/Creature.h"
#include "engine/math/Math.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Time.h"
#include "player/Player.h"
#include "player/PlayerVitals.h"

static constexpr float ReactionSeconds = 0.1f;
static constexpr double ThinkSeconds = 0.25;
static constexpr Vec2 AimError{1.5f, 1.5f}; // degrees
static constexpr float GoodRange = 22;      // metres; from farther away most shots would miss
static constexpr float FavouriteDistance = 12, Berth = 5, FastAttack = 8;
static constexpr int HurtHealth = 50;

Fighter::Fighter(Creature& boss, bool moves) : _boss(&boss), _moves(moves) {}

bool Fighter::FindGround(Vec3 place, Hit& ground) {
    constexpr float Sky = 100;
    ground = Physics::Raycast({place.x, Sky, place.z}, -Vec3::Up, 2 * Sky, GameInfo::Instance->LevelLayer,
                              Triggers::Ignore);
    return ground && ground.point.y > 0.3f;
}

bool Fighter::IsHidden(Vec3 from, Vec3 to) {
    return !!Physics::Linecast(from, to, GameInfo::Instance->LevelLayer, Triggers::Ignore);
}

void Fighter::Act() {
    Vec3 eyes = PadPlayer::Self().Eyes().position, goal = _boss->Rig()->WorldCenterOfMass();
    _seen = Lerp(_seen == Vec3() ? goal : _seen, goal, Time::Delta() / ReactionSeconds);
    _hands.LookAt(_seen, AimError);
    if (_moves && Time::Now() > _thinksAt) Think(PadPlayer::Self());
    _hands.Play(_way, Distance(eyes, goal) < GoodRange && !IsHidden(eyes, goal));
}

void Fighter::Think(const Player& me) {
    _thinksAt = Time::Now() + ThinkSeconds;
    Vec3 toMe = (me.Position() - _boss->object.Position()).Normalized();
    bool isAttacked = Dot(_boss->Rig()->Velocity(), toMe) > FastAttack;
    bool wantsCover = PadPlayer::IsLoading() || isAttacked || me.Vitals()->Health() < HurtHealth;
    float best = -Physics::Unlimited;
    Vec3 old = _way;
    for (int turn = 0; turn < 360; turn += 30) {
        Vec3 way = Quat::AngleAxis(static_cast<float>(turn), Vec3::Up) * Vec3::Forward;
        for (float distance : {2.5f, 6.0f}) {
            float value = ValueOf(me.Position(), way * distance, wantsCover) + 2 * Dot(way, old);
            if (value <= best) continue;
            best = value;
            _way = way;
        }
    }
}

float Fighter::ValueOf(Vec3 from, Vec3 way, bool wantsCover) const {
    Vec3 place = from + way, boss = _boss->Rig()->WorldCenterOfMass();
    Hit ground;
    if (!FindGround(place, ground) || std::abs(ground.point.y - from.y) > way.Length()) return -100;
    if (IsHidden(from, place)) return -50;
    float value = Chance->Float01() - std::abs(Flat(boss - place).Length() - FavouriteDistance);
    if (wantsCover && IsHidden(boss, place)) value += 8;
    Vec3 charge = Flat(_boss->Rig()->Velocity());
    if (Dot(charge, from - boss) <= 0 || charge.Length() < 2) return value;
    // Sideways, out of the boss's way.
    Vec3 aside = ProjectOnPlane(Flat(place - boss), charge.Normalized());
    return value + 2 * std::min(aside.Length(), Berth);
}
