/*
 * Builds renderer models from voxel sets, each under a name. A model is emptied first, then gets
 * one geometry and a mesh description for each run of quads that shares a material or comes from
 * one set. A single coloured set is looked up among the undented meshes, then tried as a dent of
 * what the name last showed, and only then meshed from nothing. Pairs of sets and sets with a
 * palette are built whole at each call and leave `mUndented` and `mModels` alone.
 */
#include "engine/render/cRenderResMaterial.h"
#include "engine/render/loadResource.h"
#include "game/level/voxels/cVoxelFileCache.h"
#include "game/level/voxels/cVoxelMesh.h"
#include "game/level/voxels/voxelFaces.h"

#include <algorithm>

using namespace Zelk;

struct cVoxelFileCache::sMeshed
{
    cVoxelMesh mesh;
    // A dented mesh uses the model's name with "_geom", loaded anew at each dent; an undented one
    // has a numbered name, since it belongs to no single model.
    std::string geometryName;
    cRenderResGeometry kept; // for models to come. Empty when it is dented: then it goes with its one model
};

namespace
{

constexpr int NO_FILE = h3dBgfx::ResourceFlags::NotQueried; // also not after the graphics device was lost

constexpr char COLOR_MATERIAL[] = "voxel_diff_ao.material";
constexpr char PALETTE_MATERIAL[] = "voxel_diff2anim_ao.material";
constexpr char GLASS_MATERIAL[] = "voxel_diff2anim_ao_at.material";

constexpr vec2 NOISE_TILE_SIZE = {0.0625f, 0.125f}; // of the texture

template <class Resource>
Resource makeEmpty(const std::string& name)
{
    // The name may already be in use by an earlier build. Unloading that one lets the caller load
    // new contents under the same name.
    Resource resource(name, NO_FILE);
    if (resource.isLoaded())
        resource.unload();
    return resource;
}

cRenderResGeometry loadGeometry(const std::string& name, cRenderResGeometryData& data)
{
    // Changes the caller's data: the added quad has all its corners at zero, so its triangles
    // cover nothing.
    if (data.positions.empty())
        appendQuads(data, 1); // the renderer takes no empty one
    auto geometry = makeEmpty<cRenderResGeometry>(name);
    geometry.load(data);
    return geometry;
}

cRenderResGeometry loadGeometry(const std::string& name, const cVoxelMesh& mesh)
{
    auto geometry = makeEmpty<cRenderResGeometry>(name);
    mesh.upload(geometry);
    return geometry;
}

sRenderResModelMeshDesc describeMesh(std::string name, const char* material, size_t firstQuad, size_t quadCount)
{
    // The name comes from a file, and goes between the quotation marks of a model's text.
    std::ranges::replace_if(
        name, [](unsigned char letter) { return letter < ' ' || letter == '"'; }, '_');
    // A quad has six indices and four vertices, and the last vertex is inclusive: first 10 and
    // count 5 give indices from 60, 90 less 60 of them, and vertices 40 to 59. With a count of 0
    // the maximum keeps the last vertex from falling below the first.
    const int first = int(firstQuad), count = int(quadCount);
    return {name, material, 6 * first, 6 * count, 4 * first, std::max(4 * (first + count) - 1, 4 * first)};
}

cRenderResMaterial loadPaletteMaterial(const char* name, const char* surfaceTexture)
{
    auto material = loadResource<cRenderResMaterial>(name);
    material.setTexture("albedoMap", cRenderResTexture(surfaceTexture), 0, false);
    material.setTexture("colorMap", sVoxelAnimPalette::getTexture(), 0, false);
    return material;
}

/// The first texture coordinates pick a tile of the noise, the second hold the palette's column and the shade.
void appendPaletteQuad(cRenderResGeometryData& data, const sVoxelData& set, const vec3i& cell, int face)
{
    const uint32_t voxel = set.at(cell);
    // Bits 20 to 23 are the tile's column, bits 16 to 19 its row plus one. So 0x110000 gives
    // column 1, row 0, which is {0.0625, 0}.
    const vec2 tile = {float(voxel >> 20 & 15) * NOISE_TILE_SIZE.x,
                       (float(voxel >> 16 & 15) - 1.0f) * NOISE_TILE_SIZE.y};
    // The half aims at the middle of the palette's column, where filtering does not mix in the
    // neighbouring entry.
    const float column = (float(getVoxelEntry(voxel)) + 0.5f) / sVoxelAnimPalette::ENTRY_COUNT;

    const size_t vertex = appendQuads(data, 1);
    placeQuad(data, vertex, (set.origin + cell).toFloat(), face);
    for (int corner = 0; corner < 4; corner++)
    {
        uint32_t occluder;
        // `placeQuad` overwrites these coordinates, so the tile must be added after it.
        data.texCoords[vertex + corner] = data.texCoords[vertex + corner] + tile;
        // `appendQuads` does not grow this array. One entry for each corner, in vertex order,
        // keeps it in step with the positions.
        data.texCoords2.push_back({column, set.getVoxelSideAO(set.origin + cell, face, corner, occluder)});
    }
}

/// Tells how many.
size_t appendPaletteQuads(cRenderResGeometryData& data, const sVoxelData& set, bool glass)
{
    // Quads are counted by the vertices they add, so data that already holds the solid quads can
    // be passed in again for the glass.
    const size_t before = data.positions.size();
    set.getCells().forEach([&](const vec3i& cell) {
        const uint32_t voxel = set.at(cell);
        if (bool(getVoxelMask(voxel) & eVoxelMask::Glass) != glass)
            return;
        for (size_t face = 0; face < VOXEL_FACES.size(); face++)
            if (getVisibleFaces(voxel) & VOXEL_FACES[face].mask)
                appendPaletteQuad(data, set, cell, int(face));
    });
    return (data.positions.size() - before) / 4;
}

} // namespace

