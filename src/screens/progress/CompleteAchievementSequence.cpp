#include "screens/progress/CompleteAchievementSequence.h"

#include "account/economy/RewardGenDataUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "screens/progress/UIRewardPopup.h"
#include "server/requests/AchievementRequests.h"

namespace game {

static const AchievementData* DataOf(int64_t achievement) {
    return BalanceManager::GetAchievementBalanceData()->FindAchievementDataById(AchievementContSchemaUtil::GetAid(achievement));
}

void CompleteAchievementSequence::Run(int64_t achievement, ResultCallback callback) {
    const auto flow = std::make_shared<CompleteAchievementSequence>();
    flow->_isSingle = true;
    flow->_achievements = {DataOf(achievement)};
    flow->RunSequence(std::move(callback));
}
void CompleteAchievementSequence::RunAll(const List<int64_t>& achievements, ResultCallback callback) {
    const auto flow = std::make_shared<CompleteAchievementSequence>();
    for (const int64_t achievement : achievements) flow->_achievements.push_back(DataOf(achievement));
    flow->RunSequence(std::move(callback));
}

void CompleteAchievementSequence::PreCheck(ResultCallback report) {
    std::erase_if(_achievements, [this](const AchievementData* data) {
        return !data || !AchievementUtil::IsClaimable(Session::Instance().Team(), *data) ||
               (!_isSingle && RewardGenDataUtil::HasGotcha(data->rewardGens));
    });
    if (!_achievements.empty()) return report(true);
    if (_isSingle) report(false);
    else Refuse(report, "code.uicompleteallachievementcmd.1");
}

/// One that is refused holds up none of the others; what came is shown together.
void CompleteAchievementSequence::TakeNext(size_t index, const ResultCallback& report) {
    const auto self = std::static_pointer_cast<CompleteAchievementSequence>(shared_from_this());
    if (index < _achievements.size()) {
        const AchievementData& data = *_achievements[index];
        const auto refused = [self, index, report](bool) {
            self->_hasFailed = true;
            self->TakeNext(index + 1, report);
        };
        return Send<GameRequest::CompleteAchievement>(
            refused, {data.aid}, [&data](const auto&, int64_t) { return AchievementUtil::Complete(Session::Instance().Team(), data); },
            [self, index, report](const auto& answer, const auto&) {
                const auto add = [](auto& all, const auto& some) { all.insert(all.end(), some.begin(), some.end()); };
                add(self->_rewards, answer.rewards);
                add(self->_gotchas, answer.gotchaRewardsList);
                add(self->_chessGotchas, answer.chessActorGotchaRewardsList);
                self->TakeNext(index + 1, report);
            });
    }
    const bool isDone = !_hasFailed;
    if (_rewards.empty()) return report(isDone);
    UIRewardPopupUtil::ShowRewardPopupsInSequence(GameResourceDataUtil::MergeGameResources(_rewards), _gotchas, _chessGotchas,
                                                  [report, isDone] { report(isDone); });
}

}  // namespace game
