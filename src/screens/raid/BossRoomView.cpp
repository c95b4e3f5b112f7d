/*
 * Carries what boss rooms share on top of ArenaRoomView: entering, showing the room's state and
 * changing its terms. A derived screen calls EnterRoom first and Refresh once that has succeeded,
 * since Refresh reads `room` without a check. The derived class supplies what the places, rewards
 * and host are; the player's changes go to `room`, and the widgets are written from its game data.
 */
#include "screens/raid/BossRoomView.h"

#include <algorithm>
#include <charconv>

#include "account/team/Session.h"
#include "arena/net/RoomRights.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "screens/friend/UIFriendCommonRewardPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(BossRoomView, labelReadyState, listRewards, inputRequiredBattlePower, switcherByIsSolo, switcherByIsMaster, switcherByIsBtnOn,
        switcherByIsReady, switcherByIsPrivate, switcherByIsHelper)

bool BossRoomView::EnterRoom(const ArenaRoom::Kind& kind, const Terms& terms) {
    // Emptied before entering, because a derived ShowPlaces may build on the places kept from the
    // time before.
    places = List<RoomPlace>();
    if (!ArenaRoomView::EnterRoom(kind)) return false;
    Switch(switcherByIsSolo, room->IsSolo());
    Switch(switcherByIsHelper, room->Own() && room->Own()->isHelper);
    if (listRewards) listRewards->SetSourceList(Rewards()).Renew();
    if (!inputRequiredBattlePower) return true;
    inputRequiredBattlePower->wholeNumbers = true;
    inputRequiredBattlePower->SetPlaceholder(Localizer::LT(terms.any));
    inputRequiredBattlePower->mayFocus = [this, notYours = terms.notYours] {
        if (room && RoomRights::MayChangeTerms(room->Game(), Team()._id)) return true;
        UIAlert::Show(Localizer::LT(notYours));
        return false;
    };
    return true;
}

void BossRoomView::Refresh() {
    ShowPlaces();
    const Arena_GameInfo& game = room->Game();
    const auto ready = std::count_if(game.entries.begin(), game.entries.end(), [](const auto& entry) { return entry->isReady; });
    Write(labelReadyState, Localizer::LTFormat("code.raidroomview.13", int32_t(ready), int32_t(game.entries.size())));
    Switch(switcherByIsMaster, IsHost());
    Switch(switcherByIsBtnOn, room->CanReady());
    Switch(switcherByIsReady, room->Own() && room->Own()->isReady);
    Switch(switcherByIsPrivate, game.isPrivate);
    // A refresh while the player is typing leaves his text alone. 0 is written as empty text,
    // which ChangeRequiredBattlePower reads back as 0.
    if (inputRequiredBattlePower && !inputRequiredBattlePower->HasFocus())
        inputRequiredBattlePower->SetText(game.reqBattlePower > 0 ? Format("{0}", game.reqBattlePower) : String(Empty));
}

void BossRoomView::ShowCommonRewardRule() { UIFriendCommonRewardPopup::Show(); }

void BossRoomView::ChangeRequiredBattlePower() {
    const std::string_view text = inputRequiredBattlePower->Text().View();
    int32_t power = 0;  // nothing written: any
    const auto read = std::from_chars(text.data(), text.data() + text.size(), power);
    // The whole text has to be a number that fits: "1200" is sent, "12a" stops at the a and is
    // dropped, and so is "99999999999", which overflows. Empty text is an error for from_chars
    // too, so it is let through apart and sends 0.
    if (room && (text.empty() || (read.ec == std::errc() && read.ptr == text.data() + text.size()))) room->ChangeRequiredBattlePower(power);
    inputRequiredBattlePower->Unfocus();
}
void BossRoomView::ChangeVisilbity() {
    if (room) room->ChangeVisibility(!room->Game().isPrivate);
}

}  // namespace game
