#include "engine/scene/TimeState.h"

static Static<TimeState> state;

TimeState& TimeState::Get() { return *state; }

double Time::Now() { return state->now; }
float Time::Delta() { return state->delta; }
double Time::Real() { return state->real; }
float Time::RealDelta() { return state->realDelta; }
uint64_t Time::Frame() { return state->frame; }
bool Time::IsSteady() { return state->steady; }
void Time::SetSteady(bool steady) { state->steady = steady; }
float Time::Scale() { return state->scale; }
void Time::SetScale(float scale) { state->scale = scale > 0 ? scale : 0; }

int Time::StepRate() { return state->stepRate; }
float Time::StepLength() { return 1.0f / static_cast<float>(state->stepRate); }
void Time::SetStepRate(int perSecond) { state->stepRate = perSecond > 1 ? perSecond : 1; }
uint64_t Time::Step() { return state->step; }

float Time::StepFraction() {
    auto fraction = static_cast<float>((state->now - state->stepTime) * state->stepRate);
    return fraction < 0 ? 0 : fraction > 1 ? 1 : fraction;
}