cRenderResModel cVoxelFileCache::generateModel(const std::string& name, const sVoxelData* set, const sVoxelBox* box,
                                               const sVoxelData* secondSet)
{
    auto model = makeEmpty<cRenderResModel>(name);
    // By now the old model is unloaded, so a null set leaves an empty model under the name. Sets
    // with a palette belong to the other overload.
    if (!set || set->palette)
        return model;

    auto material = loadResource<cRenderResMaterial>(COLOR_MATERIAL);
    material.setShaderFlag("_F25_VoxelColoring", true);

    const sVoxelBox cells = box ? *box : set->getCells();
    if (secondSet)
    {
        // The box limits only the first set. Its quads are appended first, so the second mesh
        // starts at quad `firstCount` of the shared geometry.
        const cVoxelMesh first(*set, cells), second(*secondSet, secondSet->getCells());
        cRenderResGeometryData data;
        first.appendTo(data);
        second.appendTo(data);
        const cRenderResGeometry geometry = loadGeometry(name + "_geom", data);
        const size_t firstCount = first.getQuads().size();
        model.load(geometry.getName(),
                   {describeMesh(set->name, COLOR_MATERIAL, 0, firstCount),
                    describeMesh(secondSet->name, COLOR_MATERIAL, firstCount, second.getQuads().size())});
        return model;
    }

    forgetDeadModels();
    // The right side of an assignment is evaluated first, so `getMeshed` still finds what the name
    // showed before, and not a fresh null entry. The map's pointer then keeps `meshed` alive for
    // the lines below.
    const sMeshed& meshed = *(mModels[name] = getMeshed(name, *set, cells));
    // An undented mesh is in the renderer already. A dented one is uploaded here, and this handle
    // holds it until the model has been loaded by the geometry's name.
    const cRenderResGeometry geometry = meshed.kept ? meshed.kept : loadGeometry(meshed.geometryName, meshed.mesh);
    model.load(meshed.geometryName, {describeMesh(set->name, COLOR_MATERIAL, 0, meshed.mesh.getQuads().size())});
    return model;
}

cRenderResModel cVoxelFileCache::generateModel(const std::string& name, const sVoxelData* set)
{
    auto model = makeEmpty<cRenderResModel>(name);
    if (!set || !set->palette)
        return model;

    cRenderResGeometryData data;
    // Solid quads go first and glass after them, so each material draws one unbroken range.
    const size_t solidQuads = appendPaletteQuads(data, *set, false);
    const size_t glassQuads = appendPaletteQuads(data, *set, true);
    const cRenderResGeometry geometry = loadGeometry(name + "_geom", data);

    const cRenderResMaterial solid = loadPaletteMaterial(PALETTE_MATERIAL, "vehicles/Common/noise.png");
    const cRenderResMaterial glass = loadPaletteMaterial(GLASS_MATERIAL, "vehicles/Common/glass.png");
    set->palette->updateTexture();

    std::vector<sRenderResModelMeshDesc> meshes;
    // A set without any quads still gets a solid mesh, of the one zero quad that `loadGeometry`
    // adds. With glass alone there is no solid mesh, and the glass starts at quad 0.
    if (solidQuads > 0 || glassQuads == 0)
        meshes.push_back(describeMesh(set->name, PALETTE_MATERIAL, 0, std::max<size_t>(solidQuads, 1)));
    if (glassQuads > 0)
        meshes.push_back(describeMesh(set->name, GLASS_MATERIAL, solidQuads, glassQuads));
    model.load(geometry.getName(), meshes);
    return model;
}

void cVoxelFileCache::forgetModels()
{
    // Later sets are meshed anew even if they look like earlier ones; the running number keeps
    // their geometry names apart from those still in use.
    mUndented.clear();
    mModels.clear();
}

std::shared_ptr<const cVoxelFileCache::sMeshed> cVoxelFileCache::getMeshed(const std::string& name,
                                                                           const sVoxelData& set, const sVoxelBox& box)
{
    // Comes first because a match costs no meshing at all. Dented meshes are not in this list, so
    // they are never shared.
    for (const auto& undented : mUndented)
        if (undented->mesh.shows(set, box))
            return undented;

    // The name may have had another owner. That does no harm: what it showed only makes this quicker.
    if (const auto last = mModels.find(name); last != mModels.end() && last->second->mesh.isDentedInto(set, box))
        return std::make_shared<sMeshed>(cVoxelMesh(set, box, &last->second->mesh), name + "_geom",
                                         cRenderResGeometry());

    static int serial = 0; // a geometry may outlive the cache that named it
    cVoxelMesh mesh(set, box);
    const cRenderResGeometry geometry = loadGeometry("voxels" + std::to_string(++serial) + "_geom", mesh);
    return mUndented.emplace_back(std::make_shared<sMeshed>(std::move(mesh), geometry.getName(), geometry));
}

void cVoxelFileCache::forgetDeadModels()
{
    // Only dented entries can go here: once the renderer no longer knows their geometry, no model
    // shows them. Entries with `kept` stay until `forgetModels`.
    std::erase_if(mModels, [](const auto& model) {
        const sMeshed& meshed = *model.second;
        return !meshed.kept && !h3dFindResource(h3dBgfx::ResourceTypes::Geometry, meshed.geometryName.c_str());
    });
}
