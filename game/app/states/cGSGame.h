#pragma once

#include "game/app/states/cGameState.h"
#include "game/worlds/gameplay/cGameWorldZoduzoruziCallback.h"

class cGameWorldZoduzoruzi;

/// A run. The parameter, "survival" or "killemall", or else the story's progress decides which mode's world is played.
/// It is left for where it was chosen.
class cGSGame : public cGameState, public cGameWorldZoduzoruziCallback
{
public:
    cGSGame();
    ~cGSGame() override;

    void onEnter(const char* previousState, const char* parameter) override;
    void onLoadingFinished() override;
    void update(float dt) override;

    void exitToBase() override;
    void nextLevel() override;
    void onLoadingDeinit() override;
    void onExit(const char* nextState) override;

    cGameWorldZoduzoruzi* getWorld() const { return mWorld.get(); } // null between runs

private:
    cGameWorldZoduzoruzi* createWorld(std::string_view parameter);
    void onLoadingInitRampage();

    Zelk::shared_ptr<cGameWorldZoduzoruzi> mWorld;
};
