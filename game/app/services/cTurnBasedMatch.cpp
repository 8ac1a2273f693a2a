/*
 * Matches answers to requests through two global maps: delegates by request number, and one match
 * for each ID, created by its first answer and kept from then on.
 */
#include "game/app/services/cTurnBasedMatch.h"

#include <map>

using namespace Zelk;

static int gLastRequestID = 0;
static std::map<int, cTurnBasedMatch::tDelegate> gDelegates; // by request
static std::map<std::string, shared_ptr<cTurnBasedMatch>> gMatches;

void cTurnBasedMatch::downloadPlayerNames(const tDelegate& done)
{
    mData.clear();
    mPlayers.clear();
    if (done)
        done(this);
}

int addDelegate(const cTurnBasedMatch::tDelegate& delegate)
{
    if (!delegate)
        return 0;
    gDelegates[++gLastRequestID] = delegate;
    return gLastRequestID;
}

void callAndDeleteDelegate(int requestID, const char* matchID)
{
    if (requestID == 0 || !matchID)
        return;
    shared_ptr<cTurnBasedMatch>& match = gMatches[matchID];
    if (!match)
        match = new cTurnBasedMatch(matchID);
    // Taken out before the call, so a repeated or unknown number finds nothing.
    if (const auto request = gDelegates.extract(requestID))
        request.mapped()(match.get());
}
