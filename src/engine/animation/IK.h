#pragma once
#include "engine/scene/Component.h"

// Belongs on the tip of a limb, and bends the bones above so that the tip reaches a target. It solves this step by
// step, going back and forth between the tip and the first bone, in the space of the root, which is the first bone's
// parent (in the world's without one). A target that stands still there costs nothing. The tip keeps its rotation.
class IK : public Component {
    COMPONENT(IK, Component)
public:
    // After the late hooks that move targets.
    static constexpr int LateOrder = 100;

    Ref<Object> Target;

    // The limb's present pose becomes its shape at rest.
    void Init();
    // `hasStretched`: the bones already have the right length for this target.
    void ResolveIK(bool hasStretched);

    Vec3 GetPositionRootSpace(Vec3 position) const;
    Vec3 GetPositionRootSpace(const Object& node) const { return GetPositionRootSpace(node.Position()); }
    void SetPositionRootSpace(Object& node, Vec3 position) const;
    // The rotation from the node's space to the root's: the inverse of what SetRotationRootSpace takes.
    Quat GetRotationRootSpace(const Object& node) const;
    void SetRotationRootSpace(Object& node, Quat rotation) const;

protected:
    void OnCreate() override { Init(); }
    void OnLateFrame() override { ResolveIK(false); }
    void OnDestroy() override;

private:
    bool HasNews(Vec3 target);
    bool Stretch(Vec3 target);
    void Unstretch();
    void Straighten(Vec3 target);
    void Reach(Vec3 target);
    void TurnTowardsPole();
    void Apply();

    Vec3 _targetOffset;   // in the target's space
    int _chainLength = 2; // bones above the tip
    Ref<Object> _pole;    // the limb bends towards it
    bool _enableStretch = false;
    int _iterations = 5;
    float _delta = 0.001f;       // metres that the tip may miss the target by
    float _snapBackStrength = 1; // how much of the rest shape each solution starts from

    // In the order of the joints, from the first bone to the tip; positions and directions are in the root's space.
    std::vector<Ref<Object>> _bones;
    std::vector<Vec3> _positions;
    std::vector<Vec3> _startDirectionSucc; // to the next joint, at rest
    std::vector<Quat> _startRotationBone;
    std::vector<float> _bonesLength, _origBonesLength;
    float _origCompleteLengthSqr = 0;

    Ref<Object> _root;
    Ref<Object> _ownTarget; // made if no target was given
    Vec3 _lastPos;
    bool _stopResolving = false;
};
