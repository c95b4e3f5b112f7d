// Squads that go by themselves: the server counts their battles when they leave, and draws what they bring when they are back.

#include "account/adventure/ExpeditionUtil.h"
#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "data/ManorRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "server/requests/AdventureRequests.h"

namespace game {
namespace {

/// Who can't go stays; the others are told in the answer.
const Answers<GameRequest::StartExpedition> start([](Caller& caller, const auto& sent, auto& answer) {
    TeamSchema& team = caller.Team();
    // The list is there even if nobody can go. A unit that is refused is passed over without an
    // exception, so it doesn't keep the others from leaving.
    answer.units = Empty;
    for (const auto& asked : sent.units) {
        // The trip is written down in a local record first, so a unit that is turned away leaves
        // the team's own expedition as it was.
        ExpeditionSchema wanted;
        wanted.uid = asked->uid;
        wanted.degree = asked->degree;
        const Ptr<ExpeditionSchema> own = team.GetExpedition(asked->uid);
        // An endTime other than zero marks a squad that is out already. WhyNot gives a reason, and
        // having one means staying.
        if ((own && own->endTime != 0) || ExpeditionUtil::WhyNot(team, wanted, caller.Now())) continue;

        const auto unit = std::make_shared<GameRequest::StartExpedition::ResponseUnit>();
        // A copy of what was asked, in which the server then puts its own squadIdx and repeatCnt.
        // What the client sent in these two counts for nothing, and Start is given the corrected
        // values.
        unit->reqUnit = std::make_shared<GameRequest::StartExpedition::RequestUnit>(*asked);
        unit->reqUnit->squadIdx = ExpeditionUtil::GetSquadIdx(wanted);
        unit->reqUnit->repeatCnt = ExpeditionUtil::GetRepeatCnt(team, wanted, caller.Now());
        ExpeditionUtil::CountBattles(team, wanted, unit->reqUnit->repeatCnt, caller.Now());
        Agree(caller, *unit,
              ExpeditionUtil::Start(team, wanted.uid, unit->reqUnit->squadIdx, wanted.degree, unit->reqUnit->repeatCnt, caller.Now()));
        // A trip goes either to a manor or on a mission. Without manor data it is taken for a
        // mission, and the mission data is then used unchecked. Both are looked up after Start, so
        // the answer shows them as they are once the squad has left.
        if (const ManorData* manor = wanted.GetCachedManorData()) {
            unit->manorDefense = team.GetManorDefense();
            unit->manor = unit->manorDefense->GetManor(manor->type);
        } else {
            const MissionData& mission = *wanted.GetCachedMissionData();
            unit->mission = team.GetMission(mission.missionType);
            unit->missionSet = team.GetMissionSet(mission.setType);
        }
        answer.units.push_back(unit);
    }
});

const Answers<GameRequest::GetExpeditionReward> collect([](Caller& caller, const auto& sent, auto& answer) {
    TeamSchema& team = caller.Team();
    answer.units = Empty;
    for (const auto& asked : sent.units) {
        const Ptr<ExpeditionSchema> own = team.GetExpedition(asked->uid);
        // Whoever is still on the way, or was never sent, is left out of the answer.
        if (!own || ExpeditionUtil::GetExpeditionState(team, *own, caller.Now()) != ExpeditionState::WaitComplete) continue;
        const StageData* stage = ExpeditionUtil::GetStage(*own);
        List<int32_t> races = Empty;
        // The races are gathered before Collect is handed the expedition. A hero who is no longer
        // in the team is skipped.
        for (const String& id : own->curActorIds)
            if (const auto hero = team.FindActor(id)) races.push_back(hero->race);

        const auto unit = std::make_shared<GameRequest::GetExpeditionReward::ResponseUnit>();
        unit->reqUnit = asked;
        unit->rewards = Empty;
        MersenneTwister random(NewSeed());
        // Each battle draws once more from the same generator and adds to the same list, so a
        // repeatCnt of 3 piles up three draws. Without a stage nothing is drawn, yet the squad is
        // still collected.
        for (int32_t i = 0; stage && i < own->repeatCnt; ++i)
            RewardMaker::MakeGameResourcesFromRewardGenDatas(stage->rewardGens, &races, random, unit->rewards);
        // Rewards of this type are taken out after the draw and before Agree is handed the unit,
        // so they reach neither it nor the client.
        std::erase_if(unit->rewards, [](const auto& reward) { return reward->type == int32_t(GameResourceType::Gotcha); });
        Agree(caller, *unit, ExpeditionUtil::Collect(team, *own, caller.Now()));
        answer.units.push_back(unit);
    }
});

}  // namespace
}  // namespace game
