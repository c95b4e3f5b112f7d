/*
 * Builds the quests and quest groups of a story, finds them by id or name, walks them, and works
 * out which group states differ from the record. Setup fills the owning lists and the lookup maps,
 * which hold plain pointers into them. A group works on a copy of its saved state,
 * _originalQuestGroupSchemaMap keeps the record, and Sync compares the two. FlattenMainQuestDatas
 * changes the raw data, so it has to run before Setup to have an effect.
 */
#include "account/adventure/QuestManager.h"

#include <stdexcept>

#include "account/adventure/AdventureCoreData.h"
#include "account/adventure/AdventureMainSystem.h"
#include "data/AdventureSyncContext.h"
#include "engine/record/Copy.h"

namespace game {

// Quests keep the order of the data: main (1, 2), side (7), main (3) becomes main (1, 2, 3), side
// (7).
void QuestManager::FlattenMainQuestDatas(AdventureCoreData& coreData) {
    QuestGroupData* first = nullptr;
    for (QuestGroupData& group : coreData.questGroupDatas) {
        if (group.type != QuestGroupData_Type::MainQuest) continue;
        if (!first) first = &group;
        else std::ranges::move(group.quests, std::back_inserter(first->quests));
    }
    // Groups are told apart by address, so the old list must stay in place until the new one is
    // complete.
    const auto isLater = [&](const QuestGroupData& group) { return group.type == QuestGroupData_Type::MainQuest && &group != first; };
    List<QuestGroupData> kept = Empty;
    for (QuestGroupData& group : coreData.questGroupDatas)
        if (!isLater(group)) kept.push_back(std::move(group));
    coreData.questGroupDatas = std::move(kept);
}

static void Once(bool isNew, const char* what, int32_t id, const String& name) {
    if (!isNew) throw std::runtime_error(std::string("the story has two ") + what + " " + name + " (" + std::to_string(id) + ")");
}

void QuestManager::Setup(const AdventureCoreData& coreData, const AdventureSchema* adventureSchema) {
    if (adventureSchema)
        for (const Ptr<QuestGroupSchema>& schema : adventureSchema->questGroups)
            if (schema) Once(_originalQuestGroupSchemaMap.Add(schema->gid, schema), "records of group", schema->gid, Empty);
    for (const QuestGroupData& data : coreData.questGroupDatas) {
        // Play must not alter the record: were both one object, Sync would find no difference.
        Ptr<QuestGroupSchema> state = Clone(_originalQuestGroupSchemaMap.ValueOf(data.groupId));
        if (!state) state = std::make_shared<QuestGroupSchema>();
        state->gid = data.groupId;
        QuestGroup* group = groups.emplace_back(std::make_unique<QuestGroup>(*this, data, std::move(state))).get();
        // A repeated group name throws as well as a repeated id. Of quests that share a name, the
        // last is the one found by it.
        Once(_questGroupMap.Add(data.groupId, group) && _questGroupMapByName.Add(data.name, group), "groups", data.groupId, data.name);
        for (const QuestData& questData : data.quests) {
            Quest* quest = quests.emplace_back(std::make_unique<Quest>(*this, *group, questData, int(group->quests.size()))).get();
            group->quests.push_back(quest);
            Once(_questMap.Add(questData.questId, quest), "quests", questData.questId, questData.name);
            _questMapByName[questData.name] = quest;
        }
    }
}

QuestGroup* QuestManager::GetMainQuestGroup() const {
    return FindQuestGroup([](const QuestGroup& group) { return group.Data().type == QuestGroupData_Type::MainQuest; });
}
Quest* QuestManager::GetPlayingMainQuest() const {
    const QuestGroup* group = GetMainQuestGroup();
    return group ? group->GetPlayingQuest() : nullptr;
}

// ---- a walk that waits ----

struct QuestManager::Walk {
    std::weak_ptr<QuestManager> manager;  // signed out meanwhile: the walk is over
    Func<bool(Quest&, const Func<void()>&)> functor;
    Func<void()> done;
    size_t next = 0;
};

void QuestManager::ForEachQuestAsync(Func<bool(Quest&, const Func<void()>&)> functor, Func<void()> done) {
    GoOn(std::make_shared<Walk>(weak_from_this(), std::move(functor), std::move(done)));
}
// The position moves on before the functor runs, so a later `next` resumes behind the quest that
// waited. `done` is taken out of the walk before it is called and so runs once; it does not run
// when the manager is gone.
void QuestManager::GoOn(const Ptr<Walk>& walk) {
    const Ptr<QuestManager> manager = walk->manager.lock();
    if (!manager) return;
    // This is a local passed by reference: a functor that waits must keep a copy, which also keeps
    // the walk alive.
    const Func<void()> next = [walk] { GoOn(walk); };
    while (walk->next < manager->quests.size())
        if (!walk->functor(*manager->quests[walk->next++], next)) return;
    if (const Func<void()> done = std::exchange(walk->done, nullptr)) done();
}

const WorldPointRelation* QuestManager::FirstKnownWorldPointRelation(const Quest& quest, const WorldPointData*& point) const {
    const auto relations = _adventureMainSystem.RelationManager().GetWorldPointRelation(quest);
    if (relations.empty()) return nullptr;
    point = _adventureMainSystem.GetWorldPointData(relations[0].worldPointUid);
    return point ? &relations[0] : nullptr;
}

// ---- the server ----

bool QuestManager::Sync(AdventureSyncContext& context, AdventureSchema& adventureSchema) {
    // Records whose group is gone or back at its start are to be removed. The ids are collected
    // first, since removing here would change the map under the loop.
    for (const auto& [gid, sent] : _originalQuestGroupSchemaMap) {
        const QuestGroup* group = GetQuestGroupByGid(gid);
        if (!group || group->Schema()->IsInitialState()) context.remQuestGroupIds.push_back(gid);
    }
    std::vector<const QuestGroupSchema*> changed;
    for (const auto& group : groups) {
        const QuestGroupSchema& state = *group->Schema();
        if (state.IsInitialState()) continue;
        const Ptr<QuestGroupSchema> sent = _originalQuestGroupSchemaMap.ValueOf(state.gid);
        if (sent && sent->curQid == state.curQid && sent->curStepId == state.curStepId && sent->randSeed == state.randSeed &&
            sent->propagatedQid == state.propagatedQid && std::ranges::equal(sent->curStepObjProgs, state.curStepObjProgs))
            continue;
        // A changed record is replaced: its id is listed for removal and its new state for adding.
        if (sent) context.remQuestGroupIds.push_back(state.gid);
        changed.push_back(&state);
    }
    for (const int32_t gid : context.remQuestGroupIds) {
        adventureSchema.RemoveQuestGroupSchemaById(gid);
        _originalQuestGroupSchemaMap.Remove(gid);
    }
    for (const QuestGroupSchema* state : changed) {
        // The context gets one copy; the schema and the map share another, which the next Sync
        // compares with the live state.
        context.addQuestGroups.push_back(Clone(*state));
        const Ptr<QuestGroupSchema> sent = Clone(*state);
        adventureSchema.AddQuestGroupSchema(sent);
        _originalQuestGroupSchemaMap.Add(state->gid, sent);
    }
    return !context.remQuestGroupIds.empty() || !context.addQuestGroups.empty();
}

}  // namespace game
