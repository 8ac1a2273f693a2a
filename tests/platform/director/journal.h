#pragma once

#include "platform/director/cDirector.h"

#include <string>

/// What the director has queued by now, as "type:code=value" for each event, and takes it away.
inline std::string takeJournal()
{
    std::string journal;
    sShellEvent event;
    while (cDirector::get().popEvent(event))
    {
        journal += journal.empty() ? "" : " ";
        journal += std::to_string(event.type) + ":" + std::to_string(event.code);
        if (event.value != 0)
            journal += "=" + std::to_string(event.value);
    }
    return journal;
}
