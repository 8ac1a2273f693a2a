/*
 * Decides from the state of the missions and a node's links whether the node belongs in the level
 * today. isHeldBackByMissions() walks the links and looks at the template of the node at the other
 * end; for a "missionDep" it has isDependencyMet() translate the link's event into a yes or no.
 * The template helpers serve these rules and other callers alike.
 */
#include "game/worlds/levelRules.h"

#include "engine/core/cLogger.h"
#include "game/data/save/cUserData.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cNodeTemplate.h"
#include "game/level/nodes/cNode_Actor.h"
#include "game/level/nodes/cNode_ScriptLink.h"

#include <optional>

using namespace Zelk;

// A node without the property gives -1, which the callers take as no mission. Text that isn't a
// number gives 0, which they take as a mission.
static int getMissionId(const cNode_Actor& node)
{
    return std::atoi(node.getPropertyValue("MissionId", "-1"));
}

/// Nothing for an event that is no rule.
static std::optional<bool> isDependencyMet(std::string_view event, int missionId, eFinished counting)
{
    const bool active = userData().isMissionActive(missionId);
    const bool retired = userData().hasFinishedMission(missionId);
    // With WhenDone, a mission whose counter is at zero is active and finished at once, so it
    // meets the rules for both.
    const bool finished =
        retired || (counting == eFinished::WhenDone && userData().isMissionActiveWithZeroCounter(missionId));

    const std::pair<std::string_view, bool> rules[] = {
        {"LvlStartMissionActivate", active},
        {"LvlStartMissionInactivate", !active},
        {"LvlStartMissionNotFinished", !finished},
        {"LvlStartMissionFinished", finished},
        {"LvlStartMissionBefore", !active && !retired},
        {"LvlStartM_ActiveOrFinished", active || retired},
    };
    for (const auto& [name, met] : rules)
        if (name == event)
            return met;
    return std::nullopt;
}

bool isIdleMission(const cNode_Actor& node)
{
    return isOfTemplate(node, "mission") && getMissionId(node) >= 0 && !userData().isMissionActive(getMissionId(node));
}

// A node without such links is never held back. If it is linked to an active mission, but also to
// a "missionDep" whose rule isn't met, the rule wins and the node is held back.
bool isHeldBackByMissions(const cNode_Actor& node, eFinished finished)
{
    bool missionActive = true; // of several links the last decides
    std::optional<bool> dependencyMet;

    for (const int linkId : node.mLinkIDs)
    {
        const auto* link = dynamic_cast<const cNode_ScriptLink*>(node.getLevel()->getNodes()[linkId].get());
        if (!link)
        {
            cLogger::logInternal(eLogSeverity::CodeError, "invalid node type. should be scriptlink");
            continue;
        }
        // A link may be drawn in either direction, so the other end is whichever isn't this node.
        const cNode* otherEnd = link->getSource() == &node ? link->getTarget() : link->getSource();
        const auto* other = dynamic_cast<const cNode_Actor*>(otherEnd);
        if (!other)
            continue;

        const int missionId = getMissionId(*other);
        if (isOfTemplate(*other, "mission") && missionId >= 0)
            missionActive = userData().isMissionActive(missionId);
        if (isOfTemplate(*other, "missionDep"))
        {
            // The link alone makes the rule count as met, unless an earlier link has already
            // decided. An event that is no rule leaves that answer as it is.
            dependencyMet = dependencyMet.value_or(true);
            if (link->mAction.empty() && missionId >= 0)
                dependencyMet = isDependencyMet(link->mEvent, missionId, finished).value_or(*dependencyMet);
        }
    }
    return !dependencyMet.value_or(missionActive);
}

bool isOfTemplate(const cNode& node, std::string_view templateName)
{
    // A node without a template matches no name.
    const cNodeTemplate* nodeTemplate = node.getTemplate();
    return nodeTemplate && nodeTemplate->mName == templateName;
}

const cNode* findNodeOfTemplate(const cLevel& level, std::string_view templateName)
{
    for (const shared_ptr<cNode>& node : level.getNodes())
        if (isOfTemplate(*node, templateName))
            return node.get();
    return nullptr;
}
