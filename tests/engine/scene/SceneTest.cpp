/*
 * Checks the life of objects and components: the order of hooks, destruction, routines, tweens,
 * poses, templates and scenes. Teller and its kin write each call into the shared list events,
 * which Story hands over and empties, so every check sees only what happened since the last one.
 * Time passes only through Frame, in steps of 0.02 seconds. TemplateTest adds a folder of its own,
 * into which tests write object and scene files before they load them.
 */
#include "engine/scene/Scene.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/scene/Component.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Methods.h"
#include "engine/scene/Template.h"
#include "engine/scene/Time.h"
#include "engine/scene/Tween.h"
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;

static std::vector<std::string> events; // all calls in their order

static void Tell(const Component& who, std::string_view what) {
    events.push_back(who.object.Name() + " " + std::string(what));
}

namespace {
// Tells of its hooks in events. The functions are empty unless a test sets them, and run after the
// event is noted. OnFrame tells nothing itself, so frames don't fill the list.
class Teller : public Component {
    COMPONENT(Teller, Component)
public:
    int _number = 1;
    Ref<Teller> _friend;
    std::function<void()> onEnable, onFrame, onDisable;

protected:
    void OnCreate() override { Tell(*this, "create"); }
    void OnEnable() override {
        Tell(*this, "enable");
        if (onEnable) onEnable();
    }
    void OnStart() override { Tell(*this, "start"); }
    void OnFrame() override {
        if (onFrame) onFrame();
    }
    void OnDisable() override {
        Tell(*this, "disable");
        if (onDisable) onDisable();
    }
    void OnDestroy() override { Tell(*this, "destroy"); }
};
class Late : public Teller {
    COMPONENT(Late, Teller)
public:
    static constexpr int LateOrder = 10;

protected:
    void OnLateFrame() override { Tell(*this, "late"); }
};
class Napper : public Component {
    COMPONENT(Napper, Component)
public:
    Routine Nap(float seconds) {
        events.push_back("lies down");
        co_await Seconds{seconds};
        events.push_back("wakes");
    }
    Routine Day() {
        // Runs Nap as part of this routine. Even a nap of 0 seconds waits: after the call of Day
        // only "lies down" has been told.
        co_await Nap(0);
        co_await NextStep{};
        events.push_back("steps");
        co_await Until([this] { return isDark; });
        object.SetActive(false); // ends this routine too
        // Still told, as a routine runs on until its next co_await; only there does the end take
        // hold.
        events.push_back("last words");
        co_await NextFrame{};
        events.push_back("never");
    }
    // Waits first, so that the exception comes out of the frame loop and not out of the call.
    Routine Stumble() {
        co_await NextFrame{};
        throw std::runtime_error("a root");
    }
    bool isDark = false;
};

class Presser : public Component {
    COMPONENT(Presser, Component)
public:
    // Filled from data files, through the FIELDS line below.
    std::vector<MethodCall> _calls;
    int pressed = 0;
    void Press(int times) { pressed += times; }
    // Takes its two arguments from a list in the data. Any other word than "slowly" adds nothing.
    void PressSlowly(int times, std::string_view how) { pressed += how == "slowly" ? 10 * times : 0; }
    void Explode() { FAIL(); }
};

struct SceneTest : testing::Test {
    World world;
    // events outlives the World of each test, so what an earlier test left must go.
    SceneTest() { events.clear(); }
    static void Frame(int count = 1) {
        for (int i = 0; i < count; i++) FrameLoop::Run(0.02f);
    }
    static std::vector<std::string> Story() { return std::exchange(events, {}); }
};
} // namespace

// Lists by name what data files may set and call. Explode is missing from METHODS, which
// DataFilesCallOnlyListedMethods relies on.
FIELDS(Teller, _number, _friend)
FIELDS(Late)
FIELDS(Napper)
FIELDS(Presser, _calls)
METHODS(Presser, Press, PressSlowly)

TEST_F(SceneTest, HooksRunParentsFirstAndOnceInTheirPlaces) {
    Object* parent = Object::Create("parent");
    parent->SetActive(false);
    parent->Add<Late>();
    Object::Create("child", parent)->Add<Teller>();
    Frame();
    // Components in an inactive object aren't even created as far as their hooks go; all of that
    // waits for SetActive(true).
    EXPECT_THAT(Story(), ElementsAre());
    parent->SetActive(true);
    EXPECT_THAT(Story(), ElementsAre("parent create", "parent enable", "child create", "child enable"));
    Frame();
    EXPECT_THAT(Story(), ElementsAre("parent start", "child start", "parent late"));
    Destroy(parent);
    // Destroy only marks the object. It still gets its late call in the next frame and is taken
    // down at the end of it.
    EXPECT_THAT(Story(), ElementsAre());
    Frame();
    // Disabling goes from the children up, destroying from the parent down.
    EXPECT_THAT(Story(), ElementsAre("parent late", "child disable", "parent disable", "parent destroy",
                                     "child destroy"));
}

