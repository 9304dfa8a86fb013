#pragma once
#include <cstdint>

// The clocks of the running game. Rates are settings: read them, never assume them.
class Time {
public:
    // Seconds of game time since the start; stands still at scale 0.
    static double Now();
    // Game seconds that this frame takes.
    static float Delta();
    // The clock on the wall and its part of this frame, whatever the scale. A scripted run has a clock of its own
    // that goes as fast as the frames do.
    static double Real();
    static float RealDelta();
    static uint64_t Frame();

    // Frames come as fast as they can and all count for the same time, as in scripts and tests. Whatever else works in
    // the background then finishes within the frame, so that each run is the same.
    static bool IsSteady();
    static void SetSteady(bool steady);

    static float Scale();
    static void SetScale(float scale); // at 0 the ticks of a session wait too

    // Physics steps a second, and the seconds between two.
    static int StepRate();
    static float StepLength();
    static void SetStepRate(int perSecond);
    // How far this frame is past the last step, 0..1.
    static float StepFraction();
    static uint64_t Step();
};
