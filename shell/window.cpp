// The window, its graphics context and the player's devices, for the Java class GameWindow. Nothing here touches the
// graphics context beyond reading the picture or painting over it: what lives in it is the game's alone.

#include "platform/jni/JniBridge.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <vector>

// The exported name spells out package, class and method. Java looks for exactly that, so both
// sides have to be renamed together.
#define WINDOW_NATIVE(result, method) extern "C" JNIEXPORT result JNICALL Java_com_wreckhaven_shell_GameWindow_##method

static SDL_Window* gWindow = nullptr;
static SDL_GLContext gContext = nullptr;

// The virtual machine calls this as it loads the library, before any of the native methods, so the
// variables are set before SDL looks at them.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*)
{
    setJavaVM(vm);
    if (!std::filesystem::exists("/dev/snd"))
    {
        // Without a sound card ALSA writes a page of complaints. Sound servers are asked alone: they say nothing, and
        // the game says it in a line.
        setenv("ALSOFT_DRIVERS", "pipewire,pulse", 0);
        // The 0 lets a value that the player has set win.
        setenv("SDL_AUDIODRIVER", "pipewire,pulseaudio", 0);
    }
    return JNI_VERSION_1_4;
}

// --- window and context ---------------------------------------------------------------------------------------------

/// Without a display SDL picks a driver that draws where nobody sees it.
static bool isSeen()
{
    // SDL names no driver until its video part runs, and `strcmp` can't take null. So this may be
    // called only after `SDL_Init` has succeeded.
    const char* driver = SDL_GetCurrentVideoDriver();
    return std::strcmp(driver, "offscreen") != 0 && std::strcmp(driver, "dummy") != 0;
}

/// Null, or what went wrong.
static const char* openWindow(const char* title, int width, int height, bool visible)
{
    // Hints come before `SDL_Init`, which is where the driver is picked and the signal handlers
    // would be installed.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // signals belong to the virtual machine
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    // Otherwise SDL would also report a finger as a mouse, and `handleEvent` would pass on two
    // touches for one.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); // fingers come as fingers
    if (!visible)
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_Init(SDL_INIT_VIDEO) != 0)
        return SDL_GetError();
    // `SDL_Init` may succeed with a driver that shows nothing, so its result alone doesn't prove
    // that there is a display.
    if (visible && !isSeen())
        return "there is no display, but --headless needs none";

    // These must be set before the window is created, because its pixel format is chosen by them.
    // The sizes of depth and stencil are minimums.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    gWindow = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, SDL_WINDOW_OPENGL);
    return gWindow ? nullptr : SDL_GetError();
}

WINDOW_NATIVE(jstring, open)(JNIEnv*, jclass, jstring title, jint width, jint height, jboolean visible)
{
    // The temporary title lives until the end of this statement, so its characters stay valid
    // throughout `openWindow`. SDL's error text is turned into a Java string before another call
    // can replace it.
    return toJavaString(openWindow(fromJavaString(title).c_str(), width, height, visible));
}

WINDOW_NATIVE(void, setTitle)(JNIEnv*, jclass, jstring title)
{
    SDL_SetWindowTitle(gWindow, fromJavaString(title).c_str());
}

WINDOW_NATIVE(jint, getWidth)(JNIEnv*, jclass)
{
    int width = 0;
    // The size in pixels of what is drawn to, which is also what `savePicture` reads; a window's
    // own size may be in other units.
    SDL_GL_GetDrawableSize(gWindow, &width, nullptr);
    return width;
}

WINDOW_NATIVE(jint, getHeight)(JNIEnv*, jclass)
{
    int height = 0;
    SDL_GL_GetDrawableSize(gWindow, nullptr, &height);
    return height;
}

WINDOW_NATIVE(jstring, createContext)(JNIEnv*, jclass)
{
    // Needs the window. SDL also makes the new context current on the calling thread, so that is
    // the thread to draw on.
    gContext = SDL_GL_CreateContext(gWindow);
    return gContext ? nullptr : toJavaString(SDL_GetError());
}

