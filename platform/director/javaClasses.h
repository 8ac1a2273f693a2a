#pragma once

// The Java classes around the game, as JNI writes their names.

inline constexpr char JAVA_ACTIVITY[] = "com/wreckhaven/shell/GameActivity";
inline constexpr char JAVA_RENDERER[] = "com/wreckhaven/shell/GameRenderer";
inline constexpr char JAVA_UTILITY[] = "com/wreckhaven/shell/GameUtility";
inline constexpr char JAVA_EXPANSION[] = "com/wreckhaven/shell/ExpansionDownload";
