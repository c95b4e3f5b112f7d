/*
 * Lets the player fill a room with people, his own heroes or hired ones. ChangeTab locks the lists
 * and calls the tab's method, which asks the server or takes cached companies and ends in
 * ShowTeams, ShowHeroes or Lock with a reason. The rows' post-processors ask WhyNot whether a row
 * may be chosen, and run again through Refresh when the room has changed. A click asks WhyNot once
 * more before anything is sent. Answers come late, so they check that the popup still exists and,
 * where they fill a list, that its tab is still open.
 */
#include "screens/room/UIArenaInvitePopup.h"

#include <algorithm>

#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/net/RoomRights.h"
#include "arena/room/RoomCommands.h"
#include "arena/room/RoomNews.h"
#include "arena/server/ActorInfo.h"
#include "arena/solo/Server.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UIInput.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/room/ArenaManager.h"
#include "screens/room/RoomBots.h"
#include "server/AskServer.h"
#include "server/requests/GuildRequests.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(UIArenaInviteUserListElem, teamInfo, switcherByIsBtnOn, switcherIsInvited, switcherIsHere, switcherIsHeroHere)
MEMBERS(UIArenaInviteUserList)
MEMBERS(UIArenaInviteUserBotListElem, teamInfo, actorInfo, labelGoldCost, switcherByIsBtnOn, switcherByIsFree, switcherComesAlong,
        switcherIsWelcome, switcherHasDouble)
MEMBERS(UIArenaInviteUserBotList)
MEMBERS(UIArenaInvitePopup, tab, switcherByTab, switcherIsOpen, labelLockReason, listUsers, listHeroes, inputDirectUserName,
        switcherHasName)
METHODS(UIArenaInvitePopup, ChangeTab, OnSelectedUser, OnSelectedHero, OnTyped, FindDirectUser)

namespace {

// Needs a session that has a cache; OnDestroy looks for one before it comes here.
TeamCache& Cache() { return *Session::Instance().TeamCache(); }
String Words(const char* number) { return Localizer::LT(std::string("code.uiarenainvitepopup.") + number); }

/// By name as well: a company that comes without its player has another id there.
const Arena_GameEntryInfo* EntryOf(const Arena_GameInfo& room, const TeamSchema& team) {
    // Only bots are matched by name, so a player who merely has the same name isn't taken for this
    // company.
    const auto isHis = [&team](const auto& entry) { return entry->id == team._id || (entry->isBot && entry->teamName == team.name); };
    const auto found = std::ranges::find_if(room.entries, isHis);
    return found == room.entries.end() ? nullptr : found->get();
}
/// It is a hero of theirs, and not they themselves.
bool IsHired(const Arena_GameInfo& room, const Arena_GameEntryInfo& entry, const TeamSchema& team) {
    // A hired hero's entry is a bot under the real id of his company. A bot found by name alone
    // has another id and counts as the company itself, and so does the entry of the room's
    // creator.
    return entry.isBot && entry.id == team._id && room.creatorId != team._id;
}

}  // namespace

// ---- what the rows show ----

void UIArenaInviteUserListElem::OnRefresh() {
    if (teamInfo && Source()) teamInfo->SetSource(Source()->teamSchema);
}

int32_t UIArenaInviteUserBotListElemSource::Price() const {
    // One's own heroes cost nothing. For others the price depends on the game, the hero's grade
    // and awkLevel and on whether his company is a friend's; a cost in anything but gold counts as
    // 0.
    if (Global::IsMyHeroBotTeamId(teamSchema->_id)) return 0;
    const GameResourceData* cost = ArenaRows().GetUserBotCost(gameInfo->type, actorSchema->grade, actorSchema->awkLevel,
                                                              Team().FindFriend(teamSchema->_id) != nullptr);
    return cost && cost->type == int32_t(GameResourceType::Gold) ? cost->point : 0;
}

