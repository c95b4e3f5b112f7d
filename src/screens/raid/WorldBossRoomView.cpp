/*
 * Shows the room where companies gather before they fight a world boss, and passes on what the
 * player does there. ArenaRoom holds the state: OnStartup enters it, draws everything once and
 * then redraws places, readiness and terms whenever the room reports a change. ShowPlaces makes
 * one source for each place and feeds both lists and the figures on the stage from it, so that
 * they agree. Touches go the other way, as requests to the room, and don't alter the display
 * themselves. The room is null if entering failed and after OnCleanup, so the handlers here test
 * it first.
 */
#include "screens/raid/WorldBossRoomView.h"

#include <algorithm>
#include <charconv>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/modes/WorldBossRules.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/RoomRights.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "engine/scenery/PlaceView.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "screens/raid/UIArenaTipPopup.h"
#include "screens/room/ArenaRoom.h"
#include "screens/room/UIArenaGameInfo.h"
#include "screens/room/UIRoomVoice.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIWorldBossEntryListElem, switcherBySessionIsCreator, switcherByIsGuildMember, switcherByIsEmpty, switcherByIsSelf,
        switcherByIsMaster, switcherByIsReady, switcherByIsBot, switcherByIsHelper, labelTeamName, labelGuildName, labelHeroes, voice,
        switcherByLacksFirst, switcherByLacksSecond)
MEMBERS(UIWorldBossEntryList)
MEMBERS(WorldBossRoomView, labelReadyState, labelTotalBotCost, entryList, secondList, worldBossInfo, listRewards, inputRequiredBattlePower,
        switcherByIsSolo, switcherByIsMaster, switcherByIsBtnOn, switcherByIsReady, switcherByIsPrivate, switcherByIsHelper)
METHODS(WorldBossRoomView, Ready, ChangeRequiredBattlePower, ChangeVisilbity, ShowTip, OnFirstHero, OnSecondHero)

namespace {

const Screen<WorldBossRoomView> screen({.title = ScreenTitle(String(Empty)),  // whom they go for stands there
                                        .music = SoundCategory::WorldBossView,
                                        .hasPurses = false});

// What ArenaRoom has to know about this kind of room: keys of texts, the way heroes are chosen,
// and rules as functions. Those capture nothing and judge by the room they are given, so one
// constant serves every visit.
constexpr ArenaRoom::Kind WorldBoss{
    .chat = "worldboss-lobby",
    .lost = "code.worldbossroomview.3",
    .closed = "code.worldbossroomview.4",
    .wasClosed = "code.worldbossroomview.5",
    .choice = UIActorSelectionPopup::Type::WorldBoss,
    .preset = 1,
    .isSelectable = [](const ArenaRoom& room, const ActorSchema& hero) { return ArenaExtensions::IsSelectable(&room.Game(), hero); },
    // Whoever has called the others sees to it that they can begin.
    .mayBeReady =
        [](const ArenaRoom& room) {
            // Guests are never held back by this rule, even without a hero. The master waits for
            // each other entry: with two guests, one of them not ready, he may not be ready
            // either.
            if (!room.IsMaster()) return true;
            for (const auto& entry : room.Game().entries)
                if (entry.get() != room.Own() && !entry->isReady) return false;
            // His main hero is enough; a missing second one doesn't stop him.
            return room.Own()->actorInfo != nullptr;
        },
    .readyPause = 3000,
    .startsWith = [](const ArenaRoom&) { return -1; },
    .askToLeave = ArenaRoom::AskHost,
    .notChosen = "code.uiworldbossentrylistelem.5",
    .showOut = "code.uiworldbossentrylistelem.2",
    .sendHome = "code.uiworldbossentrylistelem.3",
};

// Together they fix the order of the figures: 4 × 2 = 8 for heroes, and the boss after them.
constexpr int32_t Companies = 4, Each = 2;  // that have a place on the stage

}  // namespace

// ---- a company ----

