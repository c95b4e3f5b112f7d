/*
 * Puts two kinds of notice banner over the screen. UINoticeAlert is taken away when Show gets no
 * text; UINoticeAlertOnce ends with its time or its animation and is then saved as seen. Both get
 * their banner from BannerOf, which makes one when there is none, and their text from NoticeText.
 * Banners go with their scene, so the last text heard and the seconds left to read are kept per
 * world, outside of them.
 */
#include "screens/social/UINoticeAlert.h"

#include <algorithm>
#include <charconv>

#include "core/GlobalSaveData.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/RecordJson.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UITween.h"
#include "screens/progress/UIAchievementAlert.h"
#include "screens/social/GameNoticeUtil.h"
#include "ui/UILoader.h"

namespace game {

MEMBERS(UINoticeSlide, noticeSlidePixelsPerSecond, noticeSlidePanel, noticeSlideLabel, noticeFixedLabel, noticeSlideTween)
MEMBERS(UINoticeAlert, slide)
MEMBERS(UINoticeAlertOnce, useAlertType, alertPlayTweenOnlyOnce, noticeKeepTime, alertLabel, slide)

namespace {

constexpr int32_t SoundUnable = 506;

PerWorld<Ref<UINoticeAlert>> _alert;
PerWorld<Ref<UINoticeAlertOnce>> _once;

/// What is shown once. In the next scene it goes on for the rest of its time.
struct Reading {
    Ptr<SDK::GameNotice> notice;
    float left = 0;  // seconds
};
PerWorld<Reading> _reading;

/// Each scene brings its own cameras: a banner goes with the scene that it was made in, and comes again in the next.
template <class Banner>
Banner* BannerOf(PerWorld<Ref<Banner>>& instance, const char* path) {
    if (instance && !instance->IsDying()) return instance.Get();
    const UICamera* camera = Application::Instance()->GetWorld().Service<UISystem>().CameraOf(LayerPopup);
    GameObject* object = camera ? UILoader::Instantiate(path) : nullptr;
    if (!object) return nullptr;
    object->SetParent(&camera->Object(), true);
    instance = object->Get<Banner>();
    return instance.Get();
}
template <class Banner>
void Take(PerWorld<Ref<Banner>>& instance) {
    if (instance && !instance->IsDying()) instance->Object().Destroy();
    instance = nullptr;
}

std::string_view Trimmed(std::string_view text) {
    constexpr const char* Space = " \t\r\n";
    const size_t from = std::min(text.find_first_not_of(Space), text.size());
    // For blanks alone, npos + 1 is 0 and the length wraps round to a huge number, but `from` is
    // then the text's size, so substr gives an empty view. For " a b " it is 3 + 1 - 1 = 3.
    return text.substr(from, text.find_last_not_of(Space) + 1 - from);
}

/// Behind "//" stands what isn't for the player: notes, and how long to show it, as "{30}".
struct NoticeText {
    String shown;
    float keepTime = 0;  // 0: it doesn't say

