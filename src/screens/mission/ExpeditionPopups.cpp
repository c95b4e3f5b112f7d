/*
 * Shows the popups of expeditions: asking before one squad or all of them go, telling who a squad
 * is, and leading to the screen where it fights. The free functions at the top supply names,
 * degrees and heroes, and tell manor expeditions from mission ones by whether manor data are
 * found. The two start popups remember what they have shown, battles or energy, and compare it
 * again on the click, so that nobody agrees to a higher price unseen. Sending the squads off is
 * left to StartExpeditionSequence, whose callback closes the popup.
 */
#include "screens/mission/ExpeditionPopups.h"

#include <algorithm>
#include <utility>

#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/modes/StageDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/ui/UILabel.h"
#include "screens/manor/ManorDefenseView.h"
#include "screens/mission/ChosenMission.h"
#include "screens/mission/ExpeditionSequences.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "screens/team/ShownPower.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIExpeditionStartPopup, labelDesc, labelRepeatTime, labelRepeatEnergy, labelRemainCnt, listActors, listRewards, switcherHasRewards,
        switcherKnowsLess)
METHODS(UIExpeditionStartPopup, StartRepeatExpedition)
MEMBERS(UIExpeditionAllStartPopup, labelDesc, labelEnergyCost)
METHODS(UIExpeditionAllStartPopup, ClickStartAll)
MEMBERS(UIExpeditionSquadInfoPopup, labelDesc, labelSuggestedBattlePower, labelTeamBattlePower, labelMoveView, listActors)
METHODS(UIExpeditionSquadInfoPopup, MoveView)
MEMBERS(UIExpeditionInfoPopup)

namespace {

String Number(int32_t value) { return FormatValue(value).Text("N0"); }

}  // namespace

String PlaceOfExpedition(const ExpeditionSchema& expedition) {
    const ManorData* manor = expedition.GetCachedManorData();
    return manor ? ManorDefenseDescTool::BuildManorName(manor->type)
                 : StageDescTool::BuildMissionName(MissionType(ExpeditionSchemaUtil::GetMissionType(expedition.uid)));
}
// The squad's number is added only where the expedition uses squads: place "Night of Ink" and
// squad 2 go into the text together, otherwise the place stands alone.
String NameOfExpedition(const ExpeditionSchema& expedition) {
    const String place = PlaceOfExpedition(expedition);
    const int32_t squad = ExpeditionSchemaUtil::GetMissionSquadNum(expedition.uid);
    return ExpeditionUtil::UsesSquads(expedition) ? Localizer::LTFormat("code.uiexpeditioninfo.11", place, squad) : place;
}
String DegreeOfExpedition(const ExpeditionSchema& expedition) {
    return expedition.GetCachedManorData()
               ? ManorDefenseDescTool::BuildManorDegreeName(expedition.degree)
               : StageDescTool::BuildMissionDegree(MissionType(ExpeditionSchemaUtil::GetMissionType(expedition.uid)), expedition.degree);
}

// The list can be shorter than the squad: empty slots are passed over, and so are ids for which
// the team finds no hero.
List<Ptr<ActorSchema>> HeroesOfExpedition(const ExpeditionSchema& expedition) {
    List<String> ids = expedition.curActorIds;
    // No end time means that they haven't set out, so the squad as it stands now is taken.
    // Otherwise the ids kept with the expedition count, whatever has been changed in the squad
    // since.
    if (expedition.endTime == 0) {
        ids = Empty;
        if (const auto squad = Team().GetSquad(ExpeditionUtil::GetSquadIdx(expedition)))
            for (const auto& slot : squad->slots)
                if (slot) ids.push_back(slot->actorId);
    }
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const String& id : ids)
        if (const auto hero = Team().FindActor(id)) heroes.push_back(hero);
    return heroes;
}
void ShowHeroesOf(const ExpeditionSchema& expedition, UIActorList& list) {
    // Set before Renew, so that the elements are already treated this way when the list is filled.
    list.postProcessor = [](UIActorListElem& elem) { elem.SetParamOnly(UIActorInfoParam::Own()); };
    list.SetSourceList(HeroesOfExpedition(expedition)).Renew();
}

// ---- one squad ----