void UIArenaInviteUserBotListElem::OnRefresh() {
    const UIArenaInviteUserBotListElemSource* row = Source().get();
    if (!row) return;
    if (teamInfo) teamInfo->SetSource(row->teamSchema);
    if (actorInfo) {
        const auto about = std::make_shared<UIActorInfoParam>();
        about->teamSchema = row->teamSchema;
        actorInfo->SetSource(row->actorSchema, about);
    }
    // Draws with the last known answer about the gold; the list's post-processor corrects it
    // through ShowPrice.
    ShowPrice(_canPay);
}
void UIArenaInviteUserBotListElem::ShowPrice(bool canPay) {
    _canPay = canPay;
    const int32_t price = Source()->Price();
    // Own heroes have a word in place of a price. A price of 1500 reads "1,500", in red if the
    // player can't pay it, and a hired hero without a price in gold reads "N/A".
    Write(labelGoldCost, Global::IsMyHeroBotTeamId(Source()->teamSchema->_id) ? Localizer::LT("code.uiarenainviteuserbotlistelem.1")
                         : price > 0                                          ? Format(canPay ? "{0:N0}" : "[a32f22]{0:N0}[-]", price)
                                                                              : String("N/A"));
    Switch(switcherByIsFree, price == 0);
}

// ---- the popup ----

UIArenaInvitePopup* UIArenaInvitePopup::Show(const Ptr<Arena_GameInfo>& gameInfo, const String& targetTeamId) {
    auto* popup = UIPopupBase::Show<UIArenaInvitePopup>("Ui/Popup/Arena/ArenaInvitePopup");
    if (!popup) return nullptr;
    ClearBotCache();  // the popup before may still be fading: what it has fetched was for somebody else
    // Game and target are set before the first tab is opened, because the tabs' methods read both.
    popup->_gameInfo = gameInfo;
    popup->_targetTeamId = targetTeamId;
    // No target, or one of the player's own companies, opens the tab of his own heroes; another
    // company's id opens the hired ones. Where the rule takes neither kind, the popup begins with
    // friends.
    const bool isOwn = targetTeamId.empty() || Global::IsMyHeroBotTeamId(targetTeamId);
    const bool takesHeroes = popup->Rule().canUseMyHeroBot || popup->Rule().canUseUserBot;
    popup->OnTyped();
    if (popup->tab) popup->tab->Init(!takesHeroes ? "Friend" : isOwn ? "MyHeroBot" : "UserBot");
    // The callback holds the bare popup, which is also handed to Listen as the listener. Without a
    // connection nothing is heard and the rows stay as they were drawn.
    if (NS_Arena* arena = popup->Line()) RoomNews::Listen(*arena, *popup, [popup](RoomNews::What, const String&) { popup->Refresh(); });
    return popup;
}
void UIArenaInvitePopup::OnDestroy() {
    UIPopupBase::OnDestroy();
    // The session may have lost its cache before the popup is destroyed, and Cache() would then
    // dereference null.
    if (Session::Instance().TeamCache()) ClearBotCache();
}
void UIArenaInvitePopup::ClearBotCache() {
    for (auto* cache : {&Cache().ArenaFriendTeamsCache, &Cache().ArenaRecentMetTeamsCache, &Cache().ArenaUserBotTeamsCache}) cache->Clear();
}

NS_Arena* UIArenaInvitePopup::Line() const { return NetworkServiceManager::Find<NS_Arena>(); }
const ArenaRule& UIArenaInvitePopup::Rule() const {
    // Stands in when there is no connection or no rule, so that callers get a reference in any
    // case. The connection is looked up at each call, as it can end while the popup is open.
    static const ArenaRule none;
    const NS_Arena* arena = Line();
    return arena && arena->Rule() ? *arena->Rule() : none;
}
bool UIArenaInvitePopup::IsSolo() const { return Line() && Line()->IsSolo(); }
int32_t UIArenaInvitePopup::GetRemainedEntryNum() const { return RoomRights::FreePlaces(*_gameInfo, Rule()); }

