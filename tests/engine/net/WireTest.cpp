#include "engine/net/Wire.h"
#include "engine/math/Math.h"
#include "engine/math/Random.h"
#include "engine/net/Half.h"
#include <gmock/gmock.h>
#include <set>

using testing::ElementsAre;

ENUM(Weather, Sun, Rain = 4, Fog)

namespace {
struct Report {
    Weather weather = Weather::Sun;
    float wind = 0;
    auto Wire() { return std::tie(weather, wind); }
    bool operator==(const Report&) const = default;
};
} // namespace

template<class T> static std::vector<uint8_t> Bytes(const T& value) {
    MessageWriter writer;
    WriteWire(writer, value);
    return writer.Data();
}

template<class T> static T Read(const std::vector<uint8_t>& bytes) {
    MessageReader reader(bytes.data(), bytes.size());
    T value = ReadWire<T>(reader);
    reader.End();
    return value;
}

template<class T> static T ThereAndBack(const T& value) { return Read<T>(Bytes(value)); }

TEST(WireTest, ValuesKeepTheirPlaceOnTheWire) {
    EXPECT_THAT(Bytes(true), ElementsAre(1));
    EXPECT_THAT(Bytes(uint8_t{255}), ElementsAre(255));
    EXPECT_THAT(Bytes(300u), ElementsAre(172, 2));
    EXPECT_THAT(Bytes(-1), ElementsAre(1));
    EXPECT_THAT(Bytes(64), ElementsAre(128, 1));
    EXPECT_THAT(Bytes(1.0f), ElementsAre(0, 0, 128, 63));
    EXPECT_THAT(Bytes(std::string("é")), ElementsAre(2, 0xc3, 0xa9));
    EXPECT_THAT(Bytes(Weather::Rain), ElementsAre(4));
    EXPECT_THAT(Bytes(Half(1)), ElementsAre(0, 0x3c));
    EXPECT_THAT(Bytes(Quat::Identity).size(), 4);
    EXPECT_THAT(Bytes(Ref<Object>()), ElementsAre(0));
    // A list that is absent differs from an empty one; an absent record is one byte.
    using List = std::optional<std::vector<uint8_t>>;
    EXPECT_THAT(Bytes(List()), ElementsAre(1));
    EXPECT_THAT(Bytes(List(std::in_place)), ElementsAre(0));
    EXPECT_THAT(Bytes(List({7, 8})), ElementsAre(4, 7, 8));
    EXPECT_THAT(Bytes(std::optional<Report>()), ElementsAre(1));
    EXPECT_EQ(ThereAndBack(List()), std::nullopt);
    EXPECT_EQ(ThereAndBack(List(std::in_place)), std::vector<uint8_t>());
}

TEST(WireTest, ValuesComeBack) {
    for (int64_t value : {int64_t{0}, int64_t{-64}, INT64_MAX, INT64_MIN})
        EXPECT_EQ(ThereAndBack(value), value);
    EXPECT_EQ(ThereAndBack(UINT64_MAX), UINT64_MAX);
    EXPECT_EQ(ThereAndBack(Vec3{1, -2, 1e30f}), Vec3(1, -2, 1e30f));
    EXPECT_EQ(ThereAndBack(std::optional(Report{Weather::Fog, 3})), (Report{Weather::Fog, 3}));
    EXPECT_EQ(ThereAndBack(std::vector<std::string>{"a", ""}), (std::vector<std::string>{"a", ""}));
    EXPECT_EQ(ThereAndBack(Quat::Identity), Quat::Identity);
    EXPECT_EQ(ThereAndBack(Quat{0, 0, 0, 0}),
              Quat::Identity); // "as it is" never becomes a rotation without length
    Random random(3);
    for (int i = 0; i < 1000; i++) {
        Vec3 axis = random.OnUnitSphere();
        Quat q = Quat::AngleAxis(random.Float(-720, 720), axis);
        ASSERT_LT(Angle(ThereAndBack(q), q), 0.2f);
    }
}

// Programs whose types differ mustn't talk with each other.
TEST(WireTest, ShapesTellTypesApart) {
    struct OtherReport {
        Weather weather = Weather::Sun;
        int rain = 0;
        auto Wire() { return std::tie(weather, rain); }
    };
    using List = std::vector<Report>;
    std::set<std::string> shapes{ShapeOf<int>(),         ShapeOf<uint32_t>(),
                                 ShapeOf<bool>(),        ShapeOf<Weather>(),
                                 ShapeOf<Report>(),      ShapeOf<OtherReport>(),
                                 ShapeOf<List>(),        ShapeOf<std::vector<OtherReport>>(),
                                 ShapeOf<Ref<Object>>(), ShapeOf<std::optional<List>>(),
                                 ShapeOf<int, bool>(),   ShapeOf<bool, int>()};
    EXPECT_EQ(shapes.size(), 12);
}

TEST(WireTest, HalvesKeepTheirBits) {
    for (int bits = 0; bits <= UINT16_MAX; bits++) {
        Half half;
        half.bits = static_cast<uint16_t>(bits);
        ASSERT_EQ(ThereAndBack(half).bits, bits);
        float value = half;
        ASSERT_TRUE(std::isfinite(value));
        ASSERT_EQ(Half(value).bits, (bits >> 10 & 31) == 31 ? 0 : bits);
    }
    EXPECT_EQ(float(Half(0.1f)), 0.0999755859375f);
    EXPECT_EQ(float(Half(-65519)), -65504);
    EXPECT_EQ(Half(1e9f).bits, 0x7c00);
    EXPECT_EQ(float(Half(2e-8f)), 0);
    EXPECT_EQ(float(Half(2049)), 2048); // between two, to the even one
}

TEST(WireTest, ReadersRefuseWhatNoSoundPeerSends) {
    EXPECT_THROW(Read<bool>({2}), BadMessage);
    EXPECT_THROW(Read<uint16_t>({0x80, 0x80, 4}), BadMessage);
    EXPECT_THROW(Read<int16_t>({0x80, 0x80, 4}), BadMessage);
    EXPECT_THROW(Read<uint64_t>({255, 255, 255, 255, 255, 255, 255, 255, 255, 2}), BadMessage);
    EXPECT_THROW(Read<uint64_t>({255, 255}), BadMessage);
    EXPECT_THROW(Read<float>(Bytes(std::numeric_limits<float>::quiet_NaN())), BadMessage);
    EXPECT_THROW(Read<Vec3>(Bytes(Vec3{0, std::numeric_limits<float>::infinity(), 0})), BadMessage);
    EXPECT_THROW(Read<Quat>({255, 255, 255, 63}), BadMessage);
    EXPECT_THROW(Read<std::string>({5, 'a'}), BadMessage);
    EXPECT_THROW(Read<std::string>({1, 0xc3}), BadMessage);
    EXPECT_THROW(Read<Weather>({1}), BadMessage);
    EXPECT_THROW(Read<std::vector<uint8_t>>({1}), BadMessage);                     // absent where it can't be
    EXPECT_THROW(Read<std::vector<uint8_t>>({255, 255, 255, 255, 8}), BadMessage); // a billion of nothing
}
