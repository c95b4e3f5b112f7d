#pragma once

#include "data/AdventureRecords.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace game {

class Quest;
class QuestGroup;
class TimeEventSystem;

/// How far a hero's story is.
enum class SpecialQuestStoryQuestState {
    None,
    BeforeAccept,
    Suspended,
    Playing,
    PlayingWaitReward,
    Completed,
    Replaying,
    ReplayingWaitReward
};
struct SpecialQuestStoryQuestStateHelper {
    using State = SpecialQuestStoryQuestState;
    static constexpr bool IsCompletedOnceOrMore(State state) { return state >= State::Completed; }
    static constexpr bool IsNotCompletedOnceOrMore(State state) { return !IsCompletedOnceOrMore(state); }
    static constexpr bool IsAccepted(State state) { return state == State::Playing || state == State::Replaying || IsWaitReward(state); }
    static constexpr bool IsWaitReward(State state) { return state == State::PlayingWaitReward || state == State::ReplayingWaitReward; }
};

/// The quests that the inn offers for a time, in packs: which are on offer, accepted, waiting or over.
///
/// Screens ask for a pack's status at a time and are told when it may have changed. What changes the account (accepting, cancelling,
/// completing) goes through the server first and is then announced here.
class SpecialQuestManager : public Component {
    COMPONENT(SpecialQuestManager, Component)
public:
    /// Null before the sign-in.
    static SpecialQuestManager* Instance();
    static void CreateManager(const Ptr<TeamSchema>& team);
    static void DestroyManager();
    /// The first refresh is through.
    bool Initialized() const { return bool(_timeEventSystem); }

    // ---- one pack at one time ----
    struct SpecialQuestPackStatusInfo {
        const SpecialQuestPackData* questPackData = nullptr;
        Ptr<SpecialQuestPackSchema> questPackSchema;
        const SpecialQuestMatrixData* matrixData = nullptr;
        Ptr<SpecialQuestMatrixSchema> matrixSchema;
        bool isConditionPass = false;
        bool isAccepted = false;
        int64_t cooldownTime = 0;
        bool isCooldown = false;
        bool isExpired = false;
        bool isVisible = false;
        int32_t maxCompleteCount = 0;
        int32_t completedCount = 0;
        bool isReachedMaxCompleteCount = false;
        bool isMaxLiveAccepts = false;  // still acceptable: who tries is told why not
        bool isMaxDailyCompletes = false;

        bool isAcceptable(bool alsoCheckCondition) const {
            return (!alsoCheckCondition || isConditionPass) && !isExpired && isVisible && !isReachedMaxCompleteCount && !isAccepted &&
                   !isCooldown && !isMaxDailyCompletes;
        }
    };
    SpecialQuestPackStatusInfo GetQuestPackStatusInfo(int32_t questPackType, int64_t serverTick) const;
    /// What the player can do something with comes first.
    int32_t GetStatusRank(const SpecialQuestPackStatusInfo& status) const;
    /// Those that the board shows, by rank.
    std::vector<SpecialQuestPackStatusInfo> ListVisibleQuestPacks(int64_t serverTick) const;

    // ---- rows and records; null: there is none ----
    const List<Ptr<SpecialQuestPackData>>& QuestPacks() const;
    const SpecialQuestPackData* GetQuestPackData(int32_t type) const;
    Ptr<SpecialQuestPackSchema> GetQuestPackSchema(int32_t type) const;
    const SpecialQuestMatrixData* GetBelongingQuestMatrixData(int32_t packType) const;
    Ptr<SpecialQuestMatrixSchema> GetBelongingQuestMatrixSchema(int32_t packType) const;
    struct RunningPack {
        const SpecialQuestPackData* data;
        Ptr<SpecialQuestPackSchema> schema;
    };
    /// Accepted, as of the last refresh.
    const std::vector<RunningPack>& RunningQuestPacks() const { return _runningQuestPacks; }
    const SpecialQuestPackData* GetRunningQuestPackDataWithQuestGroup(int32_t gid) const;
    int32_t GetFirstBattlePointUid(int32_t packType) const;  // 0: none

    // ---- errands, which the player does one after the other ----
    /// He sets out for it, or has just done something for it. Favours come in between; whoever follows the story has put the list away.
    void TakeInHand(const Quest& quest);
    /// The player has been asked for it: not now.
    void Decline(const Quest& quest);
    /// Of the list for which he is out: what he has begun, or else the next. Null: he isn't out for any, or all is done.
    const Quest* NextErrand() const;

