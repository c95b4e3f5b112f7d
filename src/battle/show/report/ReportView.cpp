/*
 * Fills the page after a battle from its ReportViewParam. OnStartup writes title, time, place,
 * stars and heroes, blurs the world behind the page, and ends with ShowRewards, which merges the
 * rewards for the list. Each hero slot pairs the hero's present state in the session's team with
 * the experience result that the param holds under the hero's id. Leaving, retrying and the record
 * popup are handed the param's data as well, so the page keeps no battle state of its own.
 */
#include "battle/show/report/ReportView.h"

#include <algorithm>
#include <bit>

#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "battle/show/report/BattleEnd.h"
#include "battle/show/report/UIBattleRecordPopup.h"
#include "data/BalanceManager.h"
#include "data/CommonRecords.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "sound/SoundRules.h"
#include "text/Localizer.h"
#include "ui/Screen.h"
#include "ui/ViewSceneSelector.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(UIReportHero, texturePortrait, labelName, labelLevel, barExp, barBefore, markLevelUp)
MEMBERS(ReportView, labelTitle, labelTime, labelPlace, stars, heroes, listReward, rootFound, rootNothing)
METHODS(ReportView, ExitStage, RetryStage, ShowRecord)

namespace {

/// Missions have victories of their own; what else is fought shares one.
ScreenMusic Music(const ScreenState& state) {
    const auto* report = state.Param<ReportViewParam>();
    // Without a report or a battle in it there is nothing to choose by, and the default
    // ScreenMusic is returned.
    if (!report || !report->battle) return {};
    constexpr int32_t MissionReport = 9;
    const bool isMission = report->battle->contentsType == BattleContentsType::Mission;
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    // Null for other kinds of battle and when the tables aren't there; SoundOfReport then gets no
    // set at all, rather than a set of 0.
    const MissionData* mission = isMission && stages ? stages->FindMissionData(MissionType(report->battle->missionType)) : nullptr;
    const MissionSetType set{mission ? mission->setType : 0};
    ScreenMusic music;
    music.category = SoundOfReport(
        {report->isWin, int32_t(report->battle->contentsType), isMission ? MissionReport : 0, mission ? &set : nullptr}, music.fadeSpeed);
    return music;
}

const Screen<ReportView> screen({
    .music = Music,
    .scene = [](const ScreenState&) { return ViewSceneSelector::LoadedSceneNames(); },  // the battle's world stays
    .cover = Cover::Nowhere,
    .bar = Bar::None,
    .glows = false,
    .beneath = {ViewType::CampView, ViewType::AdventureView},
});

float ShareOfLevel(int32_t level, int32_t exp) {
    const ActorBalanceData* data = BalanceManager::GetActorBalanceData();
    // A level without a table or with nothing left to learn needs 0, which gives an empty bar
    // instead of a division by zero. Otherwise 30 of 120 gives 0.25, and more than needed stops at
    // 1.
    const int32_t needed = data && data->expTableData ? data->expTableData->CalcMaxExp(level) : 0;
    return needed > 0 ? std::min(1.0f, float(exp) / float(needed)) : 0;
}

}  // namespace

void UIReportHero::Set(const ActorSchema& hero, const GameResourceApplyExpResult* gain) {
    if (texturePortrait) texturePortrait->SetPicture(PortraitTable::Instance().GetTexture(hero.race, hero.costume));
    if (labelName) labelName->SetText(Localizer::LT(Format("ActorName_{0}", hero.race).View()));
    if (labelLevel) labelLevel->SetText(Format(Localizer::LT("ui.report.level").View(), hero.level));
    const bool rose = gain && gain->newLevel > gain->oldLevel;
    if (barExp) barExp->Set(ShareOfLevel(hero.level, hero.exp));
    // The old share only compares with the new one within the same level. From 90% of level 4 to
    // 10% of level 5 the old bar would cover the new one, so after a rise it is empty, as it is
    // when nothing was gained.
    if (barBefore) barBefore->Set(rose || !gain ? 0 : ShareOfLevel(gain->oldLevel, gain->oldExp));
    if (markLevelUp) markLevelUp->SetActive(rose);
}

void ReportView::OnStartup() {
    const ReportViewParam& param = *Param();
    if (labelTitle) labelTitle->SetText(Localizer::LT(param.isWin ? "ui.report.won" : "ui.report.lost"));
    const int seconds = int(param.playTime);
    // The fraction of a second is dropped: 125.8 becomes 125 and reads 2:05.
    if (labelTime) labelTime->SetText(Format("{0}:{1:D2}", seconds / 60, seconds % 60));
    if (labelPlace)
        labelPlace->SetText(param.battle && param.battle->missionType > 0
                                ? StageDescTool::BuildMissionName(MissionType(param.battle->missionType))
                                : String(Empty));
    BlurWorld();
    // The bits are counted, not placed: a rank of 5, binary 101, lights the first two stars,
    // whichever objectives they stand for.
    for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(int(i) < std::popcount(uint32_t(param.rank)));
    for (size_t i = 0; i < heroes.size(); ++i) {
        // Slots beyond the list of ids, and those whose hero the team doesn't find, end up null
        // and are switched off below.
        const Ptr<ActorSchema> hero = i < param.actorIds.size() ? Session::Instance().Team().FindActor(param.actorIds[i]) : nullptr;
        heroes[i]->Object().SetActive(hero != nullptr);
        if (hero) heroes[i]->Set(*hero, param.applied.GetHeroExpResult(hero->_id));
    }
    ShowRewards();
}

/// The field stays behind as a memory. Its scene ends with this view.
void ReportView::BlurWorld() {
    constexpr float Radius = 12;
    if (SceneLighting* light = GetWorld().Service<SceneSystem>().Lighting()) light->grade.blur = Radius;
}

void ReportView::ShowRewards() {
    // Merged once, so that the list and the choice between found and nothing rest on the same
    // result.
    const GameResources merged = GameResourceDataUtil::MergeGameResources(Param()->rewards);
    if (listReward) {
        listReward->customSorter = UIGameResourceListSorter::ReportViewRewardSorter();
        listReward->SetSourceList(merged).Renew();
    }
    if (rootFound) rootFound->SetActive(!merged.empty());
    if (rootNothing) rootNothing->SetActive(merged.empty());
}

void ReportView::ShowRecord() { UIBattleRecordPopup::Show(Param()->statistics, Param()->playTime); }
void ReportView::ExitStage() { BattleEnd::GoBack(*Param()); }
void ReportView::RetryStage() { BattleEnd::GoAgain(*Param()); }

}  // namespace game
