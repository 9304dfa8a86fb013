#include "GameFramework/UI/UIManager.h"
#include "engine/scene/Frame.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"
#include <gtest/gtest.h>

using namespace GameFramework;

namespace {
struct MapWindow : UIBase {
    COMPONENT(MapWindow, UIBase)
};
struct BagWindow : UIBase {
    COMPONENT(BagWindow, UIBase)
};
struct HintWindow : UIBase {
    COMPONENT(HintWindow, UIBase)
public:
    UILayer uiLayer() const override { return UILayer::Popup; }
};
struct NoWindow : UIBase {
    COMPONENT(NoWindow, UIBase)
};

struct UIManagerTest : testing::Test {
    World world;

    UIManagerTest() {
        for (std::string name : {"MapWindow", "BagWindow", "HintWindow"}) {
            std::string path = "UI/" + name, text = R"({"components": {")" + name + R"(": {}}})";
            auto plan = Template::Kind.load({path, path + Template::Kind.suffix, text});
            Assets::Add(path, std::unique_ptr<Template>(static_cast<Template*>(plan.release())));
        }
    }
    template<class T> static bool Shows() { return UIManager::GetUI<T>()->object.IsActive(); }
    template<class T> static int Order() { return UIManager::GetUI<T>()->template Get<Canvas>()->Order(); }
};
} // namespace
FIELDS(MapWindow)
FIELDS(BagWindow)
FIELDS(HintWindow)
FIELDS(NoWindow)

TEST_F(UIManagerTest, OfTheNormalWindowsTheLatestIsSeen) {
    EXPECT_FALSE(UIManager::CloseFront());
    UIManager::Open<MapWindow>();
    UIManager::Open<HintWindow>();
    UIManager::Open<BagWindow>();
    EXPECT_EQ(Order<MapWindow>(), 2100);
    EXPECT_EQ(Order<BagWindow>(), 2200);
    EXPECT_EQ(Order<HintWindow>(), 4100);
    EXPECT_FALSE(Shows<MapWindow>());
    EXPECT_TRUE(UIManager::IsOpen<MapWindow>() && Shows<HintWindow>());

    UIBase* map = UIManager::Open<MapWindow>(); // again: it comes to the front, and is there once
    EXPECT_TRUE(Shows<MapWindow>() && !Shows<BagWindow>());
    EXPECT_TRUE(UIManager::CloseFront());
    EXPECT_TRUE(Shows<BagWindow>() && !UIManager::IsOpen<MapWindow>());
    UIManager::Toggle<BagWindow>();
    EXPECT_FALSE(Shows<BagWindow>() || Shows<MapWindow>());
    EXPECT_EQ(UIManager::Open<MapWindow>(), map);
    UIManager::CloseAll();
    EXPECT_FALSE(Shows<HintWindow>() || Shows<MapWindow>());
}

TEST_F(UIManagerTest, WindowsThatAreGoneOrNeverWereDoNoHarm) {
    EXPECT_EQ(UIManager::Open<NoWindow>(), nullptr);
    UIManager::Close<NoWindow>();
    UIManager::Open<MapWindow>();
    Destroy(&UIManager::Open<BagWindow>()->object);
    FrameLoop::Run(0);
    EXPECT_FALSE(UIManager::IsOpen<BagWindow>());
    UIManager::CloseFront();
    EXPECT_FALSE(Shows<MapWindow>());
    EXPECT_TRUE(UIManager::Open<BagWindow>()->IsOpen());
}
