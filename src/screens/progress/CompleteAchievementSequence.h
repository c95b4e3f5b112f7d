#pragma once

#include "engine/object/Event.h"
#include "screens/parts/flow/RequestSequence.h"

namespace game {

struct AchievementData;

/// Takes the reward of an achievement that was reached, or of all that can be taken together. Those with draws are taken one by one.
class CompleteAchievementSequence : public RequestSequence {
public:
    /// As AchievementContSchemaUtil packs them.
    static void Run(int64_t achievement, ResultCallback callback);
    struct Options {
        bool showsRewards = true;     // false: what Kew gives in a lesson is told in a line, for which nobody waits
        String said = Empty;          // what Kew says with that line
        String reason = Empty;        // said beside them, where the deed has no name
        Func<void()> answered;        // before the rewards are shown
        bool tellsInPassing = false;  // on an event's page: a single ticket with a choice asks first, and is used at once
    };
    /// By its id alone: lessons give theirs.
    static void RunById(int32_t aid, ResultCallback callback, Options options);
    static void RunAll(const List<int64_t>& achievements, ResultCallback callback);
    /// The reward of an achievement was taken, and has been seen.
    static Event<int32_t>& onRewarded();

protected:
    void PreCheck(ResultCallback report) override;
    void PostCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override { TakeNext(0, report); }

private:
    String WhatFor() const;
    void TakeNext(size_t index, const ResultCallback& report);
    template <class R>
    void Take(typename R::RequestData data, size_t index, const ResultCallback& report);

    List<const AchievementData*> _achievements = Empty, _taken = Empty;
    Options options;
    bool _isSingle = false, _hasFailed = false;
    GameResources _rewards = Empty;
    List<GameResources> _gotchas, _chessGotchas;
    Ptr<RequestSequence> _ticket;
};

}  // namespace game
