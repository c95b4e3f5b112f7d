#pragma once

#include "account/adventure/EntityData.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace game {

class AdventureMainSystem;
struct AdventureSchema;
struct AdventureSyncContext;

/// Tells the server what changed in the story.
///
/// Everybody reserves; once a frame what has changed goes out in one request. It waits while a block is open (a behaviour or a cutscene in
/// which things change that belong together) and while events of flags wait. Nothing is sent twice: what a request couldn't bring is known
/// to the server only after it changes again.
class AdventureSyncController : public Component {
    COMPONENT(AdventureSyncController, Component)
public:
    /// Null before the sign-in.
    static AdventureSyncController* Instance();
    static void CreateController(AdventureMainSystem& mainSystem);
    static void DestroyController();

    enum class SyncReport { NotRequired, InSyncBlock, PendingEntityFlagEvents, SuccessWithNoPayload, SuccessWithRequest };
    void ReserveSync() { _isSyncReserved = true; }
    /// Now, if no more blocks are open than the caller's own; else as soon as that is so.
    void SyncImmediately(int32_t looseSyncBlockCountCheck);
    SyncReport DoSync(int32_t looseSyncBlockCountCheck);

    // ---- blocks ----
    struct SyncBlockInfo {
        enum Type { Every = -1, Entity = 1, Custom = 2 };

        Type type = Custom;
        String custom;
        const EntityData* entity = nullptr;
        const EntityBehaviorData* behavior = nullptr;
        const EntityActionData* action = nullptr;  // the first that the server has to hear of

        std::string Describe() const;
    };
    enum class StringMatchType { Equals, StartsWith, EndsWith, Contains };
    void OnEnterEntitySyncBlock(const EntityData& entity, const EntityBehaviorData& behavior, const EntityActionData* action) {
        OnAccessSyncBlock(true, {SyncBlockInfo::Entity, {}, &entity, &behavior, action});
    }
    void OnLeaveEntitySyncBlock(const EntityData& entity, const EntityBehaviorData& behavior, const EntityActionData* action) {
        OnAccessSyncBlock(false, {SyncBlockInfo::Entity, {}, &entity, &behavior, action});
    }
    void OnEnterCustomSyncBlock(const String& custom) { OnAccessSyncBlock(true, {SyncBlockInfo::Custom, custom}); }
    void OnLeaveCustomSyncBlock(const String& custom) { OnAccessSyncBlock(false, {SyncBlockInfo::Custom, custom}); }
    int32_t RunningSyncBlockCount() const { return int32_t(_runningSyncBlockInfos.size()); }
    int32_t CountRunningSyncBlockCount(SyncBlockInfo::Type typeFilter) const;
    /// Capitals count as small letters. Null when none matches.
    const SyncBlockInfo* GetCustomSyncBlockInfoWithString(std::string_view text, StringMatchType matchType) const;
    /// Something that mustn't be disturbed begins: a tutorial that waited for its turn has lost it.
    static Event<>& SyncBlockEntered();

    // ---- completed quests: their event is raised once, and the server hears that it was ----
    /// False: it waits for the next sync already, and mustn't be raised again.
    bool EmitPropagateQuestEvent(int32_t questId, AdventureEventType eventType);
    bool IsPendingSyncOnCompleteQuest(int32_t questId) const;
    const std::vector<int32_t>& GetPendingSyncOnCompleteQuests() const { return _pendingSyncOnCompleteQuests; }

    bool logSyncCycle = false;

protected:
    void OnLateUpdate() override { DoSync(0); }

private:
    void OnAccessSyncBlock(bool entering, SyncBlockInfo info);

    AdventureMainSystem* mainSystem = nullptr;
    bool _isSyncReserved = false;
    std::vector<SyncBlockInfo> _runningSyncBlockInfos;
    std::vector<int32_t> _pendingSyncOnCompleteQuests;
};

}  // namespace game
