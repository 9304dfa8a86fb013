#include "effects/HitmarkerManager.h"
#include "GameFramework/Setter.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Time.h"

FIELDS(HitmarkerManager, _poolSize, _despawnDelay, _size, _sizeCurve, _hitMarkerModel, _hitMarkerKillModel)

void HitmarkerManager::OnCreate() {
    Setter::SetSingleInstance(_instance, this);
    for (int i = 0; i < _poolSize; i++) {
        Object* marker = Object::Create("Hit marker", &object);
        marker->SetActive(false);
        _hitMarkers.push_back({marker->Add<MeshRenderer>()});
    }
}

void HitmarkerManager::AddHitMarker(Vec3 pos, bool kill) {
    if (!_instance || _instance->_hitMarkers.empty()) return;
    HitmarkerManager& self = **_instance;
    HitMarker& marker = self._hitMarkers.Next();
    marker.timer = kill ? 2 : 1;
    marker.isKill = kill;
    marker.renderer->SetMesh(kill ? self._hitMarkerKillModel : self._hitMarkerModel);
    marker.renderer->object.SetPosition(pos);
    marker.renderer->object.SetActive(true);
}

void HitmarkerManager::OnLateFrame() {
    const Camera* viewer = Camera::Main();
    for (HitMarker& marker : _hitMarkers) {
        if (marker.timer <= 0) continue;
        marker.timer -= Time::Delta() / _despawnDelay;
        Object& object = marker.renderer->object;
        if (viewer) object.SetRotation(viewer->object.Rotation());
        object.SetLocalScale(Vec3::One *
                             (_size * _sizeCurve(marker.isKill ? marker.timer / 2 : marker.timer)));
        object.SetActive(marker.timer > 0);
    }
}
