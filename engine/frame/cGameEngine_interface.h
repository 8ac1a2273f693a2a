#pragma once

#include "engine/core/cEventQueue.h"

/// Plain ways into the engine's queues and screenshots, for platform code and services that should not know the engine
/// object. So far nobody needs them. Main thread only.

void eventQueueSchedule(const Zelk::cEventQueue::tCallWithArgument& call, Zelk::cWeakPtrBase* owner, float interval,
                        bool once, Zelk::cSmartPtrBase* argument);
void eventQueueScheduleNonManaged(const Zelk::cEventQueue::tCallWithArgument& call, float interval, bool once,
                                  Zelk::cSmartPtrBase* argument);
void eventQueueUnSchedule(const Zelk::cEventQueue::tCallWithArgument& call);

// The same on the queue that runs when the frame has been drawn.
void eventQueueAfterRenderScheduleNonManaged(const Zelk::cEventQueue::tCallWithArgument& call, float interval,
                                             bool once, Zelk::cSmartPtrBase* argument);
void eventQueueAfterRenderSchedule(void (*call)(float, Zelk::cSmartPtrBase*), float interval, bool once);

/// Reads the next frame back and hands its pixels (4 bytes each, top row first), width and height to `taker`. Only the
/// last request counts.
void takeShareScreenshot(const fastdelegate::FastDelegate3<const void*, int, int>& taker);
