/*
 * Loads a project's node templates and prefabs at once, and its environments on demand, from below
 * one root folder. The constructor publishes the object before it loads the two packages, because
 * loading already asks the singleton. Lookups try the node templates first and the prefabs second.
 * An environment passes once through `readLight`, `readSurroundings` and `readGrading`; later
 * requests for that name get the same object.
 */
#include "game/level/nodes/cResourceProject.h"

#include "engine/io/cJsonFile.h"
#include "game/level/nodes/sEnvironmentParams.h"

#include <algorithm>

using namespace Zelk;

// So far apart that an id tells its package.
static constexpr uint32_t FIRST_NODE_ID = 1;
// The ids 1 to 0x10000000 lie below this and are left to the node templates.
static constexpr uint32_t FIRST_PREFAB_ID = 0x10000001;

/// "RRGGBB", in hexadecimal digits.
static vec3 readColor(json_node color)
{
    // The shift is done before the mask: "FF8000" gives 255, 128 and 0, so about (1, 0.5, 0). Text
    // without hexadecimal digits reads as 0, which is black.
    const unsigned long bits = std::strtoul(color.text(), nullptr, 16);
    return {float(bits >> 16 & 0xff) / 255.0f, float(bits >> 8 & 0xff) / 255.0f, float(bits & 0xff) / 255.0f};
}

static void readLight(json_node root, sEnvironmentParams& environment)
{
    const json_node sun = root.child("sunLight");
    environment.sunAltitude = sun.child("altitude").toFloat();
    environment.sunAzimuth = sun.child("azimuth").toFloat();
    environment.sunColor = readColor(sun.child("color"));
    // A file may leave this out and keep the default of 1, which an unconditional read would
    // overwrite.
    if (const json_node intensity = sun.child("colorIntensity"))
        environment.sunIntensity = intensity.toFloat();

    const json_node ambient = root.child("ambientLight");
    environment.ambientBottomColor = readColor(ambient.child("bottom_color"));
    environment.ambientTopColor = readColor(ambient.child("top_color"));
    environment.ambientSideVariance = {ambient.child("var_x").toFloat(), ambient.child("var_z").toFloat()};
}

static void readSurroundings(json_node root, sEnvironmentParams& environment)
{
    // Without this block the defaults stay, which is white fog at 100 metres and not clear air. A
    // level without fog needs the block with a distance of 0.
    if (const json_node fog = root.child("fog"))
    {
        environment.fogDistance = fog.child("distance").toFloat();
        environment.fogCurvePower = fog.child("curvePow").toFloat();
        environment.fogColor = readColor(fog.child("color"));
    }
    environment.reflectionMap = root.child("reflectionMap").child("filename").text();
    environment.skydomeModel = root.child("skydomeMesh").child("filename").text();
    environment.vegetationTexture = root.child("vegetation").child("textureFilename").text();
}

static void readGrading(json_node root, sEnvironmentParams& environment)
{
    const json_node bloom = root.child("postBloom");
    environment.bloomThreshold = bloom.child("threshold").toFloat();
    environment.bloomOffset = bloom.child("offset").toFloat();
    environment.greyscale = bloom.child("greyscale").toFloat();
    environment.skydomeIntensity = bloom.child("skydomeIntensity").toFloat();

    const json_node grading = root.child("postFinal");
    environment.coloring = {grading.child("r").toFloat(), grading.child("g").toFloat(), grading.child("b").toFloat(),
                            grading.child("scale").toFloat()};
    environment.vignetteMap = grading.child("vignette_filename").text();
}

cResourceProject::cResourceProject(const std::string& root)
    : mNodeTemplates(root + "nodes.json", FIRST_NODE_ID), mPrefabs(root + "prefabs.json", FIRST_PREFAB_ID),
      mEnvironmentsFolder(root + "environments/")
{
    // Loading looks names up in the whole project, and prefabs name node templates.
    cSingleton<cResourceProject>::mSingleton = this;
    mNodeTemplates.load();
    mPrefabs.load();
}

cResourceProject::~cResourceProject()
{
    // The members are destroyed after this body, so whatever their destructors reach no longer
    // finds a half-destroyed project through the singleton.
    cSingleton<cResourceProject>::mSingleton = nullptr;
}

cNodeTemplate* cResourceProject::getNodeTemplate(std::string_view name) const
{
    // A name that both packages use gives the node template and hides the prefab.
    cNodeTemplate* found = mNodeTemplates.getTemplateByName(name);
    return found ? found : mPrefabs.getTemplateByName(name);
}

cNodeTemplate* cResourceProject::getNodeTemplate(uint32_t id) const
{
    cNodeTemplate* found = mNodeTemplates.getTemplateByID(id);
    return found ? found : mPrefabs.getTemplateByID(id);
}

sEnvironmentParams* cResourceProject::getEnvironmentParams(const std::string& name)
{
    const auto known = std::ranges::find(mEnvironments, name, &sEnvironmentParams::name);
    if (known != mEnvironments.end())
        return known->get();

    const cJsonFile file((mEnvironmentsFolder + name).c_str(), cJsonFile::Quiet);
    // A failure isn't remembered, so the next request for the name tries the file again.
    if (!file)
        return nullptr;

    // Each environment has its own allocation, so pointers handed out earlier stay valid when the
    // vector grows.
    sEnvironmentParams& environment = *mEnvironments.emplace_back(std::make_unique<sEnvironmentParams>());
    environment.name = name;
    readLight(file.root(), environment);
    readSurroundings(file.root(), environment);
    readGrading(file.root(), environment);
    return &environment;
}
