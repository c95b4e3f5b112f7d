/*
 * Sends expeditions off and collects what they bring, several in one request. PreCheck narrows the
 * list to what can be done now, Execute sends one unit for each expedition left, and the units of
 * the answer are then applied to the team one after another. The shared SendUnits does the
 * sending, while StartAll and Collect supply the change for a unit and what follows the last.
 * Popups use Startable, EnergyOf and OfferEnergy on their own as well, to reckon before anything
 * is sent.
 */
#include "screens/mission/ExpeditionSequences.h"

#include <algorithm>
#include <map>

#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/modes/ManorDeals.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/economy/ViewCommonUtil.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/AdventureRequests.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;
using Expeditions = List<Ptr<ExpeditionSchema>>;

/// Several at once: each unit of the answer is one expedition that the server has agreed to.
class UnitSequence : public RequestSequence {
public:
    explicit UnitSequence(Expeditions expeditions) : expeditions(std::move(expeditions)) {}

protected:
    // R is the request, change turns one agreed unit into its change of the team, and done runs
    // once after all units have been applied. Either done or a failed report ends it.
    template <class R, class Change, class Done>
    void SendUnits(const Report& report, Change change, Done done) {
        typename R::RequestData data;
        data.units = Empty;
        for (const auto& expedition : expeditions) {
            const auto unit = std::make_shared<typename R::RequestUnit>();
            unit->uid = expedition->uid;
            // Settled at compile time by the fields of the request: a unit without a degree
            // carries the uid alone.
            if constexpr (requires { unit->degree; }) {
                unit->degree = expedition->degree;
                unit->squadIdx = ExpeditionUtil::GetSquadIdx(*expedition);
                unit->repeatCnt = ExpeditionUtil::GetRepeatCnt(Team(), *expedition, Now());
            }
            data.units.push_back(unit);
        }
        // Holding self keeps the sequence alive until the answer is there.
        AskServer<R>(std::move(data), [self = shared_from_this(), report, change, done](const auto& answer) {
            // An answer without units means that the server agreed to none of them, which is told
            // as an error instead of passing for success.
            if (answer.units.empty()) return Refuse(report, "Error_TimeError");
            // Stops at the first unit that can't be applied. Those before it stay applied, and
            // done isn't called.
            for (const auto& unit : answer.units)
                if (!ApplyAnswer(*unit, change(*unit, GameClient::Instance().LastTimestamp())).isApplied) return report(false);
            done(answer);
        }, [report] { report(false); });
    }

    Expeditions expeditions;
};

class StartAll final : public UnitSequence {
public:
    using UnitSequence::UnitSequence;

protected:
    void PreCheck(Report report) override {
        // Someone who sends a single expedition is told why it can't go. Out of several, those
        // that can't are dropped by Startable without a word.
        if (expeditions.size() == 1 && !StartExpeditionSequence::Check(*expeditions[0])) return report(false);
        expeditions = StartExpeditionSequence::Startable(expeditions);
        report(!expeditions.empty());
    }
    void Execute(Report report) override {
        SendUnits<GameRequest::StartExpedition>(report, [](const auto& unit, int64_t now) {
            const GameRequest::StartExpedition::RequestUnit& agreed = *unit.reqUnit;
            // The manor's new state is taken over before Start counts the expedition in the team.
            if (unit.manorDefense && unit.manor)
                ManorDeals::Follow(*Team().GetManorDefense(), ExpeditionSchemaUtil::GetManorType(agreed.uid), *unit.manorDefense,
                                   *unit.manor);
            // Squad, degree and number of battles come from the unit the server has agreed to, not
            // from the expedition, which may have changed while the request was out.
            return ExpeditionUtil::Start(Team(), agreed.uid, agreed.squadIdx, agreed.degree, agreed.repeatCnt, now);
        }, [report](const auto&) { report(true); });
    }
};

