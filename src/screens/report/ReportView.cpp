/*
 * Runs the report page after a battle: heroes around the lamp, then experience, level-ups and
 * rewards one after the other, and the ways out. ReportView picks a context by the report's type
 * and places the heroes. The context shows the old values first and lets the sequence call its
 * animation methods, which count on to the new ones. Rewards have already been applied to the
 * account by then, so old values come from rewardApplyResult. What has been announced is noted in
 * the report's `told`, and leaving stays locked until MakeBackable.
 */
#include "screens/report/ReportView.h"

#include <algorithm>

#include "account/economy/RewardMaker.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/GameMode.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/report/BattleEnd.h"
#include "battle/show/report/UIBattleRecordPopup.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/RowOf.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Hook.h"
#include "engine/model/Figure.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/scenery/PlaceView.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UIScrollView.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/report/ReportPopups.h"
#include "screens/parts/team/UITeamInfo.h"
#include "screens/report/ReportViewSequence.h"
#include "screens/report/UIActorBattleReportList.h"
#include "screens/team/UITeamLevelUpPopup.h"
#include "server/GameClient.h"
#include "showcase/UIEffectUtil.h"
#include "showcase/ViewBackgroundManager.h"
#include "sound/SoundRules.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIEnterButton.h"
#include "ui/UINumberCounter.h"
#include "ui/ViewLoader.h"
#include "ui/ViewRoot.h"
#include "ui/ViewSceneSelector.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(UIActorBattleReportListElem, labelLevel, labelGainedReward, counter, barBefore)
MEMBERS(UIActorBattleReportList)
MEMBERS(ReportView)
MEMBERS(ReportViewContext, switcherMayLeave)
MAY_LACK(ReportViewContext, switcherMayLeave)
METHODS(ReportViewContext, ExitStage, RetryStage, ShowBattleRecord)

namespace {

ScreenMusic Music(const ScreenState& state) {
    const auto* report = state.Param<ReportViewParam>();
    // Without report parameters the screen has no music of its own to ask for.
    if (!report) return {};
    const MissionData* mission = RowOf::Mission(report->missionType);
    // Lives on this frame only, so the pointer handed to SoundOfReport below is good for that call
    // and must not be kept. Without a mission a null pointer is passed instead.
    const MissionSetType set{mission ? mission->setType : 0};
    ScreenMusic music;
    music.category = SoundOfReport(
        {report->ShowsWinners(), int32_t(report->contentsType), int32_t(report->reportType), mission ? &set : nullptr}, music.fadeSpeed);
    return music;
}

const Screen<ReportView> screen({.music = Music,
                                 .scene =
                                     [](const ScreenState&) { return ViewSceneSelector::LoadedSceneNames(); },  // the battle's world stays
                                 .cover = Cover::Nowhere,
                                 .bar = Bar::None,
                                 .glows = false,
                                 .beneath = {ViewType::CampView, ViewType::AdventureView},
                                 .keepsLines = true});

int32_t NeededExp(int32_t heroLevel) { return ActorRows().expTableData->CalcMaxExp(heroLevel); }
int32_t NeededTeamExp(int32_t level) { return TeamRows().CalcMaxExp(level); }

/// Fills a gauge of experience, and the counter that will move it on from there.
void SetExp(UINumberCounter& counter, const Ref<UIProgressBar>& before, int32_t exp, int32_t needed) {
    // A need of 0 means the highest level, and gives a full gauge without dividing. Otherwise 150
    // of 200 gives 0.75, and more than is needed stops at 1.
    const float share = needed > 0 ? std::min(float(exp) / float(needed), 1.0f) : 1;
    if (counter.progressBar) counter.progressBar->Set(share);
    if (before) before->Set(share);
}

bool HasFallen(const ReportViewParam& report, const String& heroId) {
    // While the battle's actors exist they are asked directly. Once they are gone, the list of the
    // fallen kept in the report answers instead.
    const IActor* actor = ActorManager::HasInstance() ? ActorManager::Instance().FindActorByActorId(heroId.View()) : nullptr;
    return actor ? actor->IsDead() : report.fallen.Contains(heroId);
}

}  // namespace

