// Writes sounds and music as WAV files: listen FOLDER [SOUND…], for example listen /tmp Sounds/UI/Click
#include "engine/core/Format.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundMaker.h"
#include "engine/sound/WavFile.h"
#include <cstdio>

static bool Write(const SoundClip& clip, const std::string& folder) {
    const SampleBuffer& samples = *clip.Samples();
    SoundMaker::Hurry(samples);
    samples.WaitUntilReady();
    std::vector<float> stereo(size_t(samples.frames) * 2);
    for (int i = 0; i < samples.frames; i++)
        for (int side = 0; side < 2; side++)
            stereo[size_t(i) * 2 + side] = samples.Get(i, side % samples.channels);
    WavFile file;
    if (!file.Open(Format("{}/{}.wav", folder, clip.Name()))) return false;
    file.Append(stereo);
    return file.Close();
}

int main(int count, char** arguments) {
    if (count < 2) {
        std::puts("listen FOLDER [SOUND...], all of them if none is named");
        return 1;
    }
    std::vector<SoundClip*> clips;
    for (int i = 2; i < count; i++) {
        SoundClip* clip = Assets::Load<SoundClip>(arguments[i]);
        if (!clip) clip = Assets::Load<Music>(arguments[i]);
        if (!clip) return std::printf("There is no %s\n", arguments[i]), 1;
        clips.push_back(clip);
    }
    if (count == 2) {
        clips = Assets::LoadAll<SoundClip>("");
        for (Music* music : Assets::LoadAll<Music>("")) clips.push_back(music);
    }
    for (const SoundClip* clip : clips)
        if (!Write(*clip, arguments[1])) return std::printf("%s can't be written to\n", arguments[1]), 1;
}
