#pragma once

#include "engine/core/cSingleton.h"
#include "game/level/nodes/cNodeTemplatePackage.h"

struct sEnvironmentParams;

/// What all levels share: the node templates and the environments. There is one; it must go before the renderer does.
/// Main thread only.
class cResourceProject
{
public:
    explicit cResourceProject(const std::string& root); // a folder, with its "/"
    ~cResourceProject();

    // Null when there is none.
    cNodeTemplate* getNodeTemplate(std::string_view name) const;
    cNodeTemplate* getNodeTemplate(uint32_t id) const;

    /// Read when first asked for, and kept. Null when the file is missing or broken.
    sEnvironmentParams* getEnvironmentParams(const std::string& name);

    cNodeTemplatePackage mNodeTemplates;
    cNodeTemplatePackage mPrefabs;

private:
    const std::string mEnvironmentsFolder;
    std::vector<std::unique_ptr<sEnvironmentParams>> mEnvironments;
};
