/*
 * Runs the room in which two sides gather before a dominion game, choose heroes and get ready. The
 * constant Dominion gives the room its texts and its rules about heroes; OnStartup enters the room
 * with it, and Refresh draws both sides and the player's own part from the room's present state.
 * ShowSide turns the entries of one side into places, and a list element draws each place from its
 * source. Touches go back as requests to the room or to the arena connection. Between refreshes
 * the view keeps the order of the places on each side.
 */
#include "screens/duel/DominionRoomView.h"

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/modes/ResultCode.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/net/RoomRights.h"
#include "arena/room/RoomCommands.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/duel/DominionPopups.h"
#include "screens/room/UIRoomVoice.h"
#include "showcase/UIModelViewer.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIDominionEntryListElem, switcherByIsEmpty, switcherByIsSelf, switcherByIsMaster, switcherByIsBot, switcherByIsReady,
        switcherByIsActorSelected, switcherCanChangeSide, texTier, texPortrait, labelTeamName, labelHeroName, voice)
MEMBERS(UIDominionEntryList)
MEMBERS(DominionRoomView, labelLeftTeam, labelRightTeam, leftTeamEntryList, rightTeamEntryList, myActorViewer, stateHeroSelected, btnReady,
        btnSelectHero, btnInvite, switcherByIsMaster, switcherByIsReady)
METHODS(DominionRoomView, Ready, Invite, SelectHero, OnEntryListElemSelected)

namespace {

const Screen<DominionRoomView> screen({.title = "code.uitopbar.20",
                                       .music = ScreenMusic(SoundCategory::DominionRoomViewContextPrepare, 1),
                                       .hasPurses = false,
                                       .keepsLines = true});

int32_t LeastGrade() {
    const auto& rules = ArenaRows().dominionCommonData;
    return rules ? rules->requiredMinHeroGrade : 0;
}

/// A side has each hero once.
bool IsTaken(const ArenaRoom& room, const ActorSchema& hero) {
    // Both start as false, so a lookup that sets nothing leaves the strict rule in force.
    bool allowSameHero = false, allowSameRole = false;
    ArenaRows().GetHeroAllowRule(room.Game().type, allowSameHero, allowSameRole);
    // The player's own entry is left out, or the hero he has already chosen would count as taken.
    // Own() must be there as soon as somebody else has an entry, because the sides are compared
    // through it.
    return !allowSameHero && std::ranges::any_of(room.Game().entries, [&](const auto& entry) {
        return entry->id != Team()._id && entry->teamFlag == room.Own()->teamFlag && entry->actorInfo &&
               entry->actorInfo->race == hero.race;
    });
}

/// One's own, and whoever is lent this week in place of those who are too weak.
List<Ptr<ActorSchema>> Offered(const ArenaRoom& room) {
    List<Ptr<ActorSchema>> heroes = Team().actors;
    const auto* lent = ArenaRows().GetAllRotationHeroInfo(room.Game().type);
    if (!lent) return heroes;
    for (const auto& row : *lent) {
        if (!row || !row->IsSelectable(Now())) continue;
        const auto own = std::find_if(heroes.begin(), heroes.end(), [&row](const auto& hero) { return hero->race == row->race; });
        // With a least grade of 3, an own hero of grade 3 stays and the lent one is passed over;
        // an own hero of grade 2 makes way for him. Whoever isn't owned is simply added.
        if (own != heroes.end() && (*own)->grade >= LeastGrade()) continue;
        // Erased before anything is appended, since push_back could leave the iterator pointing
        // nowhere.
        if (own != heroes.end()) heroes.erase(own);
        heroes.push_back(row->BuildActorSchema());
        // A lent hero is built anew at each call, so he takes over the _id of the entry's hero of
        // the same race. SelectHero names the present choice by that _id.
        const ActorSchema* chosen = room.Own() ? room.Own()->actorInfo.get() : nullptr;
        if (chosen && chosen->race == row->race) heroes.back()->_id = chosen->_id;  // he is here already
    }
    return heroes;
}

constexpr const char* Taken = "code.dominionroomviewcontext.14";  // on our side; the others may have the same hero

// isSelectable and whyNot have to be kept in step: a new reason to refuse a hero in the one needs
// its text in the other. mayBeReady needs a player who has an entry.
constexpr ArenaRoom::Kind Dominion{
    .chat = "dominion-lobby",
    .lost = "code.dominionroomviewcontext.6",
    .closed = "code.dominionroomviewcontext.7",
    .wasClosed = "code.dominionroomviewcontext.7",
    .choice = UIActorSelectionPopup::Type::Dominion,
    .preset = 2,
    .isSelectable = [](const ArenaRoom& room, const ActorSchema& hero) { return hero.grade >= LeastGrade() && !IsTaken(room, hero); },
    .mayBeReady = [](const ArenaRoom& room) { return room.Own()->actorInfo != nullptr; },
    .countsFromCreation = true,
    .entering = 5000,
    .askToLeave =
        [](const ArenaRoom& room, Func<void(bool)> answer) {
    UIDominionRoomExitPopup::Show(room.Game(), [answer](UIPopupResult result) { answer(result == UIPopupResult::Yes); });
},
    .heroes = Offered,
    .whyNot =
        [](const ArenaRoom&, const ActorSchema& hero) {
    // The grade goes first, so a hero both too weak and taken is refused for his grade. Whoever
    // passes it is put down to Taken, so ask only about heroes that isSelectable turned down.
    return hero.grade < LeastGrade() ? Localizer::LTFormat("code.dominionroomviewcontext.12", LeastGrade()) : Localizer::LT(Taken);
},
    .notChosen = "code.dominionroomviewcontext.15",
    .lentNotChosen = "code.dominionroomviewcontext.13",
    .taken = Taken,
    .notReady = "code.dominionroomviewcontext.18",
    .showOut = "code.dominionroomviewcontext.16",
    .sendHome = "code.dominionroomviewcontext.17",
};

}  // namespace

