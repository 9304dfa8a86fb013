/*
 * Checks that worlds and the player's profile survive restarts, crashes, damaged files and changes
 * of format. Most tests open a GameWorld on the fixture's folder, change something, then end that
 * game or edit its files, and look at what the next load makes of them. Worlds() is the usual way
 * from disk to memory: it reloads the list, from which SelectServer picks the save that Host then
 * plays. Tests with several players use one GameWorld for each, and the static managers show the
 * one that was called last.
 */
#include "appearance/LocalSkin.h"
#include "appearance/SkinManager.h"
#include "boat/Boat.h"
#include "boat/BoatManager.h"
#include "core/ConnectionManager.h"
#include "core/GameInfo.h"
#include "core/OfflineIdentity.h"
#include "core/OnlineIslandManager.h"
#include "core/PlayerManager.h"
#include "core/SaveManager.h"
#include "core/SaveSystem.h"
#include "core/ServerSettings.h"
#include "economy/MoneyManager.h"
#include "engine/core/Log.h"
#include "engine/input/WindowEvents.h"
#include "engine/net/Network.h"
#include "engine/scene/Scene.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Preferences.h"
#include "fishing/BaitInfo.h"
#include "items/Item.h"
#include "items/ItemManager.h"
#include "player/Player.h"
#include "player/PlayerInventory.h"
#include "player/PlayerVitals.h"
#include "quests/NPC.h"
#include "quests/NPCManager.h"
#include "support/GameWorld.h"
#include <csignal>
#include <gmock/gmock.h>
#include <sys/wait.h>

using testing::ElementsAre;
using testing::HasSubstr;

// The name is also the file name, and as it is not ASCII, each test with this world checks the
// encoding of paths too.
static const std::string world = "存档1", worldFile = "Saves/存档1.txt", profileFile = "Saves/local.txt";

// The text "none" is left wherever the read puts nothing into content, so a failed check shows it
// instead of an empty string.
static std::string Read(std::string_view file) {
    std::string content = "none";
    DataFolder::Read(file, content);
    return content;
}

// Reloads the saves from the data folder first, so the names tell what is stored, not what the
// game had in memory. Tests that write a file by hand need this call before they look at
// ServerSaves or select a world.
static std::vector<std::string> Worlds() {
    SaveManager::LoadAllServers();
    std::vector<std::string> names;
    for (const ServerSaveObject& save : *SaveManager::ServerSaves) names.push_back(save.Name);
    return names;
}

namespace {
// Starts of the game that share a data folder.
class SaveTest : public testing::Test {
protected:
    // Every test of a process uses the same path, and a process id can come back after a run that
    // was cut short, so the folder is cleared before a test as well as after it.
    SaveTest() { std::filesystem::remove_all(folder); }
    ~SaveTest() override { std::filesystem::remove_all(folder); }
    const std::string folder = testing::TempDir() + "save-test-" + std::to_string(getpid());

    // Begins a new world, which friends may join or not.
    static void HostWorld(GameWorld& game, bool isForFriends) {
        // Enter comes first because CreateServer works on the current game. A failed ASSERT in
        // here leaves only this helper, and the calling test goes on.
        game.Enter();
        ASSERT_TRUE(SaveManager::CreateServer(world, isForFriends, false, Difficulty::Default));
        game.Host();
        ASSERT_TRUE(game.Until(GameWorld::IsPlaying));
    }
};
} // namespace

