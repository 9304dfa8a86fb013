#include "engine/scene/TimeState.h"

static Static<TimeState> timeState;

TimeState& TimeState::Get() { return *timeState; }

double Time::Now() { return timeState->now; }
double Time::ForPicture() { return timeState->now - timeState->pictureStart; }
void Time::RestartPicture() { timeState->pictureStart = timeState->now; }
float Time::Delta() { return timeState->delta; }
double Time::Real() { return timeState->real; }
float Time::RealDelta() { return timeState->realDelta; }
uint64_t Time::Frame() { return timeState->frame; }
bool Time::IsSteady() { return timeState->steady; }
void Time::SetSteady(bool steady) { timeState->steady = steady; }
float Time::Scale() { return timeState->scale; }
void Time::SetScale(float scale) { timeState->scale = scale > 0 ? scale : 0; }

int Time::StepRate() { return timeState->stepRate; }
float Time::StepLength() { return 1.0f / static_cast<float>(timeState->stepRate); }
uint64_t Time::Step() { return timeState->step; }

float Time::StepFraction() {
    auto fraction = static_cast<float>((timeState->now - timeState->stepTime) * timeState->stepRate);
    return fraction < 0 ? 0 : fraction > 1 ? 1 : fraction;
}
