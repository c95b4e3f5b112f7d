// What nearly every test reads beside the screens' headers, compiled once (see precompiled() in folders.cmake).
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>
