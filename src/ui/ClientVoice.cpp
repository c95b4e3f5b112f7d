/*
 * Lets code that knows only PlayerVoice block the screen, show messages and ask questions, by
 * passing each call on to the UI classes. The one object, `voice`, puts itself into `current`
 * while static objects are constructed, so nothing here has to be called first.
 */
#include "server/PlayerVoice.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UINetworkErrorPopup.h"
#include "ui/UINoticePopup.h"

namespace game {
namespace {

const class ClientVoice final : public PlayerVoice {
public:
    ClientVoice() { current = this; }

    int32_t Block(const String& message) override { return UIBlockerManager::BlockWithProgress(message); }
    void Release(int32_t handle) override { UIBlockerManager::Unblock(handle); }
    void SetMessage(const String& message) override { UIBlockerManager::SetMessage(message); }
    void Alert(const String& message) override { UIAlert::Show(message); }
    void Tell(const String& message, Func<void()> closed) override {
        UINoticePopup* popup = UINoticePopup::Show(message, [closed](UIPopupResult) {
            if (closed) closed();
        });
        if (popup) popup->StandAboveBlocker();
    }
    Routine AskRetry(Ptr<bool> wantsTo) override {
        // Shared with the popup's callback, which may outlive a single turn of the loop.
        const auto answer = std::make_shared<UIPopupResult>();
        for (;;) {
            *answer = UIPopupResult::None;
            const Ref<UIPopupBase> popup = UINetworkErrorPopup::Show([answer](UIPopupResult result) { *answer = result; });
            // No popup could be made: `wantsTo` keeps the value that the caller gave it.
            if (!popup) co_return;
            popup->SetAllowBackTouch(false);
            popup->outsideTouchResult = UIPopupResult::None;
            popup->StandAboveBlocker();
            // A popup that vanishes without a result must end the wait too, or the routine would
            // hang. The loop then asks again.
            co_await Until([answer, popup] { return *answer != UIPopupResult::None || !popup; });
            if (*answer != UIPopupResult::None && *answer != UIPopupResult::Close) break;  // another screen closes every popup: no answer
        }
        *wantsTo = *answer == UIPopupResult::Yes;
    }
} voice;

}  // namespace
}  // namespace game
