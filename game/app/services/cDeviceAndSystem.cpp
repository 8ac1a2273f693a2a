/*
 * Passes questions and orders about the device to a Java class by method ids looked up once in the
 * constructor. Most calls go straight through. The device ID, country code and system name are
 * kept after the first answer by askOnce(), while the network state and the clipboard are asked
 * for afresh at each call.
 */
#include "game/app/services/cDeviceAndSystem.h"

cDeviceAndSystem::cDeviceAndSystem()
{
    cSingleton<cDeviceAndSystem>::mSingleton = this;
    if (!mJava.bind("com/utils/DeviceAndSystem"))
        return;
    mOpenURL = mJava.getMethod("OpenURL", "(Ljava/lang/String;)Z");
    mIsActiveNetworkConnection = mJava.getMethod("isActiveNetworkConnection", "()Z");
    mSetAutoPowerSave = mJava.getMethod("SetAutoPowerSave", "(Z)V");
    mGetDeviceID = mJava.getMethod("GetDeviceID", "()Ljava/lang/String;");
    mGetOS = mJava.getMethod("getOS", "()Ljava/lang/String;");
    mGetClipBoardText = mJava.getMethod("getClipBoardText", "()Ljava/lang/String;");
    mGetCountryCode = mJava.getMethod("getCountryCode", "()Ljava/lang/String;");
    mHasVibrator = mJava.getMethod("HasVibrator", "()Z");
    mVibrate = mJava.getMethod("Vibrate", "()V");
    mCancelLocalNotifications = mJava.getMethod("cancelLocalNotifications", "(Ljava/lang/String;)V");
    // The signature's order is that of the arguments in addLocalNotification(): id, delay as an
    // int, title, text.
    mAddLocalNotification =
        mJava.getMethod("addLocalNotification", "(Ljava/lang/String;ILjava/lang/String;Ljava/lang/String;)V");
}

bool cDeviceAndSystem::openURL(const char* url)
{
    return mJava.callBool(mOpenURL, url);
}

bool cDeviceAndSystem::isConnectedToNetwork()
{
    return mJava.callBool(mIsActiveNetworkConnection);
}

void cDeviceAndSystem::setAutoPowerSave(bool enabled)
{
    mJava.callVoid(mSetAutoPowerSave, enabled);
}

const char* cDeviceAndSystem::getDeviceID()
{
    return askOnce(mDeviceID, mGetDeviceID);
}

const char* cDeviceAndSystem::getCountryCode()
{
    return askOnce(mCountryCode, mGetCountryCode);
}

const char* cDeviceAndSystem::getOS()
{
    if (!askOnce(mOS, mGetOS))
        mOS = "";
    return mOS->c_str();
}

const char* cDeviceAndSystem::getClipboardText()
{
    mJava.callString(mGetClipBoardText, mClipboardText);
    return mClipboardText.empty() ? nullptr : mClipboardText.c_str();
}

bool cDeviceAndSystem::hasVibrator()
{
    return mJava.callBool(mHasVibrator);
}

void cDeviceAndSystem::vibrate()
{
    mJava.callVoid(mVibrate);
}

void cDeviceAndSystem::addLocalNotification(const char* id, int delay, const char* title, const char* text)
{
    mJava.callVoid(mAddLocalNotification, id, delay, title, text);
}

void cDeviceAndSystem::cancelLocalNotifications(const char* id)
{
    mJava.callVoid(mCancelLocalNotifications, id);
}

const char* cDeviceAndSystem::askOnce(std::optional<std::string>& answer, jmethodID method)
{
    // A known answer is tested first and spares the call to Java. It is not written again after
    // that, so the returned pointer stays valid as long as this object. A failed call leaves the
    // answer unset.
    if (std::string text; !answer && mJava.callString(method, text))
        answer = text;
    return answer ? answer->c_str() : nullptr;
}
