/*
 * Takes a hero through awakening, from the choice of a squad to the battle and its result, and
 * raises the level of his rune cost. The entry popup uses one squad per race, under an index
 * worked out from the race; the battle carries that index, and Tell turns it back into the hero
 * when the battle ends. StartBattle shares one BattleViewOutput between the hero page and the
 * battle. The result popups compare a state before with one after. The rune popup works out its
 * costs anew whenever the account reports a change.
 */
#include "screens/hero/AwakeningPopups.h"

#include <algorithm>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorGrowth.h"
#include "account/hero/CostumeManager.h"
#include "account/hero/SkillDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "battle/show/report/BattleEnd.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/chat/ChatUtil.h"
#include "screens/hero/HeroSequences.h"
#include "screens/hero/HeroView.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/parts/item/CostList.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/HeroRequests.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/PopupLayer.h"
#include "ui/UIAlert.h"
#include "ui/UILoader.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIAwakeningEntryPopup, labelTitle, labelDegree, labelSuggestedBattlePower, labelBattlePower, switcherIsWeak, infoActor, listSquad)
METHODS(UIAwakeningEntryPopup, OnSelectedActor, StartBattle)
MEMBERS(UIAwakeningResultPopup, labelTitle, labelPrevAwkLevel, labelCurAwkLevel, labelPrevMaxLevel, labelCurMaxLevel, labelAwkSkill,
        switcherIsFirstAwakening, switcherIsMaxLevelUp, switcherUnlockAwkSkillSlot)
MEMBERS(UIAwakeningOpenAlert, labelTitle)
MEMBERS(UIActorRuneCostLevelUpPopup, infoActor, labelCurRuneCostLevel, labelCurTotalRuneCost, labelNextRuneCostLevel,
        labelNextTotalRuneCost, labelDesc, labelCost, listCosts, switcherCanLevelUp)
METHODS(UIActorRuneCostLevelUpPopup, OnLevelUpBtnClicked, OnSelectedGameResource)
MEMBERS(UIActorRuneCostLevelUpResultPopup, labelRuneCostLv, labelPrevRuneCost, labelCurRuneCost, labelDesc)

namespace {

// Each race gets its own squad number, counted from a fixed start; HeroOf takes the start off
// again, so the two must change together.
int32_t SquadIdxOf(int32_t race) { return race + SquadSchema::AwakeningBattleMainSquadIdx_Begin; }

/// The squad's number says whose battle it is.
Ptr<ActorSchema> HeroOf(const BattleViewParam& battle) {
    return Team().FindActorByRaceType(battle.squadIdx - SquadSchema::AwakeningBattleMainSquadIdx_Begin);
}

void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    const Ptr<ActorSchema> hero = HeroOf(*outcome.battle);
    if (!hero) return;
    GameRequest::EndAwakeningBattle::RequestData data;
    data.battleSeed = outcome.battle->battleSeed;
    data.isCleared = outcome.IsWon();
    data.actorId = hero->_id;
    data.logData = std::make_shared<GameRequest::EndAwakeningBattle::LogData>();
    data.logData->actorPower = HeroPower::Of(*hero);
    BattleEnd::Send<GameRequest::EndAwakeningBattle>(report, std::move(data),
                                                     [hero, isWon = outcome.IsWon()](const auto& answer, ReportViewParam& report) {
        // Only a win applies the answer, together with the change WinAwakening works out for this
        // hero; after a loss the reward result stays as it was.
        if (isWon) report.rewardParams->rewardApplyResult = ApplyAnswer(*answer, ActorGrowth::WinAwakening(*hero));
    });
}
const BattleEnd awakening(BattleContentsType::Awakening, Tell, {.won = ReportType::Awakening, .leaveQuestion = "ui.battle.leavefree"});

}  // namespace

// ---- before the battle ----

