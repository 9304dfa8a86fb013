#pragma once
#include "engine/ui/Picture.h"

class Camera;

// Shows what a camera sees, like a monitor: some times a second, which costs less than a second view in each frame.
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
