#pragma once

/// The ways out of a run. They are called from inside the world, which must outlive the call.
class cGameWorldZoduzoruziCallback
{
public:
    virtual void exitToBase() = 0; // to the camp, or the choice of maps
    virtual void nextLevel() = 0;  // the next map of the same kind

protected:
    ~cGameWorldZoduzoruziCallback() = default;
};