void UIArenaInvitePopup::ChangeTab(const String& tabName) {
    // Set before anything is asked: answers compare it with the tab they were asked for.
    curTab = tabName;
    // An empty list admits nobody, while a null one admits everybody, see WhyNot. Until the server
    // has answered, nobody may be invited.
    possible = List<String>(Empty);
    Switch(switcherByTab, tabName);
    // Takes away the rows of the tab before; the reason stays empty while an answer is awaited.
    Lock(Empty);
    const struct {
        const char* name;
        void (UIArenaInvitePopup::*show)();
    } tabs[] = {{"Friend", &UIArenaInvitePopup::ShowFriends},
                {"RecentMetUser", &UIArenaInvitePopup::ShowRecentMet},
                {"Guild", &UIArenaInvitePopup::ShowGuildMembers},
                {"MyHeroBot", &UIArenaInvitePopup::ShowOwnHeroes},
                {"UserBot", &UIArenaInvitePopup::ShowHired}};
    // Each tab's method either fills a list or locks it with its own reason. A name that isn't in
    // the table, such as "Direct", ends below with the hint to search.
    for (const auto& one : tabs)
        if (tabName == one.name) return (this->*one.show)();
    Lock(Words("9"));  // by name
}

void UIArenaInvitePopup::Lock(const String& why) {
    if (listUsers) listUsers->Clear();
    if (listHeroes) listHeroes->Clear();
    Switch(switcherIsOpen, false);
    Write(labelLockReason, why);
}

/// The room has changed: who may still come?
void UIArenaInvitePopup::Refresh() {
    // Only the marks and buttons of existing rows are renewed. A hero who has just come in keeps
    // his row and is marked there, until the list is built again.
    if (listUsers) listUsers->PostProcessAllElems();
    if (listHeroes) listHeroes->PostProcessAllElems();
}

// ---- people ----

void UIArenaInvitePopup::ShowFriends() {
    // Nobody else can come into a solo room, so the tabs with people lock before they ask the
    // server.
    if (IsSolo()) return Lock(Words("32"));
    List<String> ids = Empty;
    for (const auto& one : Team().friends) ids.push_back(one->id);
    // The reason depends on whether the rule allows hired heroes in place of people.
    if (ids.empty()) return Lock(Rule().canUseUserBot ? Words("4") : Localizer::LT("ui.room.nofriends"));
    ShowKnown(&TeamCache::ArenaFriendTeamsCache, ids);
}
void UIArenaInvitePopup::ShowRecentMet() {
    if (IsSolo()) return Lock(Words("33"));
    List<Ptr<TeamSchema>> met = ArenaManager::Instance().RecentMetUsers();
    // Whoever was active last comes first.
    Sort(met, [](const auto& a, const auto& b) { return a->lastActiveTime > b->lastActiveTime; });
    List<String> ids = Empty;
    for (const auto& team : met) ids.push_back(team->_id);
    if (ids.empty()) return Lock(Words("22"));
    ShowKnown(&TeamCache::ArenaRecentMetTeamsCache, ids);
}
/// Whoever goes from tab to tab asks the server once a minute.
void UIArenaInvitePopup::ShowKnown(KnownTeams known, const List<String>& ids) {
    const auto& cache = Cache().*known;
    if (!cache.ShouldSync(Now())) {
        // The cache holds the companies but not who of them may be invited, so that answer is kept
        // by tab in the popup and restored along with them.
        possible = possibleByTab.ValueOf(curTab);
        return ShowTeams(cache.Datas());
    }
    // The bare `this` is enough here, because Ask calls back only while the popup exists and the
    // same tab is open.
    Ask(ids, [this, known](const Answer& answer) {
        const auto teams = TeamSchema::ServerBulkDatas::TeamsOf(answer);
        (Cache().*known).SetDatas(teams, Now());
        // Ask has set `possible` from this answer just before.
        possibleByTab[curTab] = possible;
        ShowTeams(teams);
    });
}
void UIArenaInvitePopup::ShowGuildMembers() {
    if (IsSolo()) return Lock(Words("32"));
    // A team without a guild may have an empty id or NilId; both lock the tab.
    if (Team().guildId.empty() || Team().guildId == NilId)
        return Lock(Rule().canUseUserBot ? Words("44") : Localizer::LT("ui.room.nohouse"));
    const auto ask = [this] {
        Ask(_guildMembers, [this](const Answer& answer) { ShowTeams(TeamSchema::ServerBulkDatas::TeamsOf(answer)); });
    };
    // Null means not asked yet, an empty list means asked and nobody found. The members are
    // fetched once for each popup, but who may be invited is asked anew each time the tab opens.
    if (!_guildMembers.IsNull()) return ask();
    AskServer<GameRequest::GetGuildMemberList>({Team().guildId}, [self = Ref<UIArenaInvitePopup>(this), ask](const auto& answer) {
        if (!self) return;
        // Makes the list non-null even if no member follows, so the question isn't repeated.
        self->_guildMembers = List<String>(Empty);
        for (const auto& team : answer.teams)
            if (team && team->_id != Team()._id) self->_guildMembers.push_back(team->_id);
        // The members are kept even if the player has gone to another tab; rows are made only if
        // he is still here.
        if (self->curTab == "Guild") ask();
    });
}

