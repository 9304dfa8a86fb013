#include "world/SeaWaves.h"
#include "engine/core/Format.h"
#include "engine/graphics/Material.h"

static constexpr float Heights[] = {0.01f, 0.02f}; // the same as in Shaders/Water

SeaWaves::SeaWaves(const Material& water) {
    for (int i = 0; i < 2; i++) {
        auto get = [&](std::string_view name) {
            return water.Get(ShaderProperty(Format("{}_{}", name, i + 1)));
        };
        Vec4 direction = get("_Wave_Direction");
        _waves[i] = {Vec3{direction.x, direction.y, direction.z}.Normalized(), get("_Wave_Frequency").x,
                     get("_Gradient_Speed").x, Heights[i]};
    }
}

double SeaWaves::HeightAt(Vec3 place, double time) const {
    double height = 0;
    for (const Wave& wave : _waves)
        height += wave.height * std::sin(Dot(place, wave.direction) * wave.frequency + time * wave.speed);
    return height;
}
