#pragma once

#include "engine/core/cProperty.h"
#include "engine/world/cActorEvent.h"
#include "engine/world/cGameWorld.h"

#include <algorithm>
#include <string>
#include <vector>

/// Writes down the events of a world as they are raised. It hears of each before the level's own links do, so causes
/// stand before their effects.
class cEventJournal : public Zelk::cActor
{
public:
    using tEntries = std::vector<std::string>;

    static cEventJournal& openIn(Zelk::cGameWorld& world)
    {
        auto* journal = new cEventJournal;
        journal->setUID(999999);
        world.addActor(journal);
        return *journal;
    }

    void watch(Zelk::cActorEvent& event, const std::string& entry) const
    {
        static const Zelk::cPropertyActorAction action("write", &cEventJournal::write);
        event.mLinks.insert(event.mLinks.begin(), {Zelk::cActorRef(getUID()), &action, entry});
    }

    int count(const std::string& entry) const { return int(std::ranges::count(mEntries, entry)); }

    tEntries mEntries;

private:
    void write(Zelk::eActorEventParamType::Enum, const void* text)
    {
        mEntries.push_back(static_cast<const char*>(text));
    }
};