void UIArenaInvitePopup::Ask(const List<String>& teamIds, Func<void(const Answer&)> then) {
    AskServer<GameRequest::GetArenaUserInfos>({_gameInfo->type, teamIds},
                                              [self = Ref<UIArenaInvitePopup>(this), of = curTab, then](const auto& answer) {
        // A late answer must not fill the list of another tab or change who is possible there.
        if (!self || self->curTab != of) return;
        // Set before `then`, because the rows it makes ask WhyNot at once.
        self->possible = answer.possibleTargetIds;
        then(answer);
    });
}

void UIArenaInvitePopup::ShowTeams(const List<Ptr<TeamSchema>>& teams) {
    List<Ptr<UIArenaInviteUserListElemSource>> rows = Empty;
    for (const auto& team : teams)
        if (team) rows.push_back(std::make_shared<UIArenaInviteUserListElemSource>(UIArenaInviteUserListElemSource{_gameInfo, team}));
    // A search by name that found nobody has its own reason; the other tabs share one.
    if (rows.empty() || !listUsers) return Lock(Words(curTab == "Direct" ? "12" : "45"));
    Switch(switcherIsOpen, true);
    listUsers->postProcessor = [this](UIArenaInviteUserListElem& row) {
        const TeamSchema& team = *row.Source()->teamSchema;
        Switch(row.switcherByIsBtnOn, WhyNot(team).empty());
        const auto* entry = EntryOf(*_gameInfo, team);
        const bool isHired = entry && IsHired(*_gameInfo, *entry, team);
        // At most one of the three marks is on: invited needs a company without an entry, and an
        // entry is either the company itself or its hired hero.
        Switch(row.switcherIsInvited, !entry && _invitedTeamNames.Contains(team.name));
        Switch(row.switcherIsHere, entry && !isHired);
        Switch(row.switcherIsHeroHere, isHired);
    };
    listUsers->SetSourceList(rows).Renew();
}

String UIArenaInvitePopup::WhyNot(const TeamSchema& team) const {
    // The first reason that holds is told, so somebody who was shown out hears that even when the
    // room is full. Whether the server thinks him possible comes last.
    if (_gameInfo->kickList.Contains(team._id)) return Words("23");
    if (const auto* entry = EntryOf(*_gameInfo, team)) return Words(IsHired(*_gameInfo, *entry, team) ? "14" : "15");
    // Invitations are remembered by name and only in this popup; a new one starts without them.
    if (_invitedTeamNames.Contains(team.name)) return Words("16");
    if (GetRemainedEntryNum() < 1) return Words("17");
    return possible.IsNull() || possible.Contains(team._id) ? String(Empty) : Words("18");
}

void UIArenaInvitePopup::OnSelectedUser(UIArenaInviteUserListElem& row) {
    const Ptr<TeamSchema> team = row.Source()->teamSchema;
    // Asked again at the click, since the row may have been drawn before the room changed.
    if (const String why = WhyNot(*team); !why.empty()) return UIAlert::Show(why);
    AskServer<GameRequest::SendArenaInvitation>({_gameInfo->id, {team->_id}},
                                                [self = Ref<UIArenaInvitePopup>(this), team](const auto& answer) {
        // The request can succeed and still have invited nobody; then the company isn't marked and
        // gets no message.
        if (answer.invitedTargetIds.empty()) return UIAlert::Refuse("Error_Raid_CantInvite");
        // Only the mark needs the popup. The player is told and the chat message goes out even if
        // he has closed it meanwhile.
        if (self) {
            self->_invitedTeamNames.push_back(team->name);
            self->Refresh();
        }
        UIAlert::Tell("code.uiarenainvitepopup.6", String(EscapeMarkup(team->name.View())));
        ChatDirectMessage::Invite(ChatDirectMessage::MessageType::RaidInvitation, {team->_id});
    });
}

