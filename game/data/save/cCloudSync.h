#pragma once

#include "engine/core/cSmartPtr.h"

#include <cstdint>
#include <string>

class cCloudSaveData;
class cUserData;

/// Keeps the save game at one with the signed-in player's copy in the cloud. A run asks for that copy once, merges it,
/// and sends nothing before: so no progress is ever written over unread.
class cCloudSync : public Zelk::cWeakPtrBase
{
public:
    explicit cCloudSync(cUserData& saveGame) : mSaveGame(saveGame) {}

    /// Asks for the copy, unless this run has done so, nobody is signed in or the phone is offline.
    void startSync();
    bool isCopyAwaited() const { return mState == eState::Awaited; }
    bool isMerged() const { return mState == eState::Merged; } // only now do saves go there

    /// Merges the copy if it has come. Only for where nothing tells the story: a camp or a run would go on with
    /// another.
    void mergeCopy();

    void leaveAlone();             // for the rest of this run
    void setEnabled(bool enabled); // the player's switch. Either way all begins anew.

    void send(const void* saveGame, uint32_t size);

private:
    enum class eState
    {
        Unknown,
        Awaited,
        HeldBack, // until it may be merged
        Merged,
        LeftAlone,
    };

    void onCloudLoadFinished(bool success, cCloudSaveData* data, Zelk::cSmartPtrBase* context);

    cUserData& mSaveGame;
    eState mState = eState::Unknown;
    std::string mPlayerID; // whose copy was asked for; nobody else's is written
    std::string mCopy;     // while it is held back; empty when this player has none yet
};
