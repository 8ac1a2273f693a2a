#pragma once

#include "engine/world/cActor.h"

class cActorVehicle;

/// The gun that rides on the convoy's leader.
class cActorConvoyTurret : public Zelk::cActor
{
public:
    void setTurretRenderModelFilename(const std::string& file);
    void setTurretLocalPos(const Zelk::vec3& position);
    void setTurretLocalOri(const Zelk::quat& orientation);
    void setVehicle(cActorVehicle* vehicle);

    void setTurretTargetPos(const Zelk::vec3& target);
    void setEngage(bool engage);
};
