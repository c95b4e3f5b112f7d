/*
 * Keeps a list of unlock ids on the device and shows them as popups, one after the other. Push
 * appends to the list; ShowAll takes the front id off, shows it, and is called again from that
 * popup's close callback until the list is empty and onAllClosed fires. ShowWhenFree waits for a
 * quiet screen before it starts that row, while ShowImmediately passes the row by. The list is
 * read from storage and written back at each step, so the stored copy is the one that counts.
 */
#include "screens/parts/progress/UIUnlockPopup.h"

#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/Speech.h"
#include "core/InstallSecret.h"
#include "data/tables/SoundTables.h"
#include "engine/json/Json.h"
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

// Set while a popup of the row is open, and so also the guard that makes a second ShowAll return
// at once.
PerWorld<Ref<UIUnlockPopup>> announcement;  // of those that come one after the other

/// What has opened and was told to nobody yet, with all else that this device remembers about the account: whoever closes the game over a
/// report reads it when he comes back.
class Untold : public TeamSaveData {
public:
    Untold() : TeamSaveData(Session::Instance().TeamPtr(), KeyValueStore::Instance(), InstallSecret::StoreSecret()) {}
    List<int32_t> Doors() const {
        List<int32_t> ids = Empty;
        const String kept = GetString(Key);
        // Empty text and a null parse result both give an empty list, so callers need no check of
        // their own.
        const auto json = kept.empty() ? nullptr : Json::Parse(kept);
        if (json)
            for (const Json& id : *json) ids.push_back(id.Int());
        return ids;
    }
    void SetDoors(const List<int32_t>& ids) {
        JsonWriter writer;
        writer.BeginList();
        for (const int32_t id : ids) writer.Int(id);
        writer.EndList();
        SetString(Key, String(writer.Take()));
    }

private:
    static constexpr std::string_view Key = "UntoldDoors";
};

}  // namespace

RECORD_IN(UIUnlockPopup, ModelConfig, unlockId, actorRace, startAni)
MEMBERS(UIUnlockPopup, configs, modelViewer, labelName, labelDesc)

Event<>& UIUnlockPopup::onAllClosed() {
    static Event<> event;
    return event;
}

// Duplicates are kept: an id pushed twice is shown twice by ShowAll.
void UIUnlockPopup::Push(int32_t id) {
    List<int32_t> waiting = Untold().Doors();
    waiting.push_back(id);
    Untold().SetDoors(waiting);
}

void UIUnlockPopup::ShowAll() {
    List<int32_t> waiting = Untold().Doors();
    if (announcement || waiting.empty()) return;
    const int32_t id = waiting.front();
    waiting.erase(waiting.begin());
    // Stored before the popup opens, so the callback reads only the rest: with 3 and 7 waiting, 3
    // is on the screen while 7 alone is kept.
    Untold().SetDoors(waiting);
    UIUnlockPopup* popup = ShowInternal(id, [](UIPopupResult) {
        // Has to be cleared before ShowAll is called again, which would otherwise return at its
        // guard and end the row after one popup.
        announcement = nullptr;
        if (ViewLoader::Instance().IsLoading()) return;
        if (Untold().Doors().empty()) onAllClosed()();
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
    // The wait can last longer than the screen it began on; on another view the ids stay stored
    // for a later call.
    if (ViewLoader::Instance().CurrentView() == view.Get()) UIUnlockPopup::ShowAll();
}
void UIUnlockPopup::ShowWhenFree() {
    ViewBase* view = Untold().Doors().empty() ? nullptr : ViewLoader::Instance().CurrentView();
    if (view) view->GetWorld().Start(*view, WaitAndShowAll(view));
}

void UIUnlockPopup::ShowImmediately(int32_t id, UIPopupCallback callback) {
    List<int32_t> waiting = Untold().Doors();
    // Removes all copies of the id, so the row doesn't show it again, and writes only if there
    // were some. The row's own callback isn't used here, so onAllClosed stays silent.
    if (std::erase(waiting, id) > 0) Untold().SetDoors(waiting);
    ShowInternal(id, std::move(callback));
}

UIUnlockPopup* UIUnlockPopup::ShowInternal(int32_t id, UIPopupCallback callback) {
    UIUnlockPopup* popup = UIPopupBase::Show<UIUnlockPopup>("Ui/Popup/UnlockPopup", std::move(callback));
    if (popup) popup->Init(id);
    return popup;
}

void UIUnlockPopup::Init(int32_t id) {
    for (const auto& config : configs) {
        // The first config with this id wins. Without a match or a viewer the popup still gets its
        // texts and its sound.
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
