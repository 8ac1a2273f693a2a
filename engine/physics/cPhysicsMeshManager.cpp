/*
 * Turns XML descriptions and the collision meshes beside them into shapes, and keeps them in a
 * list that later requests search first. A request that finds nothing goes through parseMesh,
 * which reads the surface values, and parseShape, which builds the shapes one by one from
 * primitives or from ranges of the mesh. The mesh itself comes through a reader that checks every
 * length against the bytes that remain. The mass flag is looked at during the build, so it has to
 * be set before the load that it is meant for.
 */
#include "engine/physics/cPhysicsMeshManager.h"

#include "engine/core/cLogger.h"
#include "engine/io/cFileManager.h"
#include "engine/physics/BulletShape.h"
#include "engine/physics/descriptionXml.h"

#include <span>
#include <strings.h>

namespace Zelk
{

namespace
{

constexpr float OVERRIDING_MASS = 50.0f;

/// Reads the records of a collision mesh one after the other, never beyond its end.
class cPhyReader
{
public:
    explicit cPhyReader(const cFile& file) : mData(file.getData(), file.getSize()) {}

    bool skip(size_t bytes)
    {
        if (bytes > mData.size())
            return false;
        mData = mData.subspan(bytes);
        return true;
    }

    template <class T>
    bool read(T* target, size_t count)
    {
        // Dividing what is left, instead of multiplying the count, cannot overflow. Ten bytes hold
        // two ints of four bytes, so a count of 3 is refused.
        if (count > mData.size() / sizeof(T))
            return false;
        std::copy_n(mData.data(), count * sizeof(T), reinterpret_cast<char*>(target)); // no memcpy: none has no target
        return skip(count * sizeof(T));
    }