Ptr<ActorSchema> UIWorldBossEntryListElemSource::HeroAt(int32_t index) const {
    // 0 is the main hero and 1 the first of the others, hence the step back by one. A free place
    // has none at any index.
    return !entryInfo ? nullptr : index == 0 ? entryInfo->actorInfo : entryInfo->subActorInfos.ValueAt(index - 1);
}
bool UIWorldBossEntryListElemSource::IsReady() const {
    if (!entryInfo) return false;
    // A bot's own flag isn't looked at: it is ready once it has as many heroes as a company
    // brings. With actorNum 2 and one hero it isn't.
    return entryInfo->isBot ? ArenaExtensions::GetActorCount(*entryInfo) == actorNum : entryInfo->isReady;
}

void UIWorldBossEntryListElem::OnRefresh() {
    const Value place = Source();
    if (!place) return;
    const Arena_GameEntryInfo* entry = place->entryInfo.get();
    const String& me = Team()._id;
    Switch(switcherByIsEmpty, !entry);
    Switch(switcherByIsSelf, entry && entry->id == me);
    // At most one of the two hints below is on, and only in the player's own place: first the main
    // hero is asked for, and once he is there the second, if the rule has room for two.
    const bool isOwn = entry && entry->id == me, hasFirst = isOwn && place->HeroAt(0);
    Switch(switcherByLacksFirst, isOwn && !hasFirst);
    Switch(switcherByLacksSecond, hasFirst && place->actorNum > 1 && !place->HeroAt(1));
    Switch(switcherByIsMaster, entry && entry->id == place->gameInfo->creatorId);
    Switch(switcherByIsReady, place->IsReady());
    // Having no guild comes in two forms, an empty id and NilId.
    Switch(switcherByIsGuildMember, entry && !entry->guildId.empty() && entry->guildId != NilId);
    Switch(switcherByIsBot, entry && entry->isBot);
    Switch(switcherByIsHelper, entry && entry->isHelper);
    // Asks about the player and not about whoever stands here, so it comes out the same in every
    // place.
    Switch(switcherBySessionIsCreator, RoomRights::MayAddBots(*place->gameInfo, me));
    // A free place gets empty texts rather than none, or the names of whoever stood here before
    // would remain.
    if (labelTeamName) labelTeamName->SetPlainText(entry ? entry->teamName : String(Empty));
    if (labelGuildName) labelGuildName->SetPlainText(entry ? entry->guildName : String(Empty));
    String heroes;
    // Missing heroes are passed over without leaving a comma: two give "A, B", and a second one
    // alone gives "B".
    for (int32_t i = 0; i < place->actorNum; ++i)
        if (const Ptr<ActorSchema> hero = place->HeroAt(i))
            heroes = heroes + (heroes.empty() ? "" : ", ") + ActorDescTool::GetActorName(hero->race);
    Write(labelHeroes, heroes);
    if (voice) voice->SetSpeaker(entry ? entry->id : String(Empty));
}

// ---- coming and going ----

void WorldBossRoomView::OnStartup() {
    // Begins without the places of an earlier room, since ShowPlaces builds on what it finds here.
    places = List<RoomPlace>();
    room = ArenaRoom::Enter(*this, WorldBoss);
    if (!room) return;
    ShowStage();
    // ShowGame isn't among these: what it shows doesn't change while the room lasts.
    room->Changed.Add(this, [this](const ArenaRoom::Change&) {
        ShowPlaces();
        ShowReadyState();
        ShowTerms();
    });
    ShowGame();
    ShowPlaces();
    ShowReadyState();
    ShowTerms();
}
// The room takes over the answer and gives it when leaving is settled. Without a room nothing
// holds the player back.
void WorldBossRoomView::CheckWhenBack(Func<void(bool)> answer) { room ? room->Leave(std::move(answer)) : answer(true); }
void WorldBossRoomView::OnCleanup() {
    // End comes before the pointer is dropped; from then on the handlers and the input's mayFocus
    // find null and leave the room alone.
    if (room) room->End();
    room = nullptr;
    figures.Clear();
    ViewBackgroundManager::Instance().ChangeBackground(Empty);
}

