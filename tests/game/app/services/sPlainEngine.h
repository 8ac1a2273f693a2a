#pragma once

#include "engine/frame/cGameEngine.h"
#include "tests/support/GpuFixture.h"
#include "tests/support/sGameContent.h"

/// An engine for its queue and its files. Made after the phone, it has its cache there.
struct sPlainEngine
{
    sPlainEngine()
    {
        useGameContent();
        setenv("ALSOFT_DRIVERS", "null", 1); // nobody listens
        engine.emplace(Zelk::cGameEngine::ThreadedTasks);
    }

    void runQueue(float seconds) { engine->mMainQueue.process(seconds); }

    cOffscreenContext context;
    std::optional<Zelk::cGameEngine> engine;
};
