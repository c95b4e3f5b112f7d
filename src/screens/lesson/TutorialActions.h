#pragma once

#include "screens/lesson/TutorialData.h"
#include "screens/lesson/TutorialManager.h"

// The nodes that others than lessons themselves know of.

namespace game::Tutorial {

enum class CondType : int32_t {
    CurView = 1,
    CurTeamLevel,
    ClearTutorial,
    ActorLevelMax,
    CompleteAchievement,
    NotCompleteAchievement,
    HasActor,
    CheckBattleEntryPopupWorldPoint,
    IsInSquad,
    IsNotInSquad,
    ActorEnchantLevelMax,
    IsCompletedQuest,
    IsNotCompletedQuest,
    IsWaitCompletedQuest,
    AdventureBattleDefeat,
    ActorCount,
    HasGuild,
    AwkActorCount,
    IsEmptySquad,
    IsAllAlchemySlotsAreEmpty,
    IsWaiting,
    IsReadyQuest,  // somebody asks for it, and nobody has taken it on
    IsThere,       // to be pointed at
    WouldGain,     // "race,item type": that hero, from one that lies in the bag
};
const EnumType* EnumNames(const CondType*);

/// Tabs that a lesson has led to, and nobody has opened, make room for those of the page that is there.
void ShowOwnTabs();

/// Whether a lesson can have a screen do this by itself.
bool CanCall(std::string_view method);

/// Whether something of that name, "ForgeView.ToStrengthen", stands on the screen.
bool IsThere(const String& path);

/// One question about the account or the screen, answered at once.
class Condition : public Action {
public:
    explicit Condition(const Json& json);
    const CondType condType;
    const String condVar;
    bool IsConditionTrue() const;

protected:
    void OnUpdate() override { Finish(IsConditionTrue()); }
};

/// What happened before its first step doesn't count.
class WaitForEvent : public Action {
public:
    explicit WaitForEvent(const Json& json);
    WaitForEvent(ReqEventType type, String value) : reqEventType(type), reqEventVar(std::move(value)) {}

protected:
    void OnInit() override;
    void OnUpdate() override;

private:
    void OnEvent(ReqEventType eventType, const String& eventVar);
    ReqEventType reqEventType;
    String reqEventVar;
    bool waitForEvent = true;
    Subscription heard;
};

/// What the lesson gives, as an achievement of its own. With words it comes in passing, as `Aside` does, and nobody waits for it.
class Reward : public Action {
public:
    explicit Reward(const Json& json);
    const int32_t rewardAchievementId;
    bool IsToldInALine() const { return suppressRewardPopup || !says.empty(); }

protected:
    void OnInit() override;
    void OnUpdate() override;

private:
    bool suppressRewardPopup, alreadySendRequest = false;
    String says;         // a key
    InputRelease input;  // the player closes what shows the reward
};

/// A tab of the hero's page counts what the lesson gave.
class Refresh : public Action {
public:
    explicit Refresh(const Json& json);
    const String target;
    static bool RefreshTarget(const String& target);

protected:
    void OnUpdate() override { Finish(RefreshTarget(target)); }
};

}  // namespace game::Tutorial
