#include "game/data/records/cMapData.h"

#include <algorithm>

const sMission* cMapData::getMissionByID(int id) const
{
    const auto found = std::ranges::find(mMissions, id, &sMission::id);
    return found != mMissions.end() ? &*found : nullptr;
}
