#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Sprite.h"

ENUM(FillMethod, Left, Right, Bottom, Top, Clockwise, CounterClockwise)

// A sprite, or a plain rectangle without one. A sprite's border keeps its size while the rest is stretched.
class Picture : public Graphic, public LayoutSource {
    COMPONENT(Picture, Graphic)
public:
    Sprite* GetSprite() const { return _sprite; }
    void SetSprite(Sprite* sprite);
    // A sprite that nobody else has.
    void SetSprite(std::shared_ptr<Sprite> sprite);
    void SetKeepAspect(bool keep);

    // How much of it shows, from 0 to 1. Round ones begin at the top.
    float Fill() const { return _fill; }
    void SetFill(float fill);

    LayoutSizes LayoutWidth() const override;
    LayoutSizes LayoutHeight(float width) const override;

protected:
    void Draw(ScreenMesh& mesh) override;

private:
    Rect Place() const;
    Rect Shown(const Rect& place) const;
    void DrawRound(ScreenMesh& mesh, const ScreenLook& look, const Rect& place) const;

    Sprite* _sprite = nullptr;
    FillMethod _fillMethod = FillMethod::Left;
    float _fill = 1;
    bool _keepsAspect = false;
    std::shared_ptr<Sprite> _own;
};

// A texture as it is: what a camera draws, a video, pixels made by code.
class TexturePicture : public Graphic {
    COMPONENT(TexturePicture, Graphic)
public:
    void SetTexture(Texture* texture);
    Texture* GetTexture() const { return _texture; }
    // The part of the texture that shows, in shares of it.
    void SetPart(const Rect& part);

protected:
    void Draw(ScreenMesh& mesh) override;

private:
    Texture* _texture = nullptr;
    Vec4 _part{0, 0, 1, 1};
};
