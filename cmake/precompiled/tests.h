// Precompiled for every test.
#pragma once
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>

#include "client.h"
#include "kit.h"
