/*
 * Runs the waiting room that several boss battles share. EnterRoom sets what stays the same for
 * the visit and puts heroes into the player's places; Refresh then redraws readiness, rights and
 * required power from the room's game. The heroes who went into battle are kept by game category
 * in lastHeroes, written by Refresh through Remember and read by Expected when a room of that
 * category is entered again. They go to the server one by one, the answer to one request starting
 * the next.
 */
#include "screens/boss/BossRoomView.h"

#include <algorithm>
#include <charconv>

#include "account/modes/ArenaRewardSorter.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/net/NetworkService.h"
#include "arena/net/RoomRights.h"
#include "arena/room/RoomCommands.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "engine/base/Dict.h"
#include "engine/base/PerWorld.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "screens/friend/UIFriendCommonRewardPopup.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/room/RoomBots.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(BossRoomView, labelReadyState, labelRequiredBattlePower, listRewards, inputRequiredBattlePower, switcherByIsSolo,
        switcherByIsMaster, switcherByIsBtnOn, switcherByIsReady, switcherByIsPrivate, switcherMayChangeTerms, switcherByIsHelper,
        switcherByLacksHero)
MAY_LACK(BossRoomView, switcherByIsHelper)

namespace {

/// Whom the player took into his last battle of each kind. Who goes again finds them ready.
PerWorld<Dict<GameCategoryType, List<String>>> lastHeroes;

// The main hero comes first, since Choose sends the list in this order. Without an entry or a main
// hero the former list stays as it was.
void Remember(const ArenaRoom& room) {
    const Arena_GameEntryInfo* own = room.Own();
    if (!own || !own->actorInfo) return;
    List<String> heroes{own->actorInfo->_id};
    for (const Ptr<ActorSchema>& hero : own->subActorInfos)
        if (hero) heroes.push_back(hero->_id);
    (*lastHeroes)[GameType::GetCategory(room.Game().type)] = heroes;
}

/// Whoever hasn't been there begins with his strongest.
List<Ptr<ActorSchema>> Expected(const ArenaRoom& room, int32_t preset) {
    List<Ptr<ActorSchema>> heroes = Empty;
    if (const List<String>* last = lastHeroes->Find(GameType::GetCategory(room.Game().type))) {
        // Heroes who are no longer in the team drop out and aren't replaced: of three remembered
        // with one gone, two come back.
        for (const String& id : *last)
            if (const Ptr<ActorSchema> hero = Team().FindActor(id)) heroes.push_back(hero);
        if (!heroes.empty()) return heroes;  // else another company has been here
    }
    // Tested before the cut below, or heroes whom this room refuses would take the places of those
    // it accepts.
    for (const Ptr<ActorSchema>& hero : Team().actors)
        if (room.IsSelectable(*hero)) heroes.push_back(hero);
    Sort(heroes, [preset](const auto& a, const auto& b) { return HeroPower::Of(*a, preset) > HeroPower::Of(*b, preset); });
    // One main hero and his companions: with maxSubActorNum 3 at most four stay, with a negative
    // number one. The min keeps resize from lengthening a short list with null pointers.
    heroes.resize(std::min(heroes.size(), size_t(std::max(0, room.Rule().maxSubActorNum) + 1)));
    return heroes;
}

/// One after the other: the server puts whomever it has heard of last into the place.
void Choose(const Ptr<const List<String>>& heroes, size_t next, int32_t preset, const String& room) {
    NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    // The chain ends after the last hero, or once the player is no longer in the room for which it
    // was begun; else a late answer would go on choosing heroes in another room.
    if (next >= heroes->size() || !arena || !arena->GameInfo() || arena->GameInfo()->id != room) return;
    // The lambda copies what it captures, so the list and the room's id are still there when the
    // answer comes.
    arena->GetCommand<ArenaNet::SelectHero>().Request((*heroes)[next], Empty, preset,
                                                      [=](auto) { Choose(heroes, next + 1, preset, room); });
}

/// He may still change them. Whoever goes alone has brought others, too, into all places.
void ChooseExpected(const ArenaRoom& room, int32_t preset) {
    // A main hero who has already been chosen stays, and nothing is changed once the battle is
    // being entered.
    if (!room.Own() || room.Own()->actorInfo || room.IsEntering()) return;
    const List<Ptr<ActorSchema>> own = Expected(room, preset);
    const auto heroes = std::make_shared<List<String>>(Empty);
    // Expected doesn't test remembered heroes against this room, so it is done here.
    for (const Ptr<ActorSchema>& hero : own)
        if (hero && room.IsSelectable(*hero)) heroes->push_back(hero->_id);
    Choose(heroes, 0, preset, room.Game().id);
    if (room.IsSolo()) RoomBots::FillAlone(room.Game(), own);
}

}  // namespace

