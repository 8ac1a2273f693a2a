#pragma once

/// Makes the game's classes known by their names, for levels and templates. The engine's must be registered before.
/// Only the first call of a process does anything.
void registerGameClasses();
