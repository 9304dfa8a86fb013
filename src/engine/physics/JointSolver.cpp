#include "engine/physics/JointSolver.h"
#include "engine/physics/Joint.h"
#include "engine/scene/Time.h"

static constexpr btScalar RepairedInStep = 0.2f; // share of an error

JointSolver::JointSolver(Joint& joint, BodyState& own, BodyState* other)
    : btTypedConstraint(D6_CONSTRAINT_TYPE, own.rigid, other ? other->rigid : getFixedBody()), joint(joint),
      own(own), other(other) {
    PhysicsState& state = PhysicsState::Get();
    state.world.addConstraint(this, true);
    state.world.refreshBroadphaseProxy(&own.rigid); // drops the contacts between the two
    state.joints.push_back(this);
}

JointSolver::~JointSolver() {
    PhysicsState& state = PhysicsState::Get();
    state.world.removeConstraint(this);
    if (own.rigid.isInWorld()) state.world.refreshBroadphaseProxy(&own.rigid);
    std::erase(state.joints, this);
}

void JointSolver::WakeSides() {
    if (!other || own.rigid.isActive() == other->rigid.isActive()) return;
    own.body.WakeUp();
    other->body.WakeUp();
}

// ---- Wishes

JointSolver::Wish JointSolver::Along(const btVector3& axis) const {
    return {axis, _ownArm.cross(axis), _otherArm.cross(axis)};
}

JointSolver::Wish JointSolver::Around(const btVector3& axis) { return {{0, 0, 0}, axis, axis}; }

btScalar JointSolver::Repair(btScalar error) const { return -RepairedInStep * error / stepLength; }

void JointSolver::Soften(Wish& wish, btScalar error, btScalar stiffness, btScalar damping) const {
    btScalar hardness = stepLength * (damping + stepLength * stiffness);
    if (hardness <= 0) {
        wish.min = wish.max = 0;
        return;
    }
    wish.softness = 1 / hardness;
    wish.speed = -error * stepLength * stiffness * wish.softness;
}

void JointSolver::KeepTogether() {
    for (int i = 0; i < 3; i++) {
        btVector3 axis(0, 0, 0);
        axis[i] = 1;
        Wish wish = Along(axis);
        wish.speed = Repair(gap[i]);
        Want(static_cast<Slot>(PointX + i), wish);
    }
}

void JointSolver::KeepTurn(Slot slot, const btVector3& axis, btScalar error) {
    Wish wish = Around(axis);
    wish.speed = Repair(error);
    Want(slot, wish);
}

void JointSolver::Want(Slot slot, const Wish& wish) {
    Row& row = _rows[slot];
    static_cast<Wish&>(row) = wish;
    row.isWanted = true;
    auto change = [&](const btRigidBody& side, float scale, const btVector3& turn, btVector3& speed,
                      btVector3& spin) {
        speed = wish.along * (side.getInvMass() * scale);
        spin = side.getInvInertiaTensorWorld() * turn * scale * side.getAngularFactor();
        return wish.along.dot(speed) + turn.dot(spin);
    };
    btScalar yield =
        change(m_rbA, joint._massScale, row.ownTurn, row.ownChange, row.ownTurnChange) +
        change(m_rbB, joint._connectedMassScale, row.otherTurn, row.otherChange, row.otherTurnChange);
    row.give = yield + row.softness > 0 ? 1 / (yield + row.softness) : 0;
}

// ---- Called by Bullet

