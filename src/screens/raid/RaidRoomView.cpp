/*
 * Fills the shared boss room with what is special to raids: the rules of the room, its rewards,
 * and the places with their heroes. OnStartup enters the room with the `Raid` settings, calls the
 * companions and refreshes; the inherited Refresh comes back here through ShowPlaces and IsHost.
 * ShowPlaces keeps `places` from one refresh to the next and derives from it the list, the figures
 * in the scene and the spots on the screen, which therefore share one order. A touch on a place is
 * turned into a request to the room.
 */
#include "screens/raid/RaidRoomView.h"

#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/object/Members.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/raid/UIRaidEntryList.h"
#include "screens/room/UIArenaGameInfo.h"
#include "screens/room/UIRoomExitPopup.h"
#include "ui/Screen.h"
#include "ui/UIFollowTarget.h"

namespace game {

MEMBERS(RaidRoomView, listRaidEntry, raidInfo)
METHODS(RaidRoomView, Ready, ChangeRequiredBattlePower, ChangeVisilbity, ShowCommonRewardRule, OnRaidEntryListElemSelected)

namespace {

const Screen<RaidRoomView> screen({.title = ScreenTitle(String(Empty)),  // whom they go for stands there
                                   .music = ScreenMusic(SoundCategory::RaidRoomViewContextPrepare, 1),
                                   .hasPurses = false,
                                   .keepsLines = true});

/// Where the servers have brought people together, nobody sees to it that the others are ready.
bool HasHost(const ArenaRoom& room) { return room.Game().isCustom || room.IsSolo(); }

constexpr int32_t Outfit = int32_t(EquipPresetIdx::Raid);

// In a room without a host everybody may be ready at any time; otherwise HostGoesLast decides. An
// own entry without a chosen hero starts with race 0.
constexpr ArenaRoom::Kind Raid{
    .chat = "raid-lobby",
    .lost = "code.raidroomview.1",
    .closed = "code.raidroomview.2",
    .wasClosed = "code.raidroomview.16",
    .choice = UIActorSelectionPopup::Type::Raid,
    .preset = Outfit,
    .isSelectable = [](const ArenaRoom& room,
                       const ActorSchema& hero) { return ArenaExtensions::IsSelectable(&room.Game(), hero, Outfit); },
    .mayBeReady = [](const ArenaRoom& room) { return !HasHost(room) || ArenaRoom::HostGoesLast(room); },
    .readyPause = 3000,
    .startsWith = [](const ArenaRoom& room) { return room.Own()->actorInfo ? room.Own()->actorInfo->race : 0; },
    .askToLeave = ArenaRoom::AskHost<UIArenaPvERoomExitPopup>,
};

}  // namespace

// A room put together by the servers has a master too, but unless it is solo he doesn't count as
// host here.
bool RaidRoomView::IsHost() const { return room->IsMaster() && HasHost(*room); }

void RaidRoomView::OnStartup() {
    ViewBackgroundManager::Instance().ChangeBackground("RaidRoomPrepare");
    // If entering fails nothing below may run, as it all reads `room`.
    if (!EnterRoom(Raid, {"code.uiraidcreatepopup.6", "code.raidroomview.7"})) return;
    ArenaUtil::CallCompanions(room->Game());
    if (raidInfo) raidInfo->SetSource(std::make_shared<UIArenaGameInfoSource>(room->GamePtr()));
    Refresh();
}

List<Ptr<RewardGenData>> RaidRoomView::Rewards() const {
    const int32_t type = room->Game().type;
    // The game type carries both the card and its degree. If either has no row in the tables, the
    // list of rewards is empty.
    const RaidCardData* card = ArenaRows().FindRaidCardData(GameType::GetSubType(type));
    const RaidCardDegreeData* degree = card ? card->GetDegreeData(GameType::GetDifficulty(type)) : nullptr;
    return degree ? ArenaUtil::GetVisibleRewards(*degree) : List<Ptr<RewardGenData>>();
}

void RaidRoomView::ShowPlaces() {
    List<RoomPlace> present = Empty;
    // One place for each hero of an entry, but at least one, so a team that hasn't chosen yet is
    // seen as well. Counts of 0 for A and 2 for B give A0, B0, B1.
    for (const auto& entry : room->Game().entries)
        for (int32_t i = 0; i < std::max(1, ArenaExtensions::GetActorCount(*entry)); ++i) present.push_back({entry->id, i});
    // The list grows up to the room's limit and isn't cut here: with a limit of 4 and three heroes
    // present, one place is left empty. A negative limit counts as 0.
    places.resize(std::max(places.size(), size_t(std::max(0, room->Rule().maxEntryNum))));
    places = AssignSlots(std::move(places), present);

    List<Ptr<UIRaidEntryListElemSource>> sources = Empty;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const RoomPlace& place : places) {
        const int32_t index = ArenaExtensions::FindEntryIndex(&room->Game(), place.teamId);
        // An empty place has no team to look up. It gets a null entry and the hero index -1.
        const auto entry = place.teamId.empty() ? nullptr : room->Game().entries.ValueAt(index);
        sources.push_back(UIRaidEntryListElemSource::Create(room->GamePtr(), entry, entry ? place.hero : -1));
        heroes.push_back(sources.back()->ActorSchema());
    }
    // The figures don't need the list widget, so they are shown before the check for it.
    figures.Show(heroes);
    if (raidInfo) raidInfo->RefreshBattlePower();
    if (!listRaidEntry) return;
    listRaidEntry->SetSourceList(sources).Renew();
    // Each place is where its hero stands.
    const auto elements = listRaidEntry->ContElems();
    // Element i belongs to places[i] and thus to the figure at position i, so its spot follows
    // that position. Elements without such a parent are passed over.
    for (size_t i = 0; i < elements.size(); ++i)
        if (auto* spot = elements[i] ? elements[i]->Object().GetInParent<UIFollowTarget>() : nullptr) {
            spot->gameCamera = ViewBackgroundManager::Instance().GetCamera(0);
            spot->target = ViewBackgroundManager::Instance().GetActorPosition(int32_t(i));
        }
}

void RaidRoomView::OnRaidEntryListElemSelected(UIRaidEntryListElem& place) {
    if (!room || !place.Source()) return;
    const UIRaidEntryListElemSource& touched = *place.Source();
    const Ptr<ActorSchema> hero = touched.ActorSchema();
    // The order of the questions matters: an empty place has no team, so it is sorted out before
    // the team is compared. Of the player's own places, index 0 opens the choice of a hero, and a
    // further one, such as index 1, releases its hero.
    if (touched.IsEmpty()) room->Invite();
    else if (touched.TeamId() != Team()._id) room->ShowOut(touched.TeamId());
    else if (touched.index == 0) room->ChooseHero(hero ? hero->_id : String(Empty));
    else if (hero) room->Release(hero->_id);
}

}  // namespace game
