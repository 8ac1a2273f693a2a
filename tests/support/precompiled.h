// Precompiled for every test.
#pragma once

#include "cmake/standard_library.h"

#include <gtest/gtest.h>
