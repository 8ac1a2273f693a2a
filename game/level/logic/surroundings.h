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

/// Null unless the actor's world shows its logic.
std::unique_ptr<Zelk::cRenderNodeModel> createEditorIcon(const Zelk::cActor& actor, const std::string& file);
