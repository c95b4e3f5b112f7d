/*
 * Takes the rewards of one achievement or of many. The static entry points fill a flow with rows,
 * PreCheck drops what can't be taken, and PostCheck may let the player choose a reward first. Take
 * and TakeNext then ask the server for one after another, gathering what came in the flow's lists,
 * which are shown together at the end. Each callback holds the flow by shared pointer, which keeps
 * it alive between answers.
 */
#include "screens/progress/CompleteAchievementSequence.h"

#include "account/economy/RewardGenDataUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementDescTool.h"
#include "account/progress/AchievementUtil.h"
#include "account/team/Session.h"
#include "data/RowOf.h"
#include "screens/economy/PreRewardSelectUtil.h"
#include "screens/parts/progress/UIRewardAlert.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "server/requests/AchievementRequests.h"

namespace game {

// Callers don't check the row for null; PreCheck drops such entries.
static const AchievementData* DataOf(int64_t achievement) { return RowOf::Achievement(AchievementContSchemaUtil::GetAid(achievement)); }

// Made on first use, so that subscribing works at any time, even during static initialization. It
// is raised in TakeNext, once for each achievement taken.
Event<int32_t>& CompleteAchievementSequence::onRewarded() {
    static Event<int32_t> event;
    return event;
}

void CompleteAchievementSequence::Run(int64_t achievement, ResultCallback callback) {
    RunById(AchievementContSchemaUtil::GetAid(achievement), std::move(callback), {});
}
void CompleteAchievementSequence::RunById(int32_t aid, ResultCallback callback, Options options) {
    const auto flow = std::make_shared<CompleteAchievementSequence>();
    // Marks a single claim, which PreCheck treats differently: gotcha rewards are allowed, and a
    // refusal is silent.
    flow->_isSingle = true;
    flow->_achievements = {RowOf::Achievement(aid)};
    flow->options = std::move(options);
    flow->RunSequence(std::move(callback));
}
void CompleteAchievementSequence::RunAll(const List<int64_t>& achievements, ResultCallback callback) {
    const auto flow = std::make_shared<CompleteAchievementSequence>();
    for (const int64_t achievement : achievements) flow->_achievements.push_back(DataOf(achievement));
    flow->RunSequence(std::move(callback));
}

void CompleteAchievementSequence::PreCheck(ResultCallback report) {
    // Null has to be tested first, as the other tests use the row. When many are taken, those with
    // gotcha rewards are left for a claim of their own: of three claimable deeds, one of them with
    // a gotcha, two remain.
    std::erase_if(_achievements, [this](const AchievementData* data) {
        return !data || !AchievementUtil::IsClaimable(Team(), *data) || (!_isSingle && RewardGenDataUtil::HasGotcha(data->rewardGens));
    });
    if (!_achievements.empty()) return report(true);
    if (_isSingle) report(false);
    else Refuse(report, "code.uicompleteallachievementcmd.1");
}

void CompleteAchievementSequence::PostCheck(ResultCallback report) {
    if (!options.tellsInPassing) return report(true);
    const auto self = std::static_pointer_cast<CompleteAchievementSequence>(shared_from_this());
    // front() relies on PreCheck, which goes on only with a list that isn't empty. The ticket is
    // kept until the achievement has been taken, and run in TakeNext.
    PreRewardSelectUtil::Select(_achievements.front()->rewardGens, [self, report](bool isChosen, Ptr<RequestSequence> ticket) {
        self->_ticket = std::move(ticket);
        report(isChosen);
    });
}

// Asks for the achievement at index. Success and refusal both go on to index + 1, so requests
// never overlap and the chain always reaches its end.
template <class R>
void CompleteAchievementSequence::Take(typename R::RequestData wanted, size_t index, const ResultCallback& report) {
    const auto self = std::static_pointer_cast<CompleteAchievementSequence>(shared_from_this());
    const auto refused = [self, index, report](bool) {
        self->_hasFailed = true;
        self->TakeNext(index + 1, report);
    };
    const AchievementData& data = *_achievements[index];
    Send<R>(refused, std::move(wanted), [&data](const auto&, int64_t now) { return AchievementUtil::Complete(Team(), data, now); },
            [self, index, report, &data](const auto& answer, const auto&) {
        self->_taken.push_back(&data);
        const auto add = [](auto& all, const auto& some) { all.insert(all.end(), some.begin(), some.end()); };
        add(self->_rewards, answer.rewards);
        add(self->_gotchas, answer.gotchaRewardsList);
        // Tested at compile time, so this code serves both kinds of request even where an answer
        // has no such list.
        if constexpr (requires { answer.chessActorGotchaRewardsList; }) add(self->_chessGotchas, answer.chessActorGotchaRewardsList);
        self->TakeNext(index + 1, report);
    });
}

/// One that is refused holds up none of the others; what came is shown together.
void CompleteAchievementSequence::TakeNext(size_t index, const ResultCallback& report) {
    const auto self = std::static_pointer_cast<CompleteAchievementSequence>(shared_from_this());
    if (index < _achievements.size()) {
        const AchievementData& data = *_achievements[index];
        if (!AchievementUtil::IsOfGuild(data)) return Take<GameRequest::CompleteAchievement>({data.aid}, index, report);
        return Take<GameRequest::CompleteGuildAchievement>({Team().guildId, data.aid}, index, report);
    }
    if (options.answered) options.answered();
    const auto end = [self, report] {
        // Only what was really taken is announced, but one refusal makes the whole result false:
        // with the second of three refused, there are two events and then report(false).
        for (const AchievementData* taken : self->_taken) onRewarded()(taken->aid);
        report(!self->_hasFailed);
    };
    // Without anything taken the ticket isn't run, so a chosen reward never comes from a refused
    // claim.
    if (_ticket && !_taken.empty()) {  // what it brings is shown by itself
        _ticket->RunDeferredExecution({});
        return end();
    }
    if (_rewards.empty()) return end();
    const GameResources came = GameResourceDataUtil::MergeGameResources(_rewards);
    if (!options.showsRewards) {
        if (options.said.empty()) UIRewardAlert::Show(Localizer::LTFormat("ui.reward.ofkew", UIRewardPopupUtil::InALine(came)), false);
        else UIRewardAlert::Say(options.said, UIRewardPopupUtil::InALine(came));
        // The alerts aren't given the callback, so it is called here; the popups below receive it
        // instead.
        return end();
    }
    if (options.tellsInPassing)
        UIRewardPopupUtil::ShowInPassing(Localizer::LT("code.specialachievementrewardcontext.1"), came, _gotchas, _chessGotchas, end);
    else UIRewardPopupUtil::ShowRewardPopupsInSequence(came, _gotchas, _chessGotchas, end, WhatFor());
}

/// The deed or the side quest, where it has a name of its own.
String CompleteAchievementSequence::WhatFor() const {
    // Goes by what was taken, not by what was asked for: if one of two is refused, the other still
    // gives its name. For aid 12 it tries AchievementName_12, then SubQuest_12, then the caller's
    // reason.
    if (_taken.size() != 1) return Empty;
    const int32_t aid = _taken.front()->aid;
    if (Localizer::Contains(Format("AchievementName_{0}", aid))) return AchievementDescTool::BuildName(aid);
    const String quest = Format("SubQuest_{0}", aid);
    return Localizer::Contains(quest) ? Localizer::LT(quest) : options.reason;
}

}  // namespace game
