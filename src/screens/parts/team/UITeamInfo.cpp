/*
 * Shows a team with its labels, portraits, medals, guild and experience bars. OnRefresh hands the
 * layout two callbacks, one that supplies the value for a label and one that answers a condition,
 * and then fills pictures, bars and nested widgets itself. Company, Cooking, Alchemy and Hunting
 * bring their kinds of experience into the common form Growth, from which labels, conditions and
 * bars are served alike. UITeamInfoAuto compares the signed-in team with a stored snapshot at each
 * update and refreshes only when one of the compared values differs.
 */
#include "screens/parts/team/UITeamInfo.h"

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/ExpRecords.h"
#include "data/Global.h"
#include "data/GuildRecords.h"
#include "data/MedalUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "screens/parts/team/TeamWidgets.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"

namespace game {

MEMBERS(UITeamInfo, squadIdx, texLeaderPortrait, texRepActorPortrait, sprRepActorMedal, barExp, barHunterExp, barAlcExp, barCookExp,
        levelOffset, countryInfo, listMedal, guildInfo, labelFormatters, switchers)
MAY_LACK(UITeamInfo)
MEMBERS(UITeamInfoAuto, setSessionTeamInfoOnStart)

namespace {

/// Experience within a level. Full at the last one, where the number goes on counting against that level's own need.
struct Growth {
    // When rules are missing, lastLevel stays 0. Level 0 isn't below it, so such a Growth counts
    // as being at its maximum and its bar is full.
    int32_t level = 0, exp = 0, needed = 0, lastLevel = 0;
    // A need of 0 gives 0 instead of a division by zero. The result has no upper limit: 300 of 200
    // is 1.5.
    float Rate() const { return needed > 0 ? float(exp) / float(needed) : 0; }
    bool IsMax() const { return level >= lastLevel; }
    // Cut off, not rounded: 199 of 200 gives 99%.
    String Percent() const { return Format("{0}%", int32_t(Rate() * 100)); }
    void Show(const Ref<UIProgressBar>& bar) const {
        // At the last level the bar is simply full, whatever the percentage says.
        if (bar) bar->Set(IsMax() ? 1 : Rate());
    }
};

// A table that isn't set gives 0, which Rate reads as no progress.
int32_t Needed(const Ptr<ExpTableData>& table, int32_t level) { return table ? table->CalcMaxExp(level) : 0; }

// The level comes from the caller, because the widget may show one shifted by levelOffset. The
// experience remains the team's own.
Growth Company(const TeamSchema& team, int32_t level) {
    const TeamBalanceData* rules = BalanceManager::GetTeamBalanceData();
    return rules ? Growth{level, team.exp, rules->CalcMaxExp(level), rules->maxLevel} : Growth{level, team.exp};
}
Growth Cooking(const TeamSchema& team) {
    const TeamBalanceData* rules = BalanceManager::GetTeamBalanceData();
    return rules ? Growth{team.cookLevel, team.cookExp, Needed(rules->cookExpTableData, team.cookLevel), rules->maxCookLevel} : Growth();
}
Growth Alchemy(const TeamSchema& team) {
    const TeamBalanceData* rules = BalanceManager::GetTeamBalanceData();
    return rules ? Growth{team.alcLevel, team.alcExp, Needed(rules->alcExpTableData, team.alcLevel), rules->maxAlcLevel} : Growth();
}
Growth Hunting(const TeamSchema& team) {
    const ArenaBalanceData* rules = BalanceManager::GetArenaBalanceData();
    const Ptr<RaidSchema>& raid = team.raid;
    // A team without a raid record gets an empty Growth, so its hunter level reads 0.
    return rules && raid ? Growth{raid->hunterLv, raid->hunterExp, rules->CalcMaxHunterExp(raid->hunterLv), rules->maxHunterLv} : Growth();
}

// An id can say "no guild" in two ways, empty or NilId. True doesn't mean that team.guild is
// there, so callers test the pointer as well.
bool IsInGuild(const TeamSchema& team) { return !team.guildId.empty() && team.guildId != NilId; }

}  // namespace

String UITeamInfo::BuildPartableName(const TeamSchema& team) {
    // The zero-width space: it can't be seen, but a line may be broken at it.
    constexpr uint32_t MayGoOn = 0x200B;
    const std::string_view name = team.name.View();
    // A name with a space can be broken there already and gets no further places.
    if (name.find(' ') != name.npos) return EscapeMarkup(name);
    std::string parted;
    // NextCharacter moves `at` past a whole character, so the bytes of one character stay
    // together. "abc" gets a break after a and after b, none at either end.
    for (size_t at = 0; at < name.size();) {
        if (at > 0) AppendCharacter(parted, MayGoOn);
        AppendCharacter(parted, NextCharacter(name, at));
    }
    // Escaping comes last; otherwise a break could land inside an escape sequence and spoil it.
    return EscapeMarkup(parted);
}
String UITeamInfo::BuildLastActiveTime(const TeamSchema& team) {
    if (team._id == Team()._id) return Localizer::LT("code.uiteaminfo.2");  // who reads it is here
    // Five minutes in milliseconds, 300000. Exactly that long ago already gets the text with the
    // time.
    constexpr int64_t JustNow = 5 * 60'000;
    // metTime may be unset. The later of the two moments counts: active 20 minutes ago but met 2
    // minutes ago makes 2 minutes, which is under the limit.
    const int64_t met = metTime ? metTime(team._id) : 0, since = TimeUtil::GetCurrentServerTick() - std::max(team.lastActiveTime, met);
    return since < JustNow ? Localizer::LT("code.uiteaminfo.2")
                           : Localizer::LTFormat("ui.team.lastseen", TimeFormatter::GetSpecifiedTimeString(since, 1));
}
// The offset shifts more than the label: the needed experience, the greatest energy and the test
// for the last level all start from this level.
int32_t UITeamInfo::AdjustedLevel() const { return Source() ? Source()->level + levelOffset : 0; }

FormatValue UITeamInfo::LabelFormatterValueProvider(LabelFormatterValueType value) const {
    using Value = LabelFormatterValueType;
    // Needs a source. OnRefresh returns before handing this to the layout when there is none.
    const TeamSchema& team = *Source();
    switch (value) {
        case Value::Name:
            // Escaped so that characters with a meaning in markup are shown as they are.
            return EscapeMarkup(team.name.View());
        case Value::PartableName:
            return BuildPartableName(team);
        case Value::Level:
            return AdjustedLevel();
        case Value::Desc:
            return EscapeMarkup(TeamDescTool::GetLocalizedDesc(team.desc).View());
        case Value::NameNumber:
            return Format("#{0}", team.nameNo);
        case Value::CurExp:
            return team.exp;
        case Value::MaxExp:
            return Company(team, AdjustedLevel()).needed;
        case Value::ExpRate:
            return Company(team, AdjustedLevel()).Percent();
        case Value::CurEnergy:
            return team.energy;
        case Value::MaxEnergy: {
            const TeamBalanceData* rules = BalanceManager::GetTeamBalanceData();
            return rules ? rules->CalcMaxEnergy(AdjustedLevel()) : 0;
        }
        case Value::GuildName:
            // No guild gives a fixed text, while a guild whose record isn't there gives an empty
            // one. The two cases below keep to the same order of tests.
            if (!IsInGuild(team)) return Localizer::LT("code.uiteaminfo.1");
            return team.guild ? EscapeMarkup(team.guild->name.View()) : std::string();
        case Value::GuildMemberPosition:
            if (!IsInGuild(team)) return Localizer::LT("code.uiteaminfo.1");
            return team.guild ? GuildDescTool::BuildGuildMemberPositionName(GuildApi::GetPosition(team.guild.get(), team._id.View()))
                              : String();
        case Value::GuildMemberAuthority:
            if (!IsInGuild(team)) return Localizer::LT("code.uiteaminfo.1");
            return team.guild ? GuildDescTool::BuildGuildMemberPrivilegeClassName(
                                    int32_t(GuildApi::GetMemberPrivilegeClass(team.guild.get(), team._id.View())))
                              : String();
        case Value::LastActiveTime:
            return BuildLastActiveTime(team);
        case Value::HunterLv:
            return Hunting(team).level;
        case Value::CurHunterExp:
            return Hunting(team).exp;
        case Value::MaxHunterExp:
            return Hunting(team).needed;
        case Value::HunterExpRate:
            return Hunting(team).Percent();
        case Value::CookLv:
            // Level and experience are read from the team itself, so they are right even if the
            // rules are missing and Cooking returns zeros. Alchemy below is handled the same way.
            return team.cookLevel;
        case Value::CurCookExp:
            return team.cookExp;
        case Value::MaxCookExp:
            return Cooking(team).needed;
        case Value::CookExpRate:
            return Cooking(team).Percent();
        case Value::AlcLv:
            return team.alcLevel;
        case Value::CurAlcExp:
            return team.alcExp;
        case Value::MaxAlcExp:
            return Alchemy(team).needed;
        case Value::AlcExpRate:
            return Alchemy(team).Percent();
        case Value::Gold:
            return GameResourceDescTool::Point(team.gold);
        case Value::Crystal:
            return GameResourceDescTool::Point(team.crystal);
        // As there is no default, a compiler can point out a value without a case. None ends in
        // the empty result.
        case Value::None:
            break;
    }
    return {};
}

bool UITeamInfo::LabelFormatterConditionChecker(LabelFormatterConditionType condition) const {
    using Condition = LabelFormatterConditionType;
    const TeamSchema& team = *Source();
    switch (condition) {
        case Condition::Always:
            return true;
        case Condition::IsMaxTeamLevel:
            // Judged by the shifted level: with an offset of 1, level 59 of 60 already counts as
            // the last.
            return Company(team, AdjustedLevel()).IsMax();
        case Condition::IsNotMaxTeamLevel:
            return !Company(team, AdjustedLevel()).IsMax();
        case Condition::IsMaxCookLevel:
            return Cooking(team).IsMax();
        case Condition::IsNotMaxCookLevel:
            return !Cooking(team).IsMax();
        case Condition::IsMaxAlcLevel:
            return Alchemy(team).IsMax();
        case Condition::IsNotMaxAlcLevel:
            return !Alchemy(team).IsMax();
        case Condition::IsMaxHunterLevel:
            return Hunting(team).IsMax();
        case Condition::IsNotMaxHunterLevel:
            return !Hunting(team).IsMax();
        case Condition::IsInGuild:
            return IsInGuild(team);
        case Condition::IsNotInGuild:
            return !IsInGuild(team);
    }
    // Reached only by a number that no case names; such a condition doesn't hold.
    return false;
}

void UITeamInfo::ShowPortrait(const Ref<UITexture>& picture, const String& actorId) const {
    // Without a picture nothing is looked up, and without a hero the picture keeps what it shows.
    const Ptr<ActorSchema> hero = picture ? Source()->FindActor(actorId) : nullptr;
    if (hero) picture->SetPicture(PortraitTable::Instance().GetTexture(hero->race, hero->costume));
}

void UITeamInfo::ShowRepActorMedal() const {
    if (!sprRepActorMedal) return;
    const Ptr<ActorSchema> hero = Source()->FindActor(Source()->repActorId);
    // The medal's number is put together from the category and the hero's race, so the search
    // below finds the ranking medal of this very hero.
    const int32_t type = hero ? MedalUtil::Make(int32_t(MedalCategoryType::ActorRank), hero->race, 0) : 0;
    const Ptr<MedalSchema> medal = hero && !Source()->medals.IsNull() ? FindRecord(Source()->medals, &MedalSchema::type, type) : nullptr;
    // Measured by the server's time. At the tick of `expires` itself the medal no longer counts.
    const bool isWon = medal && TimeUtil::GetCurrentServerTick() < medal->expires;
    sprRepActorMedal->Object().SetActive(isWon);
    if (isWon) sprRepActorMedal->SetSprite(MedalIconTable::Instance().GetSpriteNameByActorRank(medal->rank));
}

void UITeamInfo::OnRefresh() {
    if (!Source()) return;
    const TeamSchema& team = *Source();
    const auto holds = [this](LabelFormatterConditionType condition) { return LabelFormatterConditionChecker(condition); };
    AnswerLayout([this](LabelFormatterValueType value) { return LabelFormatterValueProvider(value); }, holds);
    // This portrait is of whoever leads the squad squadIdx; the next one goes by repActorId and
    // depends on no squad.
    ShowPortrait(texLeaderPortrait, team.FindControlActorId(squadIdx));
    ShowPortrait(texRepActorPortrait, team.repActorId);
    ShowRepActorMedal();
    Company(team, AdjustedLevel()).Show(barExp);
    Hunting(team).Show(barHunterExp);
    Alchemy(team).Show(barAlcExp);
    Cooking(team).Show(barCookExp);
    if (countryInfo) countryInfo->SetSource(TeamRows().GetCountryDataByCode(team.country));
    if (guildInfo) {
        // Without a guild record the whole part is hidden, and its source isn't touched.
        guildInfo->Object().SetActive(team.guild != nullptr);
        if (team.guild) guildInfo->SetSource(team.guild);
    }
    // Everything below serves the medal list alone. A part added after this line would stay
    // unfilled in layouts without that list.
    if (!listMedal) return;
    List<int32_t> medals =
        MedalRows().GetAvailableMedals(TimeUtil::GetCurrentServerTick(), team.medals, {int32_t(MedalCategoryType::ActorRank)});
    MedalUtil::Sort(medals);
    listMedal->SetSourceList(medals).Renew();
}

// Returns views into the live team, so looking at each update copies no strings. They mustn't be
// kept beyond the update.
UITeamInfoAuto::Seen<std::string_view> UITeamInfoAuto::Now() {
    const TeamSchema& team = Team();
    const auto squad = team.GetSquad(SquadSchema::MainSquadIdx);
    // Squad, leader and hero may each be missing; the leader then reads as empty or the costume as
    // 0, and that is compared like any other value.
    const auto leader = squad ? squad->GetControlActor() : nullptr;
    const auto face = leader ? team.FindActor(leader->actorId) : nullptr;
    return {team.name.View(),
            team.nameNo.View(),
            leader ? leader->actorId.View() : std::string_view(),
            team.repActorId.View(),
            team.guild ? team.guild->name.View() : std::string_view(),
            team.level,
            team.exp,
            face ? face->costume : 0};
}

void UITeamInfoAuto::OnStart() {
    // If the switch is off, the source is whatever was set from elsewhere. OnUpdate watches the
    // signed-in team in both cases.
    if (setSessionTeamInfoOnStart) SetSource(Session::Instance().TeamPtr());
}

void UITeamInfoAuto::OnUpdate() {
    const Seen<std::string_view> now = Now();
    // A field added to Seen has to be added to this comparison, to Now and to the assignment
    // below, which both go by position.
    if (now.level == seen.level && now.exp == seen.exp && now.costume == seen.costume && now.name == seen.name.View() &&
        now.nameNo == seen.nameNo.View() && now.leader == seen.leader.View() && now.representative == seen.representative.View() &&
        now.guild == seen.guild.View())
        return;
    // Only after a change are the strings copied, so the snapshot doesn't depend on the team's own
    // strings staying as they are.
    seen = {now.name, now.nameNo, now.leader, now.representative, now.guild, now.level, now.exp, now.costume};
    Refresh();
}

}  // namespace game
