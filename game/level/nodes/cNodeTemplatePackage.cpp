/*
 * Turns a template file into a list of templates sorted by id. load() reads the prefix and walks
 * the groups; readGroup hands their entries to readTemplate, which picks the kind and deals the
 * next id, then adds name and group and stores the result. Names are found by scanning from the
 * front, ids by binary search. The pointers handed out stay the package's own and end with load()
 * or removePrefab().
 */
#include "game/level/nodes/cNodeTemplatePackage.h"

#include "engine/core/cLogger.h"
#include "engine/io/cJsonFile.h"

#include <algorithm>

using namespace Zelk;

/// Whatever else an entry holds than the members that describe it.
static tNodeProperties readProperties(json_node entry, std::initializer_list<std::string_view> reserved)
{
    tNodeProperties properties;
    // Reserved members are left out because the caller reads them itself; the rest keep the file's
    // order and stay text until an actor's property parses them.
    for (const json_node member : entry)
        if (std::ranges::find(reserved, member.name()) == reserved.end())
            properties.push_back({member.name(), member.text()});
    return properties;
}

static float readScale(json_node scale)
{
    return scale ? scale.toFloat() : 1.0f;
}

static vec3 readPosition(json_node list)
{
    // Exactly three numbers or the default position; a list of two is not filled up.
    if (!list.isArray() || list.childCount() != 3)
        return {};
    return {list.child(0).toFloat(), list.child(1).toFloat(), list.child(2).toFloat()};
}

static quat readOrientation(json_node list)
{
    if (!list.isArray() || list.childCount() < 4)
        return {};
    return {list.child(0).toFloat(), list.child(1).toFloat(), list.child(2).toFloat(), list.child(3).toFloat()};
}

static void readPrefabNode(json_node element, cNodeTemplate_Prefab& prefab)
{
    const char* name = element.child("node").text();
    // The name is looked up across the project, so it has to carry its prefix, as in "farm:barn".
    const cNodeTemplate* placed = cNodeTemplate::get(name);
    if (!placed)
    {
        cLogger::logInternal(eLogSeverity::AssetError, "prefab error. template not found:%s", name);
        return;
    }
    // The prefab keeps the template's id, not its name. A missing scale means 1 here; the
    // template's own scale is not consulted.
    prefab.addNode(placed->mID, readPosition(element.child("position")), readOrientation(element.child("orientation")),
                   readScale(element.child("scale")),
                   readProperties(element, {"node", "position", "orientation", "scale"}));
}

static void readPrefabLink(json_node element, cNodeTemplate_Prefab& prefab)
{
    prefab.addLink(uint32_t(element.child("source").toInt()), uint32_t(element.child("target").toInt()),
                   element.child("sourceEvent").text(), element.child("targetAction").text(),
                   element.child("param").text(), element.child("delay").toFloat(), element.child("oneShot").toBool());
}

static std::unique_ptr<cNodeTemplate> readPrefab(json_node entry)
{
    auto prefab = std::make_unique<cNodeTemplate_Prefab>();
    for (const json_node element : entry)
    {
        // A "node" text makes the element a node, and otherwise both ends make it a link. Anything
        // else is passed over without a message.
        if (*element.child("node").text())
            readPrefabNode(element, *prefab);
        else if (element.child("source") && element.child("target"))
            readPrefabLink(element, *prefab);
    }
    return prefab;
}

static std::unique_ptr<cNodeTemplate> readMesh(json_node entry)
{
    auto mesh = std::make_unique<cNodeTemplate_Mesh>();
    mesh->mRenderModelFilename = entry.child("RenderModelFilename").text();
    return mesh;
}

/// Null without a class.
static std::unique_ptr<cNodeTemplate> readActor(json_node entry)
{
    auto actor = std::make_unique<cNodeTemplate_Actor>();
    actor->mClassName = entry.child("class").text();
    actor->mScale = readScale(entry.child("Scale"));
    actor->mProperties = readProperties(entry, {"type", "class", "Scale"});
    // The class is what the actor is later made from, so an entry without one yields no template.
    return actor->mClassName.empty() ? nullptr : std::move(actor);
}

