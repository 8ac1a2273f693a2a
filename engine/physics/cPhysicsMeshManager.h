#pragma once

#include "engine/core/cSingleton.h"

#include <LinearMath/btVector3.h>

#include <memory>
#include <span>
#include <string>
#include <vector>

namespace pugi
{
class xml_node;
}

namespace Zelk
{

class BulletShape;

/// What a collision mesh file holds. Each shape takes a range of it.
struct sPhyMesh
{
    /// Nothing unless the whole range lies within.
    std::span<const btVector3> getVertices(int first, int count) const;
    std::span<const int> getIndices(int first, int count) const;

    std::vector<btVector3> vertices;
    std::vector<int> indices; // three a triangle, counted from the shape's own first vertex
};

/// A shape as a description file tells it, with the surface that its bodies get.
struct cPhysicsMeshEntry
{
    cPhysicsMeshEntry(std::string name, std::unique_ptr<BulletShape> shape, float scale);
    ~cPhysicsMeshEntry();

    std::string name; // the file's
    std::unique_ptr<BulletShape> shape;
    float scale;
    bool walkable = false;
    float friction = 0.5f;
    float rollingFriction = 0.1f;
    float restitution = 0.0f;
    bool massOverridden = false; // built while the manager's flag was set
};

/// The collision shapes of the game's things. Each description file is read once per scale; whoever asks again gets the
/// same shape. Main thread only.
///
/// A description is XML: a "Body" with "Shape" children. Shapes of the types "mesh" and "convex" take their points from
/// the collision mesh beside it, a file of the same name that ends in ".phy".
class cPhysicsMeshManager
{
public:
    cPhysicsMeshManager();
    ~cPhysicsMeshManager();

    /// Null when the file is missing or describes no shape; the next call tries again. `forceReload` reads the file
    /// even if it is known, and leaves the known shape to those who have it.
    cPhysicsMeshEntry* loadMesh(const char* fileName, float scale, bool forceReload);

    /// Files a ready shape under a name, unless that name is taken: then the entry that has it is the answer, and the
    /// shape stays the caller's.
    cPhysicsMeshEntry* addMesh(std::unique_ptr<BulletShape>& shape, const char* name, bool walkable);

    /// Reads a collision mesh. False, and nothing changed, when the file is missing, empty or cut off.
    static bool loadPhyMesh(const char* path, sPhyMesh& mesh);

    /// Deletes every shape. The bodies made of them must be gone.
    void flush();

    /// While set, shapes without a mass get one, so that things that are described as standing can be thrown about.
    bool mMassOverride = false;

private:
    std::unique_ptr<cPhysicsMeshEntry> parseMesh(const char* fileName, float scale) const;
    std::unique_ptr<BulletShape> parseShape(const pugi::xml_node& body, const char* meshPath, float scale) const;

    std::vector<std::unique_ptr<cPhysicsMeshEntry>> mEntries;
};

} // namespace Zelk