void UIExpeditionStartPopup::Show(const Ptr<ExpeditionSchema>& expedition, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIExpeditionStartPopup>("Ui/Popup/ExpeditionStartPopup", std::move(callback)))
        popup->Init(expedition);
}
// Runs on opening and again from StartRepeatExpedition when the count has grown, so it has to
// write each label and switch anew.
void UIExpeditionStartPopup::Init(const Ptr<ExpeditionSchema>& expedition) {
    _schema = expedition;
    // Kept in _battles as the number the player has read; the click is measured against it.
    const int32_t battles = _battles = ExpeditionUtil::GetRepeatCnt(Team(), *expedition, Now());
    const bool hasSquads = ExpeditionUtil::UsesSquads(*expedition);
    labelDesc->SetText(
        Localizer::LTFormat("code.uiexpeditionstartpopup.1", NameOfExpedition(*expedition), DegreeOfExpedition(*expedition)));
    // An expedition with squads is counted as one, others show how many can be out at most.
    labelRemainCnt->SetText(
        Localizer::LTFormat("code.uiexpeditionstartpopup.5", battles, hasSquads ? 1 : ExpeditionUtil::GetMaxExpeditionCnt(*expedition)));
    labelRepeatTime->SetText(TimeFormatter::GetRemainTimeString(ExpeditionUtil::GetDuration(*expedition, battles)));
    labelRepeatEnergy->SetText(Number(ExpeditionUtil::GetExpeditionEnergyCost(Team(), *expedition, Now())));
    ShowHeroesOf(*expedition, *listActors);
    const MissionData* mission = expedition->GetCachedMissionData();
    Switch(switcherHasRewards, mission != nullptr);
    const int32_t power = Team().CalcSquadBattlePower(ExpeditionUtil::GetSquadIdx(*expedition));
    // On when the squad's power would lead to a higher degree than the one it is sent to: degree 2
    // chosen and 3 found turns it on, 2 and 2 leaves it off. Manor expeditions have no mission, so
    // it stays off for them.
    Switch(switcherKnowsLess,
           mission && ExpeditionSchemaUtil::GetMissionExpeditionDegree(
                          mission->missionType, Team().GetMission(mission->missionType)->degree, power) > expedition->degree);
    // The list of rewards is optional in the layout, hence the second check.
    if (mission && listRewards)
        ChosenMission{Team().GetMission(mission->missionType), expedition->degree, ExpeditionUtil::GetSquadIdx(*expedition)}.ShowRewards(
            *listRewards);
}
void UIExpeditionStartPopup::StartRepeatExpedition() {
    // Midnight has brought more of them: he reads first what they take.
    if (ExpeditionUtil::GetRepeatCnt(Team(), *_schema, Now()) > _battles) return Init(_schema);
    // A refusal leaves the popup open, so the player can try again or close it himself.
    StartExpeditionSequence::Run({_schema}, {this, [this](bool isStarted) {
        if (!isStarted) return;
        UISoundTable::PlaySound(UISoundType::ExpeditionStart);
        CloseWithResult(UIPopupResult::Yes);
    }});
}

// ---- all that can ----

void UIExpeditionAllStartPopup::Show(const List<Ptr<ExpeditionSchema>>& expeditions, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIExpeditionAllStartPopup>("Ui/Popup/ExpeditionAllStartPopup", std::move(callback));
    if (!popup) return;
    popup->_expeditions = expeditions;
    // Kept as the price that has been shown, for ClickStartAll to compare with.
    popup->_totalEnergyCost = StartExpeditionSequence::EnergyOf(expeditions);
    popup->labelDesc->SetText(Localizer::LTFormat("ui.expedition.all", int32_t(expeditions.size())));
    popup->labelEnergyCost->SetText(Number(popup->_totalEnergyCost));
}
void UIExpeditionAllStartPopup::ClickStartAll() {
    const int32_t energy = StartExpeditionSequence::EnergyOf(_expeditions);
    // exchange stores the new price and hands back the one shown. Shown 30 and now 45: 45 is
    // stored and written, and nothing starts; on the next click 45 isn't below 45, so it goes on.
    // A price that has fallen from 30 to 20 goes on at once, and 20 is what the energy is checked
    // against.
    if (std::exchange(_totalEnergyCost, energy) < energy) return labelEnergyCost->SetText(Number(energy));
    // Startable lets expeditions through that lack nothing but energy, so the sum for all of them
    // has to be checked here, before they are sent.
    if (Team().GetCurEnergy(Now()) < _totalEnergyCost) {
        StartExpeditionSequence::OfferEnergy("code.uiexpeditionallstartpopup.1");
        return CloseWithResult(UIPopupResult::Cancel);
    }
    StartExpeditionSequence::Run(_expeditions, {this, [this](bool isStarted) {
        if (isStarted) UISoundTable::PlaySound(UISoundType::ExpeditionStart);
        // Unlike the popup for one squad, this one closes after a refusal too, and the result
        // tells the caller which it was.
        CloseWithResult(isStarted ? UIPopupResult::Yes : UIPopupResult::Close);
    }});
}

// ---- who they are ----