class Collect final : public UnitSequence {
public:
    using UnitSequence::UnitSequence;

protected:
    void PreCheck(Report report) override {
        // Leaves those that are back and wait to be collected; with none left, the check further
        // down reports false.
        std::erase_if(expeditions, [](const auto& expedition) {
            return ExpeditionUtil::GetExpeditionState(Team(), *expedition, Now()) != ExpeditionState::WaitComplete;
        });
        // Room is checked for the stage's rewards once per battle: 2 entries and 3 battles make 6.
        // An expedition whose stage isn't found adds nothing.
        List<Ptr<RewardGenData>> most = Empty;
        for (const auto& expedition : expeditions)
            if (const StageData* stage = ExpeditionUtil::GetStage(*expedition))
                for (int32_t i = 0; i < expedition->repeatCnt; ++i)
                    most.insert(most.end(), stage->rewardGens.begin(), stage->rewardGens.end());
        GameResources notAppliable;
        if (ViewCommonUtil::CheckBagSpace(most, notAppliable)) return report(!expeditions.empty());
        using Popup = GameResourceNotAppliablePopupUtil;
        Popup::Show(notAppliable, Popup::RewardOption::OnlyMoveView, nullptr);
        // Nothing has been sent yet, so the rewards still wait and can be collected once there is
        // room.
        report(false);
    }
    void Execute(Report report) override {
        SendUnits<GameRequest::GetExpeditionReward>(report, [](const auto& unit, int64_t now) {
            return ExpeditionUtil::Collect(Team(), *Team().GetExpedition(unit.reqUnit->uid), now);
        }, [report](const auto& answer) {
            // The rewards of all units are thrown together and merged, so that the popups show one
            // haul rather than one for each expedition. Success is reported from the callback
            // handed to those popups.
            GameResources came = Empty;
            for (const auto& unit : answer.units) came.insert(came.end(), unit->rewards.begin(), unit->rewards.end());
            std::erase_if(came, [](const auto& reward) { return IsPractice(GameResourceType(reward->type)); });
            UIRewardPopupUtil::ShowRewardPopupsInSequence(GameResourceDataUtil::MergeGameResources(came), [report] { report(true); });
        });
    }

private:
    /// What heroes and the company learn isn't shown among the things.
    static bool IsPractice(GameResourceType type) { return type >= GameResourceType::TeamExp && type <= GameResourceType::HunterExp; }
};

}  // namespace

// True when nothing is in the way. Otherwise it has already told the player: missing energy opens
// the offer, other reasons an alert.
bool StartExpeditionSequence::Check(const ExpeditionSchema& expedition) {
    const char* whyNot = ExpeditionUtil::WhyNot(Team(), expedition, Now());
    if (whyNot == ExpeditionUtil::NoEnergy) OfferEnergy(whyNot);
    else if (whyNot) UIAlert::Refuse(whyNot);
    return !whyNot;
}
void StartExpeditionSequence::OfferEnergy(const char* words) {
    // The callback leaves a mark with the expedition screen, if that has a parameter, so that the
    // popup can be shown again there.
    UIGameResourceLocationInfoPopup::Show(Localizer::LT(words), true, GameResourceType::Energy, [] {
        if (auto* road = ViewLoader::Instance().GetViewParam<ExpeditionViewParam>(ViewType::ExpeditionView))
            road->showGameResourceLocationInfoPopup = true;
    }, nullptr);
}

// Goes through the list in its order and gives battles to whoever comes first. With 5 left and
// squads that want 3, 3 and 2, the first takes 3, the second finds 2 and is passed over, the third
// takes the last 2.
Expeditions StartExpeditionSequence::Startable(const Expeditions& expeditions) {
    const int64_t now = Now();
    std::map<int32_t, int32_t> left;  // battles, by the mission, or the kind whose squads share them
    Expeditions chosen = Empty;
    for (const auto& expedition : expeditions) {
        const char* whyNot = ExpeditionUtil::WhyNot(Team(), *expedition, now);
        // Missing energy doesn't drop an expedition here, as it is a matter of the whole sum,
        // which ClickStartAll checks.
        if (ExpeditionUtil::GetExpeditionState(Team(), *expedition, now) != ExpeditionState::Ready ||
            (whyNot && whyNot != ExpeditionUtil::NoEnergy))
            continue;
        const bool isShared = ExpeditionUtil::UsesSquads(*expedition);
        // Kinds with shared battles are entered below zero and single missions by their own
        // number, so kind 2 (-2) and mission 2 don't draw on the same count.
        const auto [counted, isNew] = left.try_emplace(isShared ? -int32_t(ExpeditionSchemaUtil::GetExpeditionType(expedition->uid))
                                                                : ExpeditionSchemaUtil::GetMissionType(expedition->uid),
                                                       0);
        // Asked once per key; from then on the count kept here is right, since the team doesn't
        // know yet who has been chosen.
        if (isNew) counted->second = ExpeditionUtil::GetRemainedExpeditionCnt(Team(), *expedition, now);
        const int32_t battles = ExpeditionUtil::GetRepeatCnt(Team(), *expedition, now);
        if (counted->second < battles) continue;
        counted->second -= battles;
        chosen.push_back(expedition);
    }
    return chosen;
}

int32_t StartExpeditionSequence::EnergyOf(const Expeditions& expeditions) {
    int32_t energy = 0;
    // A cost below zero counts as nothing, so that it can't make the others cheaper: -1 and 20
    // give 20, not 19.
    for (const auto& expedition : expeditions) energy += std::max(0, ExpeditionUtil::GetExpeditionEnergyCost(Team(), *expedition, Now()));
    return energy;
}

void StartExpeditionSequence::Run(const Expeditions& expeditions, Report callback) {
    StartFlow<StartAll>(std::move(callback), expeditions);
}
void GetExpeditionRewardSequence::Run(const Expeditions& expeditions, Report callback) {
    StartFlow<Collect>(std::move(callback), expeditions);
}

}  // namespace game
