#pragma once

#include "engine/core/cSingleton.h"
#include "platform/jni/JniBridge.h"

#include <optional>
#include <string>

/// What the game asks of the device: web pages, the network, power saving, the clipboard, notifications. The answers
/// come from the Java class `com/utils/DeviceAndSystem`; without it every operation does nothing and answers false or
/// null. Main thread only.
class cDeviceAndSystem
{
public:
    cDeviceAndSystem();
    ~cDeviceAndSystem() { cSingleton<cDeviceAndSystem>::mSingleton = nullptr; }

    bool openURL(const char* url); // false when no program could show the page
    bool isConnectedToNetwork();

    /// Whether the screen may go dark while nobody touches it.
    void setAutoPowerSave(bool enabled);

    // What Java once knew holds for the whole run; null until then.
    const char* getDeviceID();
    const char* getCountryCode(); // two upper-case letters

    const char* getOS(); // "" when Java doesn't know
    const char* getDeviceType() const { return "Android"; }

    const char* getClipboardText(); // null without a text; valid until the next call

    bool hasVibrator();
    void vibrate();

    void addLocalNotification(const char* id, int delay, const char* title, const char* text); // delay in seconds
    void cancelLocalNotifications(const char* id);

    // For systems that ask the player first, or count notifications on the game's icon. Android does neither.
    void askPermissionForNotifications() {}
    void clearNotificationBadges() {}

private:
    const char* askOnce(std::optional<std::string>& answer, jmethodID method);

    cJavaInstance mJava;
    jmethodID mOpenURL = nullptr;
    jmethodID mIsActiveNetworkConnection = nullptr;
    jmethodID mSetAutoPowerSave = nullptr;
    jmethodID mGetDeviceID = nullptr;
    jmethodID mGetOS = nullptr;
    jmethodID mGetClipBoardText = nullptr;
    jmethodID mGetCountryCode = nullptr;
    jmethodID mHasVibrator = nullptr;
    jmethodID mVibrate = nullptr;
    jmethodID mCancelLocalNotifications = nullptr;
    jmethodID mAddLocalNotification = nullptr;

    std::optional<std::string> mDeviceID;
    std::optional<std::string> mCountryCode;
    std::optional<std::string> mOS;
    std::string mClipboardText;
};