// Without the blanks at both ends, so a field of blanks counts as empty.
String UIArenaInvitePopup::Typed() const { return inputDirectUserName ? StringUtil::Trimmed(inputDirectUserName->Text()) : String(Empty); }
void UIArenaInvitePopup::OnTyped() { Switch(switcherHasName, !Typed().empty()); }
void UIArenaInvitePopup::FindDirectUser() {
    const String name = Typed();
    if (IsSolo()) return UIAlert::Show(Words("37"));
    if (name.empty()) return UIAlert::Refuse("code.uiinvitefriendpopup.1");
    // The player's own full name, as name#number, is refused without asking the server.
    if (name == Format("{0}#{1}", Team().name, Team().nameNo)) return UIAlert::Show(Words("11"));
    const auto nobody = [this] {
        if (curTab == "Direct") Lock(Words("12"));
        return true;
    };
    AskServer<GameRequest::GetTeamIdsByName>(this, {name}, [this, nobody](const auto& answer) {
        List<String> ids = Empty;
        for (const auto& one : answer.list)
            if (one->_id != Team()._id) ids.push_back(one->_id);
        // The server found somebody, but after the player's own id was left out nobody remained,
        // so it was himself.
        if (ids.empty() && !answer.list.empty()) return UIAlert::Show(Words("11"));  // however he has written his own name
        if (ids.empty()) return void(nobody());
        // A result is shown only while the search tab is open. Ask then fetches the companies and
        // who of them is possible.
        if (curTab == "Direct") Ask(ids, [this](const Answer& found) { ShowTeams(TeamSchema::ServerBulkDatas::TeamsOf(found)); });
    }, nobody);
}

// ---- heroes ----

/// Where a company may bring several, the next one stands beside the one before. Empty: he comes in a company of his own.
String UIArenaInvitePopup::OwnWithRoom() const {
    String found = Empty;
    // The first own company with room is taken, but the target wins if it has room as well. With
    // room in A and B and B as the target, A is found first and then replaced by B; if B is full,
    // A stays.
    for (const auto& entry : _gameInfo->entries)
        if (Global::IsMyHeroBotTeamId(entry->id) && RoomRights::HasRoomFor(*_gameInfo, Rule(), *entry) &&
            (found.empty() || entry->id == _targetTeamId))
            found = entry->id;
    return found;
}
void UIArenaInvitePopup::ShowOwnHeroes() {
    if (!Rule().canUseMyHeroBot) return Lock(Words("27"));
    // The popup was opened for somebody else's company, which can't take the player's own heroes.
    if (!_targetTeamId.empty() && !Global::IsMyHeroBotTeamId(_targetTeamId)) return Lock(Words("42"));
    // With an empty id from OwnWithRoom the company gets a new one and will need a free place.
    const Ptr<TeamSchema> company = RoomBots::OwnCompany(*_gameInfo, OwnWithRoom());
    // The local server has to know this company before a hero of it is chosen, or Bring ends with
    // NoActor.
    if (IsSolo()) Arena::Virtual::Server::Instance().SetUserBotList({company});
    ShowHeroes({company});
}

void UIArenaInvitePopup::ShowHired() {
    if (!Rule().canUseUserBot) return Lock(Words("27"));
    if (Global::IsMyHeroBotTeamId(_targetTeamId)) return Lock(Words("43"));
    List<int32_t> races = Empty;
    // With a squad constraint the server is told which hero races the rule admits, without dummies
    // and banned ones. Without one the list goes out empty.
    if (Rule().HasSquadConstraint())
        for (const auto& [type, race] : ActorRows().raceDataMap)
            if (race->IsHero() && !race->HasTag(int32_t(RaceTag::Dummy)) && !ArenaExtensions::IsBannedRace(Rule(), *race))
                races.push_back(type);
    const auto show = [this](const List<Ptr<TeamSchema>>& teams) {
        // Done for cached companies, too: the tab of own heroes sets the same list on the local
        // server, and may have been opened in between.
        if (IsSolo()) Arena::Virtual::Server::Instance().SetUserBotList(teams);
        if (teams.empty()) Lock(Words("8"));
        else ShowHeroes(teams);
    };
    auto& cache = Cache().ArenaUserBotTeamsCache;
    if (!cache.ShouldSync(Now())) return show(cache.Datas());
    AskServer<GameRequest::GetArenaUserBots>({races, _targetTeamId}, [self = Ref<UIArenaInvitePopup>(this), show](const auto& answer) {
        if (!self) return;
        const auto teams = TeamSchema::ServerBulkDatas::TeamsOf(answer);
        // Kept before the tab is compared, so an answer that comes too late for this view still
        // serves the next one.
        Cache().ArenaUserBotTeamsCache.SetDatas(teams, Now());
        if (self->curTab == "UserBot") show(teams);
    });
}

