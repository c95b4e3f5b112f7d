#pragma once

#include <vector>

#include "account/adventure/Quest.h"
#include "engine/base/Func.h"

namespace game {

struct GameResourceData;

/// What a completed quest sets off outside the rules. The screens that do it say so in `current`; until then nothing happens.
class AdventureSurroundings {
public:
    virtual ~AdventureSurroundings() = default;
    /// The quest tracker may follow the next one.
    virtual void TryToChaseQuest(Quest&) {}
    virtual void TryAutoChaseQuest() {}
    /// Claims what the quest or a target of it has earned. Calls back when that is over, however it went.
    virtual void CompleteAchievement(const Quest&, int32_t /*achievementId*/, Func<void()> done) { done(); }
    /// The heroes that came of it, unless somebody else shows them.
    virtual void ShowActorRewards(Func<void()> done);
    /// What a special quest brought. Calls back when the player has seen it.
    virtual void ShowRewards(const List<Ptr<GameResourceData>>& /*rewards*/, const List<List<Ptr<GameResourceData>>>& /*gotchaRewards*/,
                             Func<void()> done) {
        done();
    }
    /// All quests of the pack are done: the inn has its reward.
    virtual void OfferSpecialQuestPackReward(int32_t /*questPackType*/) {}
    /// One of them is done, and there are more.
    virtual void TellNextErrand() {}
    /// The party walks the field, and nothing holds it up; `exceptExclusiveAction`: nothing but an entity's action that does.
    virtual bool IsFieldFree(bool /*exceptExclusiveAction*/) { return false; }

    static AdventureSurroundings* current;
};

/// Completes quests so that the server and the player see one order: completed, told to the server, the event, the next quest accepted.
///
/// The field calls it after whatever can end a quest: an entity's action, a won battle, its own opening.
class AdventureQuestProcessor {
public:
    struct CompleteQuestOption {
        bool dontSyncImmediately = false;
        int32_t looseSyncBlockCountCheck = 0;  // open blocks of the caller's own
    };
    static bool CompleteQuest(Quest& quest, CompleteQuestOption option);
    static bool CompleteQuest(Quest& quest) { return CompleteQuest(quest, CompleteQuestOption()); }
    /// Of a won battle. Null: it was fought for nobody's objective.
    static void ProcessOnBattleEnd(const QuestObjectiveTargetContext* target);

    /// Completes those, and quests whose battle was won before; claims what they earned; then calls back.
    static void ProcessWhileAdventure(const std::vector<Quest*>& questsToComplete, int32_t looseSyncBlockCountCheck,
                                      Func<void()> callback = nullptr);

    // ---- the event of a completed quest ----
    static void ReserveOnCompleteQuestEvent(Quest* quest);
    /// Raises what was reserved, accepts the quests that follow, and says how many it were.
    static int32_t PropagateReservedOnCompleteQuestEvents();
    /// Those that the program's end came in between.
    static void ReserveMissedOnCompleteQuestEvent();
};

}  // namespace game