TEST_F(SaveTest, AWorldGoesOnWhereItWasLeft) {
    {
        GameWorld game(folder);
        ASSERT_TRUE(SaveManager::CreateServer(world, true, false, Difficulty::Default));
        // Creating a world writes its file at once, before anybody hosts it. Here are the values
        // that the later checks start from: 2 money, island 2 and difficulty 1, which is Default.
        EXPECT_THAT(Read(worldFile),
                    testing::AllOf(HasSubstr("\"Money\":2,"), HasSubstr("\"MaxIsland\":2,"),
                                   HasSubstr("\"Difficulty\":1,"), HasSubstr("\"Players\":[]")));
        SaveManager::OnServerLoaded();
        // Other modes switch this object off and on, too.
        for (bool isHere : {false, true}) Scenes::FindObject("Saves")->SetActive(isHere);
        game.Host();
        ASSERT_TRUE(game.Until(GameWorld::IsPlaying));
        ServerSettings::Instance->SetDifficulty(Difficulty::Hard);
        ServerSettings::Instance->ToggleFriendlyFire(false);
        OnlineIslandManager::Instance->UnlockIsland(4);
        Player::LocalPlayer->SetFinishedTutorial();
        // Five minutes of play, in seconds. They give the automatic save time to happen and are
        // the 300 that the playtime is compared with after the restart.
        game.Run(60 * 5);
        EXPECT_THAT(Read(worldFile), HasSubstr("\"Difficulty\":2,")) << "it saves by itself";
        Player::LocalPlayer->Vitals()->TakeDamage(78, {}, true); // 97, as the world is hard
        game.Leave();
    }
    GameWorld game(folder);
    EXPECT_THAT(Worlds(), ElementsAre(world));
    // An unknown name leaves no save selected, rather than the first or the last one.
    SaveManager::SelectServer("another");
    EXPECT_FALSE(SaveManager::CurServerSave);
    SaveManager::SelectServer(world);
    SaveManager::OnServerLoaded();
    EXPECT_NEAR(SaveManager::GetTotalPlaytime(), 300, 2);
    EXPECT_EQ(SaveManager::CurServerSave->Money, 2);
    game.Host();
    ASSERT_TRUE(game.Until(GameWorld::IsPlaying));
    EXPECT_EQ(ServerSettings::Difficulty, Difficulty::Hard);
    EXPECT_FALSE(ServerSettings::UseFriendlyFire());
    EXPECT_EQ(OnlineIslandManager::MaxIslandUnlocked(), 4);
    EXPECT_TRUE(Player::LocalPlayer->HasFinishedTutorial());
    // If the player began with 100 health, the hit of 97 left 3, so coming back to the world
    // raises it to 10.
    EXPECT_EQ(Player::LocalPlayer->Vitals()->Health(), 10);

    game.Leave();
    // A world is listed even if only its backup is left, as DamagedFilesCostTheNewestSaveOnly
    // shows, so an empty list means that the backup is gone as well.
    SaveManager::DeleteServer();
    EXPECT_THAT(Worlds(), ElementsAre());
}

TEST_F(SaveTest, NothingIsLostInTheBackground) {
    GameWorld game(folder);
    HostWorld(game, false);
    MoneyManager::AddMoney(40, nullptr);
    SaveManager::UnlockSkin(7, 3);
    Preferences::SetInt("volume", 7);
    // Nothing has been saved by hand, and the files are read right after this call without running
    // the game. The pause itself therefore has to store all three: the preferences, the world with
    // 2 + 40 = 42 money, and the profile.
    WindowEvents::OnPause(true);
    EXPECT_THAT(Read("preferences.json"), HasSubstr("volume"));
    EXPECT_THAT(Read(worldFile), HasSubstr("\"Money\":42,"));
    EXPECT_THAT(Read(profileFile), HasSubstr("SkinsUnlocked\":[3]"));
}

