#pragma once

#include "engine/core/vecmath.h"

#include <string>
#include <vector>

namespace Zelk
{
class cRenderNodeModel;
}

/// The meshes of a model that the game moves or switches by itself: a barrel, a lamp, an aerial. It finds them by their
/// names, among the model's direct children. A mesh is a node's handle; 0 is none.

/// Those with just this name, in any case of letters.
std::vector<int> findMeshesNamed(const Zelk::cRenderNodeModel& model, const std::string& name);
/// The last that has this in its name.
int findLastMesh(const Zelk::cRenderNodeModel& model, const char* part);
/// Hides all that have this in their name, and answers the last.
int hideMeshes(const Zelk::cRenderNodeModel& model, const char* part);

Zelk::matrix4 getMeshMatrix(int mesh); // in its model
Zelk::vec3 getMeshTranslation(int mesh);
Zelk::matrix4 getWorldMatrix(int node); // of a mesh or a model
