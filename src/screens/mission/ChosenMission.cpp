/*
 * Answers what can be done with one mission at one degree with one squad, and leads the player
 * into the battle. The questions are worked out anew from the team's data at each call, so they
 * follow purchases and time without any refresh. Begin() runs Check(), then asks about full bags
 * and weak squads, and then stores the state from before the battle and starts it. The popups
 * answer later, so their callbacks carry copies of this value and a checked reference to the
 * screen's owner.
 */
#include "screens/mission/ChosenMission.h"

#include <algorithm>

#include "account/adventure/MissionSchemaUtil.h"
#include "account/economy/RewardPictures.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "battle/show/report/GameRankObjectiveDescTool.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Component.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/mission/MissionUtil.h"
#include "screens/mission/UIBattleContinuousInfo.h"
#include "screens/mission/UIMissionCntChargePopup.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/menu/UIContentsNoticePopup.h"
#include "screens/parts/menu/Ways.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {
namespace {

/// Everything that a draw may bring.
void AddUnits(const GotchaData* gotcha, List<Ptr<RewardGenData>>& rewards) {
    if (!gotcha) return;
    const auto add = [&rewards](const auto& table) {
        if (!table) return;
        for (const auto& pack : table->groupPacks)
            for (const auto& group : pack->groups)
                for (const auto& unit : group->units) rewards.push_back(unit);
    };
    add(gotcha->table);
    // The guaranteed table counts only if the draw has chances that lead to it.
    if (!gotcha->guaranteeChances.empty()) add(gotcha->guaranteeTable);
}

// One entry for each hero found, in the order of the slots. Races can repeat, and an empty or
// missing squad gives an empty list.
std::vector<int32_t> RacesOf(int32_t squadIdx) {
    std::vector<int32_t> races;
    if (const Ptr<SquadSchema> squad = Team().GetSquad(squadIdx))
        for (const auto& slot : squad->slots)
            if (const Ptr<ActorSchema> hero = Team().FindActor(slot->actorId)) races.push_back(hero->race);
    return races;
}

}  // namespace

// ---- what it is ----

const MissionData& ChosenMission::Data() const { return *MissionUtil::DataOf(*mission); }
const StageData* ChosenMission::Stage() const { return RowOf::Stage(Data().GetStageIdByDegree(degree)); }
// Victory itself is left out, as it is no extra demand. With no other objective the text stays
// empty, without the words around it.
String ChosenMission::StarsAsked() const {
    String asked;
    if (const StageData* stage = Stage())
        for (const auto& objective : stage->rankObjectives)
            if (objective->condition != int32_t(GameObjectiveConditionType::StageVictory))
                asked += (asked.empty() ? "" : " · ") + GameRankObjectiveDescTool::BuildDesc(*objective);
    return asked.empty() ? asked : Localizer::LTFormat("ui.mission.stars", asked);
}
int32_t ChosenMission::SuggestedPower() const {
    const int32_t own = Data().GetBattlePower(degree);
    const StageData* stage = Stage();
    // A power set for the degree wins. Without one it is calculated for this squad and stage, and
    // not below 0, so two squads may be advised differently.
    return own > 0 || !stage ? own : std::max(0, SuggestedTeamBattlePowerCalculator::Calc(squadIdx, *stage));
}

List<Ptr<RewardGenData>> ChosenMission::Rewards() const {
    List<Ptr<RewardGenData>> rewards = Empty;
    const StageData* stage = Stage();
    if (!stage) return rewards;
    const std::vector<int32_t> races = RacesOf(squadIdx);
    for (const auto& gotcha : Data().gotchaDatasByDegree.ValueAt(degree)) AddUnits(gotcha.get(), rewards);
    for (const auto& reward : stage->rewardGens) {
        if (reward->tag == int32_t(GameResourceTag::Hidden)) continue;
        // A card of no fixed race becomes one card for each hero of the squad: races 1, 3 and 3
        // give three cards. With an empty squad it isn't replaced and goes through the checks
        // below as it is.
        if (reward->item && reward->item->itemType == ItemTypeUtil::ActorCard_Wildcard && !races.empty()) {
            for (const int32_t race : races) {
                // Each race needs its own copy, since the type is written into it. One shared
                // entry would show the last race on all the cards.
                rewards.push_back(Clone(reward));
                rewards.back()->item->itemType = ItemTypeUtil::ToActorCardType(race);
            }
            continue;
        }
        if (reward->type != int32_t(GameResourceType::Gotcha)) {
            rewards.push_back(reward);
            continue;
        }
        // A draw isn't shown as such but as the units that it may bring. One that can't be found
        // adds nothing.
        const GotchaBalanceData* gotchas = BalanceManager::GetGotchaBalanceData();
        if (reward->gotcha && gotchas) AddUnits(gotchas->FindGotchaData(reward->gotcha->gotchaId), rewards);
    }
    return rewards;
}

