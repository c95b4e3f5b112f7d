/*
 * Runs at most one open sign-in per channel and sees to it that a callback is told once. The
 * platform's answer and Cancel both go through the same Attempt, and whichever comes first wins.
 */
#include "platform/ChannelSignIn.h"

#include "engine/base/Dict.h"
#include "engine/base/PerWorld.h"
#include "engine/base/Ptr.h"
#include "engine/text/Format.h"
#include "platform/PlatformPlugin.h"

namespace game {
namespace {

struct Attempt {
    ChannelSignIn::Callback callback;  // until it was told
    void Tell(const ChannelSignInResult& result) {
        // Emptied before the call, so a second answer finds nothing, and the callback may itself
        // start or cancel a sign-in.
        const ChannelSignIn::Callback told = std::exchange(callback, nullptr);
        if (told) told(result);
    }
};

Dict<int32_t, Ptr<Attempt>>& Running() {
    static PerWorld<Dict<int32_t, Ptr<Attempt>>> attempts;
    return *attempts;
}

}  // namespace

void ChannelSignIn::SignIn(ChannelType channel, Callback callback) {
    PlatformPlugin& platform = PlatformPlugin::Instance();
    if (!platform.HasSignIn(channel)) {
        callback({Empty, Empty, Format("No found available provider : {0}", channel)});
        return;
    }
    // An older attempt on this channel hears "Cancelled" before the new one is entered.
    Cancel(channel);
    const auto attempt = std::make_shared<Attempt>(Attempt{std::move(callback)});
    Running()[int32_t(channel)] = attempt;
    // The lambda holds its own attempt, so a late answer can't reach a newer one.
    platform.SignIn(channel, [attempt](const ChannelSignInResult& result) { attempt->Tell(result); });
}

void ChannelSignIn::Cancel(ChannelType channel) {
    const Ptr<Attempt> attempt = Running().ValueOf(int32_t(channel));
    Running().Remove(int32_t(channel));
    // Answered attempts stay in the table until the next SignIn or Cancel; their empty callback
    // shows that nothing is left to cancel.
    if (!attempt || !attempt->callback) return;
    PlatformPlugin::Instance().CancelSignIn(channel);
    attempt->Tell({Empty, Empty, "Cancelled"});
}

void ChannelSignIn::ClearCache(ChannelType channel) { PlatformPlugin::Instance().ForgetSignIn(channel); }

}  // namespace game
