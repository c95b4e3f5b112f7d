/*
 * Turns open rooms and invitations into rows that can be read, filtered, sorted and joined. Both
 * become a UIArenaGameListSource, which pairs the room with its boss. A row takes its switches,
 * pictures and rewards from that source on refresh and writes its texts again each second, because
 * the waiting time goes on. Join repeats the check behind the row's switch and then answers a
 * challenge, accepts an invitation or goes straight to the room. The filter context works on the
 * sources alone and knows nothing of the rows.
 */
#include "screens/yard/UIArenaGameList.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRewardSorter.h"
#include "account/modes/ArenaRule.h"
#include "account/modes/WorldBossRules.h"
#include "account/team/Session.h"
#include "arena/chat/Chat.h"
#include "arena/net/NetworkService.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UISprite.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/duel/DuelRoomView.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/raid/ArenaUtil.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIArenaGameListElem, switcherByCateogry, switcherByIsPrivate, switcherByCanJoin, switcherByIsGuildMember, listRewards, texMonster,
        texHero, labelFormatters, switchers)
METHODS(UIArenaGameListElem, Join)
MEMBERS(UIArenaGameList)

// ---- a room ----

/// A whole rule is much to work out for a name: rooms tell their boss, or their row does.
static int32_t BossOf(int32_t type, int32_t randBoss) {
    if (randBoss > 0) return randBoss;
    // Only world boss rooms have a table row to fall back on. Any other room without randBoss, and
    // any lookup that fails, ends with 0.
    const WorldBossData* season = GameType::IsWorldBoss(type) ? ArenaRows().FindWorldBossData(GameType::GetSubType(type)) : nullptr;
    const WorldBossDifficultyData* row = season ? season->GetDifficultyData(GameType::GetDifficulty(type)) : nullptr;
    return row ? ArenaDescTool::GetBossRaceType(*row) : 0;
}
Ptr<UIArenaGameListSource> UIArenaGameListSource::Create(const ArenaNet::OpenRoom& room) {
    return std::make_shared<UIArenaGameListSource>(UIArenaGameListSource{room, BossOf(room.type, room.randBoss)});
}
Ptr<UIArenaGameListSource> UIArenaGameListSource::Create(const Arena_GameInfo& from) {
    // Copied field by field: whatever isn't named here, such as creatorCostume, keeps its default,
    // so a new field that rows need has to be added here as well.
    ArenaNet::OpenRoom room{};
    room.id = from.id;
    room.sourceId = from.sourceId;
    room.type = from.type;
    room.randSeed = from.randSeed;
    room.randBoss = from.randBoss;
    room.ip = from.arenaServerIp;
    room.port = from.arenaServerPort;
    room.creatorId = from.creatorId;
    room.creatorName = from.creatorName;
    room.creatorGuildName = from.creatorGuildName;
    room.creatorRaceType = from.creatorRaceType;
    room.creatorLevel = from.creatorLevel;
    room.creatorGuildMark = from.creatorGuildMark;
    room.reqBattlePower = from.reqBattlePower;
    room.createdTime = from.createdTime;
    room.lobbyServerName = from.lobbyServerName;
    room.plazaId = from.plazaId;
    const auto source = Create(room);
    // Set afterwards, because the shared Create leaves both flags false.
    source->isInvitation = true;
    return source;
}

List<Ptr<RewardGenData>> UIArenaGameListSource::Rewards() const {
    const int32_t sub = GameType::GetSubType(room.type), difficulty = GameType::GetDifficulty(room.type);
    if (GameType::IsRaid(room.type)) {
        if (isHelper) return Empty;  // what lies there is his friends'
        const RaidCardData* card = ArenaRows().FindRaidCardData(sub);
        const RaidCardDegreeData* degree = card ? card->GetDegreeData(difficulty) : nullptr;
        return degree ? ArenaUtil::GetVisibleRewards(*degree) : List<Ptr<RewardGenData>>(Empty);
    }
    // For a world boss the helper's part is decided by the rules, which get the flag. Duels,
    // dominion rooms and unknown seasons have no rewards to show.
    const WorldBossData* season = GameType::IsWorldBoss(room.type) ? ArenaRows().FindWorldBossData(sub) : nullptr;
    return season ? WorldBossRules::GetRewardGens(*season, difficulty, isHelper) : List<Ptr<RewardGenData>>(Empty);
}

// ---- its row ----

