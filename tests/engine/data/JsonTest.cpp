#include "engine/data/Json.h"
#include <charconv>
#include <gmock/gmock.h>
#include <limits>

using testing::HasSubstr;

TEST(Json, KnowsWhereEachValueStands) {
    Json json;
    ASSERT_EQ(Json::Parse("{ // a crate\n \"worth\": 3,\n \"tags\": [\"a\",\n \"b\"],\n}", json), "");
    EXPECT_EQ(json["worth"].Number(), 3);
    EXPECT_EQ(json["worth"].Line(), 2);
    EXPECT_EQ(json["tags"][1].Text(), "b");
    EXPECT_EQ(json["tags"][1].Line(), 4);
    EXPECT_FALSE(json["tags"][2].Exists());
    EXPECT_FALSE(json["none"]["deeper"].Exists());
}

TEST(Json, ReportsTheLineOfAMistake) {
    Json json;
    EXPECT_THAT(Json::Parse("{\n\"a\": 1\n\"b\": 2}", json), HasSubstr("line 3"));
    EXPECT_THAT(Json::Parse("", json), HasSubstr("line 1"));
    EXPECT_THAT(Json::Parse(std::string(100000, '['), json), HasSubstr("deep"));
    EXPECT_THAT(Json::Parse("[\"\xC0\x80\"]", json), HasSubstr("UTF-8"));
    EXPECT_FALSE(json.Exists());
}

TEST(Json, KeepsNumbersThatADoubleCannotHold) {
    Json json;
    ASSERT_EQ(Json::Parse("[18446744073709551615, 1e400]", json), "");
    EXPECT_EQ(json[0].Text(), "18446744073709551615");
    EXPECT_EQ(json[1].Number(), std::numeric_limits<double>::infinity());
}

TEST(Json, WritesWhatItReads) {
    JsonWriter writer;
    writer.BeginRecord();
    writer.Key("text");
    writer.Text("存档\"1\"\n");
    writer.Key("list");
    writer.BeginList();
    writer.Float(0.1f);
    writer.Float(std::numeric_limits<float>::quiet_NaN());
    writer.UInt(std::numeric_limits<uint64_t>::max());
    writer.EndList();
    writer.EndRecord();
    EXPECT_EQ(writer.Result(), R"({"text":"存档\"1\"\u000a","list":[0.1,0,18446744073709551615]})");
    Json json;
    ASSERT_EQ(Json::Parse(writer.Result(), json), "");
    EXPECT_EQ(json["text"].Text(), "存档\"1\"\n");
}

TEST(Json, WritesTheShortestFormOfANumber) {
    for (int i = -1000000; i <= 1000000; i += 7)
        for (float value :
             {static_cast<float>(i) / 1000, static_cast<float>(i) / 7, static_cast<float>(i) * 1e-7f}) {
            char text[40];
            JsonWriter writer;
            writer.Float(value);
            std::string expected(text, std::to_chars(text, text + sizeof text, value).ptr);
            ASSERT_EQ(writer.Take(), value == 0 ? "0" : expected);
        }
}

TEST(Json, KeepsLongTexts) {
    std::string text;
    for (int i = 0; i < 30000; i++) text += static_cast<char>(i % 127 + 1);
    JsonWriter writer;
    writer.Text(text);
    Json json;
    ASSERT_EQ(Json::Parse(writer.Result(), json), "");
    EXPECT_EQ(json.Text(), text);
}