void UIExpeditionSquadInfoPopup::Show(const Ptr<ExpeditionSchema>& expedition, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<UIExpeditionSquadInfoPopup>("Ui/Popup/ExpeditionSquadInfoPopup", std::move(callback)))
        popup->Init(expedition);
}
void UIExpeditionSquadInfoPopup::Init(const Ptr<ExpeditionSchema>& expedition) {
    _expedition = expedition;
    const int32_t squadIdx = ExpeditionUtil::GetSquadIdx(*expedition);
    const MissionData* mission = expedition->GetCachedMissionData();
    const StageData* stage = ExpeditionUtil::GetStage(*expedition);
    labelDesc->SetText(
        Localizer::LTFormat("code.uiexpeditionsquadinfopopup.1", NameOfExpedition(*expedition), DegreeOfExpedition(*expedition)));
    // The button's words follow the same three ways that MoveView takes: manor, mission with
    // several squads, ordinary mission. Change both together.
    labelMoveView->SetText(Localizer::LT(!mission                 ? "code.uiexpeditionsquadinfopopup.5"
                                         : mission->useMultiSquad ? "code.uiexpeditionsquadinfopopup.4"
                                                                  : "code.uiexpeditionsquadinfopopup.3"));
    // Missions take their advice from ChosenMission, manors have it calculated for the squad and
    // the stage. With neither a mission nor a stage it is 0.
    const int32_t advised = mission ? ChosenMission{Team().GetMission(mission->missionType), expedition->degree, squadIdx}.SuggestedPower()
                            : stage ? SuggestedTeamBattlePowerCalculator::Calc(squadIdx, *stage)
                                    : 0;
    labelSuggestedBattlePower->SetText(Number(advised));
    ShowHeroesOf(*expedition, *listActors);
    List<String> ids = Empty;
    // Taken from the list that ShowHeroesOf has just filled, so that the power is that of the
    // heroes shown; the list must be filled first.
    for (const auto& hero : listActors->Sources()) ids.push_back(hero->_id);
    // Heroes can wear different equipment for different kinds of squad; the power is counted with
    // the preset that belongs to this one.
    const EquipPresetIdx outfit = EquipPresetIdxUtil::GetEquipPresetIdxBySquadType(SquadSchemaUtil::GetSquadType(squadIdx));
    ShownPower::Write(labelTeamBattlePower, Team().CalcBattlePowerByActorIds(ids, int32_t(outfit)), advised);
}
void UIExpeditionSquadInfoPopup::MoveView() {
    // Manors have to be dealt with first: further down the mission data are used without asking
    // whether there are any.
    if (const ManorData* manor = _expedition->GetCachedManorData()) {
        const auto param = std::make_shared<ManorDefenseViewParam>();
        param->manorType = manor->type;
        param->degree = _expedition->degree;
        // Squads are numbered from 1 in the uid and from 0 on the screen: squad 2 becomes index 1.
        // The guest missions below do the same.
        param->squadSubIdx = ExpeditionSchemaUtil::GetManorDefenseSquadNum(_expedition->uid) - 1;
        return ViewLoader::Instance().PushAndRemoveCurViewWhenNextPush(ViewType::ManorDefenseView, param);
    }
    const Ptr<MissionSchema> mission = Team().GetMission(ExpeditionSchemaUtil::GetMissionType(_expedition->uid));
    if (_expedition->GetCachedMissionData()->useMultiSquad) {
        const auto param = std::make_shared<AdventMissionViewParam>();
        param->selectedMissionType = mission->type;
        param->selectedDegree = _expedition->degree;
        param->selectedMultiSquadIdx = ExpeditionSchemaUtil::GetMissionSquadNum(_expedition->uid) - 1;
        return ViewLoader::Instance().PushAndRemoveCurViewWhenNextPush(ViewType::AdventMissionView, param);
    }
    // Only the way to an ordinary mission asks whether it is unlocked; if it isn't, no screen is
    // pushed.
    if (!StartMissionBattleUtil::CheckMissionUnlocked(*mission, true)) return;
    const auto param = std::make_shared<NormalMissionEntryViewParam>();
    param->missionSchema = mission;
    // The entry screen wants the degree as two parts, a higher and a lower one. Where the data
    // can't split it, both keep what the parameter starts with.
    if (const auto step = _expedition->GetCachedMissionData()->GetHigherAndLowerDegree(_expedition->degree)) {  // that is theirs
        param->selectedHigherDegree = step->higher;
        param->selectedLowerDegree = step->lower;
    }
    ViewLoader::Instance().PushAndRemoveCurViewWhenNextPush(ViewType::NormalMissionEntryView, param);
}

void UIExpeditionInfoPopup::Show(UIPopupCallback callback) {
    UIPopupBase::Show<UIExpeditionInfoPopup>("Ui/Popup/ExpeditionInfoPopup", std::move(callback));
}

}  // namespace game
