#pragma once

class DrawList;

// A function that draws in front of the world, in pixels from the window's lower left corner:
//     static ScreenLayer screens(&ScreenPainter::DrawAll);
class ScreenLayer {
public:
    explicit ScreenLayer(void (*draw)(DrawList&));
};
