/*
 * Shows the room where companies gather before a great boss, and turns touches on heroes into
 * requests to that room. OnStartup must enter the room first, since what follows reads the rule
 * and the game from it. ShowPlaces makes one source per place, hands the same sources to both
 * lists, and lines up the heroes and the boss for the figures. Each row draws itself from its
 * source in OnRefresh, and OnHero reads that source back to decide what a touch means.
 */
#include "screens/boss/WorldBossRoomView.h"

#include <algorithm>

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
#include "data/ItemTypeUtil.h"
#include "data/tables/IconTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/scenery/PlaceView.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/raid/UIArenaScoreInfo.h"
#include "screens/room/UIArenaGameInfo.h"
#include "screens/room/UIArenaTipPopup.h"
#include "screens/room/UIRoomExitPopup.h"
#include "screens/room/UIRoomVoice.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIWorldBossEntryListElem, switcherBySessionIsCreator, switcherByIsGuildMember, switcherByIsEmpty, switcherByIsSelf,
        switcherByIsMaster, switcherByIsReady, switcherByIsBot, switcherByIsHelper, labelTeamName, labelGuildName, labelHeroes,
        sprGuildMark, voice, switcherByLacksFirst, switcherByLacksSecond, switcherByIsChoosing, switcherByIsHired)
MAY_LACK(UIWorldBossEntryListElem)
MEMBERS(UIWorldBossEntryList)
MEMBERS(WorldBossRoomView, labelTotalBotCost, rootBotCost, entryList, secondList, worldBossInfo, scoreInfo)
METHODS(WorldBossRoomView, Ready, ChangeRequiredBattlePower, ChangeVisilbity, ShowCommonRewardRule, ShowTip, OnFirstHero, OnSecondHero)

namespace {

const Screen<WorldBossRoomView> screen({.title = ScreenTitle(String(Empty)),  // whom they go for stands there
                                        .music = SoundCategory::WorldBossView,
                                        .hasPurses = false,
                                        .keepsLines = true});

// Used both to test whether a hero may be selected and as the preset of the room, so that the two
// agree.
constexpr int32_t Outfit = int32_t(EquipPresetIdx::Raid);

constexpr ArenaRoom::Kind WorldBoss{
    .chat = "worldboss-lobby",
    .lost = "code.worldbossroomview.3",
    .closed = "code.worldbossroomview.4",
    .wasClosed = "code.worldbossroomview.5",
    .choice = UIActorSelectionPopup::Type::WorldBoss,
    .preset = Outfit,
    .isSelectable = [](const ArenaRoom& room,
                       const ActorSchema& hero) { return ArenaExtensions::IsSelectable(&room.Game(), hero, Outfit); },
    .mayBeReady = ArenaRoom::HostGoesLast,
    .readyPause = 3000,
    .startsWith = [](const ArenaRoom&) { return -1; },
    .askToLeave = ArenaRoom::AskHost<UIArenaPvERoomExitPopup>,
    .whyNot = [](const ArenaRoom&, const ActorSchema&) { return Localizer::LT("code.uiworldbossentrylistelem.4"); },
    .notChosen = "code.uiworldbossentrylistelem.5",
    .showOut = "code.uiworldbossentrylistelem.2",
    .sendHome = "code.uiworldbossentrylistelem.3",
};

// ShowPlaces relies on both to place its figures: 4 * 2 = 8 heroes at indexes 0 to 7, and the boss
// behind them at 8.
constexpr int32_t Companies = 4, Each = 2;  // that have a place on the stage

}  // namespace

// ---- a company ----

Ptr<ActorSchema> UIWorldBossEntryListElemSource::HeroAt(int32_t index) const {
    // Index 1 is the first of subActorInfos, hence the minus one. Callers take null as nobody
    // standing there, be it a free place or a hero not chosen yet.
    return !entryInfo ? nullptr : index == 0 ? entryInfo->actorInfo : entryInfo->subActorInfos.ValueAt(index - 1);
}
bool UIWorldBossEntryListElemSource::IsReady() const {
    if (!entryInfo) return false;
    const bool isHost = gameInfo && entryInfo->id == gameInfo->creatorId;  // he says so himself, whoever leads his heroes
    // A bot's own isReady isn't asked: with actorNum 2 and one hero it is not ready, with two it
    // is. Players and the host go by their flag.
    return entryInfo->isBot && !isHost ? ArenaExtensions::GetActorCount(*entryInfo) == actorNum : entryInfo->isReady;
}

