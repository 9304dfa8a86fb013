#include "voice/Denoiser.h"

#if __has_include(<rnnoise.h>)
#include <algorithm>
#include <rnnoise.h>

// The library was made for browsers. It has a memory of its own, in which an address is a number of bytes from its start.
// Its functions have lost their names.
struct Z_a_instance_t : Z_rnnoise_instance_t {};

u32 Z_aZ_a(Z_a_instance_t*, u32) { return false; } // asks for more memory, but this much is never needed

void Z_aZ_b(Z_a_instance_t* library, u32 to, u32 from, u32 size) {
    uint8_t* memory = library->w2c_c.data;
    std::copy_n(memory + from, size, memory + to);
}

static constexpr float Loudest = 32767; // the library wants samples like those of a CD

class Rnnoise : public Denoiser {
public:
    Rnnoise() {
        static const bool isReady = (Z_rnnoise_init_module(), true); // several threads may be here at once
        (void)isReady;
        Z_rnnoise_instantiate(&_library, &_library);
        Z_rnnoiseZ_d(&_library);
        _state = Z_rnnoiseZ_f(&_library, 0);
        _frame = Z_rnnoiseZ_g(&_library, FrameSize * sizeof(float));
    }
    ~Rnnoise() override { Z_rnnoise_free(&_library); }

    void Process(std::span<float, FrameSize> samples) override {
        auto* frame = reinterpret_cast<float*>(_library.w2c_c.data + _frame);
        for (int i = 0; i < FrameSize; i++) frame[i] = samples[i] * Loudest;
        Z_rnnoiseZ_j(&_library, _state, _frame, _frame);
        for (int i = 0; i < FrameSize; i++) samples[i] = frame[i] / Loudest;
    }

private:
    Z_a_instance_t _library;
    u32 _state, _frame; // addresses in the library's memory
};

std::unique_ptr<Denoiser> Denoiser::Create() { return std::make_unique<Rnnoise>(); }
#else
std::unique_ptr<Denoiser> Denoiser::Create() { return nullptr; }
#endif
