#pragma once
#include "engine/ui/Picture.h"

class Camera;

// Shows what a camera sees, like a monitor. It is drawn `_rate` times a second, since a second view in each frame would
// cost too much.
class CameraPicture : public TexturePicture {
    COMPONENT(CameraPicture, TexturePicture)
protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    bool CanBeSeen() const;

    Ref<Camera> _camera;
    Vec2 _pixels{320, 180};
    float _rate = 10;

    double _next = 0;
};
