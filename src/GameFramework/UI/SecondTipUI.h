#pragma once
#include <string>

// A short message for the player, from anywhere: SecondTipUI::Show("请输入房间名称");
class SecondTipUI {
public:
    static void Show(const std::string& text);
};