    // ---- stories of heroes ----
    SpecialQuestStoryQuestState GetStoryQuestPackState(int32_t packType) const;
    int32_t GetRequiredQuestCount(int32_t packType) const;
    int32_t GetAchievedQuestCount(int32_t packType) const;
    int32_t GetStoryQuestPackTypeByQuestGroupId(int32_t gid) const { return _storyTypesByQuestGroupId.ValueOf(gid); }  // 0: none
    int32_t GetStoryQuestPackTypeByQuestGroup(const QuestGroup* group) const;
    int32_t GetStoryQuestPackTypeByQuest(const Quest* quest) const;
    QuestGroup* GetStoryQuestGroupByQuestPackType(int32_t packType) const;
    /// All chapters before it have been told.
    bool IsChaptersTurn(int32_t packType) const;
    /// Worth a dot: it can be taken on, and isn't a chapter that was told before or whose turn comes later.
    bool IsNewOnOffer(int32_t packType, int64_t serverTick) const;
    /// It is open and new, its turn has come, and nobody tells another one.
    bool CanBeToldNow(int32_t packType) const;
    /// The chapter that is being told, or else the first that a hero of the company could tell now.
    struct Chapter {
        int32_t packType = 0, race = 0;  // 0: none
        bool isBegun = false;
    };
    Chapter GetNextChapter() const;
    /// The race of whoever's chapter is being told; 0: nobody's.
    int32_t GetTeller() const;
    int32_t GetAreaOfTale() const;  // where it goes on; 0: nowhere

    // ---- keeping up ----
    /// `fully`: the day's battle packs are drawn first, and the next change is awaited. Calls back when it is through, which may be at
    /// once.
    void RefreshComplex(bool fully, Func<void()> callback = nullptr);
    void RefreshSimple() { RefreshComplex(false); }
    /// Sees to it that the pack's quests are drawn for today.
    static void EnsureQuestPackPicked(int32_t packType, Func<void(bool)> callback);
    /// The server has agreed to it.
    void PropagateQuestAccept(int32_t packType) { Propagate(QuestAccept, packType); }
    void PropagateQuestComplete(int32_t packType) { Propagate(QuestComplete, packType); }
    void PropagateQuestCancel(int32_t packType) { Propagate(QuestCancel, packType); }
    /// What the pack's quests left behind in the story. A hero's story keeps it until it was told once.
    void CleanQuestDatas(int32_t packType, bool reserveSync);
    void CleanNonRunningQuestDatas();

    // With the pack's type.
    Event<int32_t> QuestPlanTimeExpire, QuestAcceptDelayEnd, QuestAccept, QuestComplete, QuestCancel;
    /// Something that depends on the time has changed.
    Event<> TimeEvent;

    // ---- a pack that plays itself ----
    int32_t AutoRunningQuestPackType() const { return _autoRunningQuestPackType; }
    void SetAutoRunningQuestPackType(int32_t packType);  // 0: none
    bool IsAutoRunning() const { return _autoRunningQuestPackType != 0; }
    /// A list does itself, and this isn't one of its quests. Null is none.
    bool LeadsAwayFromAutoRun(const Quest* quest) const;
    int32_t AutoRunningQuestGroupId = 0;
    Event<> AutoRunningQuestCancel;

protected:
    void OnStart() override;

private:
    bool IsNextChapter(int32_t packType) const;

    struct PendingRefreshInfo {
        int32_t sequence;
        bool fully;
        Func<void()> callback;
    };
    void Init(const Ptr<TeamSchema>& team);
    void Propagate(Event<int32_t>& event, int32_t packType);
    void DoPendingRefreshWork();
    void EnsureBattlePicks(Func<void()> done);
    void RefreshInternal(bool withTimeEventSystem);
    void SetTimeEventSystem(int64_t now);
    void OnTime(const String& name, int32_t priority, int64_t timeout, Event<int32_t>* event, int32_t packType);

    Ptr<TeamSchema> team;
    Dict<int32_t, int32_t> _storyTypesByQuestGroupId, _storyQuestGroupIdsByType;
    std::vector<RunningPack> _runningQuestPacks;
    Ref<TimeEventSystem> _timeEventSystem;
    int32_t _refreshSequencePending = 0, _refreshSequenceRunning = 0;
    std::vector<PendingRefreshInfo> _pendingRefreshInfos;
    int32_t _autoRunningQuestPackType = 0;
    int32_t _listInHand = 0;  // a pack; 0: none
};

}  // namespace game
