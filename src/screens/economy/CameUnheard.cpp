// What the servers have given and the player was never told of: the answer was lost with his line, and he gave up on it, or closed the game
// to begin anew. Once it is late, this device remembers what the company had; after the next sign-in the rest is shown.

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/Purses.h"
#include "engine/base/PerWorld.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "server/GameClient.h"
#include "server/PlayerVoice.h"
#include "text/Localizer.h"

namespace game {
namespace {

/// What a company had at that time.
struct Had {
    int64_t time = 0;
    int64_t newestThing = 0;  // when the last thing was made that doesn't stack
    List<int32_t> heroes = Empty;
    List<int32_t> kinds = Empty, counts = Empty;  // of all that stacks
    List<int32_t> purses = Empty;
    static const RecordType Type;
};
RECORD(Had, time, newestThing, heroes, kinds, counts, purses)

Had HoldingsOf(const TeamSchema& team) {
    Had had{.time = Now()};
    for (const auto& hero : team.actors) had.heroes.push_back(hero->race);
    for (const auto& item : team.items) {
        if (ItemTypeUtil::IsStackable(item->type)) {
            had.kinds.push_back(item->type);
            had.counts.push_back(item->count);
        } else had.newestThing = std::max(had.newestThing, item->createdTime());
    }
    for (const Purse& purse : Purses) had.purses.push_back(team.*purse.amount);
    return had;
}

GameResources CameSince(const Had& had, const TeamSchema& team) {
    GameResourceDataSet came;
    for (const auto& hero : team.actors)
        if (!had.heroes.Contains(hero->race)) came.AddActorReward(hero->race, hero->grade);
    for (const auto& item : team.items) {
        if (!ItemTypeUtil::IsStackable(item->type)) {
            if (item->createdTime() > had.newestThing) came.Add(GameResourceDataUtil::MakeItemReward(item));
            continue;
        }
        const auto known = std::ranges::find(had.kinds, item->type) - had.kinds.begin();
        const int32_t before = size_t(known) < had.counts.size() ? had.counts[size_t(known)] : 0;
        if (item->count > before) came.MakeMaterialReward(item->type, item->count - before);
    }
    for (size_t i = 0; i < std::min(std::size(Purses), had.purses.size()); ++i) {
        const int32_t more = team.*Purses[i].amount - had.purses[i];
        if (more > 0 && Purses[i].type != GameResourceType::Energy) came.AddPointReward(Purses[i].type, more);  // that fills by itself
    }
    return came.ToList();
}

/// The session that waits for an answer. A later one may have a bad line, too, before its player is told.
PerWorld<String> waiting;

const Subscription remembers = PlayerVoice::AnswerIsLate.Add([](bool isLate) {
    TeamSaveData* saved = Session::Instance().IsOnlineMode ? Session::Instance().TeamSaveData() : nullptr;
    if (!saved) return;
    const String& session = GameClient::Instance().GetSessionId();
    if (isLate && saved->HadBeforeLoss().empty()) {
        *waiting = session;
        saved->SetHadBeforeLoss(ToJson(HoldingsOf(Team())));
    } else if (!isLate && *waiting == session) {
        *waiting = Empty;
        saved->SetHadBeforeLoss(Empty);
    }
});

const EnterMainViewsUtil::Resumes tells(EnterMainViewsUtil::Unfinished::Gains, [](Func<void(bool)> done) {
    TeamSaveData& saved = *Session::Instance().TeamSaveData();
    const String kept = saved.HadBeforeLoss();
    if (kept.empty()) return done(false);
    saved.SetHadBeforeLoss(Empty);
    const Ptr<Had> had = FromJson<Had>(kept.View());
    const bool isRecent = had && Now() - had->time < PlanSchemaUtil::OneDay;  // later it may as well have come on another device
    const GameResources came = isRecent ? CameSince(*had, Team()) : GameResources(Empty);
    if (came.empty()) return done(false);
    UIRewardPopupUtil::ShowRewardPopupsInSequence(came, {}, {}, [done] { done(false); }, Localizer::LT("ui.hub.cameunheard"));
});

}  // namespace
}  // namespace game