TEST_F(SceneTest, AChildThatLeavesItsParentHoldsUpNoOther) {
    for (bool active : {false, true}) {
        Object* parent = Object::Create("parent");
        parent->SetActive(!active);
        auto* leaver = Object::Create("leaver", parent)->Add<Teller>();
        auto* other = Object::Create("other", parent)->Add<Teller>();
        // Set after Add, so in the round that starts active the first enabling passes without it.
        // The hook then changes the parent's list of children while SetActive is going through it,
        // and other must still get its turn.
        leaver->onEnable = leaver->onDisable = [leaver] { leaver->object.SetParent(nullptr); };
        parent->SetActive(active);
        EXPECT_EQ(other->IsRunning(), active);
    }
}

TEST_F(SceneTest, ReferencesDieTogetherAtTheEndOfTheFrame) {
    Ref<Object> object = Object::Create("a");
    Ref<Teller> part = Object::Create("b", object)->Add<Teller>();
    Destroy(object);
    // Both can still be reached until the frame ends, and the mark also holds for components of
    // children.
    EXPECT_TRUE(part && part->IsDestroying());
    Frame();
    EXPECT_FALSE(object || part);
}

TEST_F(SceneTest, AFailingHookEndsAlone) {
    LogCapture log;
    int calls = 0;
    for (const char* name : {"a", "b", "c"}) {
        auto* teller = Object::Create(name)->Add<Teller>();
        // bad is copied, as name is gone when the hook runs; calls is shared by all three.
        teller->onFrame = [&, bad = name[0] == 'b'] {
            if (bad) throw std::runtime_error("no luck");
            calls++;
        };
    }
    Frame(2);
    // Two good tellers in two frames. It would be less if the failure of b kept another from its
    // turn.
    EXPECT_EQ(calls, 4);
    EXPECT_TRUE(log.Contains("Teller on \"b\" failed in OnFrame: no luck"));
}

TEST_F(SceneTest, ListsSurviveWhatHooksDoToThem) {
    std::vector<Ref<Teller>> all;
    int calls = 0;
    for (int i = 0; i < 10; i++) all.push_back(Object::Create("t")->Add<Teller>());
    for (auto& teller : all)
        teller->onFrame = [&] {
            calls++;
            // Switches the five even ones over, again and again, while the loop over the
            // components is running; the new object makes its list grow as well.
            for (int i = 0; i < 10; i += 2) all[i]->SetEnabled(!all[i]->IsEnabled());
            Object::Create("new")->Add<Teller>();
        };
    Frame(20);
    // The five odd ones are never switched, which makes 5 · 20 = 100 calls, so more than that
    // means even ones ran too. New tellers have no onFrame and don't count.
    EXPECT_GT(calls, 100);
    for (auto& teller : all) teller->SetEnabled(false);
    int before = calls;
    Frame();
    EXPECT_EQ(calls, before);
}

TEST_F(SceneTest, RoutinesTakeTheirTimeAndEndWithTheirObject) {
    auto* napper = Object::Create("crab")->Add<Napper>();
    Routine day = napper->Day();
    EXPECT_THAT(Story(), ElementsAre("lies down"));
    Frame(4);
    EXPECT_THAT(Story(), ElementsAre("wakes", "steps"));
    napper->isDark = true;
    Frame(3);
    EXPECT_THAT(Story(), ElementsAre("last words"));
    EXPECT_FALSE(day.IsRunning());

    // Waking the object doesn't bring back the ended Day: "never" isn't told in the frames that
    // follow.
    napper->object.SetActive(true);
    // The routine goes on although nobody keeps what Nap returns. 0.1 seconds are five frames, so
    // after four it still sleeps.
    napper->Nap(0.1f);
    Frame(4);
    EXPECT_THAT(Story(), ElementsAre("lies down"));
    Frame();
    EXPECT_THAT(Story(), ElementsAre("wakes"));

    // The nap begins within the call, so "lies down" is told before Stop ends it.
    napper->Nap(0.1f).Stop();
    LogCapture log;
    napper->Stumble();
    // The object lives until the end of the next frame, so Stumble still gets to throw there, and
    // the log has to show it.
    Destroy(&napper->object);
    Frame(10);
    EXPECT_THAT(Story(), ElementsAre("lies down"));
    EXPECT_TRUE(log.Contains("a root"));
}