Ptr<SquadSchema> UIAwakeningEntryPopup::SquadFor(const ActorSchema& hero) {
    const int32_t idx = SquadIdxOf(hero.race);
    // A squad kept from before is returned untouched, so the player's own choices survive; what
    // follows happens only the first time.
    if (const Ptr<SquadSchema> own = Team().GetSquad(idx)) return own;
    const auto squad = std::make_shared<SquadSchema>();
    squad->idx = idx;
    const auto most = size_t(SquadSchemaUtil::GetMaxActorNumInSquad(idx, nullptr));
    const auto add = [&](const String& actorId) {
        // Refusing doubles and stopping at the limit lets the passes below offer anyone without
        // checking.
        if (squad->slots.size() >= most || squad->FindSquadSlotByActorId(actorId)) return;
        const auto slot = std::make_shared<SquadSlotSchema>();
        slot->actorId = actorId;
        // The first one added is the one under control, which is why the hero goes in before all
        // others.
        slot->isControlActor = squad->slots.empty();
        squad->AddSquadSlotSchema(slot);
    };
    // With room for four, hero A, an everyday squad of B, A and C, and D the strongest of the
    // rest, the squad becomes A, B, C, D.
    add(hero._id);
    if (const Ptr<SquadSchema> everyday = Team().GetSquad(SquadSchema::MainSquadIdx))
        for (const auto& slot : everyday->slots)
            if (slot && !slot->IsEmpty()) add(slot->actorId);
    List<Ptr<ActorSchema>> strongest = Team().actors;  // where the everyday squad has a free place
    // Strongest first; those of equal power keep the order of the team's list.
    std::ranges::stable_sort(strongest, std::greater(), [](const Ptr<ActorSchema>& other) { return HeroPower::Of(*other); });
    for (const auto& other : strongest) add(other->_id);
    // The squad must be in the team before it is returned: Refresh asks for its power by index,
    // and later calls must find this same squad.
    Team().AddSquad(squad);
    return squad;
}

void UIAwakeningEntryPopup::Show(const Ptr<ActorSchema>& hero, UIPopupCallback callback) {
    if (!hero || ActorGrowth::GetAwakeningStage(*hero) == 0) return;
    auto* popup = UIPopupBase::Show<UIAwakeningEntryPopup>("Ui/Popup/Awakening/AwakeningEntryPopup", std::move(callback));
    if (!popup) return;
    popup->hero = hero;
    popup->Refresh();
}

void UIAwakeningEntryPopup::Refresh() {
    // The awakened costume is put on a clone, so the hero the player owns keeps what he wears.
    const Ptr<ActorSchema> awake = hero->Clone();
    awake->costume = int32_t(CostumeType::Awakening);
    infoActor->SetSource(awake);
    labelTitle->SetText(
        Localizer::LTFormat("code.uiawakeningentrypopup.1", ActorDescTool::BuildRoleName(hero->CachedRaceData()->roleType)));
    // Names the degree to be won, one above the present: a hero at awkLevel 0 reads 1.
    labelDegree->SetText(Localizer::LTFormat("code.uiawakeningentrypopup.2", hero->awkLevel + 1));
    const StageData* stage = RowOf::Stage(ActorGrowth::GetAwakeningStage(*hero));
    // Without a stage the advice is 0, so the squad isn't marked weak.
    const int32_t advised = stage ? SuggestedTeamBattlePowerCalculator::Calc(*stage) : 0;
    if (stage) labelSuggestedBattlePower->SetText(Format("{0:N0}", advised));
    const Ptr<SquadSchema> who = SquadFor(*hero);
    const int32_t own = Team().CalcSquadBattlePower(who->idx);
    labelBattlePower->SetText(Format("{0:N0}", own));  // a sentence below says when it is too little
    Switch(switcherIsWeak, own < advised);
    List<Ptr<ActorSchema>> squad = Empty;
    for (const auto& slot : who->slots) {
        const Ptr<ActorSchema> member = Team().FindActor(slot->actorId);
        squad.push_back(member ? member : std::make_shared<ActorSchema>());  // a free place, left so before another try
    }
    listSquad->SetSourceList(squad).Renew();
}

Ptr<SquadSlotSchema> UIAwakeningEntryPopup::SlotOf(const String& actorId) const { return SquadFor(*hero)->FindSquadSlotByActorId(actorId); }

