#pragma once

#include "engine/core/FastDelegate.h"
#include "engine/core/cSmartPtr.h"

#include <string>
#include <vector>

/// A match in which the players take turns. Android's games service has none, so a match knows nothing but its ID, and
/// the game makes none. Main thread only.
class cTurnBasedMatch : public Zelk::cSmartPtrBase
{
public:
    using tDelegate = fastdelegate::FastDelegate1<cTurnBasedMatch*>;

    explicit cTurnBasedMatch(const char* matchID) : mID(matchID) {}

    std::string getID() const { return mID; }
    int getStatus() const { return 0; }
    int getPlayerCount() const { return 0; }
    std::string getCurrentPlayerID() const { return ""; }
    std::string getPlayerID(int index) const { return ""; }
    std::string getPlayerName(int index) const { return "Unknown"; }
    const void* getPlayerPhoto(int index) const { return nullptr; }
    int getPlayerOutcome(int index) const { return 0; }
    int getPlayerStatus(int index) const { return 0; }

    void updateData(int mode, const void* data, unsigned size, const int* outcomes) {}
    void rematch(const tDelegate& done) {}
    void downloadPlayerNames(const tDelegate& done);
    void downloadDataAndPlayers(const tDelegate& done) { mData.clear(); }

private:
    std::string mID;
    std::string mData;
    std::vector<std::string> mPlayers;
};

/// Keeps a delegate until the service answers, and returns the number of that request; 0 for an empty one.
int addDelegate(const cTurnBasedMatch::tDelegate& delegate);

/// The answer: calls the request's delegate, once, with the one match that has this ID.
void callAndDeleteDelegate(int requestID, const char* matchID);