WINDOW_NATIVE(void, destroyContext)(JNIEnv*, jclass)
{
    // Textures, buffers and programs in the context go with it, and their numbers mean nothing
    // afterwards.
    SDL_GL_DeleteContext(gContext);
}

WINDOW_NATIVE(void, swap)(JNIEnv*, jclass)
{
    // What the back buffer holds after this is undefined, so `savePicture` has to come before it.
    SDL_GL_SwapWindow(gWindow);
}

/// By clearing, which needs no object in the context. The renderer sets masks and colours anew for each frame.
WINDOW_NATIVE(void, fill)(JNIEnv*, jclass, jint x, jint y, jint width, jint height, jint rgb)
{
    // Red is in bits 16 to 23, green in 8 to 15, blue in 0 to 7. For 0xff8000 green is 128 / 255,
    // about 0.5.
    const auto channel = [rgb](int shift) { return float(rgb >> shift & 0xff) / 255.0f; };
    // The game may have a framebuffer of its own bound. It is remembered, and bound again at the
    // end.
    GLint framebuffer = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    // Clearing ignores the viewport but obeys the scissor box, which confines it to the rectangle.
    // As OpenGL counts, y starts at the bottom.
    glEnable(GL_SCISSOR_TEST);
    glScissor(x, y, width, height);
    glColorMask(true, true, true, true);
    glClearColor(channel(16), channel(8), channel(0), 1.0f);
    glClear(GL_COLOR_BUFFER_BIT);
    // The test ends up off whatever it was before, and the box keeps its new values.
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
}

/// Writes the frame that was drawn but not yet shown.
WINDOW_NATIVE(jboolean, savePicture)(JNIEnv* env, jclass self, jstring path)
{
    // The exported functions are plain C functions too, and these two use neither argument.
    const int width = Java_com_wreckhaven_shell_GameWindow_getWidth(env, self);
    const int height = Java_com_wreckhaven_shell_GameWindow_getHeight(env, self);
    std::vector<unsigned char> pixels(size_t(width) * height * 4);

    GLint framebuffer = 0;
    glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &framebuffer);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
    // With four bytes a pixel, rows end on a multiple of 4, so OpenGL's default alignment adds no
    // padding between them.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);

    for (size_t alpha = 3; alpha < pixels.size(); alpha += 4)
        pixels[alpha] = 255; // a screen is opaque
    // OpenGL delivers the bottom row first, while a PNG begins with the top one. The setting is
    // global to the image writer.
    stbi_flip_vertically_on_write(true);
    return stbi_write_png(fromJavaString(path).c_str(), width, height, 4, pixels.data(), width * 4) != 0;
}

// --- the desktop around it ------------------------------------------------------------------------------------------

WINDOW_NATIVE(void, showMessage)(JNIEnv*, jclass, jstring title, jstring text)
{
    // The call returns when the player has closed the box. `isSeen` needs SDL's video part to be
    // running.
    if (isSeen()) // else nobody could close it
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, fromJavaString(title).c_str(), fromJavaString(text).c_str(),
                                 gWindow);
}

WINDOW_NATIVE(void, allowScreenSaver)(JNIEnv*, jclass, jboolean allow)
{
    allow ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

WINDOW_NATIVE(jstring, getClipboardText)(JNIEnv*, jclass)
{
    // SDL hands over a copy that has to be freed with `SDL_free`, and not before the Java string
    // is made. For an empty clipboard Java gets null.
    char* text = SDL_GetClipboardText();
    const jstring result = text && *text ? toJavaString(text) : nullptr;
    SDL_free(text);
    return result;
}

// --- input ----------------------------------------------------------------------------------------------------------

WINDOW_NATIVE(void, watchControllers)(JNIEnv*, jclass)
{
    // They arrive as events in `pollInput`, where `handleEvent` opens them.
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER); // announces those that are there already
}