// Writes each switch and label also for a free place, so that a row used again keeps nothing of
// the company it showed before. The source needs a gameInfo even when entryInfo is null, because
// the rights are read from it either way.
void UIWorldBossEntryListElem::OnRefresh() {
    const Value place = Source();
    if (!place) return;
    const Arena_GameEntryInfo* entry = place->entryInfo.get();
    const String& me = Team()._id;
    Switch(switcherByIsEmpty, !entry);
    Switch(switcherByIsSelf, entry && entry->id == me);
    const bool isOwn = entry && entry->id == me, hasFirst = entry && place->HeroAt(0);
    // Players fill their own company, and those with the right to add bots also fill a bot's. A
    // bot with one hero of two therefore offers its second place to them, but not to others.
    const bool mayAdd = isOwn || (entry && entry->isBot && RoomRights::MayAddBots(*place->gameInfo, me));
    Switch(switcherByLacksFirst, isOwn && !hasFirst);
    // The second place is offered only once the first is taken, and only where the rule lets a
    // company bring more than one.
    Switch(switcherByLacksSecond, mayAdd && hasFirst && place->actorNum > 1 && !place->HeroAt(1));
    Switch(switcherByIsChoosing, entry && !isOwn && !place->HeroAt(0));
    Switch(switcherByIsMaster, entry && entry->id == place->gameInfo->creatorId);
    Switch(switcherByIsReady, place->IsReady());
    // No guild can come as an empty id or as NilId, so both are ruled out.
    Switch(switcherByIsGuildMember, entry && !entry->guildId.empty() && entry->guildId != NilId);
    Switch(switcherByIsBot, entry && entry->isBot);
    Switch(switcherByIsHelper, entry && entry->isHelper);
    Switch(switcherByIsHired, entry && ArenaRoom::IsHired(*place->gameInfo, *entry));
    Switch(switcherBySessionIsCreator, RoomRights::MayAddBots(*place->gameInfo, me));
    if (labelTeamName) labelTeamName->SetPlainText(entry ? entry->teamName : String(Empty));
    if (labelGuildName) labelGuildName->SetPlainText(entry ? entry->guildName : String(Empty));
    if (sprGuildMark) {
        // Zero is a mark like others; a negative one means there is none, and then the icon table
        // isn't asked.
        const bool hasMark = entry && entry->guildMark >= 0;
        sprGuildMark->Object().SetActive(hasMark);
        if (hasMark) sprGuildMark->SetSprite(GuildMarkIconTable::Instance().GetSpriteName(entry->guildMark));
    }
    String heroes;
    // Places without a hero are skipped before the comma is added, so a company with only its
    // second hero shows one name and no stray separator.
    for (int32_t i = 0; i < place->actorNum; ++i)
        if (const Ptr<ActorSchema> hero = place->HeroAt(i))
            heroes = heroes + (heroes.empty() ? "" : ", ") + ActorDescTool::GetActorName(hero->race);
    Write(labelHeroes, heroes);
    if (voice) voice->SetSpeaker(entry ? entry->id : String(Empty));
}

// ---- coming and going ----

void WorldBossRoomView::OnStartup() {
    // Without a room there is nothing to show, and the lines below would read from it.
    if (!EnterRoom(WorldBoss, {"code.worldbossroomview.1", "code.worldbossroomview.2"})) return;
    ShowStage();
    if (worldBossInfo) worldBossInfo->SetSource(std::make_shared<UIArenaGameInfoSource>(room->GamePtr()));
    if (scoreInfo) scoreInfo->SetSource(std::make_shared<ArenaRule>(room->Rule()));
    Refresh();
}
void WorldBossRoomView::Refresh() {
    BossRoomView::Refresh();
    const int32_t cost = ArenaExtensions::GetTotalUserBotGoldCost(&room->Game());
    Write(labelTotalBotCost, GameResourceDescTool::Point(cost));
    // The label is written even at 0, but its root appears only to the creator and only when the
    // bots cost something.
    Show(rootBotCost, cost > 0 && room->IsCreator());  // nobody else pays
}

