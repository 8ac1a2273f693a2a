#pragma once

#include <algorithm>

/// The first entry of a list of the save game whose `id` is this one, or null.
template <class List>
auto* findByID(List& list, int id)
{
    const auto found = std::ranges::find_if(list, [id](const auto& entry) { return int(entry.id) == id; });
    return found != list.end() ? &*found : nullptr;
}

/// The same, but an ID that has no entry gets a new one.
template <class List>
auto& findOrAddByID(List& list, int id)
{
    if (auto* entry = findByID(list, id))
        return *entry;
    list.emplace_back().id = id;
    return list.back();
}
