#include "platform/jni/JniBridge.h"
