#include "game/data/records/cWeaponData.h"

const std::string& cWeaponData::getMeshName(int level) const
{
    return getReachedMk(level).meshName;
}

int cWeaponData::getDamage(int level) const
{
    return getReachedMk(level).damage;
}

int cWeaponData::getMkIndex(int level) const
{
    int index = int(mMks.size()) - 1;
    while (index > 0 && level < mMks[index].startLevel)
        index--;
    return index;
}

const cWeaponData::sMk& cWeaponData::getReachedMk(int level) const
{
    static const sMk NO_MK;
    const sMk& mk = mMks[getMkIndex(level)];
    return level >= mk.startLevel ? mk : NO_MK;
}