/// What only somebody brings who doesn't go is marked.
void ChosenMission::ShowRewards(UIRewardGenList& list) const {
    // The races are captured by value, because the list calls this for its elements after the
    // method may have ended. It has to be set before Renew().
    list.postProcessor = [races = RacesOf(squadIdx)](UIRewardGenListElem& elem) {
        const auto& only = elem.Source()->constraint;
        elem.SetTagActive("Constrainted", only && only->reqRaceType > 0 && std::ranges::find(races, only->reqRaceType) == races.end());
    };
    list.SetSourceList(Rewards()).Renew();
}

List<String> ChosenMission::UsedActorIds() const { return StartMissionBattleUtil::UsedActorIds(*mission); }

int32_t ChosenMission::ExpeditionUid() const {
    const bool hasSquads = Data().useMultiSquad;
    // Several squads are numbered from 1 within their mission: if its first squad is 20, squad 22
    // gets number 3. A single squad has number 1. The screen's timers and the expedition view find
    // a squad by this uid.
    return ExpeditionSchemaUtil::MakeUidOfMission(int32_t(hasSquads ? ExpeditionType::AdventMission : ExpeditionType::NormalMission),
                                                  mission->type,
                                                  hasSquads ? squadIdx - MissionUtil::MultiSquadIdx(mission->type, 0) + 1 : 1);
}
bool ChosenMission::IsSquadInExpedition() const {
    const Ptr<ExpeditionSchema> expedition = Team().GetExpedition(ExpeditionUid());
    const int64_t now = Now();
    // An endTime of 0 counts as not being on the road. The last second still counts as away, which
    // is why the screen's timer waits one longer.
    return expedition && expedition->endTime != 0 && now <= expedition->endTime;
}

int32_t ChosenMission::PowerOfBest() const {
    return HeroPower::OfBest(size_t(SquadSchemaUtil::GetMaxActorNumInSquad(squadIdx, Stage())), 0, UsedActorIds());
}
int32_t ChosenMission::PowerOfSquad() const {
    const Ptr<SquadSchema> squad = Team().GetSquad(squadIdx);
    // A squad that is empty or has somebody who has fought can't go as it is, so the best of those
    // still rested are counted in its place.
    const bool canGo = squad && !SquadSchemaUtil::IsEmptySquad(*squad) && !SquadSchemaUtil::HasAnyUsedActorInSquad(*squad, UsedActorIds());
    return canGo ? Team().CalcSquadBattlePower(squadIdx) : PowerOfBest();
}
bool ChosenMission::LeavesOutStronger() const {
    constexpr float Clearly = 1.1f;  // somebody's help may be worth the rest
    const int32_t last = int32_t(Data().stageIdsByDegree.size()) - 1, own = PowerOfSquad();
    const ChosenMission hardest{mission, Data().forceUnlockAllDegrees ? last : std::min(mission->degree, last), squadIdx};
    // The difference matters only while the squad is too weak for the hardest open degree. With a
    // squad of 1000, a best of 1050 isn't worth a word, but 1200 is.
    return !IsSquadInExpedition() && own < hardest.SuggestedPower() && float(PowerOfBest()) > Clearly * float(own);
}
int32_t ChosenMission::FittingDegree(const Ptr<MissionSchema>& mission, float share) {
    ChosenMission next{mission, 0, SquadSchemaUtil::GetSquadIdxFromMissionTypeAndDegree(mission->type, mission->degree)};
    if (next.Data().useMultiSquad) {
        // Judged by the next rested squad, or by the first one if none is found.
        const int32_t first = MissionUtil::MultiSquadIdx(mission->type, 0), rested = StartMissionBattleUtil::FindNextSquad(*mission, first);
        next.squadIdx = rested < 0 ? first : rested;
    }
    // A share below 1 makes the squad count for more: 800 at a share of 0.8 counts as 1000 and
    // reaches harder degrees. NextDegree() uses this to find how far the squad may dare to go.
    const auto power = int32_t(float(next.PowerOfSquad()) / share);
    return std::max(0, ExpeditionSchemaUtil::GetMissionExpeditionDegree(mission->type, mission->degree, power + 1));
}
int32_t ChosenMission::NextDegree(const Ptr<MissionSchema>& mission) {
    const auto isWon = [&](int32_t degree) { return mission->ranks.ValueAt(degree, 0) > 0; };
    const int32_t fits = FittingDegree(mission), dares = FittingDegree(mission, Dares);
    // The first degree not yet won, from the fitting one up to the daring one. If 2 fits, 4 is the
    // limit, and 2 and 3 are won, it is 4. If all are won, it stays at 2.
    for (int32_t degree = fits; degree <= dares; ++degree)
        if (!isWon(degree)) return degree;
    return fits;
}

