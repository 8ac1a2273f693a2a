#pragma once

#include "engine/core/FastDelegate.h"

/// Downloads, which the Java class `com/utils/HttpGet` does in the background. Main thread only: the results come
/// there, too, in a later frame.

namespace Zelk
{

class cWeakPtrBase;

/// (URL, bytes, size). A download that failed has null bytes.
using tHttpCallback = fastdelegate::FastDelegate3<const char*, const void*, unsigned>;

/// The result is dropped when the owner is gone by then; without an owner it is always delivered.
/// False, and no result, when 32 downloads are under way already or Java cannot begin.
bool httpGet(const char* url, const tHttpCallback& callback, const cWeakPtrBase* owner);

// A download has a numbered slot from its start to its result.
int addHttpCallback(const char* url, const tHttpCallback& callback, const cWeakPtrBase* owner); // -1: none is free
void callHttpCallback(int slot, const void* bytes, unsigned size);

} // namespace Zelk

bool httpGetAndroid(const char* url, int slot);
