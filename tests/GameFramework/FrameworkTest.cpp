#include "GameFramework/CommonBaseComponent.h"
#include "GameFramework/ComponentExtension.h"
#include "GameFramework/CompressionHelper.h"
#include "GameFramework/EventManager.h"
#include "GameFramework/ItemCloneManager.h"
#include "GameFramework/ListExtension.h"
#include "GameFramework/LruCache.h"
#include "GameFramework/ObjectPoolManager.h"
#include "engine/core/Log.h"
#include "engine/scene/Frame.h"
#include "engine/ui/ScrollView.h"
#include <gmock/gmock.h>

using namespace GameFramework;
using std::chrono::seconds;
using testing::ElementsAre;

static int initialized = 0;
class Widget : public CommonBaseComponent {
    COMPONENT(Widget, CommonBaseComponent)
    void OnInit() override { initialized++; }
};
FIELDS(Widget)

TEST(CommonBaseComponent, IsInitializedOnce) {
    World world;
    Object* object = Object::Create("Widget");
    object->SetActive(false);
    object->Add<Widget>()->Init();
    EXPECT_EQ(initialized, 1);
    object->SetActive(true);
    EXPECT_EQ(initialized, 1);
}

TEST(ComponentExtension, KnowsTheEndOfAScrolledView) {
    World world;
    auto view = Object::Create("View")->Add<ScrollView>();
    auto& content = ScreenRect::Of(*Object::Create("Content", &view->object));
    ScreenRect::Of(view->object).SetSize({100, 100});
    view->SetContent(&content);
    content.SetSize({100, 300});
    view->ShowTop();
    EXPECT_FALSE(ComponentExtension::ArriveBottom(*view, 50));
    view->SetShare({0, 0.2f}); // 40 are left
    EXPECT_TRUE(ComponentExtension::ArriveBottom(*view, 50));
    content.SetSize({100, 50});
    EXPECT_FALSE(ComponentExtension::ArriveBottom(*view, 50));
}

TEST(LruCache, ForgetsWhatIsOldOrUnused) {
    LruCache<int, int> cache(3); // at least 8
    for (int i = 0; i < 8; i++) cache.Set(i, i * 10, seconds(60));
    EXPECT_EQ(*cache.TryGet(0), 0);
    cache.Set(1, 11, seconds(60));
    cache.Set(8, 80, seconds(60));
    EXPECT_EQ(cache.TryGet(2), nullptr);
    EXPECT_EQ(*cache.TryGet(1), 11);
    cache.Set(1, 12, seconds(-1));
    EXPECT_EQ(cache.TryGet(1), nullptr);
}

TEST(ListExtension, MovesToTheFront) {
    World world;
    for (int outside : {-1, 0, 4}) {
        std::vector<char> list{'a', 'b', 'c', 'd'};
        ListExtension::MoveToFirst(list, outside);
        EXPECT_THAT(list, ElementsAre('a', 'b', 'c', 'd'));
    }
    std::vector<char> list{'a', 'b', 'c', 'd'};
    ListExtension::MoveToFirst(list, 2);
    EXPECT_THAT(list, ElementsAre('c', 'a', 'b', 'd'));
    ListExtension::Shuffle(list);
    EXPECT_THAT(list, testing::UnorderedElementsAre('a', 'b', 'c', 'd'));
}

TEST(CompressionHelper, GivesBackWhatItWasGiven) {
    for (const std::string& data : {std::string(), std::string("once"), std::string(200000, 'x')}) {
        std::string compressed = CompressionHelper::Compress(data);
        EXPECT_EQ(CompressionHelper::Decompress(compressed, data.size()), data);
        EXPECT_THROW(CompressionHelper::Decompress(compressed.substr(0, compressed.size() - 1)),
                     std::runtime_error);
    }
    EXPECT_THROW(CompressionHelper::Decompress(CompressionHelper::Compress("large"), 4), std::runtime_error);
    EXPECT_THROW(CompressionHelper::Decompress("no gzip"), std::runtime_error);
}

TEST(EventManager, TellsListenersOfTheSameType) {
    World world;
    Object* owner = Object::Create("Purse");
    int golds = 0;
    EventManager::AddListener<int>(GameEvent::AddGolds, owner, [&](int more) { golds += more; });
    EventManager::TriggerEvent(GameEvent::AddGolds, 5);
    EventManager::TriggerEvent(GameEvent::AddGolds, 5.0f);
    EventManager::TriggerEvent(GameEvent::AddGems, 5);
    EXPECT_EQ(golds, 5);
    EventManager::RemoveListener<int>(GameEvent::AddGolds, owner);
    EventManager::TriggerEvent(GameEvent::AddGolds, 5);
    EXPECT_EQ(golds, 5);
}

TEST(ObjectPoolManager, HandsOutWhatWasReleasedFirst) {
    World world;
    auto pool = Object::Create("Pool")->Add<ObjectPoolManager>();
    Ref<Object> objects[] = {Object::Create("Coin"), Object::Create("Coin"), Object::Create("Coin")};
    for (const Ref<Object>& object : objects) pool->ReleaseObject(object);
    EXPECT_FALSE(objects[0]->IsActive());
    EXPECT_EQ(pool->GetObject("Coin"), objects[0]);
    EXPECT_TRUE(objects[0]->IsActive());
    Destroy(objects[1]);
    FrameLoop::Run(0);
    EXPECT_EQ(pool->GetObject("Coin"), objects[2]);
    EXPECT_EQ(pool->GetObject("Coin"), nullptr);
}

TEST(ItemCloneManager, PutsCopiesUnderTheirParent) {
    World world;
    LogCapture log;
    Object *parent = Object::Create("List"), *original = Object::Create("Row");
    original->SetActive(false);
    parent->SetPosition({1, 2, 3});
    Object* row = ItemCloneManager::CreateItem(original, parent);
    EXPECT_EQ(row->Position(), parent->Position());
    EXPECT_TRUE(row->IsActive());
    EXPECT_EQ(log.Text(), "");
    EXPECT_EQ(ItemCloneManager::CreateItem(original, nullptr)->Parent(), nullptr);
    EXPECT_EQ(ItemCloneManager::CreateItem(nullptr, parent), nullptr);
    EXPECT_TRUE(log.Contains("传入的父对象为 null") && log.Contains("传入的预制体为 null"));
    ItemCloneManager::ClearChildren(parent);
    FrameLoop::Run(0);
    EXPECT_TRUE(parent->Children().empty());
}
