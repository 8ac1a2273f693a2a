#pragma once

#include <string>

/// What the game asks of the Java shell around it. Without the shell each call does nothing or gives its plain answer.

int getDPI();
float getDisplayDensityJNI();

std::string getAppVersion();
bool isCloudSyncDisabled();

/// The package with the game's content, which the store delivers beside the application.
int getObbVersion();
std::string getApkExpansionFilenameJNI(int version);
void deleteApkExpansionFileJNI(int version);

void showLoadingWindowJNI(const char* title);
void hideLoadingWindowJNI();

void terminateProcessJNI();
void showDialogAndTerminateJNI(const char* message, const char* title);
