/*
 * Each function passes one request to a static Java method through the bridge, which supplies a
 * fallback when Java gives no answer. The method objects are static, so a lookup is not repeated
 * with each call. Some answers are kept here as well, and then Java is not asked again.
 */
#include "platform/director/shellCalls.h"

#include "platform/director/javaClasses.h"
#include "platform/jni/JniBridge.h"

#include <android/log.h>

int getDPI()
{
    // The number itself is static: the first call's answer stays, even if it is the fallback 0.
    static const int dpi = cJavaStatic(JAVA_UTILITY, "getDPI", "()I").callInt(0);
    return dpi;
}

float getDisplayDensityJNI()
{
    static cJavaStatic method(JAVA_ACTIVITY, "getDisplayDensity", "()F");
    static float density = 0.0f; // stays so until the display is known
    if (density == 0.0f)
        density = method.callFloat(0.0f);
    return density;
}

std::string getAppVersion()
{
    static cJavaStatic method(JAVA_ACTIVITY, "getAppVersion", "()Ljava/lang/String;");
    const std::string version = method.callString();
    __android_log_print(ANDROID_LOG_DEBUG, "game", "getAppVersion:%s", version.c_str());
    return version;
}

bool isCloudSyncDisabled()
{
    static cJavaStatic method(JAVA_ACTIVITY, "isCloudSyncDisabled", "()Z");
    return method.callBool(false);
}

int getObbVersion()
{
    static cJavaStatic method(JAVA_EXPANSION, "getObbVersion", "()I");
    return method.callInt(1);
}

std::string getApkExpansionFilenameJNI(int version)
{
    static cJavaStatic method(JAVA_ACTIVITY, "getApkExpansionFilename", "(I)Ljava/lang/String;");
    static std::string path; // once there is one, it stays
    // An empty answer is not kept, so the next call asks again. The version matters only until a
    // path is found.
    if (path.empty())
        path = method.callString(version);
    return path;
}

void deleteApkExpansionFileJNI(int version)
{
    static cJavaStatic method(JAVA_ACTIVITY, "deleteApkExpansionFile", "(I)V");
    method.callVoid(version);
}

void showLoadingWindowJNI(const char* title)
{
    static cJavaStatic method(JAVA_ACTIVITY, "showLoadingWindow", "(Ljava/lang/String;)V");
    method.callVoid(title);
}

void hideLoadingWindowJNI()
{
    static cJavaStatic method(JAVA_ACTIVITY, "hideLoadingWindow", "()V");
    method.callVoid();
}

void terminateProcessJNI()
{
    static cJavaStatic method(JAVA_UTILITY, "terminateProcess", "()V");
    method.callVoid();
}

void showDialogAndTerminateJNI(const char* message, const char* title)
{
    static cJavaStatic method(JAVA_UTILITY, "showDialogAndTerminate", "(Ljava/lang/String;Ljava/lang/String;)V");
    // Java takes the title first, this function the message. A missing title becomes an empty one,
    // but without a message Java is not called, and so nothing is terminated.
    if (message)
        method.callVoid(title ? title : "", message);
}
