#include "screens/parts/progress/UIRewardAlert.h"

#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Speech.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "screens/parts/menu/Tutorials.h"

namespace game {
namespace {
PerWorld<Ref<UIRewardAlert>> _instance;
}

MEMBERS(UIRewardAlert, label)

void UIRewardAlert::Show(const String& text, bool useSound) {
    if (!_instance || _instance->IsDying()) return;
    if (useSound) UISoundTable::PlaySound(UISoundType::Unable);
    _instance->waiting.Stop();
    if (IsStageTaken()) _instance->waiting = _instance->GetWorld().Start(*_instance, _instance->ShowWhenFree(text));
    else _instance->SetText(text);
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
Routine UIRewardAlert::ShowWhenFree(String text) {
    co_await Until([] { return !IsStageTaken(); });
    SetText(text);
}

void UIRewardAlert::SetText(const String& text) {
    label->SetText(text);
    PlayAnim();
}

void UIRewardAlert::OnCreate() {
    _instance = this;
    alphaPanel->Object().SetActive(false);
}
void UIRewardAlert::OnDestroy() {
    if (_instance == this) _instance = nullptr;
}

}  // namespace game
