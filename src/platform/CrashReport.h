#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game::SDK {

/// What a crash report would say of the moment before. No reporter is attached: what is told here goes nowhere.
class CrashReport {
public:
    static void Init() {}
    static void SetUserInfo(const String& id, const String& name) { (void)id, (void)name; }
    static void SetKeyValue(const String& key, const String& value) { (void)key, (void)value; }
};

}  // namespace game::SDK
