/*
 * Counts things that worlds create, so that a test can take one census before a world and one
 * after it and compare them. Equality needs all five numbers to agree, and the stream operator
 * spells them out for a failed check. Both singletons must exist and the GUI must have a root
 * widget, as take() dereferences them unasked.
 */
#pragma once

#include "engine/gui/cGuiManager.h"
#include "game/level/terrain/cLightmapper.h"
#include "tests/support/GpuFixture.h"

#include <algorithm>
#include <ostream>

/// How many there are of the things that outlive a world unless somebody takes them away.
struct sCensus
{
    static sCensus take()
    {
        const cLightmapper& lightmapper = *cSingleton<cLightmapper>::mSingleton;
        return {int(h3dGetNodeCount()), countResources(),
                countWidgets(*cSingleton<Zelk::cGuiManager>::mSingleton->getRootWidget()),
                countUsed(lightmapper.mShadowCasters), countUsed(lightmapper.mDecals)};
    }

    bool operator==(const sCensus&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const sCensus& census)
    {
        return out << census.nodes << " nodes, " << census.resources << " resources, " << census.widgets << " widgets, "
                   << census.shadows << " shadows, " << census.decals << " decals";
    }

    int nodes = 0, resources = 0, widgets = 0, shadows = 0, decals = 0;

private:
    static int countResources()
    {
        int count = 0;
        // Handle 0 starts the walk and also marks its end, so it is never counted itself.
        for (int resource = 0; (resource = h3dGetNextResource(h3dBgfx::ResourceTypes::Undefined, resource));)
            count++;
        return count;
    }
    static int countWidgets(const Zelk::cWidget& root)
    {
        // The root counts too: with two childless children it gives 3, whether they are visible or
        // not.
        int count = 1;
        for (size_t i = 0; i < root.getChildCount(); i++)
            count += countWidgets(*root.getChild(i));
        return count;
    }
    static int countUsed(const cLightmapper::tRects& rects)
    {
        return int(std::ranges::count(rects, false, &cLightmapper::sProjectedRect::isFree));
    }
};
