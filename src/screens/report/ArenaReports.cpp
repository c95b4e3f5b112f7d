/*
 * Fills the end-of-battle pages for raids, world bosses and duels from one ArenaReportRewardParam,
 * which a page reaches through Told(). On entering, a page writes its own labels and leaves the
 * chest, the reward list and the awards to ReportViewContextArena, whose OnEnter goes on to the
 * common report page and its sequence. The sequence then comes back through RunSequence, where a
 * page plays the steps it knows and declines the others. Values from before the battle are shown
 * first wherever an animation will count up to the new ones.
 */
#include "screens/report/ArenaReports.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRewardSorter.h"
#include "account/modes/ArenaRule.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "battle/rules/stage/BattleStatUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/WorldBossRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UIWidget.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/raid/RaidPopups.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UINumberCounter.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(UIBattleAwardListElem, labelAwardType, labelName, labelAwardValue, infoActor, switcherIsSelf)
MEMBERS(UIBattleAwardList)
MEMBERS(ReportViewContextArena, gameResourceList, awardList, effectRoot, stateNoRewards, labelAmong, clearEffectPath)
MAY_LACK(ReportViewContextArena, gameResourceList, stateNoRewards)
MEMBERS(ReportViewContextRaid, labelName, labelHunterExp, labelBossName, labelHelpCnt, labelHelpRace, labelHelpCntOfRace, gaugeHunterExp,
        expCounter, switcherByHelper, switcherByIsRewardShared)
MEMBERS(ReportViewContextWorldBoss, labelTeamLevel, labelTeamName, labelBossName, labelDegree, labelGuildScore, labelGuildScoreRank,
        labelHuntScore, labelHuntScoreRank, labelMessage)
MEMBERS(ReportViewContextDuel, victoryEffectPath, defeatEffectPath, widgetVictory, widgetDefeat, widgetDraw, labelRivals, labelRounds,
        sprScaleCurve)

using SequenceType = ReportViewSequence::SequenceType;

// The game itself is no part of the answer: whoever builds this sets `game` afterwards, and it
// stays null for a game that is only heard of later. The rewards and what became of them are
// filled in later too, and only for a win that pays.
ArenaReportRewardParam::ArenaReportRewardParam(const GameRequest::EndArenaBattle::ResponseData& answer)
    : gameType(answer.gameType),
      result(answer.result),
      tier(answer.tier),
      lp(answer.lp),
      promotionSeries(answer.promotionSeries),
      demotionSeries(answer.demotionSeries),
      actors(answer.actors),
      isRewardShared(answer.isRewardShared),
      isHelper(answer.isHelper),
      helpCnt(answer.helpCnt),
      helpCntOfRace(answer.helpCntOfRace),
      helpRace(answer.helpRace),
      score(answer.score),
      myRank(answer.myRank),
      huntRank(answer.myHuntRank),
      huntScore(answer.myHuntScore) {}

// The difficulty is read from gameType, but the boss from the game's own record, so `game` has to
// be set before the name is asked for.
String ArenaReportRewardParam::BossName() const {
    return Localizer::LTFormat("code.reportviewcontextraid.6", GameType::GetDifficulty(gameType),
                               ActorDescTool::GetActorName(ArenaExtensions::GetBossRaceType(game.get())));
}

// ---- who has done most ----

void UIBattleAwardListElem::OnRefresh() {
    const UIBattleAwardListElemSource* award = Source().get();
    // Without a source the row keeps whatever it showed before.
    if (!award) return;
    const bool isNone = award->awardType == BattleAwardType::None;
    Write(labelAwardType, isNone ? String(Empty) : Localizer::LT(Format("code.uibattleawardlistelem.{0}", int32_t(award->awardType))));
    Write(labelName, String(EscapeMarkup(award->teamName.View())));
    Write(labelAwardValue, Format("{0:N0}", award->awardValue));
    Switch(switcherIsSelf, award->teamName == Team().name);
    if (infoActor && award->actorSchema) infoActor->SetSource(award->actorSchema);
}