String UIArenaGameListElem::Name() const {
    const int32_t type = Source()->room.type;
    switch (GameType::GetCategory(type)) {
        case GameCategoryType::Dominion:
            return Localizer::LT("code.uiarenagamelistelem.5");
        case GameCategoryType::Duel:
            return Localizer::LT("code.uiarenagamelistelem.4");
        default:
            // Raids and world bosses go by the name of their boss, which Create has worked out
            // once.
            return ActorDescTool::GetActorName(Source()->boss);
    }
}
String UIArenaGameListElem::DifficultyName() const {
    const int32_t type = Source()->room.type, difficulty = GameType::GetDifficulty(type);
    switch (GameType::GetCategory(type)) {
        case GameCategoryType::Raid:
            return Localizer::LTFormat("code.uiarenagamelistelem.12", difficulty);
        case GameCategoryType::Duel:
            return Localizer::LT("code.uiarenagamelistelem.13");
        case GameCategoryType::WorldBoss:
            return ArenaDescTool::GetWorldBossDifficultyName(GameType::GetSubType(type), difficulty);
        default:
            return Empty;
    }
}
bool UIArenaGameListElem::CanJoin() const {
    const int32_t type = Source()->room.type;
    // Called with false here, since this runs at each refresh; Join calls it again with true once
    // he has pressed the button and been turned down.
    if (GameType::IsWorldBoss(type)) return WorldBossUtil::PreCheckStartWorldBoss(GameType::GetSubType(type), Source()->isHelper, false);
    // What is neither world boss nor raid, a duel for instance, can be joined as far as this check
    // goes.
    return !GameType::IsRaid(type) || ArenaUtil::MayJoinRaid(type, Source()->isHelper);
}

void UIArenaGameListElem::OnRefresh() {
    const Value row = Source();
    if (!row) return;
    const ArenaNet::OpenRoom& room = row->room;
    Switch(switcherByCateogry, ArenaUtil::KindOf(room.type));
    Switch(switcherByIsPrivate, row->isInvitation);
    // Whoever has been there before is let in all the same: he may ask.
    Switch(switcherByCanJoin, CanJoin() && HeroPower::OfBest(1) >= room.reqBattlePower);
    Switch(switcherByIsGuildMember, !room.creatorGuildName.empty());
    const auto show = [](const Ref<UITexture>& picture, bool isSeen, int32_t race, int32_t costume) {
        if (!picture) return;
        picture->Object().SetActive(isSeen);
        // Looked up only for the picture that is seen, as the other may have no race at all: a
        // duel's boss can be 0.
        if (isSeen) picture->SetPicture(PortraitTable::Instance().GetTexture(race, costume));
    };
    // The two conditions are opposites, so a row shows either the boss or the host, never both.
    show(texMonster, GameType::IsPvE(room.type), row->boss, 0);
    show(texHero, !GameType::IsPvE(room.type), room.creatorRaceType, room.creatorCostume);
    if (listRewards) {
        constexpr size_t Room = 2;  // for so many stand beside the door
        // Sorted before it is cut, or the row would show whichever two happen to come first.
        List<Ptr<RewardGenData>> rewards = ArenaRewardSorter::DearestFirst(row->Rewards());
        // The minimum keeps a single reward single; resizing it to 2 would add an empty entry.
        rewards.resize(std::min(rewards.size(), Room));
        listRewards->SetSourceList(rewards).Renew();
    }
    // Written at once, or a row given a new room would keep the old texts until the next second.
    Write();
}
void UIArenaGameListElem::OnUpdate() {
    const int64_t now = Now() / 1000;
    // The clock counts in milliseconds, so 61999 gives 61 and 62000 gives 62, and only that step
    // writes. The second is stored even without a source, which does no harm because OnRefresh
    // writes when one arrives.
    if (std::exchange(second, now) != now && Source()) Write();
}

void UIArenaGameListElem::Write() {
    const ArenaNet::OpenRoom& room = Source()->room;
    const auto valueOf = [&](LabelFormatterValueType value) -> FormatValue {
        using enum LabelFormatterValueType;
        switch (value) {
            case Name:
                return this->Name();
            case CreatorName: {
                // Players choose these names, so markup in them has to be shown as plain text and
                // not obeyed.
                const String name(EscapeMarkup(room.creatorName.View()));
                return GameType::IsRaid(room.type) ? name : Localizer::LTFormat("code.uiarenagamelistelem.6", room.creatorLevel, name);
            }
            case ReqGold:
                return Localizer::LT("code.uiarenagamelistelem.7");  // nobody pays to enter
            case CreatedTime:
                // At least one second, since a room just opened, or one stamped by a clock that
                // runs ahead, would give zero or less.
                return TimeFormatter::GetSpecifiedTimeString(std::max<int64_t>(1000, Now() - room.createdTime), 1);
            case RequiredBattlePower:
                // Zero means that any strength will do, which is told in words.
                return room.reqBattlePower > 0 ? Format("{0:N0}", room.reqBattlePower) : Localizer::LT("code.uiarenagamelistelem.8");
            case JoinName:
                return Localizer::LT(GameType::IsDuel(room.type) ? "code.uiarenagamelistelem.10" : "code.uiarenagamelistelem.11");
            case GuildName:
                return String(EscapeMarkup(room.creatorGuildName.View()));
            case Difficulty:
                return DifficultyName();
            case MaxEntry: {
                // The limit follows from type, boss and seed together; without a rule it reads 0.
                const auto rule = ArenaRows().GetRule(room.type, room.randBoss, room.randSeed);
                return rule ? rule->maxEntryNum : 0;
            }
            default:
                return String();
        }
    };
    // The layout knows a single condition, Always, so every question about conditions gets a yes.
    AnswerLayout(valueOf, [](LabelFormatterConditionType) { return true; });
}

