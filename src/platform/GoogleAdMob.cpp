/*
 * Plays a rewarded advert through the plugin and answers whether the reward was earned.
 * ShowRewardedAd refuses at once while another advert runs or when there is no unit id; otherwise
 * it starts Show as a routine. Show loads, waits, shows, waits for the closing and then calls
 * back. The plugin's answers are queued to the main thread, where they write into an Advert that
 * the routine looks at while it waits.
 */
#include "platform/GoogleAdMob.h"

#include <optional>

#include "core/MainThreadWorker.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "platform/PlatformPlugin.h"
#include "text/Localizer.h"
#include "ui/ProgressBlock.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game::SDK {

MEMBERS(GoogleAdMob)

namespace {

constexpr float LongestLoading = 30;  // seconds

/// What the kit has told of one advert, on whatever thread it likes.
struct Advert {
    // An optional without a value means no answer yet; one that holds a null String means success.
    std::optional<String> loadError, closeError;  // null: it went well
    bool earned = false;
};

template <class T>
Func<void(T)> OnMainThread(Func<void(T)> handler) {
    // The worker is looked up here, when the handler is made, so the kit's thread needn't call
    // Instance.
    return [handler = std::move(handler), &main = MainThreadWorker::Instance()](T value) {
        // The value is copied because a reference from the kit may be gone by the time the queue
        // runs.
        main.Queue([handler, value = std::decay_t<T>(value)] { handler(value); });
    };
}

void Tell(const char* key, const String& error) { UIMessagePopup::Show(Format(Localizer::LT(key), error), nullptr); }

}  // namespace

void GoogleAdMob::ShowRewardedAd(const String& rewardAdUnitId, Func<void(bool)> callback) {
    if (_rewardedAdShowing) return callback(false);
    if (rewardAdUnitId.empty()) {
        UIAlert::Refuse("Error_ContentsLocked");
        return callback(false);
    }
    GetWorld().Start(*this, Show(rewardAdUnitId, std::move(callback)));
}

Routine GoogleAdMob::Show(String unitId, Func<void(bool)> callback) {
    _rewardedAdShowing = true;
    // Shared with the handlers, because an answer may come after the loading time has run out and
    // this routine has ended.
    const auto advert = std::make_shared<Advert>();
    PlatformPlugin& device = PlatformPlugin::Instance();
    device.LoadAdvert(unitId, OnMainThread<const String&>([advert](const String& error) { advert->loadError = error; }));
    {
        // Lives as long as this block, so it is gone before a message or the advert appears.
        const ProgressBlock waiting(Localizer::LT("code.googleadmob.1"));
        const double end = Application::Instance()->Seconds() + LongestLoading;
        co_await Until([advert, end] { return advert->loadError || Application::Instance()->Seconds() > end; });
    }
    // Fails both when no answer came in time, with an empty text as the error, and when the answer
    // carries an error.
    if (!advert->loadError || !advert->loadError->IsNull()) {
        Tell("code.googleadmob.2", advert->loadError.value_or(String(Empty)));
    } else {
        device.ShowAdvert([advert, &main = MainThreadWorker::Instance()] { main.Queue([advert] { advert->earned = true; }); },
                          OnMainThread<const String&>([advert](const String& error) { advert->closeError = error; }));
        co_await Until([advert] { return advert->closeError.has_value(); });
        // An error after the reward was earned isn't told, and an advert closed early without an
        // error answers false silently.
        if (!advert->earned && !advert->closeError->IsNull()) Tell("code.googleadmob.3", *advert->closeError);
    }
    // Cleared before the callback, so that the callback itself can ask for the next advert.
    _rewardedAdShowing = false;
    callback(advert->earned);
}

}  // namespace game::SDK