void UIArenaInvitePopup::ShowHeroes(const List<Ptr<TeamSchema>>& teams) {
    struct Row {
        Ptr<UIArenaInviteUserBotListElemSource> source;
        bool isFriend;
        int32_t power;
    };
    std::vector<Row> rows;
    for (const auto& team : teams)
        for (const auto& hero : team->actors) {
            // Heroes who are in the room already get no row when the list is built.
            if (ArenaExtensions::IsInEntry(_gameInfo.get(), hero->_id)) continue;
            rows.push_back({std::make_shared<UIArenaInviteUserBotListElemSource>(UIArenaInviteUserBotListElemSource{_gameInfo, team, hero}),
                            Team().FindFriend(team->_id) != nullptr, HeroPower::Of(*hero)});
            if (Rule().maxSubActorNum == 0 && Global::IsMyHeroBotTeamId(team->_id)) break;  // each company has one place
        }
    if (rows.empty() || !listHeroes) return Lock(Localizer::LT(curTab == "MyHeroBot" ? "ui.room.allhere" : "ui.room.allhiredhere"));
    // Friends' heroes come before all others, each group by falling power: a friend's hero of 900
    // stands above a stranger's of 5,000.
    Sort(rows, [](const Row& a, const Row& b) { return a.isFriend != b.isFriend ? a.isFriend : a.power > b.power; });
    List<Ptr<UIArenaInviteUserBotListElemSource>> sources = Empty;
    for (const Row& row : rows) sources.push_back(row.source);
    Switch(switcherIsOpen, true);
    listHeroes->postProcessor = [this](UIArenaInviteUserBotListElem& row) {
        const bool isWelcome = WhyNot(*row.Source()).empty(), canPay = CanPay(*row.Source());
        Switch(row.switcherIsWelcome, isWelcome);
        // The button needs both answers, but they are shown apart: a hero who is welcome and too
        // dear keeps his welcome mark and has a red price.
        Switch(row.switcherByIsBtnOn, isWelcome && canPay);
        row.ShowPrice(canPay);
        const ActorSchema& hero = *row.Source()->actorSchema;
        Switch(row.switcherComesAlong, ArenaExtensions::IsInEntry(_gameInfo.get(), hero._id));
        Switch(row.switcherHasDouble, ArenaExtensions::IsSameHeroSelected(_gameInfo.get(), int32_t(TeamFlagType::Red), hero.race));
    };
    listHeroes->SetSourceList(sources).Renew();
}

