#include "engine/graphics/Rehearsal.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/platform/Window.h"

FIELDS(Rehearsal, _stage)

static constexpr float ScreenSeconds = 0.3f; // until the screen in front is complete
static constexpr size_t LastFrames = 10;     // for the last thing, because drivers may wait for a few frames

void Rehearsal::OnStart() {
    if (Window::IsOpen())
        Perform();
    else
        Destroy(&object);
}

Routine Rehearsal::Perform() {
    co_await Seconds{ScreenSeconds};
    std::vector<Ref<Renderer>> things;
    for (Renderer* thing : _stage->AllInChildren<Renderer>(true)) {
        things.push_back(thing);
        thing->SetHidden(true);
    }
    _stage->SetActive(true);
    // One thing more in each frame, so that the screen goes on moving, until the player's camera shows the world.
    Ref<Camera> camera = _stage->GetInChildren<Camera>();
    for (size_t frame = 0; frame < things.size() + LastFrames && Camera::Main() == camera; frame++) {
        if (frame < things.size()) things[frame]->SetHidden(false);
        co_await NextFrame{};
    }
    Destroy(&object);
}