TEST_F(SaveTest, TheHostKeepsItsBelongings) {
    GameWorld host, guest;
    host.Enter();
    SaveManager::CreateServer(world, true, false, Difficulty::Default);
    uint64_t hostId = OfflineIdentity::UserId();
    // The host gets its worms before it plays, so that a guest with the same id would have
    // something to take over or overwrite.
    SaveManager::CurServerSave->PlayerRecord(hostId).OwnedBaits["Worm"] = 7;
    host.Host();
    ASSERT_TRUE(host.Until(GameWorld::IsPlaying));

    guest.Enter();
    uint64_t guestId = OfflineIdentity::UserId();
    EXPECT_NE(guestId, hostId);
    // Two players have the same id, because one has a copy of the other's data folder.
    for (uint64_t told : {guestId, hostId, hostId}) {
        guest.Enter();
        Preferences::SetString("Offline.UserId", std::to_string(told));
        guest.Join();
        ASSERT_TRUE(guest.Until(GameWorld::IsPlaying));
        // The host's id is taken while the host plays, so the guest gets the next number. The
        // third round has to give the same number again instead of counting on.
        EXPECT_EQ(Player::LocalPlayer->SteamID(), told == hostId ? hostId + 1 : guestId);
        host.Enter();
        EXPECT_EQ(Player::LocalPlayer->SteamID(), hostId);
        // A guest who has gained nothing leaves no record, so the host's side gives it a bait to
        // make the count of records below meaningful.
        PlayerManager::OtherPlayers->front()->Inventory()->ServerBoughtBait(2);
        guest.Leave();
        // The host has to see the guest leave before the next round, or the old connection would
        // still hold the id.
        ASSERT_TRUE(host.Until([] { return PlayerManager::Players->size() == 1; }));
    }
    // One record each for the host, the guest's own id and hostId + 1, which two rounds share.
    EXPECT_EQ(SaveManager::CurServerSave->Players.size(), 3u);
    EXPECT_EQ(SaveManager::GetSavedPlayer(hostId)->OwnedBaits.at("Worm"), 7);
    EXPECT_EQ(SaveManager::GetSavedPlayer(guestId)->OwnedBaits.at("Worm"), 0);
}

TEST_F(SaveTest, NobodyGetsTheThingsOfAnAbsentGuest) {
    GameWorld host, friendly, thief;
    host.Enter();
    SaveManager::CreateServer(world, true, false, Difficulty::Default);
    // A world from before players had a secret.
    SaveManager::CurServerSave->PlayerRecord(42).OwnedBaits["Worm"] = 7;
    host.Host();
    ASSERT_TRUE(host.Until(GameWorld::IsPlaying));
    // The first to come with id 42 takes over the record that has no secret yet. After that the id
    // belongs to this secret: the thief has another one and becomes 43, even though the owner is
    // away, and the owner gets 42 again.
    for (GameWorld* guest : {&friendly, &thief, &friendly}) {
        guest->Enter();
        Preferences::SetString("Offline.UserId", "42");
        guest->Join();
        ASSERT_TRUE(guest->Until(GameWorld::IsPlaying));
        EXPECT_EQ(Player::LocalPlayer->SteamID(), guest == &thief ? 43 : 42);
        guest->Leave();
        ASSERT_TRUE(host.Until([] { return PlayerManager::Players->size() == 1; }));
    }
    EXPECT_EQ(SaveManager::GetSavedPlayer(42)->OwnedBaits.at("Worm"), 7);
}

// The host notices a crash late. Until then the player's old connection looks as if the player were still there.
TEST_F(SaveTest, WhoseGameCrashedComesBackAtOnceWithEverything) {
    GameWorld host;
    HostWorld(host, true);
    GameWorld crashed(folder + "/before");
    crashed.Join();
    ASSERT_TRUE(crashed.Until(GameWorld::IsPlaying));
    uint64_t id = Player::LocalPlayer->SteamID();
    // The copy needs everything on disk, as it stands for the same player after the restart, with
    // the same id and secret. The first game is never told to leave, so the host keeps its
    // connection.
    DataFolder::Flush();
    std::filesystem::copy(folder + "/before", folder + "/after", std::filesystem::copy_options::recursive);
    host.Enter();
    Player* old = PlayerManager::GetPlayer(id);
    // The bottle is given on the host's side after the copy was made, so the player's own files
    // cannot know of it. It can come back only from what the host holds for the old connection.
    ItemManager::SpawnNewItem(GameInfo::GetSpawnable("bottle"), old->Position(), Quat(), old);

    GameWorld again(folder + "/after");
    again.Join();
    EXPECT_TRUE(
        again.Until([] { return GameWorld::IsPlaying() && Player::LocalPlayer->Inventory()->GetItem(0); }));
    EXPECT_EQ(Player::LocalPlayer->SteamID(), id);
    // The host and the player who returned. The old body must be gone, not stand beside the new
    // one.
    EXPECT_EQ(PlayerManager::Players->size(), 2u);
}

