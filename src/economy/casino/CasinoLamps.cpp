#include "economy/casino/CasinoLamps.h"
#include "GameFramework/ShaderDefine.h"
#include "engine/graphics/Renderer.h"
#include "engine/math/Math.h"
#include "engine/scene/Time.h"

using GameFramework::ShaderDefine;

FIELDS(CasinoLamps, _pace, _dark)

void CasinoLamps::OnCreate() {
    for (Object* group : object.Children()) _groups.push_back(group->Get<Renderer>());
    LightUp();
}

void CasinoLamps::OnFrame() {
    auto before = static_cast<size_t>(_turns);
    _turns = Repeat(_turns + Time::Delta() * _pace, static_cast<float>(_groups.size()));
    if (static_cast<size_t>(_turns) != before) LightUp();
}

void CasinoLamps::LightUp() {
    for (size_t i = 0; i < _groups.size(); i++)
        ShaderDefine::SetColor(*_groups[i], i == static_cast<size_t>(_turns) ? Color::White : _dark);
}