/// Whoever has challenged the player hears either way. A question that was closed unanswered stands.
static void AnswerChallenge(const String& challenger, const String& roomId) {
    // The callbacks keep copies of both ids and not the row, which may have been given another
    // room by the time he answers. The last one tells whether the invitation still exists.
    UIDuelAnswerPopup::Show(challenger, [challenger, roomId](UIPopupResult result) {
        const bool accepts = result == UIPopupResult::Yes;
        if (!accepts && result != UIPopupResult::No) return;
        SDK::Chat::SendDirectMessage(ChatDirectMessage::MakeJson(ChatDirectMessage::MessageType::DuelInvitationAnswer, accepts),
                                     {challenger});
        if (accepts) ArenaManager::Instance().AcceptInvitation(roomId, false);
        else ArenaManager::Instance().RejectInvitation(roomId);
    }, [roomId] { return ArenaManager::Instance().FindInvitation(roomId.View()) != nullptr; });
}

void UIArenaGameListElem::Join() {
    const Value row = Source();
    if (!row) return;
    // Asked afresh, since things may have changed since the row was drawn.
    if (!CanJoin()) {
        // Only raids and world bosses can fail CanJoin, so the other branch is always a world
        // boss. The check's own answer is dropped: nobody joins from here, even if it should pass
        // this time.
        if (GameType::IsRaid(row->room.type)) ArenaUtil::PreCheckJoinRaid(row->room.type, row->isHelper, [](bool) {});
        else WorldBossUtil::PreCheckStartWorldBoss(GameType::GetSubType(row->room.type), row->isHelper, true);
        return;
    }
    // From home he may ask all the same. Whoever waits in a room would lose his place there by asking.
    const bool waits = NetworkServiceManager::Find<NS_Arena>() != nullptr;
    if (waits && HeroPower::OfBest(1) < row->room.reqBattlePower) return UIAlert::Refuse("ui.room.tooweak");
    // Has to come before the general case for invitations, which would accept at once without
    // asking him or sending the challenger an answer.
    if (row->isInvitation && GameType::IsDuel(row->room.type)) return AnswerChallenge(row->room.creatorId, row->room.id);
    if (row->isInvitation) return ArenaManager::Instance().AcceptInvitation(row->room.id, row->isHelper);
    // What is left are open rooms from the list, which are joined directly by their address.
    ArenaManager::Join({row->room.type, row->room.id, row->room.ip, row->room.port, row->room.creatorId}, row->isHelper);
}

// ---- which, and in what order ----

List<Ptr<UIArenaGameListSource>> ArenaGameListFilterContext::Filter(const List<Ptr<UIArenaGameListSource>>& rooms) const {
    const NS_Lobby* yard = NetworkServiceManager::Find<NS_Lobby>();
    List<Ptr<UIArenaGameListSource>> kept = Empty;
    for (const auto& row : rooms) {
        const ArenaNet::OpenRoom& room = row->room;
        // Without a lobby a filter that has a channel keeps nothing, even when set to "All". The
        // comparison with the yard further down relies on this test.
        if (hasChannel && !yard) continue;
        if (rank != -1 && row->Rank() != rank) continue;
        if (subType != -1 && GameType::GetSubType(room.type) != subType) continue;
        // Both have to match, as the same channel number on another server is another channel.
        if (hasChannel && channel == "Current" && (room.lobbyServerName != yard->ServerName || room.plazaId != yard->ChannelId)) continue;
        kept.push_back(row);
    }
    return kept;
}

/// "Ascending" shows larger values first, as the arrow of the popup does. Equal ones stay the newest first.
void ArenaGameListFilterContext::Sort(List<Ptr<UIArenaGameListSource>>& rooms) const {
    const auto value = [this](const Ptr<UIArenaGameListSource>& row) {
        // An unknown sorter gives every row 0, which leaves the order as it came.
        return sorterType == "HunterLevel" ? row->room.creatorLevel : sorterType == "Rank" ? row->Rank() : 0;
    };
    // Has to be a stable sort for that: ranks 2, 5, 5 become 5, 5, 2 when ascending, with the two
    // fives in the order in which they came.
    std::stable_sort(rooms.begin(), rooms.end(),
                     [&](const auto& a, const auto& b) { return isAscending ? value(a) > value(b) : value(a) < value(b); });
}

}  // namespace game