String UIBattleAwardList::Fill(const Arena_GameInfo* game) {
    // Counts the entries whose isBot is false, so a machine's team never makes it "several
    // people". With no game it is 0.
    const auto people = game ? std::ranges::count(game->entries, false, [](const auto& entry) { return entry->isBot; }) : 0;
    const struct {
        BattleAwardType type;
        const char* stat;
    } kinds[] = {{BattleAwardType::Dealer, "DamageDealt"}, {BattleAwardType::Tanker, "DamageTaken"}, {BattleAwardType::Healer, "Heal"}};
    List<Ptr<UIBattleAwardListElemSource>> awards = Empty;
    for (const auto& kind : kinds) {
        // Starts at an award value of 0 and is replaced only by something greater: who did nothing
        // can't win, and of equals the first stays. With 500, 800 and 800 the second hero is
        // taken.
        UIBattleAwardListElemSource best;
        best.awardType = kind.type;
        for (const auto& entry : game ? game->entries : List<Ptr<Arena_GameEntryInfo>>(Empty))
            for (const auto& hero : entry->isBot ? List<Ptr<ActorSchema>>(Empty) : ArenaExtensions::GetAllActors(*entry)) {
                const auto done = int32_t(BattleStatUtil::GetBattleStatValue(hero->_id, kind.stat));
                if (done <= best.awardValue) continue;
                best.teamName = people > 1 ? entry->teamName : ActorDescTool::GetActorName(hero->race);  // alone: not his own name thrice
                best.awardValue = done;
                best.actorSchema = hero;
            }
        // A kind in which nobody did anything gets no row, so without any healing the list has two
        // rows at most.
        if (best.awardValue > 0) awards.push_back(std::make_shared<UIBattleAwardListElemSource>(best));
    }
    SetSourceList(awards).Renew();
    // The order matters: without a game there are no awards, so the first test returns before
    // `game` is dereferenced. Where people equals the number of entries no machine took part, and
    // no caption is needed. Two people and a bot give "amongpeople", one person and a bot give
    // "amongown".
    if (awards.empty() || people == int64_t(game->entries.size())) return Empty;
    return Localizer::LT(people > 1 ? "ui.report.amongpeople" : "ui.report.amongown");
}

// ---- what the three have in common ----

bool ReportViewContextArena::LiesInChest(const Ptr<GameResourceData>& thing) const {
    // Puts the same question as OnEnter does for the whole reward list, but for one thing alone,
    // so that RevealRewards can pick out what goes into the chest.
    return ArenaRows().IsExistChanceItemReward(Told().gameType, {thing});
}

void ReportViewContextArena::OnEnter() {
    // The sequence has to know about the chest before the base class's OnEnter, at the end of this
    // method, sets it going.
    if (auto* sequence = Object().Get<ReportViewSequence>())
        sequence->SetShowChest(ArenaRows().IsExistChanceItemReward(Told().gameType, Told().rewards));
    if (gameResourceList) {
        // SetRewards is called with useDefaultSorter false, or it would put its own sorter in
        // place of this one. The sorter has to stand before that call, because the list is renewed
        // in there.
        gameResourceList->customSorter = [](GameResources& things) {
            Sort(things, [](const auto& a, const auto& b) { return ArenaRewardSorter::Compare(*a, *b) < 0; });
        };
        // No object is given for a full bag, so an empty list shows stateNoRewards whatever the
        // reason for its being empty.
        SetRewards(gameResourceList, nullptr, stateNoRewards, false);
    }
    if (awardList) Write(labelAmong, awardList->Fill(Told().game.get()));
    ReportViewContext::OnEnter();
}

void ReportViewContextArena::ExitStage() {
    // The exchange lets only the first call move on; a second press does nothing. The same flag
    // makes RetryStage refuse from then on.
    if (!std::exchange(_exited, true)) ArenaUtil::MoveToFinaleView();
}

