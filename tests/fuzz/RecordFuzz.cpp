#include "engine/core/Log.h"
#include "engine/data/MapValue.h"
#include "engine/data/Record.h"
#include <cstdlib>

ENUM(Weather, Calm, Rain = 4, Storm)

namespace {
struct Place {
    RECORD(Place)
    Vec2 flat;
    Vec3 position;
    Vec4 four;
    Color color;
};
struct Everything {
    RECORD(Everything)
    bool flag = false;
    uint8_t small = 0;
    int32_t number = 0;
    int64_t ticks = 0;
    uint64_t id = 0;
    float real = 0;
    double fine = 0;
    std::string text;
    Weather weather = Weather::Calm;
    Curve curve;
    Gradient gradient;
    Place place;
    std::vector<Place> places;
    std::array<int, 3> three{};
    std::map<std::string, int> counts;
};
struct Turned {
    RECORD(Turned)
    Quat rotation; // reading makes the length 1, which can change the last digit
};
} // namespace
FIELDS(Place, flat, position, four, color)
FIELDS(Everything, flag, small, number, ticks, id, real, fine, text, weather, curve, gradient, place, places,
       three, counts)
FIELDS(Turned, rotation)

// What was read from any file can be written, and reads as the same again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    LogCapture quiet;
    Json json, again;
    if (!Json::Parse({reinterpret_cast<const char*>(data), size}, json).empty()) return 0;
    Everything first, second;
    Turned turned;
    ReadContext context("fuzz");
    turned.TypeInfo.Read(&turned, json, context);
    first.TypeInfo.Read(&first, json, context);
    std::string written = WriteJson(first);
    ReadContext strict("written");
    if (!Json::Parse(written, again).empty() || !second.TypeInfo.Read(&second, again, strict) ||
        strict.problems || WriteJson(second) != written)
        std::abort();
    return 0;
}
