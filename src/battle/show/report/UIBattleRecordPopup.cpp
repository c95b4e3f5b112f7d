/*
 * Ranks the fighters of a battle by one deed at a time, such as damage dealt. Init copies the list
 * of stats, finds out which side is the player's and sets up the tabs. After that a tab only
 * changes the deed or the side and calls Refresh, which filters, sorts and rebuilds the display
 * from the full copy. The first after sorting fills the large picture; the others become
 * BattleRecordRow entries, which UIBattleRecordActorInfo draws as bars measured against the first
 * one's value.
 */
#include "battle/show/report/UIBattleRecordPopup.h"

#include <algorithm>
#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/league/FlagPvpBattle.h"
#include "battle/rules/stage/BattleStatUtil.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "data/ArenaGameRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UITab.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIBattleRecordActorInfo, texPortrait, sprTower, sprRank, labelName, labelValue, labelRank, barMono, switcherIsRival)
MEMBERS(UIBattleRecordActorList)
MEMBERS(UIBattleRecordPopup, statSorterTab, teamFilterTab, texBest, sprBestTower, labelBestName, labelBestValue, labelPlayTime,
        labelStageTitle, recordActorList)
METHODS(UIBattleRecordPopup, StatSorterMode, TeamFilterMode)

/// In live games others may bring the same hero: there it is their company that one knows.
static const Arena_GameEntryInfo* OtherOf(const BattleStat& stat) {
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    const Arena_GameEntryInfo* entry = arena ? arena->FindEntry(stat.teamId) : nullptr;
    // Null for the player's own team, and also when there is no arena service or no entry for the
    // team. NameOf then falls back to the hero's name.
    return entry && entry->teamName != Team().name ? entry : nullptr;
}
static String NameOf(const BattleStat& stat) {
    const Arena_GameEntryInfo* other = OtherOf(stat);
    // The team's name is escaped, so that markup characters in it are shown as text instead of
    // changing the label.
    return other ? String(EscapeMarkup(other->teamName.View())) : ActorDescTool::GetActorName(stat.race);
}
static bool IsOwn(const BattleStat& stat) { return stat.teamId == Team()._id; }
// OwnLook only speaks for the player's own heroes, so those of other teams are shown with costume
// 0.
static int32_t CostumeOf(const BattleStat& stat) { return IsOwn(stat) ? OwnLook::CostumeOf(stat.race) : 0; }

/// Towers have a sign, all others a picture.
template <class Pictures>
static void ShowWho(const BattleStat& stat, const Ref<UITexture>& picture, const Ref<UISprite>& tower) {
    const bool isTower = stat.towerType != 0;
    if (tower) {
        // Both parts are switched either way, since a row may have shown a tower before and a hero
        // now.
        tower->Object().SetActive(isTower);
        if (isTower) tower->SetSprite(TowerIconTable::Instance().GetSpriteName(stat.towerType));
    }
    if (!picture) return;
    picture->Object().SetActive(!isTower);
    if (!isTower) picture->SetPicture(Pictures::Instance().GetTexture(stat.race, CostumeOf(stat)));
}

void UIBattleRecordActorInfo::OnRefresh() {
    if (!Source()) return;
    const BattleRecordRow& row = *Source();
    ShowWho<PortraitTable>(*row.stat, texPortrait, sprTower);
    Write(labelName, NameOf(*row.stat));
    Write(labelValue, Format("{0:N0}", int64_t(row.value)));
    constexpr int Medals = 3;
    if (sprRank) {
        // Refresh gives its first row rank 2, because the winner is shown apart. In the list the
        // medals therefore go to ranks 2 and 3.
        sprRank->Object().SetActive(row.rank <= Medals);
        if (row.rank <= Medals) sprRank->SetSprite(Format("Battle_BattleReportRank_{0}", row.rank));
    }
    Write(labelRank, String(std::to_string(row.rank)));
    // When even the best has done nothing, the bar stays empty instead of dividing by zero.
    // Otherwise 50 against a best of 200 fills a quarter.
    if (barMono) barMono->Set(row.most > 0 ? row.value / row.most : 0);
    Switch(switcherIsRival, row.isRival);
}

float UIBattleRecordPopup::ValueOf(const BattleStat& stat, std::string_view deed) {
    return BattleStatUtil::GetBattleStatValue(stat, String(deed));
}

