#pragma once

#include <memory>
#include <string>

namespace Zelk
{
class cActor;
class cRenderNodeModel;
} // namespace Zelk
class cGameWorldZoduzoruzi;

/// What the actors of a script ask of the world that they stand in.

cGameWorldZoduzoruzi* getGameplayWorld(const Zelk::cActor& actor); // null in any other world, and in none
bool isInRunningGame(const Zelk::cActor& actor);                   // the run has started and not yet ended

/// Until the first pedal only yesterday's ruins raise events, so that what they have opened opens again. That is no
/// news: nobody speaks of it.
bool isMorningReplay(const Zelk::cActor& actor);

/// Null unless the actor's world shows its logic.
std::unique_ptr<Zelk::cRenderNodeModel> createEditorIcon(const Zelk::cActor& actor, const std::string& file);
