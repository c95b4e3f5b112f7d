#include "screens/parts/progress/UIRewardAlert.h"

#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"

namespace game {
namespace {
PerWorld<Ref<UIRewardAlert>> _instance;
}

MEMBERS(UIRewardAlert, label)

void UIRewardAlert::Show(const String& text, bool useSound) {
    if (!_instance || _instance->IsDying()) return;
    if (useSound) UISoundTable::PlaySound(UISoundType::Unable);
    _instance->SetText(text);
}
void UIRewardAlert::Close() {
    if (_instance && !_instance->IsDying()) _instance->HideImmediately();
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