    /// A count of records that are still to come, each of `recordSize` bytes.
    bool readCount(int& count, size_t recordSize)
    {
        // The sign is tested before the cast, which would turn -1 into a huge number. The size
        // left is taken after the count itself was read: 40 bytes hold three records of 12, so 3
        // passes and 4 does not. Callers can therefore resize to the count without a damaged file
        // asking for absurd amounts of memory.
        return read(&count, 1) && count >= 0 && size_t(count) <= mData.size() / recordSize;
    }

private:
    std::span<const char> mData;
};

int readMaterial(const char* name)
{
    // The place in this list is the material's number, so the order matters: "Metal" gives 2, as
    // case is ignored. A name that isn't listed gives 0.
    constexpr const char* NAMES[] = {"", "wood", "metal", "rubber", "stone", "carmetal"};
    for (int i = 1; i < int(std::size(NAMES)); i++)
        if (strcasecmp(name, NAMES[i]) == 0)
            return i;
    return 0;
}

/// Null when the collision mesh doesn't hold what the description asks for.
std::unique_ptr<BulletShape> createMeshShape(const pugi::xml_node& node, const sPhyMesh& mesh, float scale, bool convex)
{
    const auto range = mesh.getVertices(node.attribute("vertFirst").as_int(), node.attribute("vertCount").as_int());
    // A missing vertCount reads as 0 and a range that reaches past the mesh comes back empty, so
    // both end here.
    if (range.empty())
        return nullptr;
    // Scaled in a copy, since other shapes of the same description may take their points from this
    // mesh too.
    std::vector<btVector3> vertices(range.begin(), range.end());
    for (btVector3& vertex : vertices)
        vertex *= scale;

    if (convex)
    {
        auto hull = std::make_unique<BulletShapeConvex>();
        hull->setData(vertices);
        return hull;
    }

    const auto indices = mesh.getIndices(node.attribute("idxStart").as_int(), node.attribute("idxCount").as_int());
    // Indices count from vertFirst, so the limit is the size of the range and not of the whole
    // mesh: with 8 vertices taken, 7 is the highest index allowed.
    const auto isOutside = [&](int index) { return index < 0 || size_t(index) >= vertices.size(); };
    if (indices.size() < 3 || std::ranges::any_of(indices, isOutside))
        return nullptr;
    auto triangles = std::make_unique<BulletShapeStaticConcave>();
    triangles->setData(vertices, indices);
    return triangles;
}

std::array<float, 3> readSize(const pugi::xml_node& node, float scale)
{
    // A box gives its size as a, b and c, other types as radius and height. A box of 2, 1 and 4 at
    // scale 0.5 becomes 1, 0.5 and 2; a missing attribute becomes 0.
    const bool isBox = strcasecmp(node.attribute("type").as_string(), "box") == 0;
    return {node.attribute(isBox ? "a" : "radius").as_float() * scale,
            node.attribute(isBox ? "b" : "height").as_float() * scale, node.attribute("c").as_float() * scale};
}

/// Sets `offset` when the shape is moved or turned by its angles.
btTransform readPlacement(const pugi::xml_node& node, float scale, bool& offset)
{
    constexpr float NOTICEABLE = 0.01f;
    const btVector3 position = readVector(node.child("Pos")) * scale;
    const pugi::xml_node angles = node.child("Ori");
    const btVector3 turn(angles.attribute("y").as_float(), angles.attribute("p").as_float(),
                         angles.attribute("r").as_float());
    // Added to what earlier shapes have set, so one displaced shape is enough. The position counts
    // after scaling: 0.02 at scale 0.25 is 0.005, which is not noticeable.
    offset |= position.length() > NOTICEABLE || turn.length() > NOTICEABLE;

    btTransform placement(readRotation(angles), position);
    // A quaternion takes precedence over the angles but leaves the position alone.
    if (const pugi::xml_node quaternion = node.child("QuatOri"))
    {
        const btVector3 xyz = readVector(quaternion);
        placement.setRotation({xyz.x(), xyz.y(), xyz.z(), quaternion.attribute("w").as_float()});
    }
    return placement;
}

template <class T>
std::span<const T> rangeOf(const std::vector<T>& items, int first, int count)
{
    // Both numbers are known not to be negative by the time they are added, and as size_t the sum
    // cannot overflow an int. Of 10 items, 8 and 2 fit, while 8 and 3 give an empty span.
    if (first < 0 || count < 0 || size_t(first) + size_t(count) > items.size())
        return {};
    return std::span(items).subspan(first, count);
}

} // namespace

std::span<const btVector3> sPhyMesh::getVertices(int first, int count) const
{
    return rangeOf(vertices, first, count);
}

std::span<const int> sPhyMesh::getIndices(int first, int count) const
{
    return rangeOf(indices, first, count);
}

cPhysicsMeshEntry::cPhysicsMeshEntry(std::string name, std::unique_ptr<BulletShape> shape, float scale)
    : name(std::move(name)), shape(std::move(shape)), scale(scale)
{}

// Defined here because the header only declares BulletShape, and deleting one needs the whole
// type.
cPhysicsMeshEntry::~cPhysicsMeshEntry() = default;

cPhysicsMeshManager::cPhysicsMeshManager()
{
    cSingleton<cPhysicsMeshManager>::mSingleton = this;
}

cPhysicsMeshManager::~cPhysicsMeshManager()
{
    cSingleton<cPhysicsMeshManager>::mSingleton = nullptr;
}

cPhysicsMeshEntry* cPhysicsMeshManager::loadMesh(const char* fileName, float scale, bool forceReload)
{
    if (!forceReload)
    {
        // A shape that was made movable must not reach a thing that is meant to stand.
        const size_t length = strlen(fileName);
        // The scale must match exactly. The search stops at the first match, so after a forced
        // reload a plain request still gets the older entry if both would do.
        for (const auto& entry : mEntries)
            if (!entry->massOverridden && entry->scale == scale && entry->name.size() == length &&
                strcasecmp(entry->name.c_str(), fileName) == 0)
                return entry.get();
    }

    auto entry = parseMesh(fileName, scale);
    if (!entry)
        return nullptr;
    // The list holds pointers, so the entry stays where it is when the list grows, and the result
    // is good until flush.
    return mEntries.emplace_back(std::move(entry)).get();
}

// The shape is taken by reference so that it is moved from only when the name is free. Names are
// compared without regard to scale; the new entry gets scale 1, and loadMesh finds it under that
// scale.
cPhysicsMeshEntry* cPhysicsMeshManager::addMesh(std::unique_ptr<BulletShape>& shape, const char* name, bool walkable)
{
    for (const auto& entry : mEntries)
        if (strcasecmp(entry->name.c_str(), name) == 0)
            return entry.get();
    auto& entry = mEntries.emplace_back(std::make_unique<cPhysicsMeshEntry>(name, std::move(shape), 1.0f));
    entry->walkable = walkable;
    return entry.get();
}

bool cPhysicsMeshManager::loadPhyMesh(const char* path, sPhyMesh& mesh)
{
    const shared_ptr<cFile> file = cSingleton<cFileManager>::mSingleton->load(path);
    if (!file->isLoaded())
        return false;

    cPhyReader reader(*file);
    int count = 0;
    // Eight bytes are passed over unread. Then come the number of indices, the indices, the number
    // of vertices and three floats for each. An empty file already fails at the skip.
    if (!reader.skip(8) || !reader.readCount(count, sizeof(int)))
        return false;
    // Filled apart from the caller's mesh, which must stay as it was if the second count turns out
    // bad.
    sPhyMesh loaded;
    loaded.indices.resize(count);
    // The result needs no check, as readCount has just made sure that the bytes are there. The
    // same goes for the vertices.
    reader.read(loaded.indices.data(), count);

    if (!reader.readCount(count, 3 * sizeof(float)))
        return false;
    // Bullet's vector has a fourth float that the file doesn't supply; the fill value sets it to
    // 0.
    loaded.vertices.resize(count, btVector3(0.0f, 0.0f, 0.0f));
    for (btVector3& vertex : loaded.vertices)
        reader.read(vertex.m_floats, 3);

    mesh = std::move(loaded);
    return true;
}

void cPhysicsMeshManager::flush()
{
    mEntries.clear();
}

std::unique_ptr<cPhysicsMeshEntry> cPhysicsMeshManager::parseMesh(const char* fileName, float scale) const
{
    pugi::xml_document document;
    if (!loadDescription(fileName, document))
        return nullptr;
    std::string meshPath = cFileManager::cleanPath(fileName);
    // The search for the dot starts behind the last slash, so that "props.v2/crate.col.xml"
    // becomes "props.v2/crate.phy". Without a slash, npos + 1 wraps to 0 and the search starts at
    // the front; without a dot, the minimum keeps the whole name.
    meshPath.resize(std::min(meshPath.find('.', meshPath.rfind('/') + 1), meshPath.size()));
    meshPath += ".phy";

    // Broken XML arrives as an empty document. Its missing body has no shapes, so parseShape
    // answers null.
    const pugi::xml_node body = document.child("Body");
    auto shape = parseShape(body, meshPath.c_str(), scale);
    if (!shape)
        return nullptr;
    shape->mMaterial = readMaterial(body.attribute("material").as_string());

    auto entry = std::make_unique<cPhysicsMeshEntry>(fileName, std::move(shape), scale);
    entry->walkable = body.attribute("walkable").as_int() == 1;
    // The entry's own value is the fallback, so a body that names no friction keeps 0.5.
    entry->friction = body.attribute("friction").as_float(entry->friction);
    entry->rollingFriction = body.attribute("rolling_friction").as_float(entry->rollingFriction);
    entry->restitution = body.attribute("restitution").as_float(entry->restitution);
    entry->massOverridden = mMassOverride;
    return entry;
}

std::unique_ptr<BulletShape> cPhysicsMeshManager::parseShape(const pugi::xml_node& body, const char* meshPath,
                                                             float scale) const
{
    sPhyMesh mesh;
    // Failure is no error yet: a description made of primitives alone needs no mesh.
    const bool hasMesh = loadPhyMesh(meshPath, mesh);
    std::vector<std::unique_ptr<BulletShape>> shapes;
    bool offset = false;
    for (const pugi::xml_node& node : body.children("Shape"))
    {
        const char* type = node.attribute("type").as_string();
        const bool convex = strcasecmp(type, "convex") == 0;
        const bool fromMesh = convex || strcasecmp(type, "mesh") == 0;
        auto shape = fromMesh ? createMeshShape(node, mesh, scale, convex) : BulletShape::createPrimitive(type);
        // One shape without its points voids the whole description, whereas an unknown type is
        // merely left out.
        if (!shape && fromMesh)
        {
            cLogger::logInternal(eLogSeverity::AssetError, "Missing phys geom data: %s", meshPath);
            return nullptr;
        }
        if (!shape)
            continue; // a kind that nobody knows

        float mass = node.attribute("mass").as_float() * scale;
        // The substitute is not scaled: at scale 2 a mass of 3 becomes 6, but a mass of 0 becomes
        // 50.
        if (mMassOverride && mass <= 0.0f)
            mass = OVERRIDING_MASS;
        shape->init(readPlacement(node, scale, offset), readSize(node, scale).data(), mass);
        shapes.push_back(std::move(shape));
    }
    if (shapes.empty())
        return nullptr;

    // A lone shape needs no compound. Beside a collision mesh it stands where the mesh has it, so its offset is void.
    if (shapes.size() == 1 && (!offset || hasMesh))
        return std::move(shapes.front());
    return BulletShapeCompound::join(std::move(shapes));
}

} // namespace Zelk