TEST_F(SceneTest, TweensFinishInOrderAndAreGoneBeforeTheirCompletion) {
    Object* object = Object::Create("x");
    object->SetActive(false);
    // Starts as true, so that the test also fails if the completion is never called.
    bool wasRunning = true;
    // Tweens run on an inactive object too. 0.04 seconds are two frames, hence x = 1 after the
    // first.
    Tween::MoveLocal(object, {2, 0, 0}, 0.04f);
    Tween::Delay(object, 0.04f, [&] { wasRunning = Tween::IsRunning(object); });
    Frame();
    EXPECT_FLOAT_EQ(object->LocalPosition().x, 1);
    Frame();
    EXPECT_FLOAT_EQ(object->LocalPosition().x, 2);
    EXPECT_FALSE(wasRunning);
    Tween::Delay(object, 0, [&] { FAIL(); });
    // Even a delay of 0 doesn't call at once, so it can still be cancelled here.
    Tween::Cancel(object);
    Frame();
}

TEST_F(SceneTest, PosesFollowTheirParents) {
    Object* parent = Object::Create("parent");
    Object* child = Object::Create("child", parent);
    child->SetLocalPosition({0, 0, 2});
    EXPECT_EQ(child->Position(), Vec3(0, 0, 2));
    parent->SetLocalScale({2, 2, 2});
    parent->SetPose({1, 0, 0}, Quat::Euler(0, 90, 0));
    // The child's 2 along z is doubled to 4 by the scale and turned to x by the rotation; with the
    // parent at x = 1 that makes 5.
    EXPECT_LT(Distance(child->Position(), {5, 0, 0}), 1e-4f);
    // Leaving the parent changes the local pose, so that place, direction and size in the world
    // stay.
    child->SetParent(nullptr);
    EXPECT_LT(Distance(child->Position(), {5, 0, 0}), 1e-4f);
    EXPECT_LT(Distance(child->Forward(), Vec3::Right), 1e-4f);
    EXPECT_LT(Distance(child->Scale(), {2, 2, 2}), 1e-4f);
}

namespace {
struct TemplateTest : SceneTest {
    std::string before = Assets::Folder();
    TemplateTest() {
        // A folder for each test: assets stay loaded under their path.
        static int number = 0;
        // Leftovers of an earlier run under the same number are removed before anything is
        // written.
        folder = testing::TempDir() + "templates" + std::to_string(number++);
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder + "/Scenes");
        Assets::SetFolder(folder);
    }
    ~TemplateTest() override { Assets::SetFolder(before); }
    void File(const std::string& name, std::string_view text) const {
        std::ofstream(folder + "/" + name) << text;
    }
    std::string folder;
};
} // namespace

TEST_F(TemplateTest, InheritAndKeepTheirReferencesInsideTheCopy) {
    // "/Arm/Hand" starts at the root of the template, "../.." climbs from Hand over Arm to the
    // root.
    File("Base.object.json", R"({"components": {"Teller": {"_number": 5, "_friend": "/Arm/Hand"}},
        "children": [{"name": "Arm", "children": [{"name": "Hand", "position": [1, 0, 0], "components": {"Teller": {"_friend": "../.."}}}]}]})");
    File("Derived.object.json",
         R"({"base": "Base", "scale": 2, "components": {"Teller": {"_number": 6}, "Teller 2": {}},
        "children": [{"name": "Arm", "children": [{"name": "Hand", "components": {"Teller": {"_number": 7}}}, {"name": "Ring"}]}]})");
    // Children are matched by name: Hand keeps its position from Base and gets the number 7, while
    // Ring is new. "Teller 2" is a second component of the same type, so there are three in all.
    auto* plan = Assets::Load<Template>("Derived");
    ASSERT_TRUE(plan);
    EXPECT_EQ(plan->Get<Teller>()->_number, 6);
    EXPECT_THAT(Story(), ElementsAre()) << "originals run no hooks";
    Object* a = Instantiate(plan, {0, 1, 0}, Quat::Identity);
    EXPECT_EQ(a->Name(), "Derived(Clone)");
    EXPECT_EQ(Story().front(), "Derived(Clone) create");
    EXPECT_EQ(a->AllInChildren<Teller>().size(), 3u);
    Teller* hand = a->Find("Arm/Hand")->Get<Teller>();
    EXPECT_EQ(hand->_number, 7);
    EXPECT_EQ(a->Get<Teller>()->_friend, hand);
    EXPECT_EQ(hand->_friend, a->Get<Teller>());
    // The position 1 from Base, doubled by the scale of Derived, at the height of 1 given to
    // Instantiate.
    EXPECT_EQ(hand->object.Position(), Vec3(2, 1, 0));
    Object* b = Instantiate(a);
    // Copying a live object must also turn its references to the new copy, not leave them on a.
    EXPECT_EQ(b->Get<Teller>()->_friend, b->Find("Arm/Hand")->Get<Teller>());
    EXPECT_TRUE(a->Find("Arm/Ring"));
}