void UIAwakeningEntryPopup::OnSelectedActor(UIActorListElem& element) {
    const String current = element.Source()->_id;
    // The battle belongs to this hero, so his place can't be given to another.
    if (current == hero->_id) return UIAlert::Refuse("ui.hero.ownawakening");
    UIActorSelectionPopup::ShowParam param;
    param.type = UIActorSelectionPopup::Type::TeamView;
    param.curActorId = current;
    param.assignedStateDelegate = [self = Ref<UIAwakeningEntryPopup>(this), current](const Ptr<ActorSchema>& other) {
        return self && other->_id != current && self->SlotOf(other->_id);
    };
    param.selectCallback = [self = Ref<UIAwakeningEntryPopup>(this)](const Ptr<ActorSchema>& chosen, const String& before) {
        if (!self || !chosen) return false;
        // Only the id in the slot changes, so the newcomer takes over the place and its control
        // flag.
        if (const Ptr<SquadSlotSchema> slot = self->SlotOf(before)) slot->actorId = chosen->_id;
        const Ptr<SquadSchema> squad = SquadFor(*self->hero);
        AskServer<GameRequest::AssignActorsToSquads>({{squad->idx}, {squad->slots}, {squad->breakIntoSlots}}, [] {});
        self->Refresh();
        return true;
    };
    UIActorSelectionPopup::Show(std::move(param), nullptr);
}

void UIAwakeningEntryPopup::StartBattle() {
    // One object for both sides: the battle gets it through its parameter, the hero page keeps it
    // to read later.
    const auto output = std::make_shared<BattleViewOutput>();
    // The page opens again on this hero, and tells how it went.
    if (auto* page = ViewLoader::Instance().GetViewParam<HeroViewParam>(ViewType::HeroView)) {
        page->startupActorRaceType = hero->race;
        page->awakeningBattle = output;
    }
    StartAwakeningBattleUtil::StartAwakeningBattle(hero, output);
    Yes();
}

void StartAwakeningBattleUtil::StartAwakeningBattle(const Ptr<ActorSchema>& hero, const Ptr<BattleViewOutput>& output) {
    const int32_t stageId = ActorGrowth::GetAwakeningStage(*hero);
    if (stageId == 0) return;
    AskServer<GameRequest::StartAwakeningBattle>({hero->_id, stageId}, [hero, output, stageId](const auto& answer) {
        const ActorAwakeningData& way = *hero->CachedRaceData()->awakeningData;
        const auto param = std::make_shared<BattleViewParam>();
        param->contentsType = BattleContentsType::Awakening;
        param->battleSeed = answer.battleSeed;
        // Scene and layout are looked up by the level the hero has now, not the one he fights for,
        // so awkLevel must not have been raised yet.
        param->levelSceneNames = {way.levelNamesByLevel.ValueAt(hero->awkLevel)};
        param->squadIdx = SquadIdxOf(hero->race);
        param->stageData = BattleViewParam::StageOf(stageId);
        param->customLayoutId = way.stageIdAndCustomLayoutsByLevel.ValueAt(hero->awkLevel)->y;
        param->battleViewOutput = output;
        UISoundTable::PlaySound(UISoundType::BattleStart);
        ViewLoader& loader = ViewLoader::Instance();
        // Started from a report, the battle takes the report's place; from anywhere else it goes
        // on top, so the player can come back to where he was.
        if (loader.CurrentViewType() != ViewType::ReportView) {
            loader.Push(ViewType::BattleView, param);
            return;
        }
        loader.ChangeCurrent(ViewType::BattleView, param, Unasked());
    });
}

// ---- awake ----

