// Precompiled for every test.
#pragma once

#include "cmake/standard_library.h"

#include <gtest/gtest.h>

#include <chrono>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <fstream>
#include <span>
#include <thread>
