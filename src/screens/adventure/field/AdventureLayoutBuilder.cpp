/*
 * Brings the objects on the field in line with the story, pass by pass. InvalidateInternal runs
 * Sweep, which places the entities that belong here and dooms the objects it didn't reach; then
 * marks are shown and the doomed are removed. A revision number ties this together: Place stamps
 * what it has handled, and an object with an older number is one that nobody wanted. Doomed
 * objects wait in a list until the sweeps are over, so a later sweep can still take one back.
 */
#include "screens/adventure/field/AdventureLayoutBuilder.h"

#include <algorithm>

#include "account/adventure/AdventureConditionChecker.h"
#include "account/adventure/AdventureMainSystem.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "engine/base/Guard.h"
#include "engine/object/Members.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEffectHelper.h"
#include "screens/adventure/field/AdventureEntityObjectFactory.h"
#include "screens/adventure/field/AdventureEntitySound.h"
#include "screens/adventure/field/AdventureMemberBuilder.h"
#include "ui/ViewSceneSelector.h"

namespace game {

MEMBERS(AdventureLayoutBuilder)

namespace {

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

/// While the party moves on, the field that it leaves is still there.
bool IsOtherFieldLoaded() {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    // The first loaded scene that belongs to an area decides. With none the answer is true as
    // well, and no pass runs.
    for (const String& scene : ViewSceneSelector::LoadedSceneNames())
        if (const AdventureAreaData* area = stages->FindAdventureAreaDataBySceneName(scene))
            return area->areaId != Story().PlayContext().CurrentAreaId();
    return true;
}

/// A hero's chapter keeps how far it has come. Another one may need its places meanwhile.
bool IsPaused(const Quest& quest) {
    AdventureConditionData isTakenOn;
    isTakenOn.type = AdventureConditionData_Type::RelatedSpecialQuestOpen;
    return quest.Group().Data().type == QuestGroupData_Type::SpecialQuest &&
           !AdventureConditionChecker::Evaluate(isTakenOn, {Story(), &quest});
}

}  // namespace

void AdventureLayoutBuilder::Invalidate() {
    if (HasInstance()) Instance().InvalidateInternal(false);
}

void AdventureLayoutBuilder::InvalidateInternal(bool init) {
    // A call from within Sweep only books another round of the loop below, so sweeps don't nest.
    if (_isInvalidating) {
        _reservedInvalidation = true;
        return;
    }
    if (IsOtherFieldLoaded()) return;
    _isInvalidating = true;
    _isInitInvalidation = init;
    do {
        _reservedInvalidation = false;
        ++_layoutRevisionId;
        Guarded("a sweep of the field", [this] { Sweep(); });
    } while (_reservedInvalidation);
    ShowMarks();
    Remove();
    if (!_isInitInvalidation && AdventureMemberBuilder::HasInstance()) AdventureMemberBuilder::Instance().FollowTheStory();
    *_pendingFixPlayerPosition = true;
    _isInvalidating = false;
    AdventureEntityObjectFactory::AcquireCameraTarget();
    // Filled once a pass, not once a sweep, so Place judges what is new against the pass before.
    _layoutRevisionEntities.clear();
    AdventureEntityObject::ForEachEntityObject(
        [this](const AdventureEntityObject& object) { _layoutRevisionEntities.push_back(object.EntityId()); });
}

void AdventureLayoutBuilder::Sweep() {
    const int32_t area = Story().PlayContext().CurrentAreaId();
    Story().EntityManager().ForEachEntity([this, area](Entity& entity) {
        // These come from the targets of quests, through PlaceTargets.
        if (entity.IsDynamic()) return;
        if (_isInitInvalidation) entity.SetEntityLocalFlag(0);
        const auto location = entity.DesiredLocationData();
        // Whoever fails one of these gets no stamp, and an object he has is doomed below; a hero
        // who walks with the party mustn't stand here as well.
        if (location && location->areaId == area && entity.IsOnLifetime() && !AdventureMemberBuilder::WalksAlong(entity))
            Place(entity, nullptr);
    });
    Story().QuestManager().ForEachQuest([this](Quest& quest) { PlaceTargets(quest); });

    _removeEntityObjects.clear();
    // The walk only collects; dooming waits until it is over, and a Ref that has emptied by then
    // is skipped.
    AdventureEntityObject::ForEachEntityObject([this](AdventureEntityObject& object) {
        if (object.layoutRevisionId != _layoutRevisionId && !object.isLazyDestruction && !object.InDestroyBehavior())
            _removeEntityObjects.push_back(&object);
    });
    for (const auto& object : _removeEntityObjects) {
        if (!object) continue;
        // PlaceTargets registers it anew if its target comes back.
        if (object->Entity().IsDynamic()) Story().EntityManager().UnregisterDynamicEntity(object->Entity());
        DestroyEntityObject(*object, true);
    }
}

/// One fault leaves one entity out, not the field.
void AdventureLayoutBuilder::Place(Entity& entity, Ptr<const EntityLocationData> location) {
    Guarded("an entity of the field", [&] {
        AdventureEntityObject* object = AdventureEntityObject::FindEntityObjectById(entity.EntityId());
        if (object && object->InDestroyBehavior()) return;  // another pass follows its end
        if (object) {
            // It was doomed but is wanted again: unless it is taken off the list, Remove would
            // destroy it all the same.
            if (std::exchange(object->isLazyDestruction, false))
                std::erase_if(_pendingDestroyEntityObjects, [object](const Doomed& doomed) { return doomed.object.Get() == object; });
            // What comes back may be another object, so the stamp below goes to that one.
            // `location` isn't used for an object that is already there.
            object = AdventureEntityObjectFactory::InvalidateEntityObject(*object);
        } else {
            const bool isNew = std::ranges::find(_layoutRevisionEntities, entity.EntityId()) == _layoutRevisionEntities.end();
            object = AdventureEntityObjectFactory::CreateEntityObject(entity.shared_from_this(), std::move(location), isNew);
            // When the field opens everybody is simply there, without the show of coming.
            if (object && !_isInitInvalidation) RunSpawnSequence(*object, true);
        }
        if (object) object->layoutRevisionId = _layoutRevisionId;
    });
}

void AdventureLayoutBuilder::PlaceTargets(Quest& quest) {
    if (quest.GetState() != QuestStateType::InProgress || IsPaused(quest)) return;
    const int32_t area = Story().PlayContext().CurrentAreaId();
    quest.ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::OnlyInProgress,
                                                [this, area](const QuestObjectiveTargetContext& context) {
        if (context.targetData->type != QuestObjectiveTargetData_Type::DynamicEntity) return;
        EntityManager& entities = Story().EntityManager();
        Ptr<Entity> entity = entities.GetEntityById(context.dynamicEntityId);
        // Registered whatever area its target lies in; only a target in this area is placed.
        if (!entity) entity = entities.RegisterDynamicEntity(context.targetData->refEntityId, context.dynamicEntityId, context);
        // Its own location is the base on which the target's data is laid; an entity without one
        // isn't placed.
        const auto own = entity ? entity->DesiredLocationData() : nullptr;
        if (own && context.targetData->areaId == area) Place(*entity, own->CloneForObjectiveTargetData(*context.targetData));
    });
}