// What the Java class Input is told.
static constexpr char INPUT[] = "com/wreckhaven/shell/Input";
// The last string is the Java method's signature in JNI's notation: `(IFF)V` takes an int and two
// floats and returns nothing. It has to agree with the Java class and with the arguments that
// `handleEvent` passes.
static cJavaStatic gQuit(INPUT, "quit", "()V");
static cJavaStatic gFocusChanged(INPUT, "focusChanged", "(Z)V");
static cJavaStatic gTouchBegan(INPUT, "touchBegan", "(IFF)V");
static cJavaStatic gTouchMoved(INPUT, "touchMoved", "(IFF)V");
static cJavaStatic gTouchEnded(INPUT, "touchEnded", "(IFF)V");
static cJavaStatic gKeyChanged(INPUT, "keyChanged", "(Ljava/lang/String;Z)V");
static cJavaStatic gTextTyped(INPUT, "textTyped", "(Ljava/lang/String;)V");
static cJavaStatic gTextErased(INPUT, "textErased", "()V");
static cJavaStatic gControllerConnected(INPUT, "controllerConnected", "(I)V");
static cJavaStatic gControllerDisconnected(INPUT, "controllerDisconnected", "(I)V");
static cJavaStatic gControllerButton(INPUT, "controllerButton", "(IIZ)V");
static cJavaStatic gControllerAxis(INPUT, "controllerAxis", "(IIF)V");

static constexpr int MOUSE = 0; // the finger that the mouse is; real ones count from 1

static int getFinger(const SDL_TouchFingerEvent& touch)
{
    // SDL may number fingers from 0, which is taken by the mouse here.
    return int(touch.fingerId) + 1;
}

static float getX(const SDL_TouchFingerEvent& touch)
{
    // SDL gives a finger's place as a part of the window: 0.25 in a width of 1280 is 320. The null
    // arguments are fine, as `getWidth` doesn't use them.
    return touch.x * float(Java_com_wreckhaven_shell_GameWindow_getWidth(nullptr, nullptr));
}

static float getY(const SDL_TouchFingerEvent& touch)
{
    return touch.y * float(Java_com_wreckhaven_shell_GameWindow_getHeight(nullptr, nullptr));
}

/// The number that Android gives to a controller's button; 0 for those that it doesn't know.
static int getAndroidButton(int button)
{
    switch (button)
    {
    case SDL_CONTROLLER_BUTTON_A: return 96;
    case SDL_CONTROLLER_BUTTON_B: return 97;
    case SDL_CONTROLLER_BUTTON_X: return 99;
    case SDL_CONTROLLER_BUTTON_Y: return 100;
    case SDL_CONTROLLER_BUTTON_LEFTSHOULDER: return 102;
    case SDL_CONTROLLER_BUTTON_RIGHTSHOULDER: return 103;
    case SDL_CONTROLLER_BUTTON_START: return 108;
    case SDL_CONTROLLER_BUTTON_DPAD_UP: return 19;
    case SDL_CONTROLLER_BUTTON_DPAD_DOWN: return 20;
    case SDL_CONTROLLER_BUTTON_DPAD_LEFT: return 21;
    case SDL_CONTROLLER_BUTTON_DPAD_RIGHT: return 22;
    // The back and guide buttons and the clicks of the sticks end up here, and `handleEvent` drops
    // them.
    default: return 0;
    }
}

static int getAndroidAxis(int axis)
{
    // Indexed by SDL's axis, which must be from 0 to 5: the right stick's horizontal axis is 2
    // there and 11 on Android.
    static constexpr int ANDROID_AXES[SDL_CONTROLLER_AXIS_MAX] = {0, 1, 11, 14, 17, 18}; // sticks, then triggers
    return ANDROID_AXES[axis];
}

