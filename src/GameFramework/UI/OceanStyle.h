#pragma once
#include "engine/scene/Component.h"

ENUM(Letters, Text, Small, Heading, Title)

// Gives a part of a screen in a data file the look that OceanUI gives to those made by code:
//     "Picture": {}, "OceanStyle": {"_sprite": "gold"}                  of OceanUISprites
//     "Picture": {"_color": "coral"}, "OceanStyle": {"_shape": "plain"} of GuideUIStyle
//     "Label": {"_text": "存档"}, "OceanStyle": {"_letters": "Title"}
class OceanStyle : public Component {
    COMPONENT(OceanStyle, Component)
protected:
    void OnCreate() override;

private:
    std::string _sprite, _shape;
    Letters _letters = Letters::Text;
};