TEST_F(SaveTest, WhoPassesByLeavesNoRecord) {
    GameWorld host, guest;
    HostWorld(host, true);
    for (bool hasGained : {false, true}) {
        guest.Join();
        ASSERT_TRUE(guest.Until(GameWorld::IsPlaying));
        Player::LocalPlayer->SetFinishedTutorial(); // the lessons alone are no reason
        // Gives the finished tutorial time to reach the host, so that the missing record is not
        // just due to a message that came too late.
        guest.Run(0.1f);
        host.Enter();
        if (hasGained) PlayerManager::OtherPlayers->front()->Inventory()->ServerBoughtBait(1);
        guest.Leave();
        ASSERT_TRUE(host.Until([] { return PlayerManager::Players->size() == 1; }));
        // The host's own record is the 1. A single bait in the second round is enough to add the
        // guest's.
        EXPECT_EQ(SaveManager::CurServerSave->Players.size(), hasGained ? 2u : 1u);
    }
}

TEST_F(SaveTest, WorldsForOnePlayerLetNobodyIn) {
    GameWorld host, guest;
    HostWorld(host, false);
    guest.Enter();
    bool isRefused = false;
    // The listener is added before Join, so that a quick refusal is not missed.
    ConnectionManager::OnConnectionLost->Add(&**ConnectionManager::Instance, [&] { isRefused = true; });
    guest.Join();
    EXPECT_TRUE(guest.Until([&] { return isRefused; }));
    EXPECT_EQ(Network::LastFarewell(), Farewell::NoGuests);
}

// A list in the file, whose order never changes.
TEST_F(SaveTest, EveryBaitHasItsPlaceInTheFile) {
    GameWorld game(folder);
    ServerSaveObject save;
    // Each bait with a price gets a 1, and Carrot then a 7 to mark its place. It has to be the
    // eighth of eleven numbers: if a bait were put in before it or moved, the text below would no
    // longer match, and stored files would give players the wrong baits.
    for (const BaitInfo* bait : GameInfo::AllBaits())
        if (bait->Cost() > 0) save.PlayerRecord(1).OwnedBaits[std::string(bait->Name())] = 1;
    save.Players.front().OwnedBaits["Carrot"] = 7;
    DataFolder::Write(worldFile, WriteJson(save));
    EXPECT_THAT(Read(worldFile), HasSubstr("\"OwnedBaits\":[1,1,1,1,1,1,1,7,1,1,1]"));
    ASSERT_THAT(Worlds(), ElementsAre(world));
    // Reading turns the places back into names, so the way there and back must give the same map.
    EXPECT_EQ(SaveManager::ServerSaves->front().Players.front().OwnedBaits, save.Players.front().OwnedBaits);
}

// Puts the older text in place of the first match only. The search has to succeed, because a case
// whose text is no longer written would otherwise test nothing.
static void Replace(const std::string& file, const std::string& now, const std::string& before) {
    std::string content = Read(file);
    size_t place = content.find(now);
    ASSERT_NE(place, content.npos) << now << " in " << content;
    DataFolder::Write(file, content.replace(place, now.size(), before));
}

