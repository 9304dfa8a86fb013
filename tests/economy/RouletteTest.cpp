#include "core/Server.h"
#include "economy/VillageTest.h"
#include "economy/casino/CasinoManager.h"
#include "engine/math/Math.h"

TEST(RouletteSpin, KnowsItsPockets) {
    const std::pair<float, BetColor> cases[] = {{5, BetColor::Green}, {15, BetColor::Black},
                                                {140, BetColor::Red}, {359.9f, BetColor::Red},
                                                {-5, BetColor::Red},  {365, BetColor::Green}};
    for (auto [bearing, color] : cases)
        EXPECT_EQ(RouletteSpin::ColorOf(RouletteSpin::PocketAt(bearing)), color) << bearing;
}

TEST(RouletteSpin, IsFairAndAlwaysEnds) {
    static constexpr int Throws = 3700, Expected = Throws / RouletteSpin::Pockets;
    int hits[RouletteSpin::Pockets] = {};
    for (uint32_t seed = 0; seed < Throws; seed++) {
        RouletteSpin spin({seed, 0});
        EXPECT_LT(spin.AdvanceToResult(), 25);
        hits[spin.Pocket()]++;
    }
    float strayed = 0; // chi squared: over 68 in one of a thousand fair wheels
    for (int hit : hits) strayed += static_cast<float>((hit - Expected) * (hit - Expected)) / Expected;
    EXPECT_LT(strayed, 68);
}

TEST(RouletteSpin, RollsTheSameWayForEveryone) {
    RouletteSpin watched({7, 120}), missed({7, 120});
    for (double time = 0; time < 12; time += 0.017) watched.AdvanceTo(time);
    watched.AdvanceTo(12);
    missed.AdvanceTo(12);
    EXPECT_EQ(watched.Ball(), missed.Ball());
    EXPECT_EQ(watched.WheelYaw(), missed.WheelYaw());
}

struct RouletteTest : VillageTest {
    static const CasinoManager& Bank(GameWorld& world) {
        return *Find(world, "Roulette").Get<CasinoManager>();
    }

    Ref<Item> PutOnTable(const char* kind) {
        Vec3 place = Find(host, "Stakes").Position();
        Ref<Item> item = ItemManager::SpawnNewItem(GameInfo::GetSpawnable(kind), place, Quat());
        host.Run(1);
        return item;
    }
    static void Bet(GameWorld& world, uint8_t color) {
        world.Enter();
        Server::Instance->PlaceBet(color);
        world.Run(0.2f);
    }
};

TEST_F(RouletteTest, PaysForTheRightColorAndTakesAllForAWrongOne) {
    GoTo(guest, "Red");
    int wins = 0, losses = 0;
    while (wins == 0 || losses == 0) {
        ASSERT_LT(wins + losses, 20);
        Ref<Item> pearl = PutOnTable("pearl");
        int worth = pearl->TotalWorth();
        EXPECT_EQ(Bank(guest).TotalWorth(), worth);
        Bet(guest, static_cast<uint8_t>(BetColor::Red));
        ASSERT_TRUE(Bank(guest).IsBetting());

        // Nobody gets it back now, and what comes later doesn't count.
        Find(guest, "Roulette");
        Item* stake = Network::Find(pearl->NetId())->Get<Item>();
        Server::Instance->SetItemHolder(stake, &Me(guest), nullptr);
        Ref<Item> late = PutOnTable("goldcoin");
        int lateWorth = late->TotalWorth();
        EXPECT_FALSE(pearl->SyncedHolder());
        Bet(guest, static_cast<uint8_t>(BetColor::Black));

        ASSERT_TRUE(host.Until([&] { return !Bank(host).IsBetting(); }, 25));
        host.Run(0.5f);
        RouletteSpin spin(Bank(guest).Bet().start);
        spin.AdvanceToResult();
        bool won = spin.GetRouletteColorFromBall() == BetColor::Red;
        (won ? wins : losses)++;
        EXPECT_EQ(static_cast<bool>(pearl), won);
        EXPECT_EQ(late->TotalWorth(), lateWorth);
        EXPECT_EQ(Bank(guest).TotalWorth(), lateWorth + (won ? 2 * worth : 0));

        host.Enter();
        for (const Ref<Item>& item : {pearl, late})
            if (item) item->DestroyItem(DestroyReason::Default);
        host.Run(0.5f);
    }
}

TEST_F(RouletteTest, OnlyWhoStandsThereBetsWhatLiesThere) {
    GoTo(guest, "Red");
    Bet(guest, 0);
    EXPECT_FALSE(Bank(host).IsBetting()); // nothing
    PutOnTable("pearl");
    Bet(host, 0); // from the jetty
    EXPECT_FALSE(Bank(host).IsBetting());
    Bet(guest, 9);
    EXPECT_TRUE(Bank(host).IsBetting());
    EXPECT_EQ(Bank(host).Bet().color, BetColor::Green);
}
