#pragma once
#include "engine/sound/Synth.h"

// Changes to a whole track.

void Distort(Track& track, float decibels);
// Raises tones above about 900 Hz by half of `decibels`, and lowers those below by the other half.
void Brighten(Track& track, float decibels);
void AddEcho(Track& track, float seconds, float gain);
// Adds the echo of a room, which lasts for about `seconds`. Reads `from` and adds to `to`, which may be the same track.
void AddReverb(const Track& from, float gain, float seconds, Track& to);
// Both cut a track so that it can be repeated. BlendEnd is for sounds without a pause: their end fades into their
// beginning. FoldEnd is for tracks of single sounds: the last sound goes on while the track begins again.
void BlendEnd(Track& track, size_t frames);
void FoldEnd(Track& track, size_t frames);
// Sets how loud the loudest part of `seconds` length is for the human ear. Peaks that become too loud are turned down.
void SetLoudness(Track& track, float decibels, float seconds);
