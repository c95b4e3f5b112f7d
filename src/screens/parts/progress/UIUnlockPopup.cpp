#include "screens/parts/progress/UIUnlockPopup.h"

#include "account/progress/UnlockDescTool.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Speech.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "showcase/UIModelViewer.h"
#include "ui/OptionalParts.h"
#include "ui/TouchShield.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

PerWorld<List<int32_t>> _pendedUnlockIds;
PerWorld<Ref<UIUnlockPopup>> announcement;  // of those that come one after the other

}  // namespace

RECORD_IN(UIUnlockPopup, ModelConfig, unlockId, actorRace, startAni)
MEMBERS(UIUnlockPopup, configs, modelViewer, labelName, labelDesc)

Event<>& UIUnlockPopup::onAllClosed() {
    static Event<> event;
    return event;
}

void UIUnlockPopup::Push(int32_t id) { _pendedUnlockIds->push_back(id); }
void UIUnlockPopup::ClearAll() { _pendedUnlockIds->clear(); }

void UIUnlockPopup::ShowAll() {
    if (announcement || _pendedUnlockIds->empty()) return;
    const int32_t id = _pendedUnlockIds->front();
    _pendedUnlockIds->erase(_pendedUnlockIds->begin());
    UIUnlockPopup* popup = ShowInternal(id, [](UIPopupResult) {
        announcement = nullptr;
        if (ViewLoader::Instance().IsLoading()) return;
        if (_pendedUnlockIds->empty()) onAllClosed()();
        else ShowAll();
    });
    if (!popup) return;
    announcement = popup;
    TouchShield::Cover(*popup);
}

static Routine WaitAndShowAll(Ref<ViewBase> view) {
    co_await Seconds(0.3f);  // what came is about to be shown
    co_await Until([] {
        const bool isTold = CutsceneEventManager::IsPlaying() || (SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing());
        return !isTold && !UIPopupBase::GetLastPopup() && !ViewLoader::Instance().IsLoading();
    });
    if (ViewLoader::Instance().CurrentView() == view.Get()) UIUnlockPopup::ShowAll();
}
void UIUnlockPopup::ShowWhenFree() {
    ViewBase* view = _pendedUnlockIds->empty() ? nullptr : ViewLoader::Instance().CurrentView();
    if (view) view->GetWorld().Start(*view, WaitAndShowAll(view));
}

void UIUnlockPopup::ShowImmediately(int32_t id, UIPopupCallback callback) {
    const auto waiting = std::find(_pendedUnlockIds->begin(), _pendedUnlockIds->end(), id);
    if (waiting != _pendedUnlockIds->end()) _pendedUnlockIds->erase(waiting);
    ShowInternal(id, std::move(callback));
}

UIUnlockPopup* UIUnlockPopup::ShowInternal(int32_t id, UIPopupCallback callback) {
    UIUnlockPopup* popup = UIPopupBase::Show<UIUnlockPopup>("Ui/Popup/UnlockPopup", std::move(callback));
    if (popup) popup->Init(id);
    return popup;
}

void UIUnlockPopup::Init(int32_t id) {
    for (const auto& config : configs) {
        if (!modelViewer || !config || config->unlockId != id) continue;
        modelViewer->SetActorRaceType(config->actorRace, 0).Refresh();
        if (!config->startAni.empty()) modelViewer->ChangeCharacterState(config->startAni);
        break;
    }
    Write(labelName, UnlockDescTool::BuildUnlockContentName(id));
    Write(labelDesc, UnlockDescTool::BuildUnlockContentDesc(id));
    UISoundTable::PlaySound(UISoundType::Reward);
}

}  // namespace game
