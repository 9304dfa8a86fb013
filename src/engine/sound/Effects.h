#pragma once
#include "engine/sound/Synth.h"

// What is done to a whole track.

void Distort(Track& track, float decibels);
void AddEcho(Track& track, float seconds, float gain);
// A room that sounds for about that long. Reads from one track and adds to the other, which may be the same.
void AddReverb(const Track& from, float gain, float seconds, Track& to);
// Cut a track to a length that can be repeated. Sounds that never pause blend their end into their beginning; what is
// made of single ones lets the last of them sound on while it begins again.
void BlendEnd(Track& track, size_t frames);
void FoldEnd(Track& track, size_t frames);
// Sets how loud the loudest stretch of that many seconds is, as the ear takes it. Peaks that don't fit are turned down.
void SetLoudness(Track& track, float decibels, float seconds);
