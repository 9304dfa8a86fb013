#include "engine/core/Log.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphShape.h"
#include <gtest/gtest.h>

static float DistanceAt(const GlyphPicture& picture, int x, int y) {
    float field =
        static_cast<float>(picture.texels[size_t(y - picture.bottom) * picture.width + x - picture.left]);
    return (field / 255 - 0.5f) * 2 * GlyphPicture::Reach;
}

TEST(GlyphShape, KnowsTheDistanceToARing) {
    GlyphShape ring;
    auto addCircle = [&](float radius, float turn) {
        float bend = radius * 0.5523f * turn, r = radius * turn;
        ring.MoveTo({radius, 0});
        ring.CurveTo({radius, bend}, {radius * 0.5523f, r}, {0, r});
        ring.CurveTo({-radius * 0.5523f, r}, {-radius, bend}, {-radius, 0});
        ring.CurveTo({-radius, -bend}, {-radius * 0.5523f, -r}, {0, -r});
        ring.CurveTo({radius * 0.5523f, -r}, {radius, -bend}, {radius, 0});
    };
    addCircle(20, 1);
    addCircle(12, -1);
    GlyphPicture picture;
    ring.Draw(picture);
    for (int y = picture.bottom; y < picture.bottom + picture.height; y++)
        for (int x = picture.left; x < picture.left + picture.width; x++) {
            float radius = std::hypot(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
            float expected = std::clamp(4 - std::abs(radius - 16), -6.f, 6.f);
            ASSERT_NEAR(DistanceAt(picture, x, y), expected, 0.08f) << x << ", " << y;
        }
}

static std::vector<uint8_t> TexelsOf(const Glyph& glyph) {
    std::vector<uint8_t> texels;
    if (glyph.page < 0) return texels;
    Vec2 min = glyph.uvMin * GlyphPage::Size, max = glyph.uvMax * GlyphPage::Size;
    for (int y = static_cast<int>(min.y); y < static_cast<int>(max.y); y++) {
        const uint8_t* row = GlyphAtlas::Pages()[glyph.page]->Texels() + y * GlyphPage::Size;
        texels.insert(texels.end(), row + static_cast<int>(min.x), row + static_cast<int>(max.x));
    }
    return texels;
}

TEST(GlyphAtlas, KeepsEveryPictureOverManyPages) {
    std::vector<Glyph> glyphs;
    size_t pagesBefore = GlyphAtlas::Pages().size();
    for (int i = 0; i < 3000; i++) {
        GlyphPicture picture{0, 0, 40 + i % 23, 40 + i % 17};
        picture.texels.assign(size_t(picture.width) * picture.height, static_cast<uint8_t>(i % 251));
        glyphs.push_back(GlyphAtlas::Add(picture, 1));
    }
    EXPECT_LE(GlyphAtlas::Pages().size(), pagesBefore + 3);
    for (int i = 0; i < 3000; i++) {
        std::vector<uint8_t> expected(size_t(40 + i % 23) * (40 + i % 17), static_cast<uint8_t>(i % 251));
        ASSERT_EQ(TexelsOf(glyphs[i]), expected) << "picture " << i;
    }
}

TEST(GlyphAtlas, TellsWhatToUpload) {
    GlyphPicture picture{0, 0, 30, 40, std::vector<uint8_t>(1200, 1)};
    GlyphAtlas::Add(picture, 1);
    const GlyphPage& page = *GlyphAtlas::Pages().back();
    size_t uploaded = page.Version();
    EXPECT_EQ(page.ChangedSince(uploaded).width, 0);
    Glyph glyph = GlyphAtlas::Add(picture, 1);
    GlyphPage::Area area = page.ChangedSince(uploaded);
    EXPECT_EQ((Vec2{float(area.x), float(area.y)}), glyph.uvMin * GlyphPage::Size);
    EXPECT_EQ(area.width, 30);
    EXPECT_EQ(area.height, 40);
}

TEST(Font, HasWhatTheGameWrites) {
    const Font& font = *Font::Default();
    const Glyph& box = font.Find(0xE000);
    EXPECT_GE(box.page, 0);
    for (uint32_t character : std::u32string_view(U"鱼鳗鲡Aé7￥×↕●◇▶▼✓…—🐟"))
        for (bool isBold : {false, true}) EXPECT_NE(&font.Find(character, isBold), &box) << character;
    EXPECT_NE(&font.Find(U'鱼', true), &font.Find(U'鱼', false));
    EXPECT_EQ(font.Find(0x200D).advance, 0); // this character joins emoji, and shows nothing itself
}

TEST(Font, GoesOnWithoutAFile) {
    LogCapture log;
    Font lost, font;
    lost.regular.file = font.bold.file = "nowhere/Lost.ttf";
    font.fallbacks = {&lost, Font::Default(), &font};
    EXPECT_EQ(&font.Find(U'鱼', true), &Font::Default()->Find(U'鱼', true));
    EXPECT_EQ(&lost.Find(U'鱼'), &Font::Default()->Find(0xE000));
    EXPECT_GT(lost.Ascent(), 0);
    EXPECT_TRUE(log.Contains("nowhere/Lost.ttf"));
    EXPECT_EQ(log.Text().find("Lost"), log.Text().rfind("Lost")) << "reported once";
}

TEST(Font, TakesWarmGlyphsFromTheCache) {
    namespace fs = std::filesystem;
    fs::path folder = fs::temp_directory_path() / "font-test-cache";
    fs::remove_all(folder);
    setenv("XDG_CACHE_HOME", folder.c_str(), 1);
    auto lastWritten = [&] {
        fs::file_time_type last{};
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            last = std::max(last, entry.last_write_time());
        return last;
    };

    Font first, next; // with another path, the file is opened again, as in the next start
    first.regular.file = "opentype/noto/NotoSansCJK-Regular.ttc";
    next.regular.file = "opentype/./noto/NotoSansCJK-Regular.ttc";
    first.Warm("鱼竿 fishing, 鱼");
    auto drawn = lastWritten();
    next.Warm("鱼竿 fishing, 鱼");
    EXPECT_EQ(lastWritten(), drawn) << "drawn again";
    for (uint32_t character : std::u32string_view(U"鱼竿 g,")) {
        const Glyph &expected = first.Find(character), &glyph = next.Find(character);
        EXPECT_NE(&glyph, &expected);
        EXPECT_EQ(glyph.advance, expected.advance);
        EXPECT_EQ(glyph.min, expected.min);
        EXPECT_EQ(TexelsOf(glyph), TexelsOf(expected));
    }
    fs::remove_all(folder);
}
