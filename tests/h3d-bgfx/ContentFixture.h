/*
 * Lets tests create engine resources and fill them from the files below assets. add() creates a
 * resource and returns it, and loadContent() then reads files until no resource is waiting, which
 * includes those that a loaded file has brought in.
 */
#pragma once

#include "tests/h3d-bgfx/RendererFixture.h"

#include <filesystem>

/// The renderer with the content that it comes with.
class ContentFixture : public RendererFixture
{
protected:
    template <class T>
    static T& add(h3dBgfx::ResourceTypes::Enum type, const std::string& name)
    {
        h3dBgfx::ResourceManager& resources = *h3dBgfx::Modules::_resourceManager;
        return *resources.resolveHandle<T>(resources.addResource(type, name, 0, true), type);
    }

    /// Loads all that waits for its file, as the host does.
    static void loadContent()
    {
        h3dBgfx::ResourceManager& resources = *h3dBgfx::Modules::_resourceManager;
        // A handle of 0 ends the loop. A resource without a file is still loaded, with a size of
        // 0, because the query would return it again if it were skipped.
        while (const int handle = resources.queryUnloadedResource(0))
        {
            h3dBgfx::Resource& resource = *resources.resolveHandle(handle);
            const std::string text = readContent(resource.getType(), resource.getName());
            resource.load(text.data(), int(text.size()));
        }
    }

    static std::vector<std::string> getContentNames(const std::string& folder)
    {
        std::vector<std::string> names;
        // The order of the names is not defined by directory_iterator, so nothing may depend on
        // it.
        for (const auto& entry : std::filesystem::directory_iterator("assets/engine/h3d-bgfx/" + folder))
            names.push_back(entry.path().filename());
        return names;
    }

private:
    /// Empty when there is no such file.
    static std::string readContent(int type, const std::string& name)
    {
        static const std::map<int, std::string> folders = {
            {h3dBgfx::ResourceTypes::Material, "engine/h3d-bgfx/materials/"},
            {h3dBgfx::ResourceTypes::Code, "engine/h3d-bgfx/shaders/"},
            {h3dBgfx::ResourceTypes::Shader, "engine/h3d-bgfx/shaders/"},
            {h3dBgfx::ResourceTypes::Texture, "engine/textures/"},
            {h3dBgfx::ResourceTypes::Pipeline, "engine/h3d-bgfx/pipelines/"},
        };
        const auto folder = folders.find(type);
        // The name as given wins over the one in the folder of its type. A type without a folder
        // just tries the same path twice.
        for (const std::string& path : {name, folder != folders.end() ? folder->second + name : name})
            if (std::filesystem::is_regular_file("assets/" + path))
                return readAsset(path);
        return "";
    }
};
