#include "engine/math/Math.h"
#include "engine/text/TextLayout.h"
#include <ft2build.h>
#include <gtest/gtest.h>
#include FT_FREETYPE_H

// How much of a pixel the text covers, computed as in the shader.
static float Coverage(const TextLayout& layout, const TextStyle& style, Vec2 point) {
    const TextCharacter& character = layout.Characters()[0];
    const TextMesh& mesh = layout.Meshes()[character.mesh];
    const TextVertex &min = mesh.vertices[character.firstVertex],
                     &max = mesh.vertices[character.firstVertex + 2];
    Vec2 size = max.position - min.position, at = point - min.position, range = max.uv - min.uv;
    if (at.x < 0 || at.y < 0 || at.x > size.x || at.y > size.y) return 0;
    Vec2 texel = (min.uv + range * Vec2{at.x / size.x, at.y / size.y}) * GlyphPage::Size - Vec2{0.5f, 0.5f};
    int x = static_cast<int>(texel.x), y = static_cast<int>(texel.y);
    const uint8_t* texels = GlyphAtlas::Pages()[mesh.page]->Texels() + y * GlyphPage::Size + x;
    float right = texel.x - static_cast<float>(x), up = texel.y - static_cast<float>(y);
    float field = Lerp(Lerp(texels[0] / 255.f, texels[1] / 255.f, right),
                       Lerp(texels[GlyphPage::Size] / 255.f, texels[GlyphPage::Size + 1] / 255.f, right), up);
    return Clamp01((field - style.FaceEdge()) / (range.y / size.y * GlyphPage::FieldPerPage) + 0.5f);
}

TEST(TextPicture, LooksLikeTheFont) {
    FT_Library library;
    FT_Face face;
    ASSERT_EQ(FT_Init_FreeType(&library), 0);
    ASSERT_EQ(FT_New_Face(library, "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", 2, &face), 0);
    for (int size : {40, 90}) {
        FT_Set_Pixel_Sizes(face, 0, size);
        for (std::string_view text : {"g", "8", "鱼", "鳗", "●", "，"}) {
            TextStyle style{.size = static_cast<float>(size)};
            TextLayout layout;
            layout.Set(text, style, {200, 200});
            Vec2 pen{layout.Characters()[0].x, layout.Lines()[0].baseline};

            FT_Load_Char(face, layout.Characters()[0].code, FT_LOAD_RENDER | FT_LOAD_NO_HINTING);
            const FT_Bitmap& expected = face->glyph->bitmap;
            float difference = 0, ink = 0;
            for (int y = 0; y < static_cast<int>(expected.rows); y++)
                for (int x = 0; x < static_cast<int>(expected.width); x++) {
                    Vec2 middle{static_cast<float>(face->glyph->bitmap_left + x) + 0.5f,
                                static_cast<float>(face->glyph->bitmap_top - y) - 0.5f};
                    float covered = expected.buffer[y * expected.pitch + x] / 255.f;
                    difference += std::abs(Coverage(layout, style, pen + middle) - covered);
                    ink += covered;
                }
            EXPECT_LT(difference / ink, 0.05f) << text << " at " << size;
        }
    }
    FT_Done_Face(face);
    FT_Done_FreeType(library);
}
