#pragma once

#include "core/Game.h"
#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {
struct RecordType;
}

namespace game {

/// Which build is asking.
struct GameRequestAppInfo {
    String bundleId;
    String appVersion;
    static const RecordType Type;
    /// Made at first use and the same for the whole run, like the one below.
    static const Ptr<GameRequestAppInfo>& Info();
};

/// Which device it runs on. Hardware identifiers stay empty: this platform asks no one for them.
struct GameRequestSysInfo {
    String os;
    String deviceName;
    String deviceModel;
    int32_t systemMemorySize = 0;  // MB
    String aosMacAddress;
    String aosAndroidId;
    String aosMediaDrmData;
    int32_t processorCount = 0;
    int32_t processorFrequency = 0;  // MHz
    String processorType;
    String graphicsDeviceName;
    String graphicsDeviceType;
    String graphicsDeviceVendor;
    String graphicsDeviceVersion;
    int32_t graphicsMemorySize = 0;
    int32_t screenWidth = 0;
    int32_t screenHeight = 0;
    static const RecordType Type;
    static const Ptr<GameRequestSysInfo>& Info();
};

}  // namespace game