// Saves count by places in lists of the data. Each case is how a file looks that was stored before something new was put
// at the front of such a list.
TEST_F(SaveTest, NothingIsLostWhenTheGameGetsMoreOfAKind) {
    // In each case, now is what the game writes today and before is the older text. With one new
    // hat at the front, hat 3 of today was hat 2, so its true stood one place earlier in SeenHats.
    // Loading has to find the thing that was meant, not the one now at that number.
    const struct {
        std::string file, now, before;
    } cases[] = {
        {worldFile, R"("Sight":2)", R"("Sight":1)"},
        {worldFile, R"("BarrelAttachment":2)", R"("BarrelAttachment":1)"},
        {worldFile, R"("SkinIndex":3)", R"("SkinIndex":2)"},
        {worldFile, R"("BoatSkin":2)", R"("BoatSkin":1)"},
        // Only the numbers of these are old enough to have no name.
        {worldFile, R"("Index":0)", R"("Index":1)"},
        {worldFile, R"("Quest":"Quests/Spidercrab Shell")", R"("Quest":"")"},
        {profileFile, R"("LocalHatIndex":5)", R"("LocalHatIndex":4)"},
        {profileFile, R"("SeenHats":[true,false,false,true)", R"("SeenHats":[true,false,true,false)"},
        {profileFile, R"("UnlockedBoatSkins":[2])", R"("UnlockedBoatSkins":[1])"}};
    static constexpr uint8_t Keeper = 3;
    // Characters may appear later than the player, and the test uses the keeper right away, so the
    // wait covers both.
    auto start = [](GameWorld& game) {
        game.Host();
        ASSERT_TRUE(game.Until([] { return GameWorld::IsPlaying() && NPCManager::IDToNpc(Keeper); }));
    };
    {
        GameWorld game(folder);
        ASSERT_TRUE(SaveManager::CreateServer(world, false, false, Difficulty::Default));
        start(game);
        // The numbers of this rifle, and of the boat, hat and skins below, are chosen to give just
        // the texts that the cases look for.
        SavedItem rifle{.Exists = true, .ItemID = GameInfo::GetSpawnable("rifle")->ID(), .SkinIndex = 3};
        rifle.Sight = rifle.BarrelAttachment = 2;
        ItemManager::SpawnSavedItem(rifle, {}, Quat(), *Player::LocalPlayer);
        BoatManager::Boat->ServerSetSkin(2);
        NPCManager::IDToNpc(Keeper)->CompleteQuestForGm(1);
        (*LocalSkin::Look)[ColoringPart::Hat].index = 5;
        SkinManager::OnNewOutfitSelected(ColoringPart::Hat, 3);
        SaveManager::UnlockSkin(SaveManager::BoatAsItem, 2);
        game.Run(0.5f);
        SaveManager::SaveLocal();
        game.Leave();
        // The files are changed after Leave, since leaving saves the world and would write over
        // the changes. All cases go into the two files together, so a single restart tests them
        // all.
        for (const auto& [file, now, before] : cases) Replace(file, now, before);
    }
    GameWorld game(folder);
    ASSERT_THAT(Worlds(), ElementsAre(world));
    SaveManager::SelectServer(world);
    start(game);
    game.Run(0.5f);
    SavedItem rifle = Item::ItemToSavedItem(0, Player::LocalPlayer->Inventory()->GetItem(0));
    EXPECT_EQ(rifle.Sight, 2);
    EXPECT_EQ(rifle.BarrelAttachment, 2);
    EXPECT_EQ(rifle.SkinIndex, 3);
    EXPECT_EQ(BoatManager::Boat->CurSkin(), 2);
    const NPC* keeper = NPCManager::IDToNpc(Keeper);
    EXPECT_EQ(NPCManager::GetShowingQuest(*keeper), keeper->Quest(1));
    EXPECT_EQ((*LocalSkin::Look)[ColoringPart::Hat].index, 5);
    // Skin 0 is in the list without having been unlocked. The 2 was stored as 1 and has been moved
    // on by one.
    EXPECT_THAT(SaveManager::GetUnlockedItemSkins(SaveManager::BoatAsItem), ElementsAre(0, 2));
    SaveManager::SaveLocal();
    // A new save uses today's places again, so the shift is not applied a second time at the next
    // start.
    EXPECT_THAT(Read(profileFile), HasSubstr(R"("SeenHats":[true,false,false,true)"));
}

