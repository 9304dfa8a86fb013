#include "engine/graphics/Light.h"
#include "engine/graphics/WorldPainter.h"

FIELDS(Light, _kind, _color, _intensity, _reach)

void Light::OnEnable() { WorldPainter::Get().lights.push_back(this); }
void Light::OnDisable() { std::erase(WorldPainter::Get().lights, this); }