// ---- may it begin? ----

/// New tries are the mission's own: those that its set shares come back with time alone.
static bool HasSetTries(const ChosenMission& chosen) { return MissionSchemaUtil::HasSetBattles(Team(), chosen.Data(), Now()); }
bool ChosenMission::HasTries() const { return StartMissionBattleUtil::CheckRemainedMissionBattleCnt(1, *mission); }
/// Without a try left the button stays lit where new ones are sold.
bool ChosenMission::CanBattle() const {
    return StartMissionBattleUtil::CheckDegree(*mission, degree, false) && MissionUtil::GetMissionState(*mission) == MissionState::Open &&
           !IsSquadInExpedition() && (HasTries() || PriceOfTry());
}
bool ChosenMission::CanRepeat() const {
    // A price is enough for CanBattle(), but not here: repeating needs a try that is really there.
    return HasTries() && CanBattle() &&
           ContinuousBattleUtil::CanDoContinuousBattleOfMission(*mission, degree) == ContinuousBattleUtil::CanDoResult::Ok;
}

bool ChosenMission::IsOverForToday() const {
    // A mission that isn't open is not over but closed, and the screen must not mix up the two.
    return !HasTries() && !PriceOfTry() && MissionUtil::GetMissionState(*mission) == MissionState::Open;
}

Ptr<GameResourceData> ChosenMission::PriceOfTry() const {
    // The number already bought picks the price, so after one purchase the second price applies.
    // While a try is left, or nothing more is sold, there is no price.
    const int32_t bought = mission->CalcChargeCnt(Now());
    const bool areSold = bought < Data().GetMaxChargeCnt() && HasSetTries(*this);
    return areSold && !HasTries() ? Data().GetChargeCost(bought) : nullptr;
}

bool ChosenMission::ShowPriceOfTry(const Ref<UILabel>& sum, const Ref<UISprite>& money) const {
    const Ptr<GameResourceData> price = PriceOfTry();
    // Without a price nothing is written, and the caller has to hide the labels by the result.
    if (!price) return false;
    Write(sum, Format("{0:N0}", price->point));
    if (money) money->SetSprite(RewardPictures::OfPoint(GameResourceType(price->type)));
    return true;
}

bool ChosenMission::Check(const Screen& screen) const {
    if (IsSquadInExpedition()) return UIAlert::Refuse("code.normalmissionentryview.9"), false;
    // The tries come after the rest, so that nobody buys any for a battle that he can't begin, and before they are merely refused.
    const bool hasTries = HasTries(), canGetSome = PriceOfTry() != nullptr;
    const bool isOpen = MissionUtil::GetMissionState(*mission) == MissionState::Open;
    if (!StartMissionBattleUtil::CheckDegree(*mission, degree, true)) return false;
    // Passed over in one case alone: an open mission without tries, but with some for sale. There
    // the state check would refuse before the purchase could be offered further down.
    if ((hasTries || !isOpen || !canGetSome) && !StartMissionBattleUtil::CheckMissionState(*mission, true)) return false;
    if (!StartBattleCommonUtil::CheckSquad(squadIdx, UsedActorIds(), true)) return false;
    // The squads of one mission may not share a hero, so all its places are compared, not just the
    // one that goes now.
    if (Data().useMultiSquad) {
        List<int32_t> squads = Empty;
        for (int32_t i = 0; i < Data().maxBattleCnt; ++i) squads.push_back(MissionUtil::MultiSquadIdx(mission->type, i));
        if (StartBattleCommonUtil::CheckHasDuplicatedActorInSquads(Team(), squads, true)) return false;
    }
    if (!hasTries) {
        // Buying doesn't start the battle. The check fails either way, the screen refreshes its
        // buttons, and the player presses again.
        UIMissionCntChargePopup::Show(mission, [owner = Ref<Component>(screen.owner), changed = screen.changed](UIPopupResult result) {
            if (owner && result == UIPopupResult::Yes) changed();
        });
        return false;
    }
    if (StartMissionBattleUtil::CheckEnergy(mission->type, degree)) return true;
    // Kept before the question, since a yes leads away to the shop and the player should find the
    // same choice on return.
    screen.keep();
    UIMessagePopup::Show(Empty, Localizer::LT("code.normalmissionentryview.11"), Localizer::LT("ui.missionentry.buyenergy"),
                         UIMessagePopup::OwnNo, [](UIPopupResult result) {
        if (result == UIPopupResult::Yes) Ways::specialShop("Energy", nullptr);
    });
    return false;
}