static const WorldBossData* SeasonOf(const ArenaRoom& room) {
    // The subtype of a game type is the season, as the difficulty is its other part. Null if the
    // tables have no such season, which callers must test.
    return ArenaRows().FindWorldBossData(GameType::GetSubType(room.Game().type));
}
List<Ptr<RewardGenData>> WorldBossRoomView::Rewards() const {
    const WorldBossData* season = SeasonOf(*room);
    if (!season) return List<Ptr<RewardGenData>>();
    // Own() can be null, and then the rewards are those of somebody who isn't a helper.
    return WorldBossRules::GetRewardGens(*season, GameType::GetDifficulty(room->Game().type), room->Own() && room->Own()->isHelper);
}

/// Two places are called the same: the season says which it is.
void WorldBossRoomView::ShowStage() {
    const WorldBossData* season = SeasonOf(*room);
    // The choice of place is worked out now and copied into the callback, which then needs neither
    // the room nor this view whenever it runs. An unknown season gets the bell.
    ViewBackgroundManager::Instance().ChangeBackground("WorldBossRoom", [isGarden = season && season->bgTextureType == 2] {
        const ViewBackground* stage = ViewBackgroundManager::Instance().Current();
        if (PlaceView* place = stage ? stage->Object().Get<PlaceView>() : nullptr) place->Show(isGarden ? "arena-garden" : "arena-bell");
    });
}

void WorldBossRoomView::ShowPlaces() {
    List<RoomPlace> present = Empty;
    for (const auto& entry : room->Game().entries) present.push_back({entry->id, 0});
    // The number of places grows but doesn't shrink here, so a smaller rule drops nobody's place.
    // From no places and a maxEntryNum of 6 it becomes 4, as the stage holds no more.
    places.resize(std::max(places.size(), size_t(std::clamp(room->Rule().maxEntryNum, 0, Companies))));
    places = AssignSlots(std::move(places), present);

    List<Ptr<UIWorldBossEntryListElemSource>> sources = Empty;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const RoomPlace& place : places) {
        const auto source = std::make_shared<UIWorldBossEntryListElemSource>();
        source->gameInfo = room->GamePtr();
        // The leader counts too: a maxSubActorNum of 0 gives 1 hero, 1 gives 2, and 3 still gives
        // 2.
        source->actorNum = std::clamp(room->Rule().maxSubActorNum + 1, 1, Each);
        if (!place.teamId.empty())
            source->entryInfo = room->Game().entries.ValueAt(ArenaExtensions::FindEntryIndex(&room->Game(), place.teamId));
        // Runs to Each rather than actorNum, so that a company takes two figures even if it may
        // bring one. The second company thus starts at index 2 whatever the first has chosen.
        for (int32_t i = 0; i < Each; ++i) heroes.push_back(source->HeroAt(i));
        sources.push_back(source);
    }
    // Fills up with nulls, or cuts off, to exactly 8 before the boss is added; otherwise he would
    // stand in a hero's spot when companies are missing.
    heroes.resize(size_t(Companies * Each));
    const auto boss = std::make_shared<ActorSchema>();
    boss->_id = "boss";
    boss->race = room->Rule().GetBossRaceType();
    heroes.push_back(boss);
    figures.Show(heroes);
    if (worldBossInfo) worldBossInfo->RefreshBattlePower();
    // Both lists share the same source objects, so a company has the same row number in each.
    for (const auto& list : {entryList, secondList})
        if (list) list->SetSourceList(sources).Renew();
}

// ---- what the player touches ----

void WorldBossRoomView::OnHero(UIWorldBossEntryListElem& place, int32_t index) {
    // Decides by whose place it is. On his own the player chooses a hero, on another company's
    // hero he is asked about showing it out, and on a bot's empty spot he invites for that bot.
    // The empty spot of another player does nothing.
    if (!room || !place.Source()) return;
    const UIWorldBossEntryListElemSource& touched = *place.Source();
    const Ptr<ActorSchema> hero = touched.HeroAt(index);
    // Comes before the test for a free place, so a second hero is refused there too when the rule
    // allows one.
    if (index >= touched.actorNum) return UIAlert::Refuse("code.uiworldbossentrylistelem.1");
    if (!touched.entryInfo) return room->Invite();
    const String& teamId = touched.entryInfo->id;
    if (teamId == Team()._id) room->ChooseHero(hero ? hero->_id : String(Empty));
    else if (hero) room->ShowOut(teamId);
    else if (touched.entryInfo->isBot) room->Invite(teamId);
}

void WorldBossRoomView::ShowTip() {
    if (room) UIArenaTipPopup::Show(room->Game().type);
}

}  // namespace game
