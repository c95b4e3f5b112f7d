#include "screens/progress/EventRewardSequences.h"

#include "account/economy/RewardMaker.h"
#include "account/progress/AchievementUtil.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "screens/economy/PreRewardSelectUtil.h"
#include "screens/progress/UIRewardPopup.h"
#include "server/requests/AchievementRequests.h"
#include "server/requests/EventRewardRequests.h"

namespace game {
namespace {

using Report = RequestSequence::ResultCallback;

TeamSchema& Team() { return Session::Instance().Team(); }
/// The most that it can be: whether it would fit.
GameResources MostOf(const Ptr<RewardGenData>& reward) { return RewardMaker::MakeMaxGameResourcesFromRewardGenDatas({reward}); }

class PassSequence : public RequestSequence {
public:
    explicit PassSequence(int32_t type)
        : type(type), data(BalanceManager::GetSeasonPassBalanceData()->FindSeasonPassData(type)), own(Team().FindSeasonPass(type)) {}

protected:
    const int32_t type;
    const SeasonPassData* const data;
    const Ptr<SeasonPassSchema> own;
};

class BuyPoints final : public PassSequence {
public:
    BuyPoints(int32_t type, int32_t points) : PassSequence(type), pt(points) {}

protected:
    void PreCheck(Report report) override {
        if (!data || !own) return report(false);
        if (own->pt + pt > data->GetMaxPt()) return Refuse(report, "code.buyseasonpassptsequence.1");
        CheckResources(report, SeasonPassUtil::MakePointCosts(*data, pt));
    }
    void Ask(Report report) override { Question(report, "code.buyseasonpassptsequence.2", data->CalcRankUpCrystalCost(pt), pt); }
    void Execute(Report report) override {
        Send<GameRequest::BuySeasonPassPt>(report, {type, pt},
                                           [this](const auto&, int64_t) { return SeasonPassUtil::BuyPoints(*own, *data, pt); });
    }

private:
    const int32_t pt;
};

class TakePassReward final : public PassSequence {
public:
    TakePassReward(int32_t type, int32_t place) : PassSequence(type), idx(place) {}

protected:
    void PreCheck(Report report) override {
        if (!data || !own || !SeasonPassUtil::CanGetReward(*own, idx, TimeUtil::GetCurrentServerTick())) return report(false);
        CheckResources(report, MostOf(Reward()));
    }
    /// A ticket with a choice asks now, and is used when it has come.
    void PostCheck(Report report) override {
        PreRewardSelectUtil::Select({Reward()}, [self = std::static_pointer_cast<TakePassReward>(shared_from_this()), report](
                                                    bool isChosen, Ptr<RequestSequence> flow) {
            self->ticket = std::move(flow);
            report(isChosen);
        });
    }
    void Execute(Report report) override {
        Send<GameRequest::GetSeasonPassReward>(
            report, {type, idx}, [this](const auto&, int64_t) { return SeasonPassUtil::TakeReward(*own, idx); },
            [used = ticket, report](const auto& answer, const auto&) {
                if (used) used->RunDeferredExecution({});
                else UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, nullptr);
                report(true);
            });
    }

private:
    const Ptr<RewardGenData>& Reward() const { return data->rewardDatas[size_t(idx)]->rewardGen; }
    const int32_t idx;
    Ptr<RequestSequence> ticket;
};

class TakeListReward final : public RequestSequence {
public:
    TakeListReward(int32_t set, int32_t count) : setType(set), completedCount(count) {}

protected:
    void PreCheck(Report report) override {
        const auto* step = AchievementUtil::FindDailyEventReward(Team(), setType, completedCount);
        if (step) CheckResources(report, MostOf(step->rewardGen));
        else report(false);
    }
    void Execute(Report report) override {
        Send<GameRequest::GetDailyAchievementEventReward>(report, {setType, completedCount}, [this](const auto&, int64_t) {
            return AchievementUtil::TakeDailyEventReward(Team(), setType, completedCount);
        });
    }

private:
    const int32_t setType, completedCount;
};

template <class Sequence>
void Start(Report& callback, int32_t which, int32_t what) {
    std::make_shared<Sequence>(which, what)->RunSequence(std::move(callback));
}

}  // namespace

void BuySeasonPassPtSequence::Run(int32_t type, int32_t pt, Report callback) { Start<BuyPoints>(callback, type, pt); }
void GetSeasonPassRewardSequence::Run(int32_t type, int32_t idx, Report callback) { Start<TakePassReward>(callback, type, idx); }
void GetDailyAchievementEventRewardSequence::Run(int32_t setType, int32_t completedCount, Report callback) {
    Start<TakeListReward>(callback, setType, completedCount);
}

}  // namespace game