static void handleEvent(const SDL_Event& event)
{
    switch (event.type)
    {
    case SDL_QUIT: gQuit.callVoid(); break;
    case SDL_WINDOWEVENT:
        // Other window events, such as moving or resizing, are not passed on.
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED || event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
            gFocusChanged.callVoid(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
        break;

    case SDL_MOUSEBUTTONDOWN:
        if (event.button.button == SDL_BUTTON_LEFT)
            gTouchBegan.callVoid(MOUSE, float(event.button.x), float(event.button.y));
        break;
    case SDL_MOUSEMOTION:
        // A mouse moves without a button held, but a finger exists only while it touches. So Java
        // hears of moves just while the left button is down.
        if (event.motion.state & SDL_BUTTON_LMASK)
            gTouchMoved.callVoid(MOUSE, float(event.motion.x), float(event.motion.y));
        break;
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            gTouchEnded.callVoid(MOUSE, float(event.button.x), float(event.button.y));
        break;
    case SDL_FINGERDOWN:
        gTouchBegan.callVoid(getFinger(event.tfinger), getX(event.tfinger), getY(event.tfinger));
        break;
    case SDL_FINGERMOTION:
        gTouchMoved.callVoid(getFinger(event.tfinger), getX(event.tfinger), getY(event.tfinger));
        break;
    case SDL_FINGERUP: gTouchEnded.callVoid(getFinger(event.tfinger), getX(event.tfinger), getY(event.tfinger)); break;

    // Keys are named by their position on the keyboard, whatever the layout. The characters they
    // type arrive separately as `SDL_TEXTINPUT`.
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // Repeats count here, so holding backspace goes on erasing. For the other keys they are
        // dropped, and Java sees one press.
        if (event.type == SDL_KEYDOWN && event.key.keysym.scancode == SDL_SCANCODE_BACKSPACE)
            gTextErased.callVoid();
        else if (!event.key.repeat)
            gKeyChanged.callVoid(SDL_GetScancodeName(event.key.keysym.scancode), event.type == SDL_KEYDOWN);
        break;
    case SDL_TEXTINPUT: gTextTyped.callVoid(event.text.text); break;

    case SDL_CONTROLLERDEVICEADDED:
        // Here `which` is an index into the connected devices, but in the other controller events
        // it is the instance id. Java gets the id from the start, so that later events match.
        // Without opening the controller, its buttons and axes would send no events.
        if (SDL_GameController* controller = SDL_GameControllerOpen(event.cdevice.which))
            gControllerConnected.callVoid(SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller)));
        break;
    case SDL_CONTROLLERDEVICEREMOVED:
        // The counterpart of opening it above: the controller is found again by its instance id
        // and released.
        SDL_GameControllerClose(SDL_GameControllerFromInstanceID(event.cdevice.which));
        gControllerDisconnected.callVoid(event.cdevice.which);
        break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        // The condition fails for 0, the answer for a button that Android doesn't know.
        if (const int button = getAndroidButton(event.cbutton.button))
            gControllerButton.callVoid(event.cbutton.which, button, event.type == SDL_CONTROLLERBUTTONDOWN);
        break;
    case SDL_CONTROLLERAXISMOTION:
        // Values run from -32768 to 32767. Dividing by 32767 brings the upper end to exactly 1,
        // but the lower one slightly below -1, hence the limit.
        gControllerAxis.callVoid(event.caxis.which, getAndroidAxis(event.caxis.axis),
                                 std::max(float(event.caxis.value) / SDL_JOYSTICK_AXIS_MAX, -1.0f));
        break;
    }
}

WINDOW_NATIVE(void, pollInput)(JNIEnv*, jclass)
{
    SDL_Event event;
    // Empties the queue, so that no input waits for the next frame. The Java methods run inside
    // this call, on the caller's thread.
    while (SDL_PollEvent(&event))
        handleEvent(event);
}