void AdventureLayoutBuilder::ShowMarks() {
    // Who stands behind a portal lends it his mark: there the way begins.
    std::vector<std::pair<int32_t, AdventureEntityObject::Mark>> lent;
    const PlayContext& party = Story().PlayContext();
    const Vec3 from{party.CurrentPositionX(), 0, party.CurrentPositionZ()};
    AdventureEntityObject::ForEachEntityObject([&](AdventureEntityObject& object) {
        if (object.isLazyDestruction) return;
        AdventureEntityObject::Mark mark = object.OwnMark();
        const bool leadsOn = mark.quest && mark.kind != HeadMark::Target && AdventureAutoPathFinder::HasPortals();
        const auto route = leadsOn ? AdventureAutoPathFinder::GetRouteEntities(from, object.Object().Position()) : std::nullopt;
        if (route && !route->portals.empty()) {
            // If the way to a quest giver leads through portals A and B, in this order, he shows
            // nothing and A gets his mark.
            lent.emplace_back(route->portals.front().entityId, mark);
            mark = {};
        }
        object.ShowMark(mark);
    });
    // Done after the walk, or a portal visited later than its lender would overwrite the lent mark
    // with its own. Of two lenders to one portal the later wins.
    for (const auto& [id, mark] : lent)
        if (AdventureEntityObject* portal = AdventureEntityObject::FindEntityObjectById(id)) portal->ShowMark(mark);
}

void AdventureLayoutBuilder::DestroyEntityObject(AdventureEntityObject& object, bool outOfLifetime) {
    if (object.isLazyDestruction) return;
    object.isLazyDestruction = true;
    if (!outOfLifetime) object.Detach();  // its successor is registered under the same number
    // Nothing goes yet: Remove works the list off at the end of a pass.
    Instance()._pendingDestroyEntityObjects.push_back({&object, outOfLifetime});
}

void AdventureLayoutBuilder::Remove() {
    // The list is emptied before it is worked through, so what is doomed meanwhile waits for the
    // next pass.
    for (const Doomed& doomed : std::exchange(_pendingDestroyEntityObjects, {})) {
        if (!doomed.object) continue;
        using enum AdventureEventForSound;
        if (!doomed.object->InDestroyBehavior())
            for (const auto evt : {OnDestroy, doomed.outOfLifetime ? OnDestroyFinal : OnDestroyChange}) doomed.object->FireSoundEvent(evt);
        AdventureEntityObjectFactory::DestroyEntityObject(*doomed.object, doomed.outOfLifetime,
                                                          [isReplaced = !doomed.outOfLifetime](AdventureEntityObject& object) {
            // A replaced object goes without a show, and one that has dissolved has already had
            // its own.
            if (!isReplaced && !object.isDissolveDisappeared) RunSpawnSequence(object, false);
        });
    }
}

void AdventureLayoutBuilder::RunSpawnSequence(const AdventureEntityObject& object, bool comes) {
    // Entities that are neither dynamic nor have a character's look come and go without this
    // effect.
    if (object.Entity().IsDynamic() || AdventureCoreExtension::IsCharacterBased(object.AppearanceData().type))
        AdventureEffectHelper::Announce(object.Object().Position(), comes);
}

}  // namespace game
