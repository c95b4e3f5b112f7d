/*
 * Holds the plugin in use, supplies the base class's answers for a device that offers nothing, and
 * guards the opening of addresses. Current makes a base plugin on first use, so Instance works
 * even before Use has been called. OpenAddress checks characters and scheme, hands the address to
 * the plugin and falls back to a message.
 */
#include "platform/PlatformPlugin.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/record/Record.h"
#include "engine/text/TextLayout.h"
#include "text/Localizer.h"
#include "ui/UIMessagePopup.h"

namespace game {

RECORD_ENUM(ChannelType, Google, Facebook, GameCenter, Naver, Line, Twitter, Apple)
RECORD(ChannelSignInResult, cid, token, errorMessage)

static std::shared_ptr<PlatformPlugin>& Current() {
    static std::shared_ptr<PlatformPlugin> plugin = std::make_shared<PlatformPlugin>();
    return plugin;
}
PlatformPlugin& PlatformPlugin::Instance() { return *Current(); }
void PlatformPlugin::Use(std::shared_ptr<PlatformPlugin> plugin) {
    // Null puts the base plugin back, so Instance always has one. The old plugin loses its owner
    // here, so references from Instance shouldn't be kept across this call.
    Current() = plugin ? std::move(plugin) : std::make_shared<PlatformPlugin>();
}

void PlatformPlugin::RequestPermissions(const String&, Func<void(bool)> answer) { answer(true); }  // there are none to ask for

void PlatformPlugin::SignIn(ChannelType, Func<void(const ChannelSignInResult&)> answer) { answer({Empty, Empty, NotAvailable}); }
void PlatformPlugin::ScheduleNotice(int32_t, int64_t, int64_t, const String&, const String&) {}

bool OpenAddress(const String& address) {
    const auto begins = [&](std::string_view scheme) {
        return address.size() > scheme.size() && std::equal(scheme.begin(), scheme.end(), address.begin(), [](char want, char has) {
            return want == (has >= 'A' && has <= 'Z' ? has + 32 : has);
        });
    };
    // Refuses spaces, control characters and DEL. The cast lets bytes above 127 pass where char is
    // signed.
    const bool printable = std::all_of(address.begin(), address.end(), [](char c) { return uint8_t(c) > ' ' && c != 127; });
    if (!printable || !(begins("https://") || begins("http://") || begins("market://") || begins("mailto:"))) {
        LogWarning("an address that is no web address isn't opened");
        return false;
    }
    if (PlatformPlugin::Instance().ShowAddress(address)) return true;
    // Whoever has another device at hand can go there by himself.
    const std::string_view whole = address.View(), said = begins("mailto:") ? whole.substr(7, whole.find('?') - 7) : whole;
    // Of a letter's address only the part between "mailto:" and "?" is told; without a "?" the
    // rest stays whole. It is escaped so that its characters aren't read as markup.
    UIMessagePopup::Show(Localizer::LT("ui.address.nothingopens"), EscapeMarkup(said), nullptr);
    return false;
}

}  // namespace game
