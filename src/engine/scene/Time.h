#pragma once
#include <cstdint>

// The clocks of the running game. Code reads the rates, and never assumes them.
class Time {
public:
    // Seconds of game time since the start. They stand still while the scale is 0.
    static double Now();
    // The same since the last RestartPicture, for shaders: they get it as a float, which is too coarse after some days.
    static double ForPicture();
    static void RestartPicture();
    // Game seconds that this frame takes.
    static float Delta();
    // Seconds of real time since the start, and in this frame, whatever the scale. In a scripted run, real time too
    // goes as fast as the frames do.
    static double Real();
    static float RealDelta();
    static uint64_t Frame();

    // In scripts and tests time is steady: frames follow each other as fast as they can, and each counts for the same
    // time. Work on other threads is then finished within the frame, so that each run is the same.
    static bool IsSteady();
    static void SetSteady(bool steady);

    static float Scale();
    static void SetScale(float scale); // at 0 the network's ticks stand still too

    // Physics steps a second, and the seconds between two.
    static int StepRate();
    static float StepLength();
    // The time since the last step, as a part of the time between two steps: 0..1.
    static float StepFraction();
    static uint64_t Step();
};
