#pragma once
#include "engine/text/TextLayout.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"

// A text.
class Label : public Graphic, public LayoutSource {
    COMPONENT(Label, Graphic)
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    const TextStyle& Style() const { return _style; }
    void SetStyle(const TextStyle& style);

    // The lines, characters and vertices of the present text.
    const TextLayout& Laid();
    // `effect` may change the vertices each time after the text was laid out. Redraw() lets it run again.
    void SetEffect(std::function<void(TextLayout&)> effect);

    LayoutSizes LayoutWidth() const override;
    LayoutSizes LayoutHeight(float width) const override;

protected:
    void Draw(ScreenMesh& mesh) override;

private:
    std::string _text;
    TextStyle _style;
    Vec4 _margins; // left, bottom, right, top
    TextLayout _layout;
    std::function<void(TextLayout&)> _effect;
};