// ---- a place ----

bool UIDominionEntryListElemSource::IsHeroSeen() const {
    // False for a free place and for an entry without a hero, so after true OnRefresh may
    // dereference actorInfo.
    if (!entryInfo || !entryInfo->actorInfo) return false;
    // Only a matched game in the state Prepare hides heroes, and only those of the other side: a
    // player on Red then sees Red's heroes but not Blue's.
    const bool isSecret = !gameInfo->isCustom && gameInfo->state == int32_t(Arena::GameState::Prepare);
    return !isSecret || teamFlag == ArenaExtensions::GetMyTeamFlag(gameInfo.get());
}

void UIDominionEntryListElem::OnRefresh() {
    if (!Source()) return;
    const Arena_GameEntryInfo* entry = Source()->entryInfo.get();
    // Switches and voice are set before the return for a free place, so an element loses the marks
    // of whoever it showed before.
    Switch(switcherByIsEmpty, !entry);
    Switch(switcherByIsSelf, entry && entry->id == Team()._id);
    Switch(switcherByIsMaster, entry && entry->id == Source()->gameInfo->master);
    Switch(switcherByIsBot, entry && entry->isBot);
    Switch(switcherByIsReady, entry && entry->isReady);
    Switch(switcherByIsActorSelected, Source()->IsHeroSeen());
    Switch(switcherCanChangeSide, Source()->isWayOver);
    if (voice) voice->SetSpeaker(entry ? entry->id : String(Empty));
    if (!entry) return;
    if (texTier) texTier->SetPicture(DominionTierTextureTable::Instance().GetTexture(entry->tier));
    if (labelTeamName) labelTeamName->SetPlainText(ArenaDescTool::BuildBotName(*entry));
    if (!Source()->IsHeroSeen()) return;
    const ActorSchema& hero = *entry->actorInfo;
    if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(hero.race, hero.costume));
    Write(labelHeroName, ActorDescTool::GetActorName(hero.race));
}

// ---- the room ----

void DominionRoomView::OnStartup() {
    ViewBackgroundManager::Instance().ChangeBackground("Dominion");
    // Places left from an earlier room would otherwise go into AssignSlots as if they belonged to
    // this one.
    left = right = List<RoomPlace>();
    shownRace = 0;
    if (!EnterRoom(Dominion)) return;
    const bool isCustom = room->Game().isCustom;
    Write(labelLeftTeam, Localizer::LT(isCustom ? "code.dominionroomviewcontext.1" : "code.dominionroomviewcontext.3"));
    Write(labelRightTeam, Localizer::LT(isCustom ? "code.dominionroomviewcontext.2" : "code.dominionroomviewcontext.4"));
    Refresh();
}