/// Two places are called the same: the season says which it is.
void WorldBossRoomView::ShowStage() {
    const WorldBossData* season = BalanceManager::GetArenaBalanceData()->FindWorldBossData(GameType::GetSubType(room->Game().type));
    // Whether it is the garden is worked out beforehand and copied, so the callback needs neither
    // the view nor the season. An unknown season gets the bell.
    ViewBackgroundManager::Instance().ChangeBackground("WorldBossRoom", [isGarden = season && season->bgTextureType == 2] {
        const ViewBackground* stage = ViewBackgroundManager::Instance().Current();
        if (PlaceView* place = stage ? stage->Object().Get<PlaceView>() : nullptr) place->Show(isGarden ? "arena-garden" : "arena-bell");
    });
}

/// What stays as it is.
void WorldBossRoomView::ShowGame() {
    const Arena_GameInfo& game = room->Game();
    const bool isHelper = room->Own() && room->Own()->isHelper;
    Switch(switcherByIsSolo, room->IsSolo());
    Switch(switcherByIsHelper, isHelper);
    if (worldBossInfo) worldBossInfo->SetSource(std::make_shared<UIArenaGameInfoSource>(room->GamePtr()));
    const WorldBossData* season = BalanceManager::GetArenaBalanceData()->FindWorldBossData(GameType::GetSubType(game.type));
    if (listRewards && season)
        listRewards->SetSourceList(WorldBossRules::GetRewardGens(*season, GameType::GetDifficulty(game.type), isHelper)).Renew();
    if (!inputRequiredBattlePower) return;
    inputRequiredBattlePower->wholeNumbers = true;
    inputRequiredBattlePower->SetPlaceholder(Localizer::LT("code.worldbossroomview.1"));
    // The right is looked up at each attempt, so a change of it counts at once. Whoever lacks it
    // gets a notice instead of the cursor.
    inputRequiredBattlePower->mayFocus = [this] {
        if (room && RoomRights::MayChangeTerms(room->Game(), Team()._id)) return true;
        UIAlert::Show(Localizer::LT("code.worldbossroomview.2"));
        return false;
    };
}

void WorldBossRoomView::ShowPlaces() {
    List<RoomPlace> present = Empty;
    for (const auto& entry : room->Game().entries) present.push_back({entry->id, 0});
    // The number of places never shrinks here, and the rule can ask for four at most: with
    // maxEntryNum 6 it stays at 4.
    places.resize(std::max(places.size(), size_t(std::clamp(room->Rule().maxEntryNum, 0, Companies))));
    // The result is kept in the member, so the next change starts from the present seating and not
    // from the order of the entries.
    places = AssignSlots(std::move(places), present);

    List<Ptr<UIWorldBossEntryListElemSource>> sources = Empty;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const RoomPlace& place : places) {
        const auto source = std::make_shared<UIWorldBossEntryListElemSource>();
        source->gameInfo = room->GamePtr();
        // The main hero and those beside him, from one to two: maxSubActorNum 0 gives 1, and 3
        // gives 2.
        source->actorNum = std::clamp(room->Rule().maxSubActorNum + 1, 1, Each);
        // Looked up by id, because a place's index needn't be that of its entry.
        if (!place.teamId.empty())
            source->entryInfo = room->Game().entries.ValueAt(ArenaExtensions::FindEntryIndex(&room->Game(), place.teamId));
        // Each place puts in two heroes, null or not, even where only one is allowed. So a
        // figure's index tells its place: the second hero of the third place is 2 × 2 + 1 = 5.
        for (int32_t i = 0; i < Each; ++i) heroes.push_back(source->HeroAt(i));
        sources.push_back(source);
    }
    // Filled up with nulls, or cut, to eight, so that the boss is always at index 8, however many
    // places there are.
    heroes.resize(size_t(Companies * Each));
    // The boss is no one's hero; a schema with just an id and a race lets him be shown the same
    // way as the others.
    const auto boss = std::make_shared<ActorSchema>();
    boss->_id = "boss";
    boss->race = room->Rule().GetBossRaceType();
    heroes.push_back(boss);
    figures.Show(heroes);
    if (worldBossInfo) worldBossInfo->RefreshBattlePower();
    for (const auto& list : {entryList, secondList})
        if (list) list->SetSourceList(sources).Renew();
}

