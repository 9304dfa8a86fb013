#pragma once
// For the sources of this folder only.

#include "engine/physics/PhysicsState.h"
#include <BulletDynamics/ConstraintSolver/btTypedConstraint.h>
#include <limits>

class Joint;

// Brings the two sides of a joint to the speeds that it wants, together with the library's contacts. Ours, because the
// library's own joints have no mass scales, and no springs that stay calm however stiff they are.
class JointSolver final : public btTypedConstraint {
public:
    enum Slot { PointX, PointY, PointZ, TurnX, TurnY, TurnZ, Motor, Elastic, Limit, SlotCount };

    // For the speed of the own side against the other, along or around an axis.
    struct Wish {
        btVector3 along{0, 0, 0}, ownTurn{0, 0, 0}, otherTurn{0, 0, 0};
        btScalar speed = 0;
        btScalar softness = 0; // by how much the speed gives way to an impulse
        btScalar min = -std::numeric_limits<btScalar>::max(), max = -min; // of the impulse

        bool IsFirm() const {
            return softness == 0 && -min == max && max == std::numeric_limits<btScalar>::max();
        }
    };

    JointSolver(Joint& joint, BodyState& own, BodyState* other);
    ~JointSolver() override;

    // ---- For Joint::Prepare, before each step
    void KeepTogether();
    void KeepTurn(Slot slot, const btVector3& axis, btScalar error);
    void Want(Slot slot, const Wish& wish);
    Wish Along(const btVector3& axis) const;
    static Wish Around(const btVector3& axis);
    // The speed that takes an error back bit by bit.
    btScalar Repair(btScalar error) const;
    // A spring does so instead. It is solved for the end of the step, so it never swings up.
    void Soften(Wish& wish, btScalar error, btScalar stiffness, btScalar damping) const;

    btVector3 gap;                  // between the points that belong together, from the other side's
    btMatrix3x3 ownAxes, otherAxes; // of the objects; equal when they are as they were joined
    btScalar stepLength = 1;

    btScalar ImpulseOf(Slot slot) const { return _rows[slot].impulse; }
    // What moves by code takes along what sleeps.
    void WakeSides();

    Joint& joint;
    BodyState& own;
    BodyState* const other;

private:
    struct Row : Wish {
        bool isWanted = false;
        btVector3 ownChange, ownTurnChange, otherChange, otherTurnChange; // of the speeds by an impulse of 1
        btScalar give = 0;                                                // impulse for a difference of speed
        btScalar impulse = 0;
    };

    void buildJacobian() override;
    void solveConstraintObsolete(btSolverBody& a, btSolverBody& b, btScalar) override;
    void PrepareFirmRows();
    void SolveFirmRows(btSolverBody& a, btSolverBody& b);
    static btScalar Missing(const Row& row, const btSolverBody& a, const btSolverBody& b);
    static void Push(Row& row, btSolverBody& a, btSolverBody& b, btScalar impulse);
    // The library would solve what we solve ourselves.
    void getInfo1(btConstraintInfo1* info) override { info->m_numConstraintRows = info->nub = 0; }
    void getInfo2(btConstraintInfo2*) override {}
    void setParam(int, btScalar, int) override {}
    btScalar getParam(int, int) const override { return 0; }

    Row _rows[SlotCount];
    // What must hold exactly is solved at one go, else long levers and light bodies would swing each other up.
    static constexpr int MostFirmRows = 6;
    Row* _firmRows[MostFirmRows];
    int _firmRowCount = 0;
    double _triangle[MostFirmRows][MostFirmRows]; // its square is how the rows affect each other
    btVector3 _ownArm, _otherArm;                 // from the centres of mass to the points
    bool _isFirstRound = false;
};
