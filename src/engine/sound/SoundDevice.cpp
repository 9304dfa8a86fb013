#include "engine/sound/SoundDevice.h"
#include "engine/sound/SampleBuffer.h"
#include <SDL.h>
#include <chrono>

// 43 ms: long enough when all cores are busy drawing, short enough that clicks don't seem late.
static constexpr int BufferFrames = 2048;

void SoundDevice::Call(void* self, uint8_t* bytes, int length) {
    auto* device = static_cast<SoundDevice*>(self);
    int frames = length / static_cast<int>(2 * sizeof(float));
    device->_fill(device->_context, reinterpret_cast<float*>(bytes), frames);

    // While one buffer plays, the next one is made. So there is a gap if a buffer is ready later than two buffers' time
    // after the one before.
    double now = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    if (device->_lastReady > 0 && now - device->_lastReady > 2.0 * frames / SampleRate) device->_gaps++;
    device->_lastReady = now;
}

std::string SoundDevice::Open() {
    Close();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return SDL_GetError();
    // Trying without a device would fill the log with warnings of the sound library.
    if (SDL_GetNumAudioDevices(0) == 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return "nothing is connected";
    }
    SDL_AudioSpec wanted{};
    wanted.freq = SampleRate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = BufferFrames;
    wanted.callback = &SoundDevice::Call;
    wanted.userdata = this;
    _lastReady = 0;
    _id = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!_id) {
        std::string problem = SDL_GetError();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return problem;
    }
    char* name = nullptr;
    SDL_AudioSpec actual;
    _name = SDL_GetDefaultAudioInfo(&name, &actual, 0) == 0 && name ? name : SDL_GetCurrentAudioDriver();
    SDL_free(name);
    SDL_PauseAudioDevice(_id, 0);
    return "";
}

void SoundDevice::Close() {
    if (!_id) return;
    SDL_CloseAudioDevice(_id);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    _id = 0;
}

bool SoundDevice::IsOpen() const { return _id && SDL_GetAudioDeviceStatus(_id) == SDL_AUDIO_PLAYING; }

std::vector<std::string> SoundDevice::Microphones() {
    std::vector<std::string> names;
    for (int i = 0; i < SDL_GetNumAudioDevices(1); i++)
        if (const char* name = SDL_GetAudioDeviceName(i, 1)) names.emplace_back(name);
    return names;
}
