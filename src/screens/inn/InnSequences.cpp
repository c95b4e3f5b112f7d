/*
 * Carries a team's dealings with an inn guest: beginning and ending a friendship, an interaction,
 * and scouting. In each sequence PreCheck weighs the local team state and refuses with a text, Ask
 * puts a question where one is needed, and Execute sends the request and applies the outcome to
 * Team() through InnDeals. Interactions and scouting may then lead on to a scene, and report
 * through it.
 */
#include "screens/inn/InnSequences.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/inn/InnDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/InnRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "platform/FirebaseHelper.h"
#include "platform/GoogleAdMob.h"
#include "screens/inn/InnInteractionView.h"
#include "screens/inn/UIInnInteractionInfo.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/requests/InnRequests.h"
#include "ui/UIAlert.h"

namespace game {
namespace {

bool CanPay(const GameResources& costs) { return GameResourceDataUtil::CanPayCosts(costs, Team(), Now()); }

}  // namespace

// ---- a friendship begins, and ends ----

void CreateInnRelationSequence::Run(int32_t race, ResultCallback callback) {
    StartFlow<CreateInnRelationSequence>(std::move(callback), race);
}
void CreateInnRelationSequence::PreCheck(ResultCallback report) {
    // The obstacle is ruled out first because the price check below dereferences the race's inn
    // record and needs it to exist.
    if (const InnDeals::Obstacle why = InnDeals::ToCreate(Team(), _race)) return Refuse(report, why);
    if (!CanPay(InnRows().FindRelationData(_race)->costs)) return Refuse(report, "code.createinnrelationsequence.3");
    report(true);
}
void CreateInnRelationSequence::Execute(ResultCallback report) {
    // The lambda holds its own copy of the race, so it doesn't lean on this sequence when the
    // answer arrives.
    Send<GameRequest::CreateInnRelation>(report, {_race}, [race = _race](const auto&, int64_t) {
        if (auto* save = Session::Instance().TeamSaveData()) save->SaveInnInteractionProgressRate(race, 0);
        return InnDeals::Create(Team(), race);
    });
}

void DestroyInnRelationSequence::Run(int32_t race, ResultCallback callback) {
    StartFlow<DestroyInnRelationSequence>(std::move(callback), race);
}
void DestroyInnRelationSequence::PreCheck(ResultCallback report) {
    if (const InnDeals::Obstacle why = InnDeals::ToDestroy(Team(), _race)) Refuse(report, why);
    else report(true);
}
void DestroyInnRelationSequence::Execute(ResultCallback report) {
    Send<GameRequest::DestroyInnRelation>(report, {_race}, [race = _race](const auto&, int64_t) {
        // Destroy works on the team directly and leaves nothing to settle, hence the empty Deal.
        InnDeals::Destroy(Team(), race);
        UIAlert::Tell("code.destroyinnrelationsequence.3");
        return Deal{};
    });
}

// ---- and grows ----

void InteractionWithInnActorSequence::Run(int32_t race, int32_t interType, ResultCallback callback) {
    StartFlow<InteractionWithInnActorSequence>(std::move(callback), race, interType);
}
void InteractionWithInnActorSequence::PreCheck(ResultCallback report) {
    if (const InnDeals::Obstacle why = InnDeals::ToInteract(Team(), _race, _interType, Now())) return Refuse(report, why);
    const GameResources& costs = InnDeals::FindInteraction(_race, _interType)->costs;
    if (CanPay(costs)) return report(true);
    // The text follows from what the price contains, not from which part is short: a price of
    // points and an item gives text 5 even if only the points are lacking.
    const bool lacksThing = !GameResourceDataUtil::GetItemCostsToGameResource(costs).empty();
    Refuse(report, lacksThing ? "code.interactionwithinnactorsequence.5" : "code.interactionwithinnactorsequence.4");
}

void InteractionWithInnActorSequence::Ask(ResultCallback report) {
    // Only the advert needs a yes beforehand; other interactions go straight on.
    if (InnInteractionType(_interType) != InnInteractionType::Admob) return report(true);
    const auto watch = [report](bool isWanted) {
        if (!isWanted) return report(false);
        const Ptr<AdmobAdUnit>& unit = InnRows().admobAdUnit;
        SDK::GoogleAdMob::Instance().ShowRewardedAd(unit ? unit->aos : String(Empty), [report](bool isWatched) {
            // A broken-off advert isn't logged and reports false.
            if (isWatched) FirebaseHelper::WatchAd("interaction_with_actor");
            report(isWatched);
        });
    };
    Question(watch, "code.interactionwithinnactorsequence.6");
}

void InteractionWithInnActorSequence::Execute(ResultCallback report) {
    // Read before sending, since Interact is handed the new closeness and the old value is still
    // needed for the difference and for the scenes.
    const int32_t before = Team().inn->FindRelation(_race)->closeness;
    Send<GameRequest::InteractionWithInnActor>(report, {_race, _interType},
                                               [race = _race, type = _interType](const auto& answer, int64_t now) {
        return InnDeals::Interact(Team(), race, type, answer.closeness, now);
    }, [race = _race, before, report](const auto& answer, const auto&) {
        // A negative closeness counts as 0 here: 30 before and -1 in the answer shows a change of
        // -30.
        UIInnInteractionAlert::Show(std::max(answer.closeness, 0) - before);
        TeamSaveData& save = *Session::Instance().TeamSaveData();
        const int32_t rate = InnDeals::GetClosenessRate(race, answer.closeness);
        const int32_t order = InnRows().GetInteractionEventOrder(rate);
        // What lies behind them was told, maybe on another device. Whoever has fallen out and made up again doesn't hear it twice.
        const int32_t told = std::max(save.LoadInnInteractionProgressRate(race), InnDeals::GetClosenessRate(race, before));
        // Only a higher step than the one told plays a scene. From step 0 straight to step 2,
        // scene 2 alone is played.
        if (order <= InnRows().GetInteractionEventOrder(told)) return report(true);
        // Saved before the scene starts, so breaking it off doesn't make it due again.
        save.SaveInnInteractionProgressRate(race, rate);
        InnInteractionView::PlayEvent(race, order, answer.rewards, [report] { report(true); });
    });
}

void ScoutInnActorSequence::Run(int32_t race, ResultCallback callback) { StartFlow<ScoutInnActorSequence>(std::move(callback), race); }
void ScoutInnActorSequence::PreCheck(ResultCallback report) {
    if (const InnDeals::Obstacle why = InnDeals::ToScout(Team(), _race)) return Refuse(report, why);
    // Scout is called here for its price alone, and again in Ask and Execute, so it must not
    // change the team by itself.
    if (!CanPay(InnDeals::Scout(Team(), _race).costs)) return Refuse(report, "code.scoutinnactorsequence.2");
    report(true);
}
void ScoutInnActorSequence::Ask(ResultCallback report) {
    const GameResources costs = InnDeals::Scout(Team(), _race).costs;
    // Only the first cost decides: 500 of a point type is named in the question, while an item or
    // an empty price gets the general one.
    if (!costs.empty() && GameResourceDataUtil::IsPointType(costs[0]->type))
        Question(report, "code.scoutinnactorsequence.4", costs[0]->point);
    else Question(report, "code.scoutinnactorsequence.3");
}
void ScoutInnActorSequence::Execute(ResultCallback report) {
    Send<GameRequest::ScoutInnActor>(report, {_race}, [race = _race](const auto&, int64_t) { return InnDeals::Scout(Team(), race); },
                                     [race = _race, report](const auto& answer, const auto&) {
        // Scouting plays this scene whatever the closeness, so the saved rate is neither read nor
        // written.
        constexpr int32_t LastScene = 3;
        InnInteractionView::PlayEvent(race, LastScene, answer.rewards, [report] { report(true); });
    });
}

}  // namespace game