TEST_F(SaveTest, ReadsBaitsOfOlderFiles) {
    GameWorld game(folder);
    // Older files name each bait, where newer ones have a list of numbers. There is no name of the
    // world in here either, so it comes from the file name.
    DataFolder::Write(worldFile,
                      R"({"Players": [{"SteamID": 1, "OwnedBaits": {"Worm": 2, "Empty Beer Can": 1}}]})");
    ASSERT_THAT(Worlds(), ElementsAre(world));
    const SavedBaits& baits = SaveManager::ServerSaves->front().Players.front().OwnedBaits;
    EXPECT_EQ(baits.at("Worm"), 2);
    EXPECT_EQ(baits.at("Empty Beer Can"), 1);
}

TEST_F(SaveTest, OnlyTheLowestByteOfTheDifficultyCounts) {
    GameWorld game(folder);
    DataFolder::Write(worldFile, R"({"Difficulty": 258})");
    ASSERT_THAT(Worlds(), ElementsAre(world));
    // 258 is 256 + 2, and the lowest byte, 2, is Hard.
    EXPECT_EQ(SaveManager::ServerSaves->front().Difficulty, Difficulty::Hard);
}

TEST_F(SaveTest, AWorldThatIsOnNoIslandCanBePlayed) {
    GameWorld game(folder);
    // The file has this one value only, so everything else must get a usable default before the
    // world can start.
    DataFolder::Write(worldFile, R"({"SpawnedIsland": 255})");
    ASSERT_THAT(Worlds(), ElementsAre(world));
    SaveManager::SelectServer(world);
    game.Host();
    EXPECT_TRUE(game.Until(GameWorld::IsPlaying));
}

TEST_F(SaveTest, DamagedFilesCostTheNewestSaveOnly) {
    {
        GameWorld game(folder);
        SaveManager::UnlockSkin(7, 3);
        SaveManager::CreateServer(world, false, false, Difficulty::Hard);
        SaveManager::CreateServer("another", false, false, Difficulty::Easy);
        SaveManager::SaveLocal();
        // The first versions have to be on disk before the second ones are made, because they are
        // to become the backups. Creating a world under a name that exists writes over it.
        DataFolder::Flush();
        SaveManager::CreateServer(world, false, false, Difficulty::Default);
        SaveManager::SaveLocal();
        DataFolder::Flush();
        DataFolder::Write(profileFile, " \n");
        DataFolder::Write(worldFile, R"({"Name": "存档1", "Money)");
        // The name within the file points out of the folder. It must not be used: the world is
        // listed as "copy", after its file.
        DataFolder::Write("Saves/copy.txt", R"({"Name": "../../local", "Money": 5, "Difficulty": 258})");
        DataFolder::Write("Saves/blank.txt", "");
        // The world's own file is missing, only its backup is there.
        DataFolder::Move("Saves/another.txt", "Saves/another.txt.backup");
        DataFolder::Write("Saves/arena.txt", R"({"Mode": "duror_ozudi"})");
    }
    // The capture starts before the game, as the profile is loaded and recovered while the game
    // starts.
    LogCapture log;
    GameWorld game(folder);
    EXPECT_THAT(log.Text(),
                HasSubstr("local.txt could not be loaded. Attempting to recover the local save backup."));
    EXPECT_TRUE(SaveManager::HasSkin(7));
    // The recovered profile is also written back to the main file, not just held in memory.
    EXPECT_THAT(Read(profileFile), HasSubstr("SkinsUnlocked\":[3]"));

    // The cut-off world and the one without its main file come from their backups. The blank file,
    // which has none, and the file with the Mode are not listed.
    EXPECT_THAT(Worlds(), ElementsAre("another", "copy", world));
    SaveManager::SelectServer(world);
    // Hard is from the first version; Default was in the newest one, which is the only loss.
    EXPECT_EQ(SaveManager::CurServerSave->Difficulty, Difficulty::Hard);
    EXPECT_FALSE(DataFolder::Exists("Saves/blank.txt"));
}