void UIAwakeningResultPopup::Show(const Ptr<ActorSchema>& before, const Ptr<ActorSchema>& after, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIAwakeningResultPopup>("Ui/Popup/Awakening/AwakeningResultPopup", std::move(callback));
    if (!popup) return;
    popup->labelTitle->SetText(Localizer::LTFormat("code.uiawakeningresultpopup.1", ActorDescTool::GetActorName(after->race)));
    // A level of 0 isn't written; switcherIsFirstAwakening tells that case apart below.
    if (before->awkLevel >= 1) popup->labelPrevAwkLevel->SetText(Format("{0}", before->awkLevel));
    popup->labelCurAwkLevel->SetText(Format("{0}", after->awkLevel));
    popup->labelPrevMaxLevel->SetText(Format("{0}", before->MaxLevel()));
    popup->labelCurMaxLevel->SetText(Format("{0}", after->MaxLevel()));
    popup->switcherIsFirstAwakening->Switch(before->awkLevel < 1);
    popup->switcherIsMaxLevelUp->Switch(before->MaxLevel() < after->MaxLevel());
    const AwkSkillUnlockData* open = nullptr;  // by a ticket several at once: first of all what he is to choose
    // Looks at levels above the old one, up to and including the new. From 1 to 4, with a fixed
    // place at 2, a free one at 3 and a fixed one at 4, place 2 is taken first, 3 replaces it and
    // 4 is passed over.
    for (const auto& place : SkillRows().awkSkillUnlockDatas)
        if (place->reqAwkLevel > before->awkLevel && place->reqAwkLevel <= after->awkLevel && (!open || !place->isFixed))
            open = place.get();
    popup->switcherUnlockAwkSkillSlot->Switch(open != nullptr);
    // A free place has no skill yet, so only a general text fits; a fixed one names the skill the
    // race gets there.
    if (open)
        popup->labelAwkSkill->SetText(
            !open->isFixed
                ? Localizer::LT("ui.growth.awkskill")
                : Localizer::LTFormat(
                      "ui.growth.learned",
                      SkillDescTool::BuildSkillName(after->CachedRaceData()->GetDefaultAwkSkillType(open->sid), after->race, false), 1));
    if (popup->actorInfo) popup->actorInfo->SetSource(after);
    popup->CountPower(before, after);
    UISoundTable::PlaySound(UISoundType::TeamLevelUp);
}
void UIAwakeningResultPopup::ShowStep(const Ptr<ActorSchema>& after) {
    // The state before is rebuilt by taking one level off a clone, so this holds only when exactly
    // one level was gained and after->awkLevel is at least 1.
    const Ptr<ActorSchema> before = after->Clone();
    --before->awkLevel;
    Show(before, after, nullptr);
    ChatUtil::TellChannel(Format("onActorAwakeningLevel{0}", after->awkLevel),
                          Format("raceType={0};awkLevel={1}", after->race, after->awkLevel));
}

void UIAwakeningOpenAlert::Show(int32_t roleType) {
    // Kept for each world, so a new alert removes the one still showing instead of lying on top of
    // it.
    static PerWorld<Ref<UIAwakeningOpenAlert>> shown;
    if (shown) shown->Object().Destroy();
    PopupLayer* layer = PopupLayer::Instance();
    // Without a popup layer there is nowhere to put the alert, so the prefab isn't even loaded.
    const Ptr<const Template> prefab = layer ? UILoader::LoadPrefab("UI/Prefab/UIAwakeningOpenAlert") : nullptr;
    if (!prefab) return;
    shown = prefab->Instantiate(layer->GetWorld(), &layer->Object()).Get<UIAwakeningOpenAlert>();
    if (!shown) return;
    UISoundTable::PlaySound(UISoundType::AwakeningOpen);
    shown->labelTitle->SetText(Localizer::LTFormat("code.uiawakeningopenalert.1", ActorDescTool::BuildRoleName(roleType)));
    shown->GetWorld().Start(*shown, shown->Play());
}
Routine UIAwakeningOpenAlert::Play() {
    constexpr float Pop = 0.5f, Rest = 2, Fade = 0.5f;
    Object().SetLocalScale({0.6f, 0.6f, 1});
    GetWorld().GetTweens().Scale(Object(), {1, 1, 1}, {.seconds = Pop, .ease = Ease::OutBack});
    // The rest counts from the start of the pop, which isn't awaited: half a second growing, one
    // and a half still, half fading, so the alert is gone after about 2.5 seconds.
    co_await Seconds(Rest);
    UIPanel* panel = Object().Get<UIPanel>();
    // Destroying waits for the end of the run, and happens even without a panel to fade.
    GetWorld().GetTweens().Run(this, 1, 0, {.seconds = Fade, .done = [this] { Object().Destroy(); }},
                               [panel = Ref<UIPanel>(panel)](float alpha) {
        if (panel) panel->SetAlpha(alpha);
    });
}

// ---- runes ----

