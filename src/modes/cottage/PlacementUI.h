#pragma once
#include "engine/input/InputDevice.h"
#include "engine/scene/Component.h"
#include "modes/cottage/PlacementFurnitureRewardService.h"
#include <deque>

class Button;
class Label;
class MobileActionButton;
class PlacementHighlight;
class PlacementScenePlayerController;
class PlacementSystem;

// The cottage's screen: tools for the piece that is being placed, and buttons for the box or piece in view. It opens the
// cottage's windows.
class PlacementUI : public Component {
    COMPONENT(PlacementUI, Component)
public:
    static constexpr int LateOrder = 20; // after everything that the screen shows has changed

    void OpenWarehouse();
    void OpenBlindBox();
    void OnBackButtonClicked();

protected:
    void OnCreate() override;
    void OnFrame() override { ShowRewards(); }
    void OnLateFrame() override;

private:
    void OnPauseInput();
    void ShowRewards();
    void RefreshTools();
    void RefreshReach();

    Ref<PlacementSystem> _system;
    Ref<PlacementScenePlayerController> _player;

    Ref<Object> _aim;   // the point in the middle of the view
    Ref<Object> _tools; // shown while a piece is being placed
    Ref<Label> _hintText, _gridText;
    Ref<Button> _useButton;
    Ref<Button> _mainActButton, _recycleButton; // shown for the box or piece in view
    Ref<Label> _mainActLabel;
    Ref<MobileActionButton> _jumpButton;

    std::vector<Ref<Object>> _menuButtons;               // shown while nothing else is
    std::deque<PlacementFurnitureRewardResult> _rewards; // not shown yet

    // What the tools show at the moment.
    struct Shown {
        bool isPlacing = false, isGrid = false;
        float distance = 0;
        std::string_view problem;
        InputStyle hand = InputStyle::Touch;
        bool operator==(const Shown&) const = default;
    } _shown;
    // What the buttons were made for; may be gone, so only compare it.
    const PlacementHighlight* _reachable = nullptr;
};
