/*
 * Fills the two records that tell a server which build is asking and which device it runs on. Each
 * Info() builds its record at the first call and hands out that same shared one from then on, so
 * what it holds is what was true at that moment. System texts pass through Narrow on their way in,
 * and the processor's fields are cut out of one text that Processor keeps.
 */
#include "server/ClientInfo.h"

#include <sys/utsname.h>
#include <unistd.h>

#include "core/DeviceInfo.h"
#include "core/FileUtil.h"
#include "engine/app/Application.h"
#include "engine/record/Record.h"
#include "engine/render/Renderer.h"
#include "text/StringUtil.h"

namespace game {

RECORD(GameRequestAppInfo, bundleId, appVersion)
RECORD(GameRequestSysInfo, os, deviceName, deviceModel, systemMemorySize, aosMacAddress, aosAndroidId, aosMediaDrmData, processorCount,
       processorFrequency, processorType, graphicsDeviceName, graphicsDeviceType, graphicsDeviceVendor, graphicsDeviceVersion,
       graphicsMemorySize, screenWidth, screenHeight)

/// Servers store these texts in tables that take no characters beyond 16 bits.
static String Narrow(std::string_view text) { return StringUtil::ReplaceSurrogates(text, "*"); }

/// A field of the processor's description; empty when the system doesn't tell.
static String Processor(std::string_view field) {
    // Read once per run. A failed read leaves an empty text, in which no field is found, so
    // Processor then returns Empty.
    static const std::string text = ReadFile("/proc/cpuinfo").value_or("");
    // For "model name : X" the colon is the place of ": ", and the value starts two characters
    // later. A field that isn't there gives npos for both places. On a last line without a line
    // break the length comes out huge, and substr cuts it to what is left.
    const size_t at = text.find(field), colon = text.find(": ", at);
    if (at == text.npos || colon == text.npos) return Empty;
    return String(text.substr(colon + 2, text.find('\n', colon) - colon - 2));
}

const Ptr<GameRequestAppInfo>& GameRequestAppInfo::Info() {
    static Ptr<GameRequestAppInfo> _info;
    if (!_info) {
        _info = std::make_shared<GameRequestAppInfo>();
        _info->bundleId = "lantern.road";
        _info->appVersion = "1.0.0";
    }
    return _info;
}

const Ptr<GameRequestSysInfo>& GameRequestSysInfo::Info() {
    static Ptr<GameRequestSysInfo> _info;
    if (_info) return _info;
    _info = std::make_shared<GameRequestSysInfo>();
    GameRequestSysInfo& info = *_info;
    // Zeroed first, so that the names are empty texts should uname fail.
    utsname system{};
    uname(&system);
    info.os = Narrow(std::string(system.sysname) + " " + system.release);
    info.deviceName = Narrow(system.nodename);
    info.deviceModel = Narrow(system.machine);
    info.systemMemorySize = DeviceInfo::SystemMemoryMb();
    info.aosMacAddress = info.aosAndroidId = info.aosMediaDrmData = Empty;
    info.processorCount = int32_t(sysconf(_SC_NPROCESSORS_ONLN));
    // atoi stops at the decimal point, so "2400.123" gives 2400; an empty text gives 0.
    info.processorFrequency = std::atoi(Processor("cpu MHz").c_str());
    info.processorType = Narrow(Processor("model name"));
    info.graphicsDeviceName = info.graphicsDeviceVendor = info.graphicsDeviceVersion = Empty;
    info.graphicsDeviceType = "OpenGLES3";
    // Called before there is an application, this leaves both sizes at 0, and the record keeps
    // them.
    if (Application* app = Application::Instance()) {
        const Vec2 size = app->Draw().SizeOf({});
        info.screenWidth = int32_t(size.x);
        info.screenHeight = int32_t(size.y);
    }
    return _info;
}

}  // namespace game