TEST_F(SaveTest, AnnouncesWhatIsStoredAndTellsNowAndThenWhatIsNot) {
    GameWorld game(folder);
    HostWorld(game, false);
    std::string told;
    Object* listener = Scenes::FindObject("Saves");
    // Looks into the file at the moment of the announcement. An announcement made before the new
    // content is there would add "early" instead of "saved".
    SaveManager::OnServerSaved->Add(listener, [&](const ServerSaveObject& save) {
        told += Read("Saves/" + save.Name + ".txt").find("\"Money\":42") == std::string::npos ? "early "
                                                                                              : "saved ";
    });
    SaveSystem::OnRefused->Add(listener, [&] { told += "refused "; });
    MoneyManager::AddMoney(40, nullptr);
    SaveManager::SaveServer(false);
    DataFolder::Flush();
    EXPECT_EQ(told, "saved ");

    LogCapture log;
    // With a plain file where the folder should be, no save can be written, while the real files
    // wait unharmed under another name.
    std::filesystem::rename(folder + "/Saves", folder + "/Kept");
    std::ofstream(folder + "/Saves") << "in the way";
    for (bool autoSave : {true, true, false, true}) { // the third save is the one that the player waits for
        SaveManager::SaveServer(autoSave);
        SaveManager::SaveLocal();
        DataFolder::Flush();
    }
    // Four saves fail but only two are told: the first one, and the third because the player waits
    // for it. The automatic ones after each stay silent.
    EXPECT_EQ(told, "saved refused refused ");
    EXPECT_TRUE(log.Contains("Could not safely write local save: "));
    // Automatic saves go on failing meanwhile. The next notice must not come within these 170
    // seconds but has to come within the 40 after them, so a lasting failure is told again without
    // being told each time.
    game.Run(170);
    DataFolder::Flush();
    EXPECT_EQ(told, "saved refused refused ");
    game.Run(40);
    DataFolder::Flush();
    EXPECT_EQ(told, "saved refused refused refused ");
    // Blank content is turned down for what it is, with a message of its own, before the blocked
    // folder matters.
    SaveSystem::SaveLocal(" ");
    EXPECT_TRUE(log.Contains("Local save was not written because it is invalid: The file is empty."));
    // The player waits for the save on leaving, too.
    game.Leave();
    DataFolder::Flush();
    EXPECT_EQ(told, "saved refused refused refused refused ");
    // The plain file has to go first, as a folder cannot be renamed onto it.
    std::filesystem::remove(folder + "/Saves");
    std::filesystem::rename(folder + "/Kept", folder + "/Saves");
    // The refused save was kept even though the world has been left, and can be stored as soon as
    // the folder is back.
    SaveSystem::StoreRefusedSave();
    DataFolder::Flush();
    EXPECT_EQ(told, "saved refused refused refused refused saved ");
}

TEST_F(SaveTest, RefusesNamesThatCannotBeFiles) {
    GameWorld game(folder);
    // The second name is a single wide space, which counts as blank. "Local" would share its file
    // with the profile, local.txt, where case makes no difference. The others hold a path or a
    // line break.
    for (const char* name : {"", "　", "Local", "a/b", "../x", "a\nb"})
        EXPECT_FALSE(SaveManager::CreateServer(name, false, false, Difficulty::Default)) << name;
    EXPECT_FALSE(SaveManager::CurServerSave);
    EXPECT_THAT(Worlds(), ElementsAre());
}

