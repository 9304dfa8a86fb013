#pragma once
#include "engine/ui/Pointer.h"
#include "engine/ui/ScreenRect.h"

// Shows a part of a larger content, which fingers and the wheel move. Its own rectangle, or `_view` if that is set, is
// the visible area.
class ScrollView : public Component, public DragHandler, public ScrollHandler {
    COMPONENT(ScrollView, Component)
public:
    ScreenRect* Content() const { return _content; }
    void SetContent(ScreenRect* content) { _content = content; }
    // The place in the content: 0 at the lower or left end, 1 at the upper or right one.
    Vec2 Share() const;
    void SetShare(Vec2 share);
    void ShowTop() { SetShare({0, 1}); }
    void ShowInMiddle(const ScreenRect& part); // as far as the content reaches
    bool Stop();                               // ends a glide; false if nobody saw any

protected:
    void OnFrame() override;
    void OnDisable() override { _isDragged = false; }
    void OnDragBegin(const PointerEvent&) override;
    void OnDrag(const PointerEvent& event) override;
    void OnDragEnd(const PointerEvent&) override { _isDragged = false; }
    void OnScroll(Vec2 notches) override;

private:
    Vec2 Overhang() const; // how much larger the content is than the view
    void MoveBy(Vec2 units);
    void FollowFocus();

    Ref<ScreenRect> _content, _view;
    bool _vertical = true, _horizontal = false;
    float _wheelStep = 60;
    Vec2 _velocity;
    const void* _followed = nullptr; // the control that had the focus in the last frame
    bool _isDragged = false;
};
