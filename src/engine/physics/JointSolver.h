#pragma once
// For the sources of this folder only.

#include "engine/physics/PhysicsState.h"
#include <BulletDynamics/ConstraintSolver/btTypedConstraint.h>
#include <limits>

class Joint;

// Brings the two sides of a joint to the speeds that the joint wants, in the same rounds in which Bullet solves
// contacts. It replaces Bullet's joints, because those have no mass scales, and their stiff springs begin to shake.
class JointSolver final : public btTypedConstraint {
public:
    enum Slot { PointX, PointY, PointZ, TurnX, TurnY, TurnZ, Motor, Elastic, Limit, SlotCount };

    // The speed that the own side should have relative to the other one, along or around an axis.
    struct Wish {
        btVector3 along{0, 0, 0}, ownTurn{0, 0, 0}, otherTurn{0, 0, 0};
        btScalar speed = 0;
        btScalar softness = 0; // how much of the speed is given up for each unit of impulse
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
    // The speed that corrects an error bit by bit, over some steps.
    btScalar Repair(btScalar error) const;
    // Lets a spring correct the error. It is solved for the end of the step, so it stays calm however stiff it is.
    void Soften(Wish& wish, btScalar error, btScalar stiffness, btScalar damping) const;

    btVector3 gap;                  // from the other side's anchor to the own one
    btMatrix3x3 ownAxes, otherAxes; // of the objects; equal when both are turned as they were when joined
    btScalar stepLength = 1;

    btScalar ImpulseOf(Slot slot) const { return _rows[slot].impulse; }
    // Wakes both sides when one of them is awake.
    void WakeSides();

    Joint& joint;
    BodyState& own;
    BodyState* const other;

private:
    struct Row : Wish {
        bool isWanted = false;
        btVector3 ownChange, ownTurnChange, otherChange, otherTurnChange; // how an impulse of 1 changes each speed
        btScalar give = 0;                                                // impulse that changes the speed by 1
        btScalar impulse = 0;
    };

    void buildJacobian() override;
    void solveConstraintObsolete(btSolverBody& a, btSolverBody& b, btScalar) override;
    void PrepareFirmRows();
    void SolveFirmRows(btSolverBody& a, btSolverBody& b);
    static btScalar Missing(const Row& row, const btSolverBody& a, const btSolverBody& b);
    static void Push(Row& row, btSolverBody& a, btSolverBody& b, btScalar impulse);
    // With no rows, Bullet leaves the joint to solveConstraintObsolete.
    void getInfo1(btConstraintInfo1* info) override { info->m_numConstraintRows = info->nub = 0; }
    void getInfo2(btConstraintInfo2*) override {}
    void setParam(int, btScalar, int) override {}
    btScalar getParam(int, int) const override { return 0; }

    Row _rows[SlotCount];
    // Rows that must hold exactly are solved together. One by one, joints with long levers or light bodies would shake.
    static constexpr int MostFirmRows = 6;
    Row* _firmRows[MostFirmRows];
    int _firmRowCount = 0;
    double _triangle[MostFirmRows][MostFirmRows]; // the Cholesky factor of the rows' effects on each other
    btVector3 _ownArm, _otherArm;                 // from the centres of mass to the points
    bool _isFirstRound = false;
};