void WorldBossRoomView::ShowReadyState() {
    const auto& entries = room->Game().entries;
    const auto ready = std::count_if(entries.begin(), entries.end(), [](const auto& entry) { return entry->isReady; });
    Write(labelReadyState, Localizer::LTFormat("code.raidroomview.13", int32_t(ready), int32_t(entries.size())));
    Write(labelTotalBotCost, GameResourceDescTool::Point(ArenaExtensions::GetTotalUserBotGoldCost(&room->Game())));
    Switch(switcherByIsMaster, room->IsMaster());
    Switch(switcherByIsBtnOn, room->CanReady());
    Switch(switcherByIsReady, room->Own() && room->Own()->isReady);
}
void WorldBossRoomView::ShowTerms() {
    const int32_t power = room->Game().reqBattlePower;
    // While the player is writing, a change in the room mustn't overwrite his text. A power of 0
    // is shown as an empty field, just as an empty field is read as 0.
    if (inputRequiredBattlePower && !inputRequiredBattlePower->HasFocus())
        inputRequiredBattlePower->SetText(power > 0 ? Format("{0}", power) : String(Empty));
    Switch(switcherByIsPrivate, room->Game().isPrivate);
}

// ---- what the player touches ----

void WorldBossRoomView::OnHero(UIWorldBossEntryListElem& place, int32_t index) {
    if (!room || !place.Source()) return;
    const UIWorldBossEntryListElemSource& touched = *place.Source();
    const Ptr<ActorSchema> hero = touched.HeroAt(index);
    // Tested before the free place, so touching a second hero where only one is allowed gives a
    // notice and not an invitation.
    if (index >= touched.actorNum) return UIAlert::Show(Localizer::LT("code.uiworldbossentrylistelem.1"));
    if (!touched.entryInfo) return room->Invite();
    const String& teamId = touched.entryInfo->id;
    // In his own place the player chooses, starting from the present hero if there is one. Another
    // company's hero leads to showing it out, and a bot's gap to an invitation for that bot. A gap
    // in another player's place does nothing.
    if (teamId == Team()._id) room->ChooseHero(hero ? hero->_id : String(Empty));
    else if (hero) room->ShowOut(teamId);
    else if (touched.entryInfo->isBot) room->Invite(teamId);
}

void WorldBossRoomView::Ready() {
    if (room) room->Ready();
}
void WorldBossRoomView::ChangeRequiredBattlePower() {
    const std::string_view text = inputRequiredBattlePower->Text().View();
    int32_t power = 0;  // nothing written: any
    const auto read = std::from_chars(text.data(), text.data() + text.size(), power);
    // The whole text must be a number that fits: "1200" is sent, while "12a" leaves a rest and too
    // many digits give an error, so neither is. An empty field is sent as 0.
    if (room && (text.empty() || (read.ec == std::errc() && read.ptr == text.data() + text.size()))) room->ChangeRequiredBattlePower(power);
    // Done for refused input as well; until the focus is gone, ShowTerms doesn't write into the
    // field.
    inputRequiredBattlePower->Unfocus();
}
void WorldBossRoomView::ChangeVisilbity() {
    // Asks for the opposite of what the room says now; the switch follows when the room reports
    // the change.
    if (room) room->ChangeVisibility(!room->Game().isPrivate);
}
void WorldBossRoomView::ShowTip() {
    if (room) UIArenaTipPopup::Show(room->Game().type);
}

}  // namespace game