/// Before a full bag grows fuller, the player may make room, or go all the same.
void ChosenMission::AskAboutBags(const Screen& screen, Func<void()> goOn) const {
    GameResources notAppliable;
    // With enough room the battle goes on without a question. Otherwise two answers count: go all
    // the same, or leave to make room, for which the choice is kept first. Any other answer ends
    // it here.
    if (ViewCommonUtil::CheckBagSpace(Rewards(), notAppliable)) return goOn();
    using Popup = GameResourceNotAppliablePopupUtil;
    Popup::Show(notAppliable, Popup::RewardOption::CanBattle,
                [owner = Ref<Component>(screen.owner), keep = screen.keep, goOn](Popup::Result result) {
        if (!owner) return;
        if (result == Popup::Result::OverflowInventory) goOn();
        if (result == Popup::Result::OverflowInventoryAndMoveView) keep();
    });
}

void ChosenMission::AskAboutPower(const Screen& screen, Func<void()> goOn) const {
    // Exactly the advised power is enough and raises no question.
    if (Team().CalcSquadBattlePower(squadIdx) >= SuggestedPower()) return goOn();
    UIMessagePopup::Show(Empty, Localizer::LT("code.adventmissionview.1"), Localizer::LT("ui.hub.setout"), Localizer::LT("PopupBtn_Cancel"),
                         [owner = Ref<Component>(screen.owner), goOn](UIPopupResult result) {
        if (owner && result == UIPopupResult::Yes) goOn();
    });
}

void ChosenMission::Begin(const Screen& screen, bool doContinuousBattle) const {
    if (!Check(screen)) return;
    // Copies of this value and of the screen's callbacks go along, because the view calls Begin()
    // on a temporary that is gone by the time a popup is answered.
    const auto go = [self = *this, screen, doContinuousBattle] {
        const StageData* stage = self.Stage();
        if (!stage) return;
        const auto output = std::make_shared<BattleViewOutput>();
        output->storedSquadIdx = self.squadIdx;
        // Rank and open degree are noted before the battle can change them. The screen compares
        // them afterwards to see whether this was a first victory and what it has opened.
        output->storedStageRank = self.mission->ranks.ValueAt(self.degree, 0);
        output->storedDegree = self.mission->degree;
        // Choice and output must be stored before StartMission(), which leads away from the
        // screen.
        screen.keep();
        screen.setOut(output);
        if (doContinuousBattle) UIBattleContinuousInfo::Begin();
        StartMissionBattleUtil::StartMission(*stage, self.mission, self.squadIdx, doContinuousBattle, output, self.Data().useMultiSquad);
    };
    if (doContinuousBattle) {
        // Check() doesn't cover repeating, so it is asked here, and the answer itself tells which
        // alert to show. This way skips the questions about bags and power.
        const auto answer = ContinuousBattleUtil::CanDoContinuousBattleOfMission(*mission, degree);
        if (answer != ContinuousBattleUtil::CanDoResult::Ok) return ContinuousBattleUtil::ShowAlert(answer);
        UIContinuousBattleNoticePopup::ShowCommonPopup([owner = Ref<Component>(screen.owner), go](UIPopupResult result) {
            if (owner && result == UIPopupResult::Yes) go();  // the first report would ask what doesn't fit
        });
        return;
    }
    // Bags first, then power, then the start. Each step goes on only if the one before was passed
    // or answered with yes.
    AskAboutBags(screen, [self = *this, screen, go] { self.AskAboutPower(screen, go); });
}

}  // namespace game