bool BossRoomView::EnterRoom(const ArenaRoom::Kind& kind, const Terms& terms) {
    places = List<RoomPlace>();
    if (!ArenaRoomView::EnterRoom(kind)) return false;
    Switch(switcherByIsSolo, room->IsSolo());
    Switch(switcherByIsHelper, room->Own() && room->Own()->isHelper);
    if (listRewards) listRewards->SetSourceList(ArenaRewardSorter::DearestFirst(Rewards())).Renew();
    ChooseExpected(*room, kind.preset);
    // Set before the way out below, because Refresh writes it into the guests' label even where
    // there is no input.
    anyPower = Localizer::LT(terms.any);
    if (!inputRequiredBattlePower) return true;
    inputRequiredBattlePower->wholeNumbers = true;
    inputRequiredBattlePower->SetPlaceholder(anyPower);
    // The rights are looked up when the function is called, so a change of host counts at once.
    // Only the pointer notYours is copied: its text must live as long as the input does, as a
    // literal would.
    inputRequiredBattlePower->mayFocus = [this, notYours = terms.notYours] {
        if (room && RoomRights::MayChangeTerms(room->Game(), Team()._id)) return true;
        UIAlert::Refuse(notYours);
        return false;
    };
    // What was written and not sent doesn't stay there as if it counted.
    inputRequiredBattlePower->FocusChanged.RemoveAllOf(this);
    // With the earlier handlers removed first, entering a second room doesn't leave two of them.
    inputRequiredBattlePower->FocusChanged.Add(this, [this](bool) { ShowRequiredBattlePower(); });
    return true;
}

void BossRoomView::Refresh() {
    // Stored here and not at each choice, so that only heroes who really go into battle are
    // remembered.
    if (room->IsEntering()) Remember(*room);
    ShowPlaces();
    const Arena_GameInfo& game = room->Game();
    const auto ready = std::count_if(game.entries.begin(), game.entries.end(), [](const auto& entry) { return entry->isReady; });
    // Whoever goes alone has all places himself.
    Write(labelReadyState,
          room->IsSolo() ? String(Empty) : Localizer::LTFormat("code.raidroomview.13", int32_t(ready), int32_t(game.entries.size())));
    Switch(switcherByIsMaster, IsHost());
    Switch(switcherMayChangeTerms, IsHost() && RoomRights::MayChangeTerms(game, Team()._id));  // who takes over from the host keeps them
    Switch(switcherByIsBtnOn, room->CanReady());
    // Without an own entry both this switch and the next are off.
    Switch(switcherByLacksHero, room->Own() && !room->Own()->actorInfo);
    Switch(switcherByIsReady, room->Own() && room->Own()->isReady);
    Switch(switcherByIsPrivate, game.isPrivate);
    // Zero or less means that no power is required.
    Write(labelRequiredBattlePower, game.reqBattlePower > 0 ? Format("{0:N0}", game.reqBattlePower) : anyPower);
    ShowRequiredBattlePower();
}
/// As long as nobody writes.
void BossRoomView::ShowRequiredBattlePower() {
    // A refresh in the middle of typing would otherwise overwrite the text. The FocusChanged
    // handler calls this again when focus is lost.
    if (!room || !inputRequiredBattlePower || inputRequiredBattlePower->HasFocus()) return;
    const int32_t power = room->Game().reqBattlePower;
    // Plain digits, unlike the grouped ones in the label: ChangeRequiredBattlePower reads them
    // back with from_chars, which stops at a separator.
    inputRequiredBattlePower->SetText(power > 0 ? Format("{0}", power) : String(Empty));
}

void BossRoomView::ShowCommonRewardRule() { UIFriendCommonRewardPopup::Show(); }

void BossRoomView::ChangeRequiredBattlePower() {
    const std::string_view text = inputRequiredBattlePower->Text().View();
    int32_t power = 0;  // nothing written: any
    const auto read = std::from_chars(text.data(), text.data() + text.size(), power);
    // The whole text must be a number that fits: "120" is sent, "12a" stops before its end and
    // isn't, and a number too large for int32_t fails with an error. Empty text fails too, but is
    // let through with power still 0.
    if (room && (text.empty() || (read.ec == std::errc() && read.ptr == text.data() + text.size()))) room->ChangeRequiredBattlePower(power);
    // Done whether or not something was sent; the field then shows the room's own value again.
    inputRequiredBattlePower->Unfocus();
}
void BossRoomView::ChangeVisilbity() {
    // Nothing is switched here: switcherByIsPrivate follows when Refresh next reads the game.
    if (room) room->ChangeVisibility(!room->Game().isPrivate);
}

}  // namespace game
