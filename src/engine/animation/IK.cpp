#include "engine/animation/IK.h"
#include "engine/math/Math.h"

FIELDS(IK, Target, _targetOffset, _chainLength, _pole, _enableStretch, _iterations, _delta, _snapBackStrength)

void IK::Init() {
    _chainLength = std::max(_chainLength, 1);
    size_t joints = _chainLength + 1;
    _bones.clear();
    _positions.assign(joints, {});
    _startDirectionSucc.assign(joints, {});
    _startRotationBone.assign(joints, {});
    _bonesLength.assign(joints - 1, 0);
    _origBonesLength.assign(joints - 1, 0);

    std::vector<Ref<Object>> bones;
    Object* root = &object;
    for (size_t i = 0; i < joints; i++) {
        if (!root) throw std::runtime_error("The chain value is longer than the ancestor chain!");
        bones.insert(bones.begin(), root);
        root = root->Parent();
    }
    _bones = std::move(bones);
    _root = root;

    if (!Target) {
        if (!_ownTarget) _ownTarget = Object::Create(object.Name() + " Target");
        _ownTarget->SetPosition(object.Position());
        Target = _ownTarget;
    }

    Vec3 next = GetPositionRootSpace(*Target);
    float length = 0;
    for (size_t i = joints; i-- > 0;) {
        Vec3 position = GetPositionRootSpace(*_bones[i]);
        _startRotationBone[i] = GetRotationRootSpace(*_bones[i]);
        _startDirectionSucc[i] = next - position;
        if (i < joints - 1) length += _bonesLength[i] = _startDirectionSucc[i].Length();
        next = position;
    }
    _origBonesLength = _bonesLength;
    _origCompleteLengthSqr = length * length;
}

void IK::OnDestroy() { Destroy(_ownTarget); }

void IK::ResolveIK(bool hasStretched) {
    if (!Target) return;
    if (_chainLength != static_cast<int>(_bonesLength.size())) Init();
    if (_bones.empty()) return; // there are fewer parents than _chainLength

    for (size_t i = 0; i < _bones.size(); i++) _positions[i] = GetPositionRootSpace(*_bones[i]);
    Vec3 target = GetPositionRootSpace(Target->Position() + Target->Rotation() * _targetOffset);
    if (hasStretched)
        _stopResolving = false;
    else if (!HasNews(target))
        return;
    _lastPos = target;

    if ((target - _positions[0]).SqrLength() >= _origCompleteLengthSqr) {
        if (!hasStretched && Stretch(target)) return ResolveIK(true);
        Straighten(target);
    } else {
        Unstretch();
        Reach(target);
    }
    if (_pole) TurnTowardsPole();
    Apply();
}

// A target that stands still is solved once more, then left alone.
bool IK::HasNews(Vec3 target) {
    bool isSame = Approximately((target - _lastPos).SqrLength(), 0);
    if (isSame && _stopResolving) return false;
    _stopResolving = isSame;
    return true;
}

// The third bone shrinks by what the second grows, so that only this one changes its shape.
bool IK::Stretch(Vec3 target) {
    if (!_enableStretch || _chainLength < 2 || _origBonesLength[1] <= 0) return false;
    float stretch = Distance(target, _positions[1]) / _origBonesLength[1];
    if (stretch <= 0) return false;
    _bones[1]->SetLocalScale({1, stretch, 1});
    _bones[2]->SetLocalScale({1, 1 / stretch, 1});
    _bonesLength[1] = stretch * _origBonesLength[1];
    return true;
}

void IK::Unstretch() {
    if (_chainLength < 2 || _bonesLength[1] == _origBonesLength[1]) return;
    _bones[1]->SetLocalScale(Vec3::One);
    _bones[2]->SetLocalScale(Vec3::One);
    _bonesLength[1] = _origBonesLength[1];
}

void IK::Straighten(Vec3 target) {
    Vec3 direction = (target - _positions[0]).Normalized();
    for (size_t i = 1; i < _positions.size(); i++)
        _positions[i] = _positions[i - 1] + direction * _bonesLength[i - 1];
}

void IK::Reach(Vec3 target) {
    size_t tip = _positions.size() - 1;
    for (size_t i = 0; i < tip; i++)
        _positions[i + 1] =
            Lerp(_positions[i + 1], _positions[i] + _startDirectionSucc[i], _snapBackStrength);
    for (int pass = 0; pass < _iterations; pass++) {
        _positions[tip] = target;
        for (size_t i = tip - 1; i > 0; i--)
            _positions[i] =
                _positions[i + 1] + (_positions[i] - _positions[i + 1]).Normalized() * _bonesLength[i];
        for (size_t i = 1; i <= tip; i++)
            _positions[i] =
                _positions[i - 1] + (_positions[i] - _positions[i - 1]).Normalized() * _bonesLength[i - 1];
        if ((_positions[tip] - target).SqrLength() < _delta * _delta) return;
    }
}

// Each joint may turn about the line between its neighbours.
void IK::TurnTowardsPole() {
    Vec3 pole = GetPositionRootSpace(*_pole);
    for (size_t i = 1; i + 1 < _positions.size(); i++) {
        Vec3 start = _positions[i - 1], axis = (_positions[i + 1] - start).Normalized();
        float angle = SignedAngle(ProjectOnPlane(_positions[i] - start, axis),
                                  ProjectOnPlane(pole - start, axis), axis);
        _positions[i] = start + Quat::AngleAxis(angle, axis) * (_positions[i] - start);
    }
}

void IK::Apply() {
    Quat tip = object.Rotation();
    for (size_t i = 0; i < _bones.size(); i++) {
        if (i > 0) SetPositionRootSpace(*_bones[i], _positions[i]);
        if (i + 1 == _bones.size()) return object.SetRotation(tip);
        Quat turn = Quat::FromTo(_startDirectionSucc[i], _positions[i + 1] - _positions[i]);
        SetRotationRootSpace(*_bones[i], turn * _startRotationBone[i].Inverse());
    }
}

// ---- The root's space: turned and moved like it, but never scaled

Vec3 IK::GetPositionRootSpace(Vec3 position) const {
    return _root ? _root->Rotation().Inverse() * (position - _root->Position()) : position;
}

void IK::SetPositionRootSpace(Object& node, Vec3 position) const {
    node.SetPosition(_root ? _root->Rotation() * position + _root->Position() : position);
}

Quat IK::GetRotationRootSpace(const Object& node) const {
    return node.Rotation().Inverse() * (_root ? _root->Rotation() : Quat::Identity);
}

void IK::SetRotationRootSpace(Object& node, Quat rotation) const {
    node.SetRotation(_root ? _root->Rotation() * rotation : rotation);
}
