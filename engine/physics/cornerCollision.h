#pragma once

class btCollisionDispatcher;

/// A cheap way for boxes to meet the terrain: with their corners alone. The general one searches for the nearest points
/// of the box and each triangle below it, which in a fight takes longer than all the rest of the physics. The price is
/// that the crest of a hill may reach into a face, so it is only for bodies that ask for it: crates, debris and the
/// dead.

namespace Zelk
{

class BulletRigidBody;

void registerCornerCollision(btCollisionDispatcher& dispatcher);

/// Before the body's first step. Those of its shapes that are no boxes stay as they are.
void meetTerrainWithCorners(BulletRigidBody& body);

} // namespace Zelk
