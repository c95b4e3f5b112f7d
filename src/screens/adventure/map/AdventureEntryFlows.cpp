/*
 * Takes the entry popup through its checks and questions into a battle, and arranges its return
 * when the player leaves for another screen. Enter first runs the checks that can refuse outright,
 * then a chain of callbacks asks about bag space, strength and support, and OnDoBattle sends the
 * request. The popup may vanish while a question is open, so the callbacks hold a Ref to it.
 * Detours for bag space, squad or energy reserve an action on the current view that shows the
 * popup again.
 */
#include <algorithm>

#include "account/adventure/AdventureBattle.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/team/Session.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/stage/GameMode.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "screens/adventure/field/StartAdventureBattleUtil.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/hero/RozoSupports.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "screens/mission/UIBattleContinuousInfo.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/menu/UIContentsNoticePopup.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/team/SquadViewParam.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

// From the entry popup into the battle: what is asked and checked on the way, and how the popup comes back.

namespace game {
namespace {

// Number 12 reads the text under "code.uiadventureentrypopup.12".
String Words(int number) { return Localizer::LT(Format("code.uiadventureentrypopup.{0}", number)); }

/// A lesson comes first, as it does before the map.
Routine AfterLesson(Ref<ViewBase> view, Func<void()> show) {
    co_await Until([] { return !Tutorials::HasRunningOrDelayedTutorial(); });
    // The wait may be long: the popup appears only if the same view is still current and no other
    // popup is open by then.
    if (view && ViewLoader::Instance().CurrentView() == view.Get() && !UIPopupBase::GetLastPopup()) show();
}

/// Whoever leaves for another screen finds the popup again, above the same area of the map, and the ways to energy if he went for some and
/// brings none.
void ComeBack(const Ptr<WorldPointSchema>& point, const std::optional<QuestObjectiveTargetContext>& context, AdventureEntryOption option,
              bool forEnergy = false) {
    // Must run before the view changes, because the action is reserved on the view that is current
    // now. Without a view or its param, nothing is reserved.
    ViewBase* view = ViewLoader::Instance().CurrentView();
    if (!view || !view->GetViewParam<ViewParam>()) return;
    // The area is read here, while the map still shows it, and not when the action runs.
    view->GetViewParam<ViewParam>()->ReserveStartupAction([=, area = UIAdventureMapContextSwitcher::ShownArea()](ViewBase& back) {
        const auto show = [=] {
            UIAdventureMapContextSwitcher::GoOnLookingAt(area);
            UIAdventureEntryPopup* popup = UIAdventureEntryPopup::Show(point, context ? &*context : nullptr, option);
            // If energy is still short, the list of sources opens again, and leaving through it
            // reserves another return.
            if (popup && forEnergy && !popup->CanPayEnergy()) popup->ShowGameResourceLocationInfoPopup();
        };
        if (!Tutorials::HasRunningOrDelayedTutorial()) return show();
        // The popup can't be shown yet, so a routine on the returning view waits for the lesson to
        // end.
        back.GetWorld().Start(back, AfterLesson(Ref<ViewBase>(&back), show));
    });
}

}  // namespace

bool UIAdventureEntryPopup::CanPayEnergy() const { return StartBattleCommonUtil::CheckEnergy(1, Stage(), _pointData->uid); }
GameResources UIAdventureEntryPopup::TooMuchForTheBag() const {
    GameResources tooMuch = Empty;
    // A story replay isn't checked against the bag at all. Its list stays empty, which Enter takes
    // as leave to start.
    if (!AdventureBattle::IsStoryReplay(Team(), AdventureMainSystem::Instance().CoreData(), _pointData->uid))
        ViewCommonUtil::CheckBagSpace(Stage(), tooMuch);
    return tooMuch;
}
void UIAdventureEntryPopup::DoBattle() { Enter(false); }
void UIAdventureEntryPopup::DoContinuousBattle() { Enter(true); }

void UIAdventureEntryPopup::Enter(bool doContinuousBattle) {
    // These checks come before the first question, so nobody answers one and then meets one of
    // these refusals. The missing energy is the last of them and opens the list of sources.
    if (!CanDoBattle(true)) return;
    if (!GameModeUtility::HasRules(GameModeType(Stage().stageType))) return SayNotOpenYet();
    if (doContinuousBattle) {
        const auto answer = ContinuousBattleUtil::CanDoContinuousBattleOfAdventure(*_pointSchema, _degree, Stage());
        if (answer != ContinuousBattleUtil::CanDoResult::Ok) return ContinuousBattleUtil::ShowAlert(answer);
    }
    if (!CanPayEnergy()) return ShowGameResourceLocationInfoPopup();

    const Ref<UIAdventureEntryPopup> kept = this;
    // A single battle is asked about strength first and reaches the question about cheers from
    // there. A series skips the strength question, asks about cheers and then shows its own
    // notice.
    const auto start = [kept, doContinuousBattle] {
        if (!kept) return;
        if (!doContinuousBattle) return kept->AskWhetherStrongEnough();
        kept->AskWhetherKewCheers([kept] {
            UIContinuousBattleNoticePopup::ShowAdventurePopup([kept](UIPopupResult result) {
                if (!kept || result != UIPopupResult::Yes) return;
                // Begun before OnDoBattle, which sends the request at once.
                UIBattleContinuousInfo::Begin();
                kept->OnDoBattle(true);
            });
        });
    };
    const GameResources tooMuch = TooMuchForTheBag();
    if (tooMuch.empty()) return start();
    using Util = GameResourceNotAppliablePopupUtil;
    // Accepting the overflow starts the battle. Choosing to move reserves the return and closes
    // the popup. Other results leave the popup as it is.
    Util::Show(tooMuch, Util::RewardOption::CanBattle, [kept, start](Util::Result result) {
        if (result == Util::Result::OverflowInventory) return start();
        if (result != Util::Result::OverflowInventoryAndMoveView || !kept) return;
        // Reserved before Close, while the popup's point, context and option can still be read.
        ComeBack(kept->_pointSchema, kept->_questObjectiveTargetContext, kept->_option);
        kept->Close();
    });
}

/// Side areas are harder than they look.
void UIAdventureEntryPopup::AskWhetherStrongEnough() {
    const auto relations = AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(_pointData->uid);
    // The first relation speaks for the point. Without relations, or if the first has no quest,
    // the point doesn't count as a side area and nothing is asked.
    const bool isAside =
        !relations.empty() && relations[0].quest && relations[0].quest->Group().Data().type == QuestGroupData_Type::ArealQuest;
    const auto goOn = [kept = Ref<UIAdventureEntryPopup>(this)] {
        // The inner callback needs no test of its own: AskWhetherKewCheers runs it at once, or
        // after checking that the popup still exists.
        if (kept) kept->AskWhetherKewCheers([kept] { kept->OnDoBattle(false); });
    };
    if (!isAside || IsStrongEnough()) return goOn();
    UIMessagePopup::Show(Empty, Words(12), Localizer::LT("PopupBtn_Yes"), Localizer::LT("PopupBtn_Cancel"), [goOn](UIPopupResult result) {
        if (result == UIPopupResult::Yes) goOn();
    });
}

bool UIAdventureEntryPopup::IsStrongEnough() const {
    // Equality is enough: against a suggested power of 1000, a squad of 1000 passes and one of 999
    // doesn't.
    return Team().CalcSquadBattlePower(SquadIdx()) >= SuggestedTeamBattlePowerCalculator::Calc(SquadIdx(), Stage());
}

/// Whoever could do with her cheers, and has some left today, is asked before he leaves without them: once a day.
void UIAdventureEntryPopup::AskWhetherKewCheers(Func<void()> goOn) {
    const auto isReady = [](const Ptr<RozoSupportData>& support) {
        return RozoSupportBuffUtil::CanUseSupport(*Team().support, support->supportType, Now()) ==
               RozoSupportBuffUtil::CanUseSupportResult::Ok;
    };
    const SpecialQuestManager* inn = SpecialQuestManager::Instance();
    const bool isPlayingItself = inn && inn->IsAutoRunning();  // a question would end that
    // One of these conditions is enough to go on without asking. The support rows are searched
    // last, so that work is spared when an earlier condition settles it.
    if (isPlayingItself || IsStrongEnough() || !Session::Instance().TeamSaveData()->ShouldAskAboutCheers() ||
        !ShouldEnableRozoSupportBtn() || std::ranges::none_of(RozoSupportRows().supportDatas, isReady))
        return goOn();
    UIMessagePopup* popup =
        UIMessagePopup::Show(Empty, Words(16), Words(17), Words(18), [kept = Ref<UIAdventureEntryPopup>(this), goOn](UIPopupResult result) {
        if (!kept) return;
        // Yes opens the support list and ends this attempt, so the battle has to be entered again
        // afterwards. No silences the question for today and goes on; other results do neither.
        if (result == UIPopupResult::Yes) return kept->OnSupport();
        if (result != UIPopupResult::No) return;
        Session::Instance().TeamSaveData()->DisableCheerQuestionToday();
        goOn();
    });
    if (popup) popup->ShowCross();
}

void UIAdventureEntryPopup::OnSupport() {
    UIRozoSupportListPopup::Show([kept = Ref<UIAdventureEntryPopup>(this)](bool isUsed, UIPopupResult) {
        // The popup is refreshed when a support was used, and stays as it was otherwise.
        if (kept && isUsed) kept->RefreshAll();
    });
}

/// In front of whoever stands for the battle, as if one had walked there.
static void StandAt(const WorldPointData& point) {
    const AdventureMainSystem& story = AdventureMainSystem::Instance();
    Ptr<const EntityLocationData> location;
    // The first entity with "_Stage_" in its name ends the search; if there is none, the last
    // relation's location stands. From A, B_Stage_1 and C, B_Stage_1 is taken, even if it has no
    // location at the moment.
    for (const WorldPointRelation& relation : story.RelationManager().GetWorldPointRelation(point.uid)) {
        location = relation.entity->DesiredLocationData();
        if (relation.entity->Data().name.View().find("_Stage_") != std::string_view::npos) break;
    }
    // Without a location, the point's own x and y are used as they are, with rotation 0 and no
    // adjustment.
    const auto place = location ? AdventureAutoPathFinder::AdjustTeleportPositionAndRotation({location->x, location->z, location->rot})
                                : AdventureAutoPathFinder::Place{point.x, point.y, 0};
    // Marked before the play context is moved to another place underneath the open field.
    if (AdventureViewContextNew* field = AdventureViewContextNew::GetCurrentContext()) field->SetContextWasted();
    story.PlayContext().SetCurrentAreaId(location ? location->areaId : point.areaId);
    story.PlayContext().SetCurrentPosition(place.x, place.z);
    story.PlayContext().SetCurrentRotation(place.rot);
    // Reserved once area, position and rotation are set.
    if (AdventureSyncController* sync = AdventureSyncController::Instance()) sync->ReserveSync();
}

void UIAdventureEntryPopup::OnDoBattle(bool doContinuousBattle) {
    const auto output = std::make_shared<BattleViewOutput>();
    output->storedSquadIdx = SquadIdx();
    // Squad and rank are stored before the request, because the reply may update the point's
    // record before agreed runs.
    output->storedStageRank = _pointSchema->GetRank(_degree);
    // The point, the quest id and the move option are captured apart from the popup, so they are
    // at hand even if it is gone when the server answers. A quest id of 0 stands for no quest.
    const auto agreed = [kept = Ref<UIAdventureEntryPopup>(this), output, point = _pointData,
                         quest = _questObjectiveTargetContext ? _questObjectiveTargetContext->quest->Data().questId : 0,
                         moves = _option.movePlayerToWorldPointPosition] {
        // The adventure view's param may be missing; then the output and the quest are not left
        // there, and the rest still runs.
        if (auto* field = ViewLoader::Instance().GetViewParam<AdventureViewParam>(ViewType::AdventureView)) {
            field->battleViewOutput = output;
            field->foughtForQuest = quest;
        }
        if (moves) StandAt(*point);
        if (kept) kept->DestroyForcefully();
    };
    StartAdventureBattleUtil::StartAdventure(_pointData->uid, Stage(), SquadIdx(),
                                             _questObjectiveTargetContext ? &*_questObjectiveTargetContext : nullptr, doContinuousBattle,
                                             output, agreed);
}

void UIAdventureEntryPopup::MoveToSquadView() {
    // A stage that brings its own heroes leaves no squad to choose, so an alert is shown instead
    // of the squad view.
    if (Stage().squadConstraint && !Stage().squadConstraint->predefinedActorDatas.empty()) return UIAlert::Show(Words(19));
    if (!ViewLoader::Instance().CanShow(ViewType::SquadView)) return SayNotOpenYet();
    // The param is built and the return reserved before Close and Push: both read the popup's
    // state, and ComeBack needs the present view to be the current one.
    const Ptr<SquadViewParam> squads = SquadViewParamCreator::CreateForAdventure(&Stage(), SquadIdx());
    ComeBack(_pointSchema, _questObjectiveTargetContext, _option);
    Close();
    ViewLoader::Instance().Push(ViewType::SquadView, squads);
}

void UIAdventureEntryPopup::ShowGameResourceLocationInfoPopup() {
    // Over the achievement view, the list of sources is shown without leave to go elsewhere.
    const bool mayLeave = ViewLoader::Instance().CurrentViewType() != ViewType::AchievementView;
    const auto moved = [kept = Ref<UIAdventureEntryPopup>(this)] {
        if (!kept) return;
        // The last argument has ComeBack open the list again if energy is still short.
        ComeBack(kept->_pointSchema, kept->_questObjectiveTargetContext, kept->_option, true);
        kept->Close();
    };
    UIGameResourceLocationInfoPopup::Show(Words(20), mayLeave, GameResourceType::Energy, moved, nullptr);
}

}  // namespace game
