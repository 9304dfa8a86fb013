#include "economy/casino/MachineSlot.h"
#include "GameFramework/ShaderDefine.h"
#include "core/GameInfo.h"
#include "economy/casino/SlotPrize.h"
#include "effects/ItemSkin.h"
#include "effects/ShaderManager.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Tween.h"

FIELDS(MachineSlot, _plate, _model, _room, _wonDistance, _wonScale)

static constexpr float PopSeconds = 0.6f;

void MachineSlot::OnCreate() { _place = object.LocalPosition(); }

static Color ColorOf(Rarity rarity) {
    const GameInfo& info = **GameInfo::Instance;
    if (rarity == Rarity::Legendary) return info.LegendaryColor;
    return rarity == Rarity::Rare ? info.RareColor : info.CommonColor;
}

void MachineSlot::Show(const SlotPrize& prize) {
    GameFramework::ShaderDefine::SetColor(*_plate, ColorOf(prize.Skin().rarity));

    // As large as the room allows, with the broad side to the front.
    Mesh* mesh = prize.Mesh();
    Vec3 extents = mesh->GetBounds().Extents();
    Quat turn = Quat::AngleAxis(extents.z > extents.x ? 90 : 0, Vec3::Up);
    Bounds bounds = mesh->GetBounds().Transformed(Mat4::Pose({}, turn, Vec3::One));
    Vec3 size = bounds.Extents() * 2;
    float scale = std::min({_room.x / size.x, _room.y / size.y, _room.z / size.z});
    _model->SetMesh(mesh);
    _model->object.SetLocalPose(Vec3::Forward * (_room.z / 2) - bounds.Center() * scale, turn);
    _model->object.SetLocalScale(Vec3::One * scale);
    ShaderManager::ApplyItemSkin(prize.Skin(), *_model);
}

void MachineSlot::PopOut() { GoTo(_place + object.LocalRotation().Forward() * _wonDistance, _wonScale); }

void MachineSlot::PopIn() { GoTo(_place, 1); }

void MachineSlot::GoTo(Vec3 place, float scale) {
    Tween::Cancel(&object);
    Tween::MoveLocal(&object, place, PopSeconds).Ease(Ease::OutBack);
    Tween::Scale(&object, Vec3::One * scale, PopSeconds).Ease(Ease::OutBack);
}