/// What was played; nothing for what only is a battle somewhere.
static String TitleOf(const BattleViewParam& battle) {
    static constexpr struct {
        GameModeType mode;
        const char* key;
    } Titles[] = {{GameModeType::Normal, "code.uibattlerecordinfo.13"},       {GameModeType::Escort, "code.uibattlerecordinfo.0"},
                  {GameModeType::Conquest, "code.uibattlerecordinfo.1"},      {GameModeType::Defense, "code.uibattlerecordinfo.2"},
                  {GameModeType::Solo, "code.uibattlerecordinfo.3"},          {GameModeType::Survival, "code.uibattlerecordinfo.4"},
                  {GameModeType::Reflect, "code.uibattlerecordinfo.14"},      {GameModeType::FlagPvpNormal, "code.uibattlerecordinfo.11"},
                  {GameModeType::FlagPvpGrand, "code.uibattlerecordpopup.1"}, {GameModeType::ManorDefense, "code.uibattlerecordpopup.3"},
                  {GameModeType::SurvivalPvp, "code.uibattlerecordpopup.4"},  {GameModeType::GuildWarOffense, "code.uibattlerecordpopup.6"},
                  {GameModeType::Dominion, "code.uibattlerecordinfo.12"},     {GameModeType::Duel, "code.uibattlerecordinfo.12"},
                  {GameModeType::Raid, "code.uibattlerecordpopup.5"},         {GameModeType::WorldBoss, "code.uibattlerecordinfo.10"}};
    // A normal battle only has a title when its feature names a world point. This has to come
    // before the table, which has an entry for Normal too.
    if (battle.modeType == GameModeType::Normal && (!battle.feature || battle.feature->WorldPointUid() == 0)) return Empty;
    // The purpose of a league battle is asked before its mode, so a tournament gets its own title
    // whatever the table says of the mode.
    const auto* league = battle.As<FlagPvpBattle>();
    if (league && league->purpose == FlagPvpBattle::Purpose::Tournament) return Localizer::LT("code.uibattlerecordpopup.2");
    for (const auto& title : Titles)
        if (title.mode == battle.modeType) return Localizer::LT(title.key);
    return Empty;
}

String UIBattleRecordPopup::TimeOf(float playTime) {
    const int seconds = int(std::ceil(playTime));
    return Format("{0}:{1:D2}", seconds / 60, seconds % 60);
}

void UIBattleRecordPopup::Show(const List<Ptr<BattleStat>>& stats, float playTime, const BattleViewParam* battle) {
    if (auto* popup = UIPopupBase::Show<UIBattleRecordPopup>("Ui/Popup/BattleRecordPopup")) popup->Init(stats, playTime, battle);
}

void UIBattleRecordPopup::Init(const List<Ptr<BattleStat>>& stats, float playTime, const BattleViewParam* battle) {
    if (labelStageTitle) labelStageTitle->SetText(battle ? TitleOf(*battle) : String(Empty));
    // A copy of the list, though not of the stats in it: filtering and sorting leave the caller's
    // order alone.
    records.assign(stats.begin(), stats.end());
    Write(labelPlayTime, TimeOf(playTime));
    // Set before the tab is initialised with it and before Refresh, which ranks by it.
    deed = "DamageDealt";
    const auto own = std::ranges::find_if(records, [](const auto& stat) { return IsOwn(*stat); });
    const bool isOurs = own != records.end();
    ownFlag = isOurs ? (*own)->teamFlag : int32_t(TeamFlagType::Red);  // a game between others: who stands on the left
    // The filter needs one of the player's own stats and at least one from another side. With only
    // his own heroes in the list, or none of them, the tab is hidden.
    const bool hasSides = isOurs && std::ranges::any_of(records, [this](const auto& stat) { return stat->teamFlag != ownFlag; });
    if (teamFilterTab) {
        teamFilterTab->Object().SetActive(hasSides);
        if (hasSides) teamFilterTab->Init("AllTeam");
    }
    if (statSorterTab) statSorterTab->Init(deed);
    Refresh();
}

void UIBattleRecordPopup::StatSorterMode(const String& mode) {
    deed = mode;
    Refresh();
}
void UIBattleRecordPopup::TeamFilterMode(const String& mode) {
    side = mode;
    Refresh();
}

void UIBattleRecordPopup::Refresh() {
    const auto isRival = [this](const BattleStat& stat) { return stat.teamFlag != ownFlag; };
    // Starts from all records each time, so that going from one side to the other brings back
    // those the last filter took out.
    std::vector<Ptr<BattleStat>> told = records;
    // "MyTeam" drops whoever is a rival, "EnemyTeam" whoever isn't. Any other value, an empty one
    // included, keeps both sides.
    if (side == "MyTeam" || side == "EnemyTeam")
        std::erase_if(told, [&](const auto& stat) { return isRival(*stat) == (side == "MyTeam"); });
    // The greatest comes first. What follows relies on this: the front is the best, its value is
    // the full length of a bar, and the index gives the rank.
    Sort(told, [this](const auto& a, const auto& b) { return ValueOf(*a, deed) > ValueOf(*b, deed); });
    const float most = told.empty() ? 0 : ValueOf(*told.front(), deed);
    if (!told.empty()) {
        ShowWho<IllustTable>(*told.front(), texBest, sprBestTower);
        if (labelBestName) labelBestName->SetText(NameOf(*told.front()));
        Write(labelBestValue, Format("{0:N0}", int64_t(most)));
    }
    List<Ptr<BattleRecordRow>> rows = Empty;  // the first one stands there himself
    // With values 200, 50 and 20 the loop makes two rows: 50 with rank 2 and 20 with rank 3, both
    // with 200 as the most, so their bars fill to 0.25 and 0.1.
    for (size_t i = 1; i < told.size(); ++i)
        rows.push_back(
            std::make_shared<BattleRecordRow>(BattleRecordRow{told[i], ValueOf(*told[i], deed), most, int(i) + 1, isRival(*told[i])}));
    if (recordActorList) recordActorList->SetSourceList(rows).Renew();
}

}  // namespace game