void JointSolver::buildJacobian() {
    stepLength = Time::StepLength();
    btTransform ownObject = own.ObjectPose(),
                otherObject = other ? other->ObjectPose() : btTransform::getIdentity();
    btVector3 ownPoint = ownObject * ToBullet(joint._anchor * own.body.object.Scale());
    btVector3 otherScaled =
        ToBullet(joint._connectedAnchor * (other ? other->body.object.Scale() : Vec3::One));
    btVector3 otherPoint = otherObject * otherScaled;
    gap = ownPoint - otherPoint;
    _ownArm = ownPoint - m_rbA.getCenterOfMassPosition();
    _otherArm = otherPoint - m_rbB.getCenterOfMassPosition();
    ownAxes = ownObject.getBasis();
    otherAxes = otherObject.getBasis() * btMatrix3x3(ToBullet(joint._turn));
    for (Row& row : _rows) row.isWanted = false;
    joint.Prepare(*this);
    for (Row& row : _rows)
        if (!row.isWanted) row.impulse = 0;
    PrepareFirmRows();
    _isFirstRound = true;
}

void JointSolver::PrepareFirmRows() {
    _firmRowCount = 0;
    for (Row& row : _rows)
        if (row.isWanted && row.give > 0 && row.IsFirm()) _firmRows[_firmRowCount++] = &row;
    for (int i = 0; i < _firmRowCount; i++) {
        const Row& row = *_firmRows[i];
        for (int j = 0; j <= i; j++) {
            const Row& by = *_firmRows[j];
            double rest = row.along.dot(by.ownChange + by.otherChange) + row.ownTurn.dot(by.ownTurnChange) +
                          row.otherTurn.dot(by.otherTurnChange);
            double least = rest * 1e-6;
            for (int k = 0; k < j; k++) rest -= _triangle[i][k] * _triangle[j][k];
            _triangle[i][j] = i == j ? std::sqrt(std::max(rest, least)) : rest / _triangle[j][j];
        }
    }
}

void JointSolver::SolveFirmRows(btSolverBody& a, btSolverBody& b) {
    double impulses[MostFirmRows];
    for (int i = 0; i < _firmRowCount; i++) {
        impulses[i] = Missing(*_firmRows[i], a, b);
        for (int k = 0; k < i; k++) impulses[i] -= _triangle[i][k] * impulses[k];
        impulses[i] /= _triangle[i][i];
    }
    for (int i = _firmRowCount; i-- > 0;) {
        for (int k = i + 1; k < _firmRowCount; k++) impulses[i] -= _triangle[k][i] * impulses[k];
        impulses[i] /= _triangle[i][i];
    }
    for (int i = 0; i < _firmRowCount; i++) Push(*_firmRows[i], a, b, static_cast<btScalar>(impulses[i]));
}

// How much of the speed that the row wants is still missing.
btScalar JointSolver::Missing(const Row& row, const btSolverBody& a, const btSolverBody& b) {
    auto speed = [&](const btSolverBody& side, const btVector3& turn) {
        return row.along.dot(side.m_linearVelocity + side.m_externalForceImpulse +
                             side.getDeltaLinearVelocity()) +
               turn.dot(side.m_angularVelocity + side.m_externalTorqueImpulse +
                        side.getDeltaAngularVelocity());
    };
    return row.speed - (speed(a, row.ownTurn) - speed(b, row.otherTurn));
}

void JointSolver::Push(Row& row, btSolverBody& a, btSolverBody& b, btScalar impulse) {
    row.impulse += impulse;
    a.internalApplyImpulse(row.ownChange, row.ownTurnChange, impulse);
    b.internalApplyImpulse(row.otherChange, row.otherTurnChange, -impulse);
}

void JointSolver::solveConstraintObsolete(btSolverBody& a, btSolverBody& b, btScalar) {
    // Begins with the last step's impulses, since this step's will be similar.
    if (std::exchange(_isFirstRound, false))
        for (Row& row : _rows) Push(row, a, b, std::exchange(row.impulse, 0));
    for (Row& row : _rows) {
        if (!row.isWanted || row.IsFirm()) continue;
        btScalar impulse = row.impulse + (Missing(row, a, b) - row.softness * row.impulse) * row.give;
        Push(row, a, b, btMax(row.min, btMin(row.max, impulse)) - row.impulse);
    }
    SolveFirmRows(a, b);
}
