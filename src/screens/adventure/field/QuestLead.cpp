/*
 * Brings the party close to where a quest goes on, in two stages. Begin finds the place, then
 * either sets the party down on the last stretch of its path or travels to another area, and notes
 * the quest's id in `awaited`. GoOn takes that id once there is a player actor and starts the path
 * finding for the rest. GoTo approaches an entity in the same way but notes nothing, so it starts
 * a search only if the party is in that area already.
 */
#include "screens/adventure/field/QuestLead.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureField.h"
#include "screens/adventure/map/UIAdventureMapContextSwitcher.h"
#include "screens/adventure/quests/UIQuestAutoPathFinder.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"

namespace game {
namespace {

using Finder = AdventureAutoPathFinder;

AdventureMainSystem& Story() { return AdventureMainSystem::Instance(); }

/// The party has most of the way behind it already.
void ComeNear(Vec3 goal) {
    constexpr float Rest = 4, Apart = 0.9f;
    const ActorGroup* party = Stage::PlayerGroup();
    const IActor* leader = Stage::PlayerActor();
    NavPath path;
    // Without a complete path nobody is moved.
    if (!party || !leader || !PathFinder::CalculatePath(leader->Position(), goal, path) || path.status != NavPathStatus::Complete) return;
    // Walks back from the goal along the corners. With corners at 0, 6 and 10 on a line, 8 uses up
    // the last 4 and lands 4 before the corner at 6, at 2. `way` stays above 0, so a stretch of no
    // length is passed over and not divided by; a path that is too short gives its start.
    const auto before = [&path](float way) {
        for (size_t i = path.corners.size() - 1; i > 0; --i) {
            const Vec3 back = path.corners[i - 1] - path.corners[i];
            const float length = Length(back);
            if (way <= length) return path.corners[i] + back * (way / length);
            way -= length;
        }
        return path.corners.front();
    };
    if (Length(before(2 * Rest) - path.corners.front()) == 0) return;  // he is as good as there
    float way = Rest;
    // The leader goes first and stands 4 before the goal, the others follow at 4.9, 5.8 and so on.
    for (const bool leads : {true, false})
        for (const auto& hero : party->Actors()) {
            if (!hero || (hero.Get() == leader) != leads) continue;
            // Old orders are dropped before the move, or they could pull him away from the new
            // place.
            hero->ControlSystem().DeleteAllCommand();
            hero->ActionSystem().Stop();
            hero->SetPosition(before(way));
            hero->LookAt(goal, true);
            way += Apart;
        }
    if (CameraController* camera = CameraController::Instance(); camera && camera->CurrentStrategy()) camera->CurrentStrategy()->Reset();
}

/// True: the party is in that field, and near to it now.
bool Approach(const EntityLocationData& place) {
    // A list that does itself would turn back on the way.
    if (SpecialQuestManager* inn = SpecialQuestManager::Instance()) inn->SetAutoRunningQuestPackType(0);
    Finder::StopFinding();
    if (AdventureField::Current() && place.areaId == Story().PlayContext().CurrentAreaId()) {
        ComeNear({place.x, 0, place.z});
        return true;
    }
    const Finder::Place beside = Finder::AdjustTeleportPositionAndRotation({place.x, place.z, place.rot});
    QuestLead::Travel(place.areaId, beside.x, beside.z, beside.rot);
    return false;
}

}  // namespace

bool QuestLead::Begin(Quest& quest) {
    const Ptr<const EntityLocationData> place = Finder::WhereTo(quest).Place();
    // A quest without a place leaves `awaited` as it was.
    if (!place) return false;
    QuestChaseManager::Instance().TryToChaseQuest(&quest);
    Approach(*place);
    *awaited = quest.Data().questId;
    return true;
}

void QuestLead::SetOutFor(int32_t questId) {
    Quest* quest = Story().QuestManager().GetQuestById(questId);
    if (!quest || !Begin(*quest)) ViewLoader::Instance().Push(ViewType::AdventureView);
}

bool QuestLead::BeginAt(int32_t lampUid) {
    // Begin runs inside the test: the first quest that leads somewhere ends the search, and one
    // that leads nowhere gives way to the next.
    return std::ranges::any_of(Story().RelationManager().GetWorldPointRelation(lampUid), [](const WorldPointRelation& relation) {
        const QuestStateType state = relation.quest ? relation.quest->GetState() : QuestStateType::Locked;
        return (state == QuestStateType::Ready || state == QuestStateType::InProgress) && Begin(*relation.quest);
    });
}

bool QuestLead::GoTo(const Entity& entity) {
    const auto place = entity.DesiredLocationData();
    if (!place) return false;
    if (Approach(*place)) {
        const Ptr<Entity> goal = Story().EntityManager().GetEntityById(entity.EntityId());
        Finder::StartFindingWithEntity(goal, AdventureEntityObject::FindEntityObjectById(entity.EntityId()), false, false, nullptr);
    }
    return true;
}

void QuestLead::GoOn() {
    if (*awaited == 0 || !Stage::PlayerActor()) return;
    // The id is cleared as it is read, so later frames don't start the search again.
    Quest* quest = Story().QuestManager().GetQuestById(std::exchange(*awaited, 0));
    if (const auto next = UIQuestChaseSource::FromQuest(quest)) UIQuestAutoPathFinder::StartPathFinding(*next, {.checkCondition = false});
}

void QuestLead::Travel(int32_t areaId, float x, float z, float rot) {
    ViewLoader& views = ViewLoader::Instance();
    *UIAdventureMapContextSwitcher::isOpen = false;  // it may have been when the line was lost, and would cover the field
    if (AdventureField::Current()) return Finder::MoveToArea(areaId, x, z, rot);
    // From outside the field the changes of screen are gathered and run as one queue: back to the
    // camp unless it is open already, then the field, with MoveToArea given the list to work on
    // before it runs.
    List<ViewStackUpdater> edits;
    if (views.CurrentViewType() != ViewType::CampView) edits.push_back(ViewStackUpdaterCreator::BackTo(ViewType::CampView));
    edits.push_back(ViewStackUpdaterCreator::Push(ViewType::AdventureView));  // what the move then replaces
    Finder::MoveToArea(areaId, x, z, rot, nullptr, &edits);
    views.ProcessQueue(edits);
}

}  // namespace game
