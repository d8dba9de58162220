// Precompiled for every test.
#pragma once
#include <gtest/gtest.h>

#include "standard.h"