void ReportViewContextArena::PlayClearText(float duration) {
    LightLamp(duration);
    AttachEffect(clearEffectPath, effectRoot);
    UISoundTable::PlaySound(UISoundType::Clear);
}
bool ReportViewContextArena::RunSequence(const Step& step, float& processedDuration) {
    // False tells the caller that this page has not played the step. For a step it does play, it
    // hands back the time taken in processedDuration.
    if (step.type != SequenceType::ClearTextAnim) return false;
    PlayClearText(step.duration);
    processedDuration = step.duration;
    return true;
}

// ---- raids ----

void ReportViewContextRaid::OnEnter() {
    const ArenaReportRewardParam& told = Told();
    const GameResourceApplyExpResult& learned = told.rewardApplyResult.hunterExp;
    const RaidSchema& raid = *Team().GetRaid();
    // The account already holds the new values when rewards have been applied, so the old ones are
    // shown wherever something was learned, and CountHunterExp moves on from there. A hunter who
    // went from level 4 with 80 to level 5 with 10 is first shown at level 4 with 80.
    const int32_t level = learned.incExp > 0 ? learned.oldLevel : raid.hunterLv, exp = learned.incExp > 0 ? learned.oldExp : raid.hunterExp;
    const int32_t needed = ArenaRows().CalcMaxHunterExp(level);
    // The test for needed below 1 also keeps the division for the gauge away from zero.
    const bool isGrown = level >= ArenaRows().maxHunterLv || needed < 1;
    // The counter's own label and gauge come first, since those are what the counter moves; the
    // plain ones stand in where it has none.
    const Ref<UILabel> label = expCounter && expCounter->label ? expCounter->label : labelHunterExp;
    const Ref<UIProgressBar> gauge = expCounter && expCounter->progressBar ? expCounter->progressBar : gaugeHunterExp;
    Write(label, isGrown ? String("MAX") : Format("{0}/{1}", exp, needed));
    if (gauge) gauge->Set(isGrown ? 1 : float(exp) / float(needed));
    Write(labelName, Format("Lv.{0} {1}", level, String(EscapeMarkup(Team().name.View()))));
    Write(labelBossName, told.BossName());
    Switch(switcherByIsRewardShared, told.isRewardShared);
    Switch(switcherByHelper, told.isHelper);
    if (told.isHelper) {
        Write(labelHelpRace, Localizer::LTFormat("code.reportviewcontextraid.4", ActorDescTool::GetActorName(told.helpRace)));
        Write(labelHelpCntOfRace, Localizer::LTFormat("code.reportviewcontextraid.5", told.helpCntOfRace, 0));
        Write(labelHelpCnt, Localizer::LTFormat("code.reportviewcontextraid.5", told.helpCnt, 0));
    }
    // Comes last because it starts the sequence, whose experience step counts on from the values
    // written above.
    ReportViewContextArena::OnEnter();
}

bool ReportViewContextRaid::RunSequence(const Step& step, float& processedDuration) {
    // Steps other than the experience go to the base class, which still has the clear text to
    // play.
    if (step.type != SequenceType::HunterExpAnim) return ReportViewContextArena::RunSequence(step, processedDuration);
    CountHunterExp(step.duration);
    processedDuration = step.duration;
    return true;
}

