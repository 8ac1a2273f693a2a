#include "engine/gui/sGuiEvent.h"

#include "engine/core/profiler.h"
#include "engine/gui/cGuiManager.h"
#include "platform/director/sShellEvent.h"

namespace Zelk
{

/// The fourth finger, or a key that no phone has.
static bool callsProfiler(const sShellEvent& event)
{
    return (event.type == eShellEvent::TouchBegan && event.code == 3) ||
           (event.type == eShellEvent::KeyDown && event.code == 313);
}

void GuiPushEvent(const sShellEvent& event)
{
    if (callsProfiler(event))
        ProfileScreenToggle();
    if (event.type < eShellEvent::Character || event.type > eShellEvent::DeleteBackward)
        return;
    sGuiEvent converted;
    // The kinds follow the shell's types, but one number is left out after the touches.
    converted.kind = eGuiEvent::Enum(event.type - eShellEvent::Character + (event.type > eShellEvent::TouchMoved));
    converted.code = int(event.code);
    converted.value = event.value;
    converted.x = event.x;
    converted.y = event.y;
    if (event.type == eShellEvent::Text)
    {
        converted.value = std::clamp(event.value, 0, sGuiEvent::MAX_TEXT);
        std::copy_n(event.text, converted.value, converted.text);
    }
    cSingleton<cGuiManager>::mSingleton->pushEvent(converted);
}

} // namespace Zelk
