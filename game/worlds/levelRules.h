#pragma once

#include <string_view>

class cLevel;
class cNode;
class cNode_Actor;

/// One level file serves every day of its chapter: what stands in it depends on how far the missions have come. A node
/// that is linked to a "mission" node is there while that mission is active. One that is linked to a "missionDep" node
/// is there by the rule that the link's event names, whatever its other links say.

/// What counts as a finished mission.
enum class eFinished
{
    WhenRetired,
    WhenDone, // also while it waits for its reward, as it does in the camp
};

/// The node of a mission that isn't active.
bool isIdleMission(const cNode_Actor& node);
bool isHeldBackByMissions(const cNode_Actor& node, eFinished finished);

bool isOfTemplate(const cNode& node, std::string_view templateName);
/// The first, or null.
const cNode* findNodeOfTemplate(const cLevel& level, std::string_view templateName);
