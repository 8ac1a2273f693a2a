/*
 * Reads physics descriptions: loadDescription fetches the XML, and the other functions turn its
 * nodes into vectors, rotations, chassis shapes and wheel settings. They lean on pugixml, where a
 * missing node is an empty one and a missing attribute reads as 0, and step in where 0 would be a
 * bad default.
 */
#include "engine/physics/descriptionXml.h"

#include "engine/io/cFileManager.h"
#include "engine/physics/BulletShape.h"
#include "engine/physics/cPhysicsMeshManager.h"
#include "engine/physics/vehicle/BulletWheel.h"

#include <strings.h>

namespace Zelk
{

// True means that the file had content, not that it was valid: broken XML gives true and an empty
// document, in which callers find no nodes.
bool loadDescription(const char* path, pugi::xml_document& document)
{
    const shared_ptr<cFile> file = cSingleton<cFileManager>::mSingleton->load(path);
    if (!file->isLoaded() || file->getSize() == 0)
        return false;
    if (!document.load_buffer(file->getData(), file->getSize()))
        document.reset(); // rather nothing than half a thing
    return true;
}

btVector3 readVector(const pugi::xml_node& node)
{
    return {node.attribute("x").as_float(), node.attribute("y").as_float(), node.attribute("z").as_float()};
}

btMatrix3x3 readRotation(const pugi::xml_node& node)
{
    btMatrix3x3 rotation;
    // Bullet takes the angles about x, y and z in turn, in radians, so the attribute "r" turns
    // about x, "p" about y and "y" about z. A missing node leaves the identity.
    rotation.setEulerZYX(node.attribute("r").as_float(), node.attribute("p").as_float(),
                         node.attribute("y").as_float());
    return rotation;
}

static std::unique_ptr<BulletShape> readHull(const pugi::xml_node& node)
{
    sPhyMesh mesh;
    // The file is read anew for each hull, and its points are used unscaled.
    if (!cPhysicsMeshManager::loadPhyMesh(node.attribute("file").as_string(), mesh))
        return nullptr;
    const auto vertices = mesh.getVertices(node.attribute("vertFirst").as_int(), node.attribute("vertCount").as_int());
    if (vertices.empty())
        return nullptr;
    auto hull = std::make_unique<BulletShapeConvex>();
    hull->setData(vertices);
    return hull;
}

std::unique_ptr<BulletShape> readChassis(const pugi::xml_node& chassis, bool detailed)
{
    std::vector<std::unique_ptr<BulletShape>> shapes;
    for (const pugi::xml_node& node : chassis.children("SHAPE"))
    {
        const char* type = node.attribute("type").as_string();
        // Without `detailed`, neither hull files nor ORI nodes are read; shapes keep their
        // position but are not turned.
        const bool isHull = detailed && strcasecmp(type, "convex") == 0;
        auto shape = isHull ? readHull(node) : BulletShape::createPrimitive(type);
        if (!shape)
            continue;

        btTransform place(btMatrix3x3::getIdentity(), readVector(node.child("POS")));
        if (detailed)
            place.setBasis(readRotation(node.child("ORI")));
        const pugi::xml_node size = node.child("SIZE");
        // A missing SIZE would read as 0, so it counts as 1 in each direction.
        shape->init(place, size ? readVector(size) : btVector3(1.0f, 1.0f, 1.0f), node.attribute("mass").as_float());
        shapes.push_back(std::move(shape));
    }
    if (shapes.size() > 1)
        return BulletShapeCompound::join(std::move(shapes));
    return shapes.empty() ? nullptr : std::move(shapes.front());
}

WheelConstructionInfo readWheel(const pugi::xml_node& wheel, float travelUnit)
{
    // A missing child leaves the default from WheelConstructionInfo, but a child without a value
    // sets 0. The unit converts: a travel of 20 with a unit of 0.01 is stored as 0.2.
    const auto read = [&wheel](const char* name, float& value, float unit = 1.0f) {
        if (const pugi::xml_node node = wheel.child(name))
            value = node.attribute("value").as_float() * unit;
    };
    WheelConstructionInfo info;
    info.connectionPoint = readVector(wheel.child("CONNECTIONPOINT"));
    read("SUSPENSION_RESTLENGTH", info.restLength);
    read("SUSPENSIONTRAVEL", info.travel, travelUnit);
    read("STIFFNESS", info.stiffness);
    read("DAMPINGCOMPRESSION", info.dampingCompression);
    read("DAMPINGRELAXATION", info.dampingRelaxation);
    read("DRIVERATIO", info.driveRatio);
    read("RADIUS", info.radius);
    // Without this child, both steering defaults stay. A factor of 0.5 makes the wheel steered, an
    // explicit 0 makes it unsteered.
    if (wheel.child("STEERED"))
    {
        read("STEERED", info.steerFactor);
        info.steered = info.steerFactor != 0.0f;
    }
    const pugi::xml_node camber = wheel.child("CAMBER");
    info.camberMin = camber.attribute("min").as_float();
    info.camberMax = camber.attribute("max").as_float();
    return info;
}

} // namespace Zelk
