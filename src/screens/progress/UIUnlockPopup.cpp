/*
 * Opens one popup for each unlocked content, either from a list of waiting ids or at once for a
 * single id. Push fills the list, ShowAll empties it and raises onAllClosed after the last answer,
 * and ShowImmediately goes past it with a callback of its own. Both ways meet in ShowInternal,
 * which fills the popup through Init.
 */
#include "screens/progress/UIUnlockPopup.h"

#include "account/progress/UnlockDescTool.h"
#include "core/VantorHelper.h"
#include "engine/object/Made.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {
namespace {

List<int32_t> _pendedUnlockIds;
constexpr int32_t SoundReward = 502;

}  // namespace

RECORD_IN(UIUnlockPopup, ModelConfig, unlockId, actorRace, startAni)
MEMBERS(UIUnlockPopup, configs, modelViewer, labelName, labelDesc, objEffectRoot, objEffectPrefabPath)
MADE(UIUnlockPopup, R"({"title": "Something new", "labelName": {"text": "Opened"}, "answers": ["Ok"]})")

Event<>& UIUnlockPopup::onAllClosed() {
    static Event<> event;
    return event;
}

void UIUnlockPopup::Push(int32_t id) { _pendedUnlockIds.push_back(id); }

void UIUnlockPopup::ShowAll() {
    // The list is emptied before the first popup opens, so an id pushed while these are shown
    // belongs to the next ShowAll.
    const List<int32_t> ids = std::exchange(_pendedUnlockIds, {});
    // A popup that can't open answers at once, so it counts as closed like the others.
    const auto open = std::make_shared<size_t>(ids.size());
    // Three ids start the shared count at 3, and the third answer brings it to 0 and raises the
    // event. With no ids the loop doesn't run and the event isn't raised.
    for (const int32_t id : ids)
        ShowInternal(id, [open](UIPopupResult) {
            if (--*open == 0) onAllClosed()();
        });
}

void UIUnlockPopup::ShowImmediately(int32_t id, UIPopupCallback callback) {
    // Taken out of the waiting list so that ShowAll doesn't show it again. Only the first match
    // goes.
    const auto waiting = std::find(_pendedUnlockIds.begin(), _pendedUnlockIds.end(), id);
    if (waiting != _pendedUnlockIds.end()) _pendedUnlockIds.erase(waiting);
    ShowInternal(id, std::move(callback));
}

UIUnlockPopup* UIUnlockPopup::ShowInternal(int32_t id, UIPopupCallback callback) {
    UIUnlockPopup* popup = UIPopupBase::Show<UIUnlockPopup>("Ui/Popup/UnlockPopup", std::move(callback));
    if (popup) popup->Init(id);
    return popup;
}

void UIUnlockPopup::Init(int32_t id) {
    // The first config for this id decides the hero; without one the popup still gets its texts,
    // effect and sound.
    for (const auto& config : configs) {
        if (!config || config->unlockId != id) continue;
        if (modelViewer && showModel) showModel(*modelViewer, config->actorRace, config->startAni);
        break;
    }
    if (labelName) labelName->SetText(Format(Localizer::LT("code.uiunlockpopup.1"), UnlockDescTool::BuildUnlockContentName(id)));
    if (labelDesc) labelDesc->SetText(UnlockDescTool::BuildUnlockContentDesc(id));
    if (objEffectRoot && objEffectPrefabPath)
        VantorHelper::SetLayer(objEffectPrefabPath->Instantiate(GetWorld(), objEffectRoot.Get()), LayerUi);
    if (UIButton::playSound) UIButton::playSound(SoundReward);
}

}  // namespace game