/// The new level is told where the gauge runs over.
void ReportViewContextRaid::CountHunterExp(float duration) {
    // A reference into the report's parameters, not to a local value. The callback below keeps
    // using it after this method has returned, so the parameters must live as long as the counter
    // plays.
    const GameResourceApplyExpResult& exp = Told().rewardApplyResult.hunterExp;
    // Nothing moves without a gain, or for a hunter who was at the highest level before the
    // battle. RunSequence reports the step's full duration all the same.
    if (!expCounter || exp.incExp < 1 || exp.oldLevel >= ArenaRows().maxHunterLv) return;
    expCounter->sequences = UINumberCounterUtil::BuildLevelChangeSequences(
        exp.oldLevel, exp.oldExp, ArenaRows().CalcMaxHunterExp(exp.oldLevel), exp.newLevel, exp.newExp,
        ArenaRows().CalcMaxHunterExp(exp.newLevel), 0, "{0:N0}/{1:N0}", duration);
    const bool isGrown = exp.newLevel >= ArenaRows().maxHunterLv;
    if (isGrown) expCounter->sequences.resize(1);  // nothing is counted beyond it
    expCounter->Reset();
    // Every way through must end in goOn, or the counter stands still. The new level is announced
    // at stage 0 and only if it differs from the old one; later stages just pass.
    expCounter->Play([this, &exp, isGrown](int stage, Func<void()> goOn) {
        if (isGrown) {
            if (expCounter->progressBar) expCounter->progressBar->Set(1);
            Write(expCounter->label, String("MAX"));
        }
        if (stage > 0 || exp.newLevel == exp.oldLevel) return goOn();
        Write(labelName, Format("Lv.{0} {1}", exp.newLevel, String(EscapeMarkup(Team().name.View()))));
        // told.level belongs to the report and not to this page, so the popup comes once per
        // report even if the count is played again.
        if (std::exchange(Param()->told.level, true)) return goOn();
        auto* sequence = Object().Get<ReportViewSequence>();
        // Wait is called while the arguments are put together, so the sequence is already held
        // when the popup opens. Closing it releases the sequence first and then the counter.
        UIHunterLevelUpPopup::Show(exp.newLevel, true, [goOn, goesOn = sequence ? sequence->Wait() : nullptr](auto) {
            if (goesOn) goesOn();
            goOn();
        });
    });
}

// ---- great bosses ----

void ReportViewContextWorldBoss::OnEnter() {
    const ArenaReportRewardParam& told = Told();
    const WorldBossData* season = ArenaRows().FindWorldBossData(GameType::GetSubType(told.gameType));
    const WorldBossDifficultyData* row = season ? season->GetDifficultyData(GameType::GetDifficulty(told.gameType)) : nullptr;
    if (!row) return;
    const int32_t boss = ArenaDescTool::GetBossRaceType(*row);
    // Scores and ranks below 1 mean that there is nothing to show, and appear as a dash instead of
    // a zero.
    const auto score = [](const Ref<UILabel>& label, int32_t value) { Write(label, value < 1 ? String("-") : Format("{0:N0}", value)); };
    const auto place = [](const Ref<UILabel>& label, int32_t value) {
        Write(label, value < 1 ? String("-") : Localizer::LTFormat("code.reportviewcontextworldboss.3", value));
    };
    Write(labelTeamLevel, Localizer::LTFormat("ui.topbar.level", Team().level));
    Write(labelTeamName, String(EscapeMarkup(Team().name.View())));
    Write(labelBossName, Format("{0} {1}", ActorDescTool::GetActorSubName(boss), ActorDescTool::GetActorName(boss)));
    Write(labelDegree, ArenaDescTool::GetWorldBossDifficultyTypeName(row->type));
    score(labelGuildScore, told.score);
    place(labelGuildScoreRank, told.myRank);
    score(labelHuntScore, told.huntScore);
    place(labelHuntScoreRank, told.huntRank);
    Write(labelMessage, told.isRewardShared ? Localizer::LT("code.reportviewcontextworldboss.4") : String(Empty));
    // The label's object is switched off as well, so that whatever hangs on it goes with the empty
    // text.
    if (labelMessage) labelMessage->Object().SetActive(told.isRewardShared);
    ReportViewContextArena::OnEnter();
}

// ---- duels ----

