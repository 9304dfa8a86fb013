#include "engine/core/Log.h"
#include "engine/core/Parallel.h"
#include "engine/data/Asset.h"
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

using testing::HasSubstr;

ENUM(Taste, Sweet, Sour = 4, Salty)

namespace {
struct Part {
    RECORD(Part)
    std::string Name = "none";
    uint8_t Amount = 1;
};
struct Dish {
    RECORD(Dish)
    uint64_t Owner = 0;
    std::vector<Part> Parts;
    Taste Flavour = Taste::Sweet;
    Vec3 Place;
    Curve Heat;

private:
    float _secret = 0.5f;

public:
    float Secret() const { return _secret; }
};
class Spice : public Asset {
    RECORD_ASSET(Spice, ".spice.json")
public:
    int Heat = 1;
    Spice* Partner = nullptr;
};
} // namespace

FIELDS(Part, Name, Amount)
FIELDS(Dish, Owner, Parts, Flavour, Place, Heat, _secret)
FIELDS(Spice, Heat, Partner)

static Dish ReadDish(std::string_view text, bool strict = false) {
    Json json;
    EXPECT_EQ(Json::Parse(text, json), "");
    ReadContext context("Dish.json", strict);
    Dish dish;
    Dish::TypeInfo.Read(&dish, json, context);
    return dish;
}

TEST(Record, ReadsWhatItWrote) {
    Dish dish = ReadDish(
        R"({"Owner": 18446744073709551615, "Parts": [{"Name": "鱼", "Amount": 3}, {}], "Flavour": "Salty",
                             "Place": [1, 2, 3.5], "Heat": [[0, 0], [2, 4]], "_secret": 0.25})");
    std::string text = WriteJson(dish);
    EXPECT_EQ(
        text,
        R"({"Owner":18446744073709551615,"Parts":[{"Name":"鱼","Amount":3},{"Name":"none","Amount":1}],)"
        R"("Flavour":5,"Place":{"x":1,"y":2,"z":3.5},"Heat":[[0,0,0,2],[2,4,2,0]],"_secret":0.25})");
    EXPECT_EQ(WriteJson(ReadDish(text)), text);
    EXPECT_EQ(dish.Heat(1), 2);
}

TEST(Record, KeepsDefaultsWhereTheFileIsSilentOrWrongAndNamesThePlace) {
    LogCapture log;
    Dish dish = ReadDish(
        "{\"Owner\": null,\n\"Parts\": [{\"Amount\": 256}],\n\"Flavour\": \"Bitter\", \"Plaice\": 1,\n"
        "\"Owner\": 18446744073709551616,\n\"Heat\": 1e40}",
        true);
    EXPECT_EQ(dish.Parts[0].Amount, 1);
    EXPECT_EQ(dish.Flavour, Taste::Sweet);
    EXPECT_THAT(log.Text(), HasSubstr("Dish.json:2: Amount: must be from 0 to 255"));
    EXPECT_THAT(log.Text(), HasSubstr("Dish.json:3: Flavour: one of Sweet, Sour = 4, Salty was expected"));
    EXPECT_THAT(log.Text(), HasSubstr("Dish.json:3: Plaice: Dish has no such field"));
    EXPECT_THAT(log.Text(), HasSubstr("Dish.json:4: Owner: the number is too large"));
    EXPECT_THAT(log.Text(), HasSubstr("Dish.json:5: Heat: the number is too large"));
}

TEST(Record, FindsFieldsByNameAndType) {
    Dish dish;
    const Field* field = Dish::TypeInfo.Find("_secret");
    ASSERT_TRUE(field);
    EXPECT_EQ(field->As<int>(&dish), nullptr);
    *field->As<float>(&dish) = 7;
    EXPECT_EQ(dish.Secret(), 7);
}

TEST(Assets, DontWaitForEachOtherForEver) {
    std::string folder = testing::TempDir() + "circles", before = Assets::Folder();
    std::filesystem::create_directories(folder);
    static constexpr int Pairs = 50;
    for (int i = 0; i < Pairs * 2; i++)
        std::ofstream(Format("{}/{}.spice.json", folder, i)) << Format("{{\"Partner\": \"{}\"}", i ^ 1);
    Assets::SetFolder(folder);
    LogCapture log;
    InParallel(Pairs * 2, 4, [](int i) { EXPECT_TRUE(Assets::Load<Spice>(Format("{}", i))); });
    EXPECT_THAT(log.Text(), HasSubstr("needs itself"));
    Assets::SetFolder(before);
}

TEST(Assets, AreSharedAndListedInTheOrderOfTheirPaths) {
    std::string folder = testing::TempDir() + "assets";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/Spices/Hot");
    std::ofstream(folder + "/Spices/Zimt.spice.json") << "{\"Heat\": 0}";
    std::ofstream(folder + "/Spices/Hot/Chili.spice.json") << "{\"Heat\": 9}";
    std::ofstream(folder + "/Spices/Broken.spice.json") << "{";
    std::string before = Assets::Folder();
    Assets::SetFolder(folder);
    LogCapture log;
    auto all = Assets::LoadAll<Spice>("Spices");
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0]->Name(), "Chili");
    EXPECT_EQ(all[0], Assets::Load<Spice>("Spices/Hot/Chili"));
    EXPECT_EQ(Assets::Load<Spice>("Spices/None"), nullptr);
    EXPECT_THAT(log.Text(), HasSubstr("Spices/Broken.spice.json: line 1"));
    EXPECT_THAT(log.Text(), Not(HasSubstr("None")));
    Assets::SetFolder(before);
}
