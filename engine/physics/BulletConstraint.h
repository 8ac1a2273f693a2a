#pragma once

#include <BulletDynamics/ConstraintSolver/btTypedConstraint.h>

#include <memory>

namespace Zelk
{

/// Owns a joint. Its owner adds it to the world and removes it before deleting it, both through `PhysicsWorld`.
class BulletConstraint
{
public:
    explicit BulletConstraint(btTypedConstraint* constraint) : mConstraint(constraint) {}
    btTypedConstraint* getConstraint() const { return mConstraint.get(); }

private:
    std::unique_ptr<btTypedConstraint> mConstraint;
};

} // namespace Zelk
