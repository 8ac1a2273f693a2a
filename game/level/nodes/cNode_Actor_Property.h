#pragma once

#include <string>
#include <string_view>
#include <vector>

/// A value for a property of an actor's class, as text.
struct cNode_Actor_Property
{
    std::string name;
    std::string value;

    bool operator==(const cNode_Actor_Property&) const = default;
};

using tNodeProperties = std::vector<cNode_Actor_Property>;

/// The value of the first with that name.
inline const char* findPropertyValue(const tNodeProperties& properties, std::string_view name, const char* fallback)
{
    for (const cNode_Actor_Property& property : properties)
        if (property.name == name)
            return property.value.c_str();
    return fallback;
}
