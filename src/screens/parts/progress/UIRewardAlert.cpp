/*
 * Shows a short notice on the world's one alert, and keeps it waiting while a tutorial, a scene or
 * a speech has the stage. Show and Say both go through ShowSoon, which sets the text at once or
 * starts a routine that does it when the stage is free. Only the latest notice waits: the next
 * one, or Close, stops the routine before it.
 */
#include "screens/parts/progress/UIRewardAlert.h"

#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Speech.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "screens/parts/menu/Tutorials.h"
#include "ui/OptionalParts.h"

namespace game {
namespace {
PerWorld<Ref<UIRewardAlert>> _instance;
}

MEMBERS(UIRewardAlert, label, labelWords, labelGift, switcherIsSaid)

void UIRewardAlert::Show(const String& text, bool useSound) {
    // The sound comes at once, even if the text has to wait.
    if (useSound && _instance && !_instance->IsDying()) UISoundTable::PlaySound(UISoundType::Unable);
    ShowSoon(text, Empty);
}
void UIRewardAlert::Say(const String& words, const String& gift) { ShowSoon(gift, words); }
void UIRewardAlert::ShowSoon(const String& text, const String& words) {
    if (!_instance || _instance->IsDying()) return;
    _instance->waiting.Stop();
    if (IsStageTaken()) _instance->waiting = _instance->GetWorld().Start(*_instance, _instance->ShowWhenFree(text, words));
    else _instance->SetText(text, words);
}
void UIRewardAlert::Close() {
    if (!_instance || _instance->IsDying()) return;
    _instance->waiting.Stop();
    _instance->HideImmediately();
}

bool UIRewardAlert::IsStageTaken() {
    return Tutorials::HasRunningOrDelayedTutorial() || CutsceneEventManager::IsPlaying() ||
           (SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing());
}
bool UIRewardAlert::IsShowing() { return _instance && !_instance->IsDying() && _instance->alphaPanel->Object().IsActive(); }
// Takes its strings by value, since the routine runs on after the caller's strings may be gone.
Routine UIRewardAlert::ShowWhenFree(String text, String words) {
    co_await Until([] { return !IsStageTaken(); });
    SetText(text, words);
}

void UIRewardAlert::SetText(const String& text, const String& words) {
    constexpr float Glance = 2, Sentence = 5;  // seconds
    duration = words.empty() ? Glance : Sentence;
    Switch(switcherIsSaid, !words.empty());
    // The text goes to this label and to labelGift, whichever side the switcher has turned on.
    label->SetText(text);
    Write(labelWords, words);
    Write(labelGift, text);
    PlayAnim();
}

void UIRewardAlert::OnCreate() {
    _instance = this;
    alphaPanel->Object().SetActive(false);
}
void UIRewardAlert::OnDestroy() {
    // Clears the entry only if it is still its own: a newer alert may have taken the place.
    if (_instance == this) _instance = nullptr;
}

}  // namespace game
