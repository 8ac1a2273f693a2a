#pragma once

#include "engine/core/cSmartPtr.h"

#include <cstdint>
#include <string>

class cCloudSaveData;
class cUserData;

/// Keeps the save game at one with the signed-in player's copy in the cloud. That copy is asked for, merged, and only
/// then written, so no progress is ever written over unread. Whenever another phone may have played on meanwhile, this
/// begins anew.
///
/// The save game belongs to who signs in first. If another player does so later, his own takes its place in the next
/// menu, from this phone or from the cloud, and the first one's waits here until he is back. Who has none anywhere goes
/// on with the one that is here: perhaps only his account is new.
class cCloudSync : public Zelk::cWeakPtrBase
{
public:
    explicit cCloudSync(cUserData& saveGame) : mSaveGame(saveGame) {}

    /// Asks for the copy, unless that is done, nobody is signed in or the phone is offline.
    void startSync();
    void startAnew(); // after a time in the background, for one

    /// Whether it is worth a moment's wait before the story goes on. Once a run, that is also for who may still be
    /// signing in.
    bool isCopyAwaited() const;
    void stopWaiting() { mMaySignIn = false; }
    bool isMerged() const { return mState == eState::Merged; } // only now do saves go there

    /// Goes on with the signed-in player's save game, and merges the copy if it has come. Only for where nothing tells
    /// the story: a camp or a run would go on with another.
    void mergeCopy();

    void setEnabled(bool enabled); // the player's switch. Either way all begins anew.

    /// Before the story is reset: another player's waits here for him instead, and this answers true.
    bool setAside();

    void prepareSave(); // merges the copy, too, wherever the player is, if his story stays as it is
    void send(const void* saveGame, uint32_t size);

private:
    enum class eState
    {
        Unknown,   // at first, and after all that may have changed it: a rest, another player, no network
        Awaited,   // asked for. If that fails, nothing is known again.
        HeldBack,  // it has come; if it brings another story, that waits for the next menu
        Merged,    // saves go there
        LeftAlone, // it has come, but is damaged
    };

    bool isPossible() const;
    bool isAnothers() const;
    void changeSaveGame();
    void merge();
    void onCloudLoadFinished(bool success, cCloudSaveData* data, Zelk::cSmartPtrBase* context);

    cUserData& mSaveGame;
    eState mState = eState::Unknown;
    bool mMaySignIn = true;                          // until PLAY has waited for that
    std::string mPlayerID;                           // who is signed in; the copy is his
    std::string mCopy;                               // while it is held back; empty when he has none yet
    Zelk::shared_ptr<Zelk::cSmartPtrBase> mQuestion; // the last one; answers to earlier ones may be days old
};