void UIActorRuneCostLevelUpPopup::Show(int32_t raceType, UIPopupCallback callback) {
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(raceType);
    const auto rowAt = [&](int32_t level) { return ActorRows().FindActorRuneCostLevelData(hero->CachedRaceData()->roleType, level); };
    // rowAt reads the hero, so it may be called only once he is known; a missing hero leaves row
    // and next null and ends in the refusal below.
    const ActorRuneCostLevelData* row = hero ? rowAt(hero->runeCostLv) : nullptr;
    // At the highest level there is no next row, even if the table held one.
    const ActorRuneCostLevelData* next =
        row && hero->runeCostLv < ActorRows().maxActorRuneCostLevel ? rowAt(hero->runeCostLv + 1) : nullptr;
    if (!next) {
        UIAlert::Refuse("code.uiactorrunecostleveluppopup.1");
        // No popup opened that could report back, so the caller is answered here.
        if (callback) callback(UIPopupResult::Close);
        return;
    }
    auto* popup = UIPopupBase::Show<UIActorRuneCostLevelUpPopup>("Ui/Popup/Hero/ActorRuneCostLevelUpPopup", std::move(callback));
    if (!popup) return;
    popup->_raceType = raceType;
    popup->infoActor->SetSource(hero);
    popup->labelCurRuneCostLevel->SetText(Localizer::LTFormat("code.uiactorrunecostleveluppopup.2", hero->runeCostLv));
    popup->labelNextRuneCostLevel->SetText(Localizer::LTFormat("code.uiactorrunecostleveluppopup.2", hero->runeCostLv + 1));
    popup->labelCurTotalRuneCost->SetText(Format("{0}", row->maxRuneCost));
    popup->labelNextTotalRuneCost->SetText(Format("{0}", next->maxRuneCost));
    popup->labelDesc->SetText(Localizer::LTFormat("code.uiactorrunecostleveluppopup.3", ActorDescTool::GetActorName(raceType)));
    popup->RefreshCostsList();
    // The account can change while the popup is open, so costs and the switch are worked out anew
    // each time it is told.
    AccountChanges::Instance().Told.Add(popup, [popup](uint32_t) { popup->RefreshCostsList(); });
}
void UIActorRuneCostLevelUpPopup::RefreshCostsList() {
    const Ptr<ActorSchema> hero = Team().FindActorByRaceType(_raceType);
    const auto* row = ActorRows().FindActorRuneCostLevelData(hero->CachedRaceData()->roleType, hero->runeCostLv);
    if (!row) return;
    ListCosts(listCosts, row->levelUpCosts);
    WriteGoldCost(labelCost, row->levelUpCosts);
    switcherCanLevelUp->Switch(GameResourceDataUtil::CanPayCosts(row->levelUpCosts, Team(), Now()));
}
void UIActorRuneCostLevelUpPopup::OnSelectedGameResource(UIGameResourceListElem& element) { FindCost(element); }
void UIActorRuneCostLevelUpPopup::OnLevelUpBtnClicked() {
    LevelUpActorRuneCostLevelSequence::Run(_raceType, {this, [this](bool done) {
        // Answers Yes only after a completed level up; otherwise the popup stays for another try.
        if (done) Yes();
    }});
}

void UIActorRuneCostLevelUpResultPopup::Show(int32_t raceType, int32_t level) {
    const RaceData* race = ActorRows().FindRaceData(raceType);
    // level is the one just reached, so level 3 compares rows 2 and 3; if either is missing, no
    // popup opens.
    const ActorRuneCostLevelData* before = race ? ActorRows().FindActorRuneCostLevelData(race->roleType, level - 1) : nullptr;
    const ActorRuneCostLevelData* now = race ? ActorRows().FindActorRuneCostLevelData(race->roleType, level) : nullptr;
    if (!before || !now) return;
    auto* popup = UIPopupBase::Show<UIActorRuneCostLevelUpResultPopup>("Ui/Popup/Hero/ActorRuneCostLevelUpResultPopup");
    if (!popup) return;
    popup->labelRuneCostLv->SetText(Format("{0}", level));
    popup->labelPrevRuneCost->SetText(Format("{0}", before->maxRuneCost));
    popup->labelCurRuneCost->SetText(Format("{0}", now->maxRuneCost));
    popup->labelDesc->SetText(Localizer::LTFormat("code.uiactorrunecostleveluppopup.3", ActorDescTool::GetActorName(raceType)));
    UISoundTable::PlaySound(UISoundType::TeamLevelUp);
}

}  // namespace game