    explicit NoticeText(const SDK::GameNotice& notice) {
        const std::string_view whole = notice.GetMsg(GameNoticeUtil::LanguageCode()).View();
        const size_t notes = whole.find("//");
        // "Down at noon // {30}" shows "Down at noon" and keeps 30 seconds. Without "//" the text
        // is shown untrimmed, and braces in it mean nothing.
        shown = notes == whole.npos ? whole : Trimmed(whole.substr(0, notes));
        if (notes == whole.npos) return;
        const size_t open = whole.find('{', notes), close = whole.find('}', notes);
        // A missing '{' is npos, the greatest value there is, so the first test covers it too.
        if (open >= close || close == whole.npos) return;
        const std::string_view number = Trimmed(whole.substr(open + 1, close - open - 1));
        // The whole of it must be a number: "{30s}" stops at the s and counts as no time given.
        if (std::from_chars(number.data(), number.data() + number.size(), keepTime).ptr != number.data() + number.size()) keepTime = 0;
    }
};

}  // namespace

void UINoticeSlide::Play(const String& text) {
    constexpr float Room = 10;
    noticeSlideLabel->Object().SetActive(true);
    noticeSlideLabel->SetText(text);
    const float width = noticeSlidePanel->ClipSize().x, printed = noticeSlideLabel->PrintedSize().x;
    // A panel of 400 takes a still text of up to 390. Without a fixed label even a short text
    // slides.
    const bool fits = noticeFixedLabel && printed <= width - Room;
    if (noticeFixedLabel) {
        noticeFixedLabel->Object().SetActive(fits);
        noticeFixedLabel->SetText(text);
    }
    noticeSlideLabel->Object().SetActive(!fits);
    noticeSlideTween->Object().SetActive(!fits);
    if (fits) return;
    // The text starts just outside the panel on the right and ends just outside on the left. With
    // a width of 400 and a text of 600 it goes from 500 to -500: 1000 pixels, or 20 seconds at 50
    // a second.
    noticeSlideTween->from = {(width + printed) / 2, 0, 0};
    noticeSlideTween->to = -noticeSlideTween->from;
    noticeSlideTween->seconds = (width + printed) / noticeSlidePixelsPerSecond;
    noticeSlideTween->PlayFromStart();
}

// ---- while it counts ----

void UINoticeAlert::Show(const Ptr<SDK::GameNotice>& notice) {
    static PerWorld<String> heard;  // a new scene isn't a new notice
    const String text = notice ? NoticeText(*notice).shown : String();
    if (text.empty()) {
        *heard = nullptr;
        return Close();
    }
    UINoticeAlert* alert = BannerOf(_alert, "Ui/Prefab/Alert/UINoticeAlert");
    // The same text goes on sliding instead of beginning again. A banner just made for a new scene
    // has no _text yet and so passes.
    if (!alert || alert->_text == text) return;
    // Remembered only once there is a banner, so a notice that couldn't be shown yet still sounds
    // later. In a new scene the text is already known and stays silent.
    if (std::exchange(*heard, text) != text && UIButton::playSound) UIButton::playSound(SoundUnable);
    alert->_text = text;
    if (alert->slide) alert->slide->Play(text);
}
void UINoticeAlert::Close() { Take(_alert); }

// ---- once on each device ----

void UINoticeAlertOnce::Show(const Ptr<SDK::GameNotice>& notice) {
    if (!notice || NoticeText(*notice).shown.empty() || SDK::GameNotice::Equals(notice.get(), Load().get())) return Close();
    UINoticeAlertOnce* alert = BannerOf(_once, "Ui/Prefab/Alert/UINoticeAlertOnce");
    if (!alert || SDK::GameNotice::Equals(notice.get(), alert->_notice.get())) return;
    // Begin copies _notice into _reading, and OnUpdate does nothing without it, so it is set
    // first.
    alert->_notice = notice;
    UIAchievementAlert::Suppress(*alert);  // which has the same place
    alert->Begin(*notice);
}
void UINoticeAlertOnce::Close() { Take(_once); }

Ptr<SDK::GameNotice> UINoticeAlertOnce::Load() {
    const String kept = GlobalSaveData::Instance().LastGameNoticeOnce();
    return kept.empty() ? nullptr : FromJson<SDK::GameNotice>(kept.View());
}
void UINoticeAlertOnce::Save(const SDK::GameNotice& notice) { GlobalSaveData::Instance().SetLastGameNoticeOnce(ToJson(notice)); }

void UINoticeAlertOnce::Begin(const SDK::GameNotice& notice) {
    const NoticeText text(notice);
    _text = text.shown;
    // The same notice after a change of scene keeps what is left: of 30 seconds, after 10 have
    // passed, 20. Another one starts with its own time or else with noticeKeepTime.
    if (!SDK::GameNotice::Equals(_reading->notice.get(), &notice))
        *_reading = {_notice, text.keepTime > 0 ? text.keepTime : noticeKeepTime};
    if (notice.duration > 0) duration = notice.duration;
    if (useAlertType) PlayAlertType();
    else if (slide) slide->Play(_text);
}

void UINoticeAlertOnce::PlayAlertType() {
    if (UIButton::playSound) UIButton::playSound(SoundUnable);
    alertLabel->SetText(_text);
    // Plays again, sound included, until OnUpdate finds the time used up. With
    // alertPlayTweenOnlyOnce the first end is already the finish.
    PlayAnim([this] { alertPlayTweenOnlyOnce ? OnPlayFinish() : PlayAlertType(); });
}

void UINoticeAlertOnce::OnUpdate() {
    const bool endsByItself = useAlertType && alertPlayTweenOnlyOnce;
    if (!_notice || endsByItself) return;
    _reading->left -= GetWorld().Clock().unscaledDelta;
    if (_reading->left <= 0) OnPlayFinish();
}

void UINoticeAlertOnce::OnPlayFinish() {
    *_reading = {};
    // Saved before the banner goes, so that the next Show finds it seen. With _notice emptied,
    // OnUpdate can't finish a second time.
    if (const Ptr<SDK::GameNotice> seen = std::exchange(_notice, nullptr)) Save(*seen);
    Close();
}

}  // namespace game
