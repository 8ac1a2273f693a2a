#pragma once

#include "game/level/nodes/cNodeTemplate.h"

#include <memory>

class json_node;

/// The templates of one file. Every member of the root but "name_prefix" is a group of them:
///
///     name_prefix: "farm:"                       // in front of every name of the file; may be left out
///     buildings: {
///         barn: { class: "cActorMesh"  Scale: 2  RenderModelFilename: "barn.h3d" }  // an actor, and its properties
///         fence: { type: "mesh"  RenderModelFilename: "fence.h3d" }
///         yard: [                                                                  // a prefab
///             { node: "farm:barn"  position: [0, 0, 5]  orientation: [0, 0, 0, 1]  scale: 1  Health: 50 }
///             { source: 0  target: 1  sourceEvent: "Hit"  targetAction: "remove"  param: ""  delay: 0  oneShot: true }
///         ]
///     }
class cNodeTemplatePackage
{
public:
    static constexpr uint32_t NO_GROUP = 0xFFFFFFFF;

    cNodeTemplatePackage(std::string fileName, uint32_t firstId) : mFileName(std::move(fileName)), mNextID(firstId) {}

    /// Replaces all templates, with new ids. A file that is missing or broken leaves them as they are.
    void load();
    void save(const char* fileName) {} // the files are written by the content's generators

    // Null when there is none. Of two with one name the earlier counts.
    cNodeTemplate* getTemplateByName(std::string_view name) const;
    cNodeTemplate* getTemplateByID(uint32_t id) const;
    const std::vector<std::unique_ptr<cNodeTemplate>>& getTemplates() const { return mTemplates; }

    uint32_t getGroupID(std::string_view name, bool create);
    const char* getGroupName(uint32_t index) const;

    // For an editor.
    cNodeTemplate_Prefab* addPrefab();
    void removePrefab(const cNodeTemplate* prefab);

private:
    void readGroup(json_node group);
    std::unique_ptr<cNodeTemplate> readTemplate(json_node entry); // null when it is left out

    const std::string mFileName;
    std::string mNamePrefix;
    uint32_t mNextID;
    std::vector<std::string> mGroupNames;
    std::vector<std::unique_ptr<cNodeTemplate>> mTemplates; // in the file's order, so by rising id
};