// ---- the screen ----

String ReportView::GetTargetViewContextName() const {
    // The context is found by the name of the report type's enum value, so the two have to stay
    // the same. The null pointer only carries the type and is never read.
    return EnumNames(static_cast<ReportType*>(nullptr))->NameOf(int32_t(Param()->reportType));
}

void ReportView::CheckWhenBack(Func<void(bool)> callback) {
    // Refused with a word only when the page could otherwise be left. While it is still locked,
    // the answer is no without any message.
    const bool repeats = _backable && Param()->doContinuousBattle;
    if (repeats) UIAlert::Refuse("code.reportview.2");
    callback(_backable && !repeats);
}

/// Whoever has turned lines with it until now would never see what he has found.
static void LetEnterLeave(const GameObject& page, bool may) {
    std::vector<UIEnterButton*> ways;
    page.GetAllInChildren(ways, true);
    for (UIEnterButton* way : ways) way->SetEnabled(may);
}
void ReportView::MakeBackable() {
    // Undoes the lock that ReportViewContext::OnEnter puts on the enter buttons, and opens the way
    // for the back key with it.
    _backable = true;
    LetEnterLeave(Object(), true);
}

bool ReportView::LeaveByKey() {
    auto* page = GetCurrentViewContext<ReportViewContext>();
    // The key leaves only an unlocked page, and neither while battles repeat nor while a retry is
    // under way. ExitStage is virtual, so a context leaves by key the same way as by its button.
    if (!_backable || Param()->doContinuousBattle || !page || page->IsRetrying()) return false;
    page->ExitStage();
    return true;
}
static const Fills backKey([] {
    ViewRoot::SetBackHandler(ViewRoot::BackOrder::Page, [] {
        // The handler is set once for the whole program, so the current view may be any other; the
        // cast then gives null and the key isn't taken here.
        auto* report = dynamic_cast<ReportView*>(ViewLoader::Instance().CurrentView());
        return report && report->LeaveByKey();
    });
});

void ReportView::OnStartup() {
    // The background may be ready only after the player has left, so the view is held by a Ref and
    // asked whether it still runs before anybody is placed.
    ViewBackgroundManager::Instance().ChangeBackground("BattleReport", [view = Ref<ReportView>(this)] {
        if (view && view->IsStarted()) view->PlaceHeroes();
    });
}