// Another process saves without a pause and reports each stored save, until it is killed at a random moment.
TEST_F(SaveTest, SurvivesBeingKilled) {
    // Every life goes on with the files that the killed one before it left behind. The child has
    // the folder's path from its parent, so its own process id does not change it.
    for (int life = 0; life < 6; life++) {
        int told[2];
        ASSERT_EQ(pipe(told), 0);
        pid_t child = fork();
        if (child == 0) {
            GameWorld game(folder);
            if (Worlds().empty()) SaveManager::CreateServer(world, false, false, Difficulty::Default);
            SaveManager::SelectServer(world);
            game.Host();
            game.Until(GameWorld::IsPlaying);
            // The reference makes each step change the save itself, so every stored file has a
            // higher number than the one before.
            for (int& money = SaveManager::CurServerSave->Money;; money++) {
                SaveManager::SaveServer(true);
                // The number is reported only once its save is on disk. The other way round, the
                // parent could expect money that was never stored.
                DataFolder::Flush();
                if (write(told[1], &money, sizeof money) < 0) _exit(1);
            }
        }
        // As long as the parent held this end open, the last read loop would wait forever instead
        // of seeing the end of the pipe.
        close(told[1]);
        int stored = 0;
        // Five reports show that the child is in the midst of saving. If it dies early, read
        // returns 0 and the test stops here.
        for (int saves = 0; saves < 5; saves++) ASSERT_GT(read(told[0], &stored, sizeof stored), 0);
        // From 0 to 685 microseconds, so that the kill falls on different steps of a save.
        usleep(static_cast<useconds_t>(life * 137));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        // Empties the pipe, so that stored ends up as the last number reported before the kill.
        while (read(told[0], &stored, sizeof stored) > 0) {
        }
        close(told[0]);

        GameWorld game(folder);
        LogCapture log;
        ASSERT_THAT(Worlds(), ElementsAre(world));
        // The child may have stored one more save than it had time to report, so more is fine and
        // less is a loss.
        EXPECT_GE(SaveManager::ServerSaves->front().Money, stored);
        // Nothing in the log means that the main file was whole and no backup was needed.
        EXPECT_EQ(log.Text(), "");
    }
}

TEST_F(SaveTest, RemembersSkins) {
    GameWorld game(folder);
    // The skins come out of order and one comes twice, yet stepping through them has to be in
    // order and without a repeat.
    for (uint8_t skin : std::initializer_list<uint8_t>{3, 1, 3}) SaveManager::UnlockSkin(255, skin);
    struct {
        uint8_t present;
        bool right;
        // With 0, 1 and 3 owned, right of 3 wraps to 0 and left of 0 wraps to 3. Skin 2 is not
        // owned, but right of it is still 3.
        uint8_t next;
    } steps[] = {{0, true, 1}, {3, true, 0}, {0, false, 3}, {1, false, 0}, {2, true, 3}};
    for (auto [present, right, next] : steps)
        EXPECT_EQ(SaveManager::GetSkin(255, present, right), next) << int(present) << right;

    for (uint8_t skin : std::initializer_list<uint8_t>{0, 2}) SaveManager::UnlockLotterySkin(7, skin);
    EXPECT_THAT(SaveManager::GetUnlockedItemSkins(7), ElementsAre(0, 2));
    // An item for which nothing was won still has its first skin, 0.
    EXPECT_THAT(SaveManager::GetLotteryUnlockedItemSkins(8), ElementsAre(0));
}

TEST_F(SaveTest, RemembersCreatures) {
    {
        GameWorld game(folder);
        // The first game only opens the folder for this write. The second one is needed because
        // the profile is read as a game starts.
        DataFolder::Write(profileFile,
                          R"({"CreaturesToList": [{"ID": 4, "BeenCaught": true, "CaughtShiny": true},
                                                            {"ID": 5, "BeenKilled": true}], "SavedLanguage": 0})");
    }
    GameWorld game(folder);
    EXPECT_THAT(Read(profileFile), HasSubstr("\"SavedLanguage\":2"));
    // The file says only that creature 4 was caught, and this counts as killed too.
    EXPECT_TRUE(SaveManager::HasKilledCreature(4, true));
    EXPECT_FALSE(SaveManager::IsNewFish(5, true, false));
    // Asking also records the answer, so the same question gives true once and then false. The
    // order of these calls therefore matters: the last one repeats the first about creature 5 and
    // gets another answer, because of those in between.
    EXPECT_TRUE(SaveManager::IsNewFish(5, true, true));
    EXPECT_FALSE(SaveManager::IsNewFish(5, true, true));
    EXPECT_FALSE(SaveManager::IsNewFish(5, false, false));
    EXPECT_TRUE(SaveManager::IsNewFish(5, true, false));
}
