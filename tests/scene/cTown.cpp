/*
 * Builds the world of the drive in its constructor: sunlight, a ground that is drawn as a grid but
 * is a plain plane to the physics, then the road and the actors from "scene/town.json". Afterwards
 * the road is a list of points, searched for the nearest one to steer by and to tell tar from
 * sand. Both queries look at x and z and ignore height. The classes named in the file must be
 * registered before a town is constructed.
 */
#include "tests/scene/cTown.h"

#include "engine/core/cClassInfo.h"
#include "engine/io/cFileManager.h"
#include "engine/io/json.h"
#include "engine/render/cRenderNodeCamera.h"
#include "engine/render/cRenderNodeLight.h"

using namespace Zelk;

static constexpr float GROUND_SIZE = 236.0f; // metres along each side, as its picture shows them
static constexpr int GROUND_CELLS = 40;      // fog is reckoned at their corners
static constexpr float ROAD_WIDTH = 6.0f;
static constexpr vec3 TOWARDS_SUN = {0.587f, 0.656f, -0.475f};
static constexpr float SHADOW_DISTANCE = 55.0f; // from the camera, which sees the ground no further off

// The render world deletes what nobody else does: nodes that last as long as the town need no owner.

cTown::cTown() : cGameWorld(false, false, true)
{
    mFixedStep = 1.0f / 60.0f; // one a frame, so that everything moves evenly
    createSun();
    createGround();
    loadActors();
}

void cTown::createSun()
{
    auto* sun = new cRenderNodeLight(mRenderWorld.get(), cRenderResMaterial());
    sun->setFov(0.0f); // parallel
    sun->setAttenuation(0.0f, 1e20f);
    sun->setShadowParams(1, &SHADOW_DISTANCE, 0.0f, true, 50.0f);
    matrix4 place;
    matrix4SetLookAtTransform(place, {}, TOWARDS_SUN, {0.0f, 1.0f, 0.0f});
    sun->setTransformMatrix(place.m);
}

void cTown::createGround()
{
    cRenderResGeometryData data;
    constexpr int CORNERS = GROUND_CELLS + 1;
    // Goes through the 41 by 41 corners row by row, x fastest. Corner 42 lies one cell in along
    // both axes, at x = z = -112.1 m.
    for (int i = 0; i < CORNERS * CORNERS; i++)
    {
        const vec2 place = {float(i % CORNERS) / GROUND_CELLS, float(i / CORNERS) / GROUND_CELLS};
        data.positions.push_back({(place.x - 0.5f) * GROUND_SIZE, 0.0f, (place.y - 0.5f) * GROUND_SIZE});
        data.normals.push_back({0.0f, 1.0f, 0.0f});
        data.texCoords.push_back(place);
        // The last corner of a row and the whole last row start no cell, which leaves 1600 cells
        // of two triangles. Seen from above their corners run anticlockwise, to match the upward
        // normals.
        if (i % CORNERS < GROUND_CELLS && i / CORNERS < GROUND_CELLS)
            for (const int corner : {0, CORNERS, CORNERS + 1, CORNERS + 1, 1, 0})
                data.indices.push_back(uint32_t(i + corner));
    }
    cRenderResGeometry geometry("town ground", h3dBgfx::ResourceFlags::NotQueried);
    geometry.load(data);
    cRenderResModel model("town", h3dBgfx::ResourceFlags::NotQueried);
    // vertREnd names the last vertex itself, hence the minus one.
    model.load(geometry.getName(), {{.name = "ground",
                                     .material = "scene/ground.material",
                                     .batchCount = int(data.indices.size()),
                                     .vertREnd = int(data.positions.size()) - 1}});
    new cRenderNodeModel(mRenderWorld.get(), model);
    new cRenderNodeModel(mRenderWorld.get(), "scene/tufts.h3d", 0);
    mPhysicsWorld->createPlane();
}

void cTown::loadActors()
{
    const shared_ptr<cFile> file = cSingleton<cFileManager>::mSingleton->load("scene/town.json");
    block_allocator arena(1024);
    const json_node town = json_parse(file->getData(), file->getSize(), nullptr, nullptr, nullptr, arena);

    for (const json_node point : town.child("road"))
        mRoad.push_back({point.child("x").toFloat(), 0.0f, point.child("z").toFloat()});
    for (const json_node item : town.child("actors"))
    {
        auto* actor = dynamic_cast<cActor*>(cClassManager::create(item.child("class").text()));
        // The entry's name picks the property to set; names for which the class has no property
        // are passed over.
        for (const json_node value : item)
            if (const cProperty* property = actor->getProperty(value.name()))
                property->fromString(actor, value.text());
        // Added last, because create already reads properties such as the effect's file name.
        addActor(actor);
    }
}

int cTown::findRoad(const vec3& place) const
{
    const auto distance = [&](const vec3& point) { return std::hypot(point.x - place.x, point.z - place.z); };
    // Of two points equally near, the first one wins.
    return int(std::ranges::min_element(mRoad, {}, distance) - mRoad.begin());
}

bool cTown::isOnRoad(const vec3& place) const
{
    // Measured to the nearest point, not to the line between points, so these have to lie close
    // together: the middle between two that are 10 m apart would count as sand.
    const vec3 way = getRoad(findRoad(place)) - place;
    return std::hypot(way.x, way.z) < ROAD_WIDTH / 2.0f;
}
