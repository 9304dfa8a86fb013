#pragma once

class Component;
class Object;

// One frame runs everything on one thread, in this order, which game code relies on:
enum class FramePhase {
    Events,  // platform events, queued device states and their action callbacks
    Receive, // network: spawns, calls, values, connection reports
             // (start hooks of new components)
    Simulate, // for each physics step due: step hooks, then this, then contact reports and routines waiting for a step
    Tick,    // for each network tick due: tick listeners, then changed values, then after-tick listeners
    Pointer, // pointer events on screens
             // (frame hooks, routines, tweens, then late hooks in their order)
    Send,    // network: sends what this frame wrote
    Layout,  // screens
    Sound,
    Picture,
    // (routines waiting for the end of the frame, deferred destruction)
};

// A part of the engine that works in each frame: `static FramePart sound(FramePhase::Sound, &Mixer::Update);`
class FramePart {
public:
    FramePart(FramePhase phase, void (*run)());
};

class FrameLoop {
public:
    // Advances the running game by the given seconds of real time.
    static void Run(float seconds);

private:
    friend class Component;
    friend class Scenes;
    static void RunStep();
    static void StartNew();
    static void Add(Component& component);
    static void Remove(Component& component);
    static void DestroyDoomed();
    static void Destroy(Component& component);
    static void Destroy(Object& object);
    static void Forget(Object& object);
};