void DominionRoomView::Refresh() {
    // Friends see both sides as they are called; whoever was brought together has his own on the left.
    const int32_t red = int32_t(TeamFlagType::Red), blue = int32_t(TeamFlagType::Blue);
    const int32_t first = room->Game().isCustom || !room->Own() ? red : room->Own()->teamFlag;
    ShowSide(leftTeamEntryList, left, first);
    // The sum less the first flag leaves the other: with Blue first, red + blue - blue is Red.
    ShowSide(rightTeamEntryList, right, red + blue - first);
    ShowOwn();
}
void DominionRoomView::ShowSide(const Ref<UIDominionEntryList>& list, List<RoomPlace>& places, int32_t side) {
    List<RoomPlace> present = Empty;
    for (const auto& entry : ArenaExtensions::GetEntries(&room->Game(), side)) present.push_back({entry->id, 0});
    // A side has half of maxEntryNum as places: 10 gives 5, a negative number none. The list isn't
    // shortened here, so nobody beyond that half is cut off before AssignSlots has seen him.
    places.resize(std::max(places.size(), size_t(std::max(0, room->Rule().maxEntryNum / 2))));
    places = AssignSlots(std::move(places), present);
    List<Ptr<UIDominionEntryListElemSource>> sources = Empty;
    const Arena_GameEntryInfo* own = room->Own();
    bool leadsOver = room->Game().isCustom && own && !own->isReady && own->teamFlag != side;
    for (const RoomPlace& place : places) {
        const int32_t index = ArenaExtensions::FindEntryIndex(&room->Game(), place.teamId);
        // Emptiness must be tested first, because exchange uses the mark up and only a free place
        // may do that. With one place taken and two free the results are false, true, false.
        const bool isWayOver = place.teamId.empty() && std::exchange(leadsOver, false);
        sources.push_back(std::make_shared<UIDominionEntryListElemSource>(UIDominionEntryListElemSource{
            room->GamePtr(), place.teamId.empty() ? nullptr : room->Game().entries.ValueAt(index), side, isWayOver}));
    }
    if (list) list->SetSourceList(sources).Renew();
}
void DominionRoomView::ShowOwn() {
    const Arena_GameEntryInfo* own = room->Own();
    const ActorSchema* hero = own ? own->actorInfo.get() : nullptr;
    const bool mayChoose = own && !own->isReady && !room->IsEntering();
    Switch(stateHeroSelected, hero != nullptr);
    Switch(btnReady, room->CanReady());
    // Whoever has taken over from the one who opened the room may be ready before the others: then it doesn't begin yet.
    Switch(switcherByIsMaster, room->IsMaster() && room->Game().isCustom && (room->IsCreator() || ArenaRoom::HostGoesLast(*room)));
    Switch(switcherByIsReady, own && own->isReady);
    Switch(btnSelectHero, mayChoose);
    Switch(btnInvite, RoomRights::MayAddBots(room->Game(), Team()._id) && !room->IsEntering());
    if (!myActorViewer || std::exchange(shownRace, hero ? hero->race : 0) == shownRace) return;
    myActorViewer->Object().SetActive(hero != nullptr);
    if (!hero) return;
    // Set before the load is started, so that it is in place even if the load ends at once. It
    // tests the viewer again because it may run later.
    myActorViewer->SetOnLoadCallback([viewer = myActorViewer] {  // he has just been chosen
        if (viewer) viewer->ChangeCharacterState("Tactics1");
    });
    myActorViewer->SetActorRaceType(hero->race, hero->costume).RefreshInternal();
    ActorVoiceTable::Instance().PlayActorVoice(hero->race, ActorVoiceType::SelectActorDefault);
}

// ---- what the player touches ----

void DominionRoomView::Invite() {
    if (room) room->Invite();
}
void DominionRoomView::SelectHero() {
    if (!room || !room->Own()) return;
    if (room->Own()->isReady) return UIAlert::Refuse("code.dominionroomviewcontext.8");
    room->ChooseHero(room->Own()->actorInfo ? room->Own()->actorInfo->_id : String(Empty));
}
// What a touch means depends on who has the place: one's own opens the choice of heroes, somebody
// else's shows him out if the player has the right, and a free one asks to change sides. The own
// entry is tested first, so MayShowOut isn't asked about oneself.
void DominionRoomView::OnEntryListElemSelected(UIDominionEntryListElem& elem) {
    if (!room || !elem.Source()) return;
    const Arena_GameEntryInfo* entry = elem.Source()->entryInfo.get();
    if (entry && entry->id == Team()._id) return SelectHero();
    if (entry) {
        if (RoomRights::MayShowOut(room->Game(), Team()._id.View(), entry->id.View())) room->ShowOut(entry->id);
        return;
    }
    if (!room->Game().isCustom) return UIAlert::Refuse("code.dominionroomviewcontext.9");
    if (room->Own() && room->Own()->isReady) return UIAlert::Refuse("code.dominionroomviewcontext.10");
    NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    if (!arena) return;
    // Only the side is sent, so it doesn't matter which of its free places was touched. The answer
    // uses nothing of the view.
    arena->GetCommand<ArenaNet::ChangeTeam>().Request(elem.Source()->teamFlag, [](Arena::ResultCode result) {
        if (result != Arena::ResultCode::Ok) UIAlert::Refuse("code.dominionroomviewcontext.11", ArenaDescTool::BuildErrorMsg(result));
    });
}

}  // namespace game