String ReportViewContextDuel::Rivals() const {
    const Arena_GameInfo* game = Told().game.get();
    // If the player has no entry, `own` is null, the loop below runs over an empty list and the
    // answer is an empty string.
    const Ptr<Arena_GameEntryInfo> own = game ? game->entries.ValueAt(ArenaExtensions::FindEntryIndex(game, Team()._id)) : nullptr;
    String names;
    for (const auto& entry : own ? game->entries : List<Ptr<Arena_GameEntryInfo>>(Empty))
        if (entry->teamFlag != own->teamFlag) names = names + (names.empty() ? "" : ", ") + EscapeMarkup(entry->teamName.View());
    return names;
}
/// Ours first. Nobody wins a round in which both fall.
String ReportViewContextDuel::Rounds() const {
    const Arena_GameInfo* game = Told().game.get();
    const Arena_GameEntryInfo* own = ArenaExtensions::FindEntry(game, Team()._id);
    if (!own) return Empty;
    // A round holds the flag of the team that won it, or 0 for nobody. With flag 1 and rounds 1,
    // 2, 1, 0 there are 2 of ours and 1 of nobody's, which leaves 4 - 2 - 1 = 1 for the others:
    // "2:1".
    const auto ours = std::ranges::count(game->rounds, own->teamFlag), nobodys = std::ranges::count(game->rounds, 0);
    return Format("{0}:{1}", int32_t(ours), int32_t(int64_t(game->rounds.size()) - ours - nobodys));
}
/// Whoever wins without the rounds that it takes wants to know why.
bool ReportViewContextDuel::HasRivalLeft() const {
    const Arena_GameInfo* game = Told().game.get();
    const Arena_GameEntryInfo* own = ArenaExtensions::FindEntry(game, Team()._id);
    if (!own || !Param()->isWin) return false;
    const auto ours = std::ranges::count(game->rounds, own->teamFlag), nobodys = std::ranges::count(game->rounds, 0);
    const int64_t played = std::ssize(game->rounds), all = ArenaRows().GetRule(game->type, -1, -1)->round;
    // True for a win that the rounds don't explain: ours are no more than theirs, or the game
    // stopped early without a majority for us. With 3 rounds planned, a win after 1:0 counts,
    // since 1 <= 3 / 2; a win after 2:0 doesn't.
    return ours <= played - ours - nobodys || (played < all && ours <= all / 2);
}
void ReportViewContextDuel::OnEnter() {
    ReportViewContextArena::OnEnter();
    Write(labelRounds, HasRivalLeft() ? String(Empty) : Rounds());  // figures don't tell why
    const String rivals = Rivals();
    Write(labelRivals, rivals.empty()
                           ? rivals
                           : Localizer::LTFormat(HasRivalLeft() ? "ui.duel.rivalleft" : "code.reportviewcontextguildwaroffense.1", rivals));
    using enum UISoundCategoryType;
    // A draw is no win, so it gets the voice of a defeat.
    UISoundTable::Instance().PlaySoundByCategory(Param()->isWin ? FlagPvpVictoryVoice : FlagPvpDefeatVoice);
}
bool ReportViewContextDuel::PreInit(const Step& step) {
    if (step.type != SequenceType::ClearTextAnim) return false;
    // Hides the three banners before the clear text is played; PlayClearText later brings back the
    // one that fits.
    for (const auto& widget : {widgetVictory, widgetDefeat, widgetDraw})
        if (widget) widget->Object().SetActive(false);
    return true;
}
void ReportViewContextDuel::PlayClearText(float duration) {
    // Reached through the base class's RunSequence, in place of the plain clear text. The lamp
    // burns for a win only. A draw shares effect and sound with a defeat, and only the banner
    // tells them apart.
    if (Param()->isWin) LightLamp(duration);
    AttachEffect(Param()->isWin ? victoryEffectPath : defeatEffectPath, effectRoot);
    UISoundTable::PlaySound(Param()->isWin ? UISoundType::Victory : UISoundType::Defeat);
    PopIn(Ref<UIWidget>(Banner()), sprScaleCurve, duration);
}
UIWidget* ReportViewContextDuel::Banner() const {
    const bool isDraw = Told().result == int32_t(Arena::GameResultState::Draw);
    // The win is asked for first, so the draw matters only where there was none. The answer may be
    // null, which PopIn accepts.
    return (Param()->isWin ? widgetVictory : isDraw ? widgetDraw : widgetDefeat).Get();
}

}  // namespace game