TEST_F(TemplateTest, MistakesNameFileLineAndFieldAndTheRestGoesOn) {
    File("Bad.object.json", "{\n\"colour\": 1,\n\"components\": {\n\"Teller\": {\"_nummer\": "
                            "1,\n\"_friend\": \"/Nobody\", \"_number\": 3},\n\"Tailor\": {}}}");
    LogCapture log;
    Object* object = Instantiate(Assets::Load<Template>("Bad"));
    EXPECT_EQ(object->Get<Teller>()->_number, 3);
    EXPECT_THAT(log.Text(), HasSubstr("Bad.object.json:2: colour"));
    EXPECT_THAT(log.Text(), HasSubstr("Bad.object.json:4: _nummer: Teller has no such field"));
    EXPECT_THAT(log.Text(), HasSubstr("Bad.object.json:5: _friend: \"/Nobody\" leads nowhere"));
    EXPECT_THAT(log.Text(), HasSubstr("Bad.object.json:6: Tailor"));
}

TEST_F(TemplateTest, ScenesLoadInTheBackgroundAndCreateEverythingBeforeAnyStart) {
    File(
        "Scenes/One.scene.json",
        R"({"objects": [{"name": "a", "components": {"Teller": {"_friend": "/b"}}}, {"name": "b", "components": {"Teller": {}}}]})");
    File("Scenes/Two.scene.json", R"({"objects": [{"name": "c", "components": {"Teller": {}}}]})");
    auto work = Scenes::Load("One");
    while (!work->done) Frame();
    EXPECT_THAT(Story(), ElementsAre("a create", "a enable", "b create", "b enable", "a start", "b start"));
    EXPECT_EQ(Scenes::FindObject("a")->Get<Teller>()->_friend, Scenes::FindObject("b")->Get<Teller>());
    Object* kept = Scenes::FindObject("b");
    Scenes::Persist(kept);
    // Takes the place of the scenes loaded before: a goes with its scene, while b stays through
    // Persist.
    Scenes::LoadNow("Two", true);
    Frame();
    EXPECT_EQ(Scenes::FindObject("a"), nullptr);
    EXPECT_EQ(Scenes::FindObject("b"), kept);
    EXPECT_EQ(Scenes::Loaded().size(), 1u);
    LogCapture log;
    EXPECT_EQ(Scenes::LoadNow("Three"), nullptr);
    EXPECT_TRUE(log.Contains("Scenes/Three.scene.json"));
}

TEST_F(TemplateTest, UnloadingAlsoTakesWhatHooksLetGo) {
    File("Scenes/Beach.scene.json",
         R"({"objects": [{"name": "crab", "components": {"Teller": {}}, "children": [{"name": "shell"}]}]})");
    Scene* beach = Scenes::LoadNow("Beach");
    Ref<Object> crab = Scenes::FindObject("crab"), shell = Scenes::FindObject("shell");
    // Makes shell a root object in the middle of the unloading, where a walk down from crab no
    // longer meets it.
    crab->Get<Teller>()->onDisable = [&] { shell->SetParent(nullptr); };
    Scenes::Unload(beach);
    Frame();
    EXPECT_FALSE(crab || shell);
}

TEST_F(TemplateTest, ASceneGoesOnWithoutWhatCannotBeMade) {
    // Its own base, so it can't be made. The scene has to load without it and still create a.
    File("Snake.object.json", R"({"base": "Snake"})");
    File("Scenes/Pit.scene.json", R"({"objects": [{"base": "Snake"}, {"name": "a"}]})");
    LogCapture log;
    EXPECT_TRUE(Scenes::LoadNow("Pit"));
    EXPECT_TRUE(Scenes::FindObject("a"));
    EXPECT_THAT(log.Text(), HasSubstr("Snake.object.json is based on itself"));
}

TEST_F(TemplateTest, DataFilesCallOnlyListedMethods) {
    File("Button.object.json", R"({"components": {"Presser": {"_calls": [
        {"target": ".", "method": "Press", "argument": 3},
        {"target": ".", "method": "PressSlowly", "argument": [2, "slowly"]},
        {"target": ".", "method": "PressSlowly", "argument": [2]}, {"target": ".", "method": "Explode"}]}}})");
    LogCapture log;
    auto* presser = Instantiate(Assets::Load<Template>("Button"))->Get<Presser>();
    for (const MethodCall& call : presser->_calls) call();
    // 3 from Press and 10 · 2 from PressSlowly. The call without "slowly" adds nothing.
    EXPECT_EQ(presser->pressed, 23);
    std::string problem = "Could not find method 'Explode' on Presser";
    EXPECT_THAT(log.Text(), HasSubstr(problem));
    size_t length = log.Text().size();
    // A call that can't be made returns false each time but is logged only once.
    EXPECT_FALSE(presser->_calls.back()());
    EXPECT_EQ(log.Text().size(), length) << "told once";
}