/// Those who still stand gather around the lamp, whoever leads in front; all of them, when nobody does.
void ReportView::PlaceHeroes() {
    const Ptr<SquadSchema> squad = Param()->squadSchema;
    if (!squad) return;
    // Two passes bring the leaders to the front and keep the squad's order within each group.
    // Empty slots drop out.
    List<Ptr<SquadSlotSchema>> slots = Empty;
    for (const bool leads : {true, false})
        for (const auto& slot : squad->slots)
            if (slot && !slot->IsEmpty() && slot->isControlActor == leads) slots.push_back(slot);
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    stage.ClearActors();
    constexpr int32_t Places[] = {0, 1, 2, 4, 3};  // what they have found lies at the right, and would cover the fourth there
    size_t place = 0;
    // Decides whether the fallen may be left out: after a win they are, but only if somebody still
    // stands, or the stage would be empty.
    const bool isAnyoneUp = std::ranges::any_of(slots, [this](const auto& slot) { return !HasFallen(*Param(), slot->actorId); });
    for (const auto& slot : slots) {
        // In a report that has winners of its own, the heroes are looked up among them instead of
        // in the player's team.
        const Ptr<ActorSchema> hero = (Param()->winners ? *Param()->winners : Team()).FindActor(slot->actorId);
        // Whoever is skipped takes no place, so those behind him move up: if the second of five
        // has fallen in a win, the others stand at 0, 1, 2 and 4.
        if (!hero || (Param()->isWin && isAnyoneUp && HasFallen(*Param(), slot->actorId))) continue;
        if (place == std::size(Places)) break;
        Character* figure = stage.CreateActor(Places[place++], hero, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
        if (!figure) continue;
        auto* body = figure->Object().Get<Figure>();
        if (body) body->look.takesShadow = false;  // of whoever cheers beside him, on his face
        if (Param()->ShowsWinners()) figure->AnimationSystem().ChangeState(AnimationStateType::Victory1);
        else if (body) body->ChangeFacial("facialdown");
    }
}

void ReportView::OnCleanup() {
    ViewBackgroundManager::Leave();
    const Stage* stage = Stage::Instance();
    // Without a stage the mode counts as normal, and the heroes are destroyed.
    const GameModeType mode = stage ? Stage::CurrentMode().Type : GameModeType::Normal;
    const bool heroesStay = GameModeUtility::IsArenaPvEMode(mode) || mode == GameModeType::Duel;  // their next scene needs them
    if (!heroesStay && ActorManager::HasInstance())
        ActorManager::Instance().DestroyAll([](const IActor& actor) { return actor.ActorType == ActorType::Hero; });
}

// ---- the ways from here ----

void ReportViewContext::OnStartup() {
    // A context that handles no steps itself passes null here; the cast finds out at run time
    // whether a subclass does.
    if (auto* sequence = Object().Get<ReportViewSequence>())
        sequence->OnStartupViewContext(*this, dynamic_cast<IReportViewSequenceHandler*>(this));
}
void ReportViewContext::OnEnter() {
    constexpr float Startled = 2;  // seconds, until the lamp burns: whoever still strikes must not strike the report away
    UIBlockerManager::BlockForSeconds(Startled);
    auto* sequence = Object().Get<ReportViewSequence>();
    // With no sequence there is nothing to wait for, so the page can be left at once. With one,
    // the enter buttons are switched off before it starts, and MakeBackable switches them on
    // again.
    if (!sequence) return View()->MakeBackable();
    LetEnterLeave(Object(), false);
    sequence->OnEnterViewContext();
}
/// Whoever repeats battles has to stop them first.
void ReportViewContext::OnUpdate() {
    // Looked at on every update, because the player may stop the repeating while this page is
    // open.
    if (switcherMayLeave) switcherMayLeave->Switch(!Param()->doContinuousBattle);
}
bool ReportViewContext::IsLastSequenceDone() const {
    const auto* sequence = Object().Get<ReportViewSequence>();
    // A context without a sequence has nothing left to play and counts as done.
    return !sequence || sequence->IsLastSequenceDone();
}

void ReportViewContext::ExitStage() {
    const ReportViewParam& report = *Param();
    if (report.doContinuousBattle) return UIAlert::Refuse("code.reportviewcontext.1");
    // From here on RetryStage refuses, so the page can't leave and start again at once.
    _exited = true;
    const Ptr<AdventureSchema>& road = Team().adventure;
    // The world point is looked up only if there is a cutscene to play, so a null point stands for
    // both "no cutscene" and "no such point".
    const Ptr<WorldPointSchema> point = road && report.cutsceneOnVictoryParam ? road->GetWorldPoint(report.pointUid) : nullptr;
    // The cutscene after a victory is played in the battle view, and only if the point's rank 0
    // entry is not zero. Everybody else goes back to where he came from.
    if (point && point->GetRank(0) != 0)
        return ViewLoader::Instance().ChangeCurrent(ViewType::BattleView, report.cutsceneOnVictoryParam, Unasked());
    ViewLoader::Instance().BackToPrev(Unasked());
}

void ReportViewContext::RetryStage() {
    // A second press during a running attempt would start the stage twice.
    if (_retried || _exited) return;
    // OnRetryStage says whether an attempt was really begun. Only then does the routine start that
    // lifts the flag again.
    _retried = OnRetryStage();
    if (_retried) GetWorld().Start(*this, AwaitRetry());
}
/// Whom a server refuses stays here, and may ask again.
Routine ReportViewContext::AwaitRetry() {
    constexpr float Rest = 0.5f;
    // Rests at least once before it looks, because the request may not have been sent yet right
    // after the press. It goes on resting as long as anything is asked or loaded.
    do co_await UnscaledSeconds(Rest);
    while (GameClient::Instance().HasAnyRequest() || ViewLoader::Instance().IsLoading());
    _retried = false;
}

void ReportViewContext::ShowBattleRecord() {
    if (Param()->doContinuousBattle) return UIAlert::Refuse("code.reportviewcontext.1");
    UIBattleRecordPopup::Show(Param()->statistics, Param()->playTime, Param()->battle.get());
}

// ---- who fought, and what they found ----

void ReportViewContext::SetupAnchorMaster(const List<Ref<UIWidget>>& anchorMasters, const List<int32_t>& anchorWidths) const {
    if (anchorMasters.empty() || anchorWidths.empty()) return;
    const int32_t heroes =
        SquadSchemaUtil::GetMaxActorNumInSquad(Param()->squadSchema ? Param()->squadSchema->idx : 0, Param()->stageData.get());
    // One width for each size of squad, starting with one hero, and the last for anything larger.
    // With the widths 100, 200 and 300, two heroes take 200 and five take 300.
    const int32_t width = anchorWidths[size_t(std::clamp(heroes - 1, 0, int32_t(anchorWidths.size()) - 1))];
    for (const Ref<UIWidget>& master : anchorMasters)
        if (master) master->SetWidth(width);
}

/// In their places; who has fallen stands behind, and places that nobody had come last.
List<Ptr<ActorSchema>> ReportViewContext::WhoFought() const {
    List<Ptr<ActorSchema>> heroes = Empty;
    if (!Param()->squadSchema) return heroes;
    // The first pass takes those who stand, the second the fallen, each in slot order. With five
    // slots and three heroes of whom the second fell, the order is first, third, second, and then
    // two blanks.
    for (const bool fallen : {false, true})
        for (const auto& slot : Param()->squadSchema->slots)
            if (const Ptr<ActorSchema> hero = slot ? Team().FindActor(slot->actorId) : nullptr;
                hero && HasFallen(*Param(), hero->_id) == fallen)
                heroes.push_back(hero);
    while (heroes.size() < Param()->squadSchema->slots.size()) heroes.push_back(std::make_shared<ActorSchema>());
    return heroes;
}

void ReportViewContext::SetTeamInfo(const Ref<UITeamInfo>& teamInfo, const Ref<UINumberCounter>& teamExpCounter,
                                    const Ref<UIActorBattleReportList>& listActors) {
    const GameResourceApplyResult& learned = Param()->rewardParams->rewardApplyResult;
    if (teamInfo) {  // at its old level until the new one is told
        // Once the new level has been told, the offset must be 0, or the team would fall back to
        // its old level when this is called again.
        const int32_t before = Param()->told.level ? 0 : learned.teamExp.oldLevel;
        // The team already has its new level, so the offset takes it back: from 10 to 12 it is 10
        // - 12 = -2. An old level of 0 means that nothing was learned.
        teamInfo->levelOffset = before > 0 ? before - Team().level : 0;
        teamInfo->SetSource(Session::Instance().TeamPtr());
        // Kept so that CheckAndShowLevelUpPopup can take the offset away when the new level is
        // told.
        _company = teamInfo;
    }
    if (teamExpCounter) {
        const GameResourceApplyExpResult& exp = learned.teamExp;
        // Without a gain the result holds nothing useful, and the team's present values are shown.
        const int32_t level = exp.incExp < 1 ? Team().level : exp.oldLevel, had = exp.incExp < 1 ? Team().exp : exp.oldExp;
        const bool isHighest = level >= TeamRows().maxLevel;
        // The highest level is passed as a need of 0, which SetExp turns into a full gauge.
        SetExp(*teamExpCounter, nullptr, had, isHighest ? 0 : NeededTeamExp(level));
        if (teamExpCounter->label)
            teamExpCounter->label->SetText(isHighest ? String("MAX") : Format("{0:N0}/{1:N0}", had, NeededTeamExp(level)));
    }
    if (!listActors) return;
    listActors->SetSourceList(WhoFought()).Renew();
    for (UIActorBattleReportListElem* element : listActors->ContElems()) {
        // The blanks that WhoFought adds have race 0 and are left as they are.
        if (!element || !element->Source() || element->Source()->race == 0) continue;
        const ActorSchema& hero = *element->Source();
        const GameResourceApplyExpResult* exp = learned.GetHeroExpResult(hero._id);
        // A hero with no result of his own has learned nothing, so his present level and
        // experience are also his old ones.
        const int32_t level = exp ? exp->oldLevel : hero.level, had = exp ? exp->oldExp : hero.exp;
        const bool isHighest = level >= hero.MaxLevel();
        element->SetTagActive("Dead", HasFallen(*Param(), hero._id));
        element->SetTagActive("MaxExp", isHighest);
        element->SetTagActive("Full", isHighest);
        element->SetTagActive("Levelup", false);
        element->RefreshTags();
        Write(element->labelLevel, Localizer::LTFormat("ui.report.level", level));
        if (element->labelGainedReward) {
            // Hidden for those who can't learn more or have learned nothing. For the others it
            // starts at "+0" and PlayActorExpAnim counts it up.
            element->labelGainedReward->Object().SetActive(!isHighest && exp);
            element->labelGainedReward->SetText("+0");
        }
        if (element->counter) SetExp(*element->counter, element->barBefore, had, isHighest ? 0 : NeededExp(level));
        if (element->counter) element->counter->Object().SetActive(!isHighest);  // how it goes on stands there
        if (element->barBefore) element->barBefore->Object().SetActive(!isHighest);
    }
}

void ReportViewContext::SetRewards(const Ref<UIGameResourceList>& list, const Ref<GameObject>& stateBagIsFull,
                                   const Ref<GameObject>& stateNoRewards, bool useDefaultSorter) {
    if (!list) return;
    // What is learned stands beside those who have learned it.
    list->customFilter = [](const GameResources& all) {
        using enum GameResourceType;
        // These types are kept out of the list, as is a guild score for a player without a guild.
        // The filter works on what is shown only; the rewards in the report are left untouched.
        constexpr GameResourceType Elsewhere[] = {TeamExp, HeroExp, ItemExp, ActorEnchantExp, HunterExp, GuildExp, Gotcha};
        GameResources shown = Empty;
        for (const auto& thing : all) {
            const auto type = GameResourceType(thing->type);
            const bool isHouseless = type == GuildScore && !Team().guild;
            if (thing->op == int32_t(GameResourceOpType::Reward) && !isHouseless &&
                std::ranges::find(Elsewhere, type) == std::end(Elsewhere))
                shown.push_back(thing);
        }
        return shown;
    };
    // With false the sorter that the caller has set before stays in force, as
    // ReportViewContextArena needs it.
    if (useDefaultSorter) list->customSorter = UIGameResourceListSorter::ReportViewRewardSorter();
    GameResources own = Empty, bonus = Empty;
    // The bonus is held apart while the rest is merged. Merged in, it could no longer be
    // recognised by its tag, which RevealRewards looks for.
    for (const auto& thing : Param()->rewardParams->rewards)
        if (thing) (thing->tag == int32_t(GameResourceTag::RozoBonusReward) ? bonus : own).push_back(thing);
    GameResources merged = GameResourceDataUtil::MergeGameResources(own);
    merged.insert(merged.end(), bonus.begin(), bonus.end());
    list->SetSourceList(merged).Renew();

    // Counts after the filter, so a battle that brought only experience is empty here too.
    const bool isEmpty = list->FilteredSourceCount() == 0;
    // When a win shows nothing, the most that the stage could have given is tried against the
    // team's room; if that doesn't fit, the full bag is taken as the reason.
    const auto most = isEmpty && Param()->stageData && Param()->isWin
                          ? RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(Param()->stageData->rewardGens)
                          : GameResources();
    const bool hadNoRoom = !GameResourceDataUtil::CanApplyRewards(most, Team());
    Show(stateBagIsFull, isEmpty && hadNoRoom);
    // The two marks never show together. If the bag is full but the page has no mark for it, this
    // one stands in.
    Show(stateNoRewards, isEmpty && !(hadNoRoom && stateBagIsFull));
}

void ReportViewContext::AttachEffect(const String& path, const Ref<GameObject>& root) {
    // The effect takes the layer of its root, so that it is drawn with the page it hangs on.
    if (root && !path.empty()) UIEffectUtil::AttachEffect(path, *root, root->Layer());
}

void ReportViewContext::PopIn(const Ref<UIWidget>& widget, const Ptr<Curve>& curve, float duration) {
    if (!widget) return;
    widget->Object().SetActive(true);
    const auto grow = [widget, curve](float share) {
        widget->SetAlpha(share);
        // Without a curve the size stays at 1 and only the transparency changes.
        widget->Object().SetLocalScale(curve ? curve->At(share) : 1);
    };
    // Set by hand once before the tween starts, or the widget could be seen at full size for a
    // moment after it was switched on.
    grow(0);
    GetWorld().GetTweens().Run(widget.Get(), 0, 1, {.seconds = duration}, grow);
}

// ---- experience ----

void ReportViewContext::CheckAndShowLevelUpPopup(float levelUpPopupDelay, Func<void()> callback) {
    const int32_t before = Param()->rewardParams->rewardApplyResult.teamExp.oldLevel;
    // Three ways to have nothing to tell: no result, the same level, or told before. The exchange
    // comes last, so the flag is set only when the level has really changed. The callback is
    // called at once, so that whoever waits goes on.
    if (before == 0 || before == Team().level || std::exchange(Param()->told.level, true)) return callback ? callback() : void();
    // The panel gives up its offset here and shows the new level before the popup opens.
    if (_company) {
        _company->levelOffset = 0;
        _company->Refresh();
    }
    // Input is held back during the delay and released just before the popup, which has to be able
    // to take the player's press.
    UIBlockerManager::HoldFor(*this);
    GetWorld().GetTweens().After(this, levelUpPopupDelay, [this, callback] {
        UIBlockerManager::ReleaseFor(*this);
        UITeamLevelUpPopup::ShowReached(callback);
    });
}

void ReportViewContext::PlayTeamLevelUpAnim(UINumberCounter& counter, float duration, FinishCallback finishCallback) {
    const GameResourceApplyExpResult& exp = Param()->rewardParams->rewardApplyResult.teamExp;
    // Nothing is counted without a gain or at the highest level, and finishCallback isn't called
    // then; whoever waits for it has to check the same before.
    if (exp.incExp < 1 || exp.oldLevel >= TeamRows().maxLevel) return;
    counter.sequences =
        UINumberCounterUtil::BuildLevelChangeSequences(exp.oldLevel, exp.oldExp, NeededTeamExp(exp.oldLevel), exp.newLevel, exp.newExp,
                                                       NeededTeamExp(exp.newLevel), 0, "{0:N0}/{1:N0}", duration);
    counter.Reset();
    counter.Play(std::move(finishCallback));
}

void ReportViewContext::PlayActorExpAnim(UIActorBattleReportList& heroes, float duration) {
    for (UIActorBattleReportListElem* element : heroes.ContElems()) {
        const auto* exp =
            element && element->Source() ? Param()->rewardParams->rewardApplyResult.GetHeroExpResult(element->Source()->_id) : nullptr;
        // Passes over blanks, rows without a counter, and heroes who learned nothing or were at
        // their highest level before.
        if (!exp || !element->counter || exp->oldLevel >= element->Source()->MaxLevel()) continue;
        element->counter->sequences = UINumberCounterUtil::BuildLevelChangeSequences(
            exp->oldLevel, exp->oldExp, NeededExp(exp->oldLevel), exp->newLevel, exp->newExp, NeededExp(exp->newLevel), 0, Empty, duration);
        element->counter->Reset();
        // `element` and `exp` are plain pointers into the list and the report, so both must stay
        // in place until the counter has finished.
        element->counter->Play([element, exp](int stage, Func<void()> goOn) {
            const bool hasRisen = exp->newLevel > exp->oldLevel, isHighest = exp->newLevel >= element->Source()->MaxLevel();
            // The mark, effect and sound belong to the first stage alone, so several levels at
            // once are still celebrated only once.
            if (stage == 0 && hasRisen) {
                element->SetTagActive("Levelup", true);
                if (GameObject* mark = element->GetTagGameObject("Levelup"))
                    UIEffectUtil::AttachEffect("Effect/UX/ResultCommonEffect/Effect_UX_ResultCommonHeroLevelUp_01", *mark, mark->Layer());
                if (element->barBefore) element->barBefore->Set(0);  // all of the new level's is new
                UISoundTable::PlaySound(UISoundType::ReportViewHeroLevelUp);
            }
            element->SetTagActive("MaxExp", isHighest);
            element->RefreshTags();
            if (isHighest) {
                // At the highest level there is no further gain to count, so the label goes and
                // the gauge is left full.
                if (element->labelGainedReward) element->labelGainedReward->Object().SetActive(false);
                if (element->counter->progressBar) element->counter->progressBar->Set(1);
            }
            // Goes straight to the final level, even if the hero has risen by more than one.
            if (element->labelLevel) element->labelLevel->SetText(Localizer::LTFormat("ui.report.level", exp->newLevel));
            goOn();
        });
        // The gained amount runs beside the gauge over the same duration. Fractions are cut off:
        // 250 at half time reads "+125", and the full amount stands only at the end.
        GetWorld().GetTweens().Run(element, 0, 1, {.seconds = duration}, [element, exp](float share) {
            if (element->labelGainedReward) element->labelGainedReward->SetText(Format("+{0:N0}", int32_t(float(exp->incExp) * share)));
        });
    }
}

// ---- one thing after the other ----

/// What she has promised for so many battles under her cheers.
static bool HasKewsGift(const GameResources& things) {
    return std::ranges::any_of(things, [](const auto& thing) { return thing->tag == int32_t(GameResourceTag::RozoBonusReward); });
}

void ReportViewContext::PlayRewardAnim(UIGameResourceList& rewards, float interval, float duration, bool showChestAnim,
                                       Func<void()> finishCallback) {
    // The routine takes the list as a Ref and not as a reference, since it runs on after this call
    // and the list may be gone before it ends.
    GetWorld().Start(*this, RevealRewards(&rewards, interval, duration, showChestAnim, std::move(finishCallback)));
}

Routine ReportViewContext::RevealRewards(Ref<UIGameResourceList> list, float interval, float duration, bool showChestAnim,
                                         Func<void()> finishCallback) {
    const List<UIGameResourceListElem*> elements = list->ContElems();
    // Keeps the parameters alive across the waits below, so that `told` stays a valid reference
    // even if the page lets go of them.
    const Ptr<ReportViewParam> report = Param()->shared_from_this();
    ReportViewParam::Told& told = report->told;
    // The flags in `told` last as long as the report, these two only for this run. A reveal that
    // is started again opens neither chest nor gift a second time.
    bool isChestDue = showChestAnim && !told.chest, isGiftDue = !told.kewsGift;
    for (size_t i = 0; i < elements.size(); ++i) {
        UIGameResourceListElem* element = elements[i];
        if (!element || !element->Source()) continue;
        const GameResourceData& thing = *element->Source();
        // Gold from the bonus isn't treated as gold: it is shown like any other thing and may come
        // with the gift popup.
        const bool isGold = thing.type == int32_t(GameResourceType::Gold) && thing.tag != int32_t(GameResourceTag::RozoBonusReward);
        // The chest opens before the first thing that isn't gold. The exchange runs only if the
        // left side is true, so gold at the top leaves the chest due, and afterwards it is never
        // tried again.
        if (!isGold && std::exchange(isChestDue, false)) {
            GameResources inChest = Empty;
            // Gathers from here to the end, so gold already counted stays outside. If nothing came
            // by chance, no chest is shown and told.chest stays as it was.
            for (size_t k = i; k < elements.size(); ++k)
                if (elements[k] && elements[k]->Source() && LiesInChest(elements[k]->Source())) inChest.push_back(elements[k]->Source());
            if (!inChest.empty()) {
                told.chest = true;
                const RoutineHandle chest = GetWorld().Start(*this, PlayBoxAnim(inChest));
                co_await Until([chest] { return !chest.IsRunning(); });
                // PlayBoxAnim has already shown the gift popup for what lay in the chest, so it
                // must not come again below.
                if (HasKewsGift(inChest)) told.kewsGift = true, isGiftDue = false;
            }
        }
        // For a bonus that lay in no chest: the popup comes just before the first such thing
        // appears.
        if (isGiftDue && HasKewsGift({element->Source()})) {
            isGiftDue = false;
            told.kewsGift = true;
            // Shared with the popup's callback, which could otherwise write into a routine that no
            // longer exists.
            const auto shut = std::make_shared<bool>(false);
            UIReportViewRozoBonusPopup::Show([shut](UIPopupResult) { *shut = true; });
            co_await Until([shut] { return *shut; });
        }
        // Only the first thing sends the scroll view back to its start; doing so for later ones
        // would pull it away from the player.
        auto* scroll = i == 0 ? element->Object().GetInParent<UIScrollView>() : nullptr;
        if (scroll) scroll->ResetPosition();
        DoRewardAnim(*element, duration);
        if (isGold) {
            const auto counted = std::make_shared<bool>(false);
            CountGold(*element, [counted] { *counted = true; });
            co_await Until([counted] { return *counted; });
        } else {
            // The next thing starts after the interval, before this one has landed, but the last
            // is waited for in full. Four things with an interval of 0.1 and a duration of 0.3
            // take 0.1 three times and then 0.3.
            co_await Seconds(i + 1 == elements.size() ? duration : interval);
        }
    }
    // While things fall in they are larger than their places. A hidden list has none: the new level may be told just now.
    co_await Until([list] { return !list || list->IsActive(); });
    if (UIScrollView* scroll = list ? list->Object().GetInChildren<UIScrollView>() : nullptr) {
        scroll->InvalidateBounds();
        scroll->RestrictWithinBounds(true);
    }
    const auto greeted = std::make_shared<bool>(false);
    // showHeroes may not be set; the flag is then raised at once, so that the wait below ends.
    if (UIRewardPopupUtil::showHeroes) UIRewardPopupUtil::showHeroes([greeted] { *greeted = true; });
    else *greeted = true;
    co_await Until([greeted] { return *greeted; });
    if (finishCallback) finishCallback();
}

void ReportViewContext::DoRewardAnim(UIGameResourceListElem& element, float duration) {
    constexpr float Large = 1.5f;
    element.Object().SetActive(true);
    UIWidget* widget = element.Object().widget;
    const auto step = [&element, widget](float share) {
        if (widget) widget->SetAlpha(share);
        // Shrinks from 1.5 to 1 as the share goes from 0 to 1; halfway it is 1.5 - 0.5 * 0.5 =
        // 1.25.
        element.Object().SetLocalScale(Large + (1 - Large) * share);
    };
    // Brings the element to its starting size and makes it invisible before the tween takes over,
    // since it has just been switched on.
    step(0);
    GetWorld().GetTweens().Run(
        &element, 0, 1, {.seconds = duration, .ease = Ease::InCubic, .done = [] { UISoundTable::PlaySound(UISoundType::ReportReward); }},
        step);
}

/// Money is counted into the purse.
void ReportViewContext::CountGold(UIGameResourceListElem& element, Func<void()> done) {
    constexpr float PopIn = 0.2f, Counting = 0.5f;
    auto* counter = element.Object().Get<UINumberCounter>();
    // Without a counter `done` must still be called, or RevealRewards would wait for ever.
    if (!counter) return done();
    counter->sequences = {{PopIn, 0, element.Source()->point, 0, "{0:N0}", Counting}};
    counter->Reset();
    // The counter is let go on first, and only then is the routine told that the gold is counted.
    counter->Play([done](int, Func<void()> goOn) {
        goOn();
        done();
    });
}

// Takes the rewards by value, so the routine has a copy of its own across the wait, whatever
// becomes of the caller's list.
Routine ReportViewContext::PlayBoxAnim(GameResources rewards) {
    const auto shut = std::make_shared<bool>(false);
    const auto openChest = [rewards, shut] { UIReportChestPopup::Show(rewards, [shut](UIPopupResult) { *shut = true; }); };
    // With a bonus inside, the gift popup comes first and its closing opens the chest. The flag is
    // raised only when the chest itself is closed, so the wait covers both.
    if (HasKewsGift(rewards)) UIReportViewRozoBonusPopup::Show([openChest](UIPopupResult) { openChest(); });
    else openChest();
    co_await Until([shut] { return *shut; });
}

}  // namespace game