String UIArenaInvitePopup::WhyNot(const UIArenaInviteUserBotListElemSource& row) const {
    const ActorSchema& hero = *row.actorSchema;
    const int32_t most = Rule().maxSubActorNum;
    const Arena_GameEntryInfo* entry = ArenaExtensions::FindEntry(_gameInfo.get(), row.teamSchema->_id);
    if (ArenaExtensions::IsInEntry(_gameInfo.get(), hero._id)) return Words("30");
    // A company that isn't here yet needs a free place. So does the creator's when `most` is
    // negative: then his further heroes are limited by the free places and not by a number.
    if (!entry || (most < 0 && _gameInfo->creatorId == entry->id)) {
        if (GetRemainedEntryNum() < 1) return Words(entry ? "41" : "21");
    } else if (most < 1) {
        return Words(entry->isBot ? "19" : "20");
    } else if (ArenaExtensions::GetActorCount(*entry) > most) {
        return Words("29");
    }
    if (ArenaExtensions::IsSameHeroSelected(_gameInfo.get(), int32_t(TeamFlagType::Red), hero.race)) return Words("31");
    if (HeroPower::Of(hero) < _gameInfo->reqBattlePower)
        return ArenaDescTool::BuildErrorMsg(Arena::ResultCode::LessThanRequiredBattlePower);
    // The waiting time below applies to hired heroes only.
    if (Global::IsMyHeroBotTeamId(row.teamSchema->_id)) return Empty;

    const TeamSaveData* save = Session::Instance().TeamSaveData();
    // What is left of the delay since he was last used: with a delay of 1000 and 400 gone by, 600
    // remain. Zero or less means he may come.
    const int64_t rests = ArenaRows().userBotReuseDelay - (Now() - (save ? save->GetArenaUserBotUsedTime(hero._id) : 0));
    return rests > 0 ? Localizer::LTFormat("code.uiarenainvitepopup.25", TimeFormatter::GetSpecifiedTimeString(rests, 2)) : String(Empty);
}
/// All who are hired are paid when the battle begins.
bool UIArenaInvitePopup::CanPay(const UIArenaInviteUserBotListElemSource& row) const {
    const int32_t price = row.Price();
    // Those hired already count in. With 500 gold and 300 promised, a price of 200 is still
    // possible and 201 isn't. A hero without a price passes even if the gold no longer covers the
    // others. The sum is made in 64 bits so that it can't overflow.
    return price == 0 || Team().gold >= int64_t(ArenaExtensions::GetTotalUserBotGoldCost(_gameInfo.get())) + price;
}

void UIArenaInvitePopup::OnSelectedHero(UIArenaInviteUserBotListElem& selected) {
    // A copy, because the row may be gone or show another hero by the time the answer comes.
    const UIArenaInviteUserBotListElemSource row = *selected.Source();
    if (const String why = WhyNot(row); !why.empty()) return UIAlert::Show(why);
    if (!CanPay(row)) return UIAlert::Refuse("Error_NotEnoughGold");
    const auto refuse = [](const String& why) { UIAlert::Show(Format("{0}\n{1}", Words("10"), why)); };
    RoomBots::Bring(*_gameInfo, row.teamSchema->_id, row.actorSchema->_id,
                    [self = Ref<UIArenaInvitePopup>(this), row, refuse](Arena::ResultCode result) {
        // Ends without a word about this hero and without marking him.
        if (result == Arena::ResultCode::CantConnect) return;
        if (result != Arena::ResultCode::Ok) return refuse(ArenaDescTool::BuildErrorMsg(result));
        UIAlert::Show(Words("13"), false);
        // The success is told even if the popup has been closed; only the list needs it.
        if (self) self->Added(row);
    });
}

/// A hired company that may field more is asked for the next one at once.
void UIArenaInvitePopup::Added(const UIArenaInviteUserBotListElemSource& row) {
    Refresh();
    if (Global::IsMyHeroBotTeamId(row.teamSchema->_id)) {
        const ByItself happens;  // the next one is looked for where this one was
        // Builds the list anew, now without this hero. OwnWithRoom may find the same company
        // again, so the next hero joins him there while it has room.
        if (curTab == "MyHeroBot") ShowOwnHeroes();
        return;
    }
    const Arena_GameEntryInfo* entry = ArenaExtensions::FindEntry(_gameInfo.get(), row.teamSchema->_id);
    // The first hero isn't among the subActorInfos. With maxSubActorNum 2 the question comes while
    // there are none or one, and no longer at two.
    if (Rule().maxSubActorNum < 1 || !entry || int32_t(entry->subActorInfos.size()) >= Rule().maxSubActorNum) return;
    UIMessagePopup::Show(Empty, Words("28"), Empty, UIMessagePopup::OwnNo,
                         [self = Ref<UIArenaInvitePopup>(this), id = row.teamSchema->_id](UIPopupResult result) {
        // The popup can still exist while it is closing, so a valid reference alone isn't enough.
        if (result != UIPopupResult::Yes || !self || self->IsDying()) return;
        // Taken before Close, after which the popup's members shouldn't be relied on. The new
        // popup has the company as its target and opens with the hired heroes; Show clears the
        // caches, so they are fetched for this company.
        const Ptr<Arena_GameInfo> game = self->_gameInfo;
        self->Close();
        Show(game, id);
    });
}

}  // namespace game