void cNodeTemplatePackage::load()
{
    const cJsonFile file(mFileName.c_str(), cJsonFile::Quiet);
    if (file.getError())
        cLogger::logInternal(eLogSeverity::AssetError, "Error in parsing %s. In line %d - %s.", mFileName.c_str(),
                             file.getErrorLine(), file.getError());
    // Leaving before the lists are cleared is what keeps the old templates after a failed read.
    if (!file)
        return;

    // This destroys the old templates, so pointers to them end here. mNextID runs on: if the first
    // load used 100 to 102, the next starts at 103 and the old ids find nothing.
    mTemplates.clear();
    mGroupNames.clear();
    // Read ahead of the groups, since readGroup puts it in front of the names, wherever it stands
    // in the file.
    mNamePrefix = file.root().child("name_prefix").text();
    for (const json_node group : file.root())
        if (group.name() != std::string_view("name_prefix"))
            readGroup(group);
}

cNodeTemplate* cNodeTemplatePackage::getTemplateByName(std::string_view name) const
{
    const auto found = std::ranges::find(mTemplates, name, &cNodeTemplate::mName);
    return found != mTemplates.end() ? found->get() : nullptr;
}

cNodeTemplate* cNodeTemplatePackage::getTemplateByID(uint32_t id) const
{
    // Needs mTemplates sorted by id. Ids may have gaps, so the hit is compared again: with 5 and 7
    // stored, a search for 6 lands on 7 and gives null.
    const auto found = std::ranges::lower_bound(mTemplates, id, {}, &cNodeTemplate::mID);
    return found != mTemplates.end() && (*found)->mID == id ? found->get() : nullptr;
}

uint32_t cNodeTemplatePackage::getGroupID(std::string_view name, bool create)
{
    // For an unknown name this is the list's size, which is also the index the name gets when
    // appended below: with two groups, 2.
    const auto index = uint32_t(std::ranges::find(mGroupNames, name) - mGroupNames.begin());
    if (index < mGroupNames.size())
        return index;
    if (!create)
        return NO_GROUP;
    mGroupNames.emplace_back(name);
    return index;
}

const char* cNodeTemplatePackage::getGroupName(uint32_t index) const
{
    // NO_GROUP is beyond any list's end as well, so it can be passed in and gives the fallback.
    return index < mGroupNames.size() ? mGroupNames[index].c_str() : "uncategorized";
}

cNodeTemplate_Prefab* cNodeTemplatePackage::addPrefab()
{
    auto* prefab = new cNodeTemplate_Prefab;
    // Taking the next id and appending keeps the list sorted for getTemplateByID. The name is left
    // empty and the group 0 for the caller to set.
    prefab->mID = mNextID++;
    mTemplates.emplace_back(prefab);
    return prefab;
}

void cNodeTemplatePackage::removePrefab(const cNodeTemplate* prefab)
{
    // Compares addresses, so an unknown pointer changes nothing. A match is destroyed, and the
    // caller's pointer with it.
    std::erase_if(mTemplates, [&](const auto& known) { return known.get() == prefab; });
}

void cNodeTemplatePackage::readGroup(json_node group)
{
    const int groupId = int(getGroupID(group.name(), true));
    for (const json_node entry : group)
    {
        std::unique_ptr<cNodeTemplate> added = readTemplate(entry);
        if (!added)
            continue;
        added->mName = mNamePrefix + entry.name();
        // With the prefix "farm:" the entry "barn" becomes "farm:barn" and the length is 5, so the
        // bare name can be cut out again.
        added->mPrefixLength = uint32_t(mNamePrefix.size());
        added->mGroup = groupId;
        // Asked before the entry joins the list, so that it does not find itself. A repeated name
        // is logged but still stored, and stays reachable by its id.
        if (cNodeTemplate::get(added->mName))
            cLogger::logInternal(eLogSeverity::AssetError, "template name redefinition: '%s' in %s", entry.name(),
                                 mFileName.c_str());
        mTemplates.push_back(std::move(added));
    }
}

std::unique_ptr<cNodeTemplate> cNodeTemplatePackage::readTemplate(json_node entry)
{
    const std::string_view type = entry.child("type").text();
    std::unique_ptr<cNodeTemplate> read;
    // Arrays are tested first: a prefab has no type, and an empty type would otherwise make it an
    // actor.
    if (entry.isArray())
        read = readPrefab(entry);
    else if (type == "mesh")
        read = readMesh(entry);
    else if (type == "actor" || type.empty())
        read = readActor(entry);
    else
        return nullptr;

    // An unknown type has left before this point. Starting at 10, a mesh takes 10, an unknown type
    // nothing, an actor without a class 11, and the next entry 12.
    const uint32_t id = mNextID++; // an actor without a class uses one up, too
    if (read)
        read->mID = id;
    return read;
}
