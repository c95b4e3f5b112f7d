/*
 * Plays a whole story without screens and tells which quests can't be begun or ended. Player sets
 * up a team with a new adventure and makes itself the handler of entity actions. Go then repeats
 * rounds of pressing and completing until one brings no progress, and what a press sets off comes
 * back through OnEntityAction, which notes progress in hasActed. Session, system and surroundings
 * are shared by the whole process, so one Player must be gone before the next begins.
 */
#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "tools/content/data/Story.h"

namespace content {
namespace {

using namespace game;

/// Presses every button that it finds, and wins every battle.
class Player : public IEntityActionHandler {
public:
    explicit Player(const Ptr<AdventureCoreData>& story) : team(std::make_shared<TeamSchema>()) {
        team->level = 999;
        team->adventure = WorldProcessor::CreateNewAdventure(*story);
        Session::Instance().Init(team);
        // The system keeps a lambda that holds this player, and below also the player as its
        // handler. The destructor therefore destroys the system before the members go.
        system.Init(story, team->adventure,
                    [this](int32_t uid) -> const WorldPointData* { return team->adventure->GetWorldData()->GetWorldPointData(uid); });
        system.SetEntityActionHandler(this);
        AdventureSurroundings::current = &nothingAround;
    }
    ~Player() override {
        // The surroundings set by the constructor are a member of this object, so the pointer must
        // be put back before that member dies.
        AdventureSurroundings::current = before;
        AdventureMainSystem::DestroySystem();
        Session::End();
    }

    std::vector<std::string> Play() {
        // Ordinary quests are played as far as they go before any special group gets its turn.
        Go();
        std::vector<std::string> stuck;
        system.QuestManager().ForEachQuestGroup([&](QuestGroup& group) {
            // Special quests need a pack that names their group. Each group gets one alone, is
            // played to its end, and loses it again before the next.
            if (group.Data().type == QuestGroupData_Type::SpecialQuest) {
                const auto pack = std::make_shared<SpecialQuestPackSchema>();
                pack->gids = {group.Data().groupId};
                pack->lastAcceptTime = 1;
                team->specialQuestPacks = {pack};
                Go();
                team->specialQuestPacks = Empty;
            }
            // At most one quest is reported for each group, the one where it got stuck.
            const QuestGroup::QuestWithState playing = group.GetPlayingQuestWithState();
            if (playing.quest && playing.state != QuestStateType::Completed)
                stuck.push_back("quest " + playing.quest->Data().name + ": nobody can " +
                                (playing.state <= QuestStateType::Ready ? "begin" : "end") + " it");
        });
        return stuck;
    }

private:
    void Go() {
        do {
            // Cleared for each round: the loop ends after a full round in which nothing moved.
            hasActed = false;
            // Targets and quests are gathered first and acted on afterwards, because pressing and
            // completing change the very quests that are being walked.
            std::vector<QuestObjectiveTargetContext> targets;
            std::vector<Quest*> waiting;
            system.QuestManager().ForEachQuest([&](Quest& quest) {
                quest.ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::OnlyInProgress,
                                                            [&](const QuestObjectiveTargetContext& target) { targets.push_back(target); });
                // Quests that someone takes back are left out here; they end when that entity is
                // pressed.
                if (quest.GetState() == QuestStateType::WaitComplete && !HasCompleter(quest)) waiting.push_back(&quest);
            });
            // The target's entity exists just for this press. It is registered with its target, so
            // that OnEntityAction finds it again through DynamicContext.
            for (const QuestObjectiveTargetContext& target : targets)
                if (const auto entity =
                        system.EntityManager().RegisterDynamicEntity(target.targetData->refEntityId, target.dynamicEntityId, target)) {
                    Press(*entity);
                    system.EntityManager().UnregisterDynamicEntity(*entity);
                }
            // The |= calls CompleteQuest for each quest, even when hasActed is already true; a ||
            // would skip the rest.
            for (Quest* quest : waiting) hasActed |= AdventureQuestProcessor::CompleteQuest(*quest);
            system.EntityManager().ForEachEntity([&](Entity& entity) { Press(entity); });
            AdventureQuestProcessor::ProcessWhileAdventure({}, 0);
            // Events sent on can open something new, so they count as progress and bring another
            // round.
            hasActed |= AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents() > 0;
        } while (hasActed);
    }
    void Press(Entity& entity) {
        if (entity.IsOnLifetime()) entity.RunBehaviorWithEntityEvent(AdventureEventType::OnClickActionButton, nullptr, true);
        // Flags set by the click have reserved their events by now, so they are sent after the
        // behavior has run, not in its midst.
        system.EntityManager().PropagateReservedEntityFlagEvents();
    }
    /// Where nobody takes a quest back, the field ends it by itself.
    bool HasCompleter(const Quest& quest) const {
        for (const EntityAndQuestRelation& relation : system.RelationManager().GetEntityAndQuestRelations(quest))
            if (relation.actionData->type == EntityActionType::CompleteQuest) return true;
        return false;
    }

    bool OnBeginEntityBehavior(Entity&, const EntityBehaviorData&) override { return true; }
    void OnEndEntityBehavior(Entity&, const EntityBehaviorData&, bool) override {}
    void OnEntityAction(const EntityActionHandlerContext& context, const IEntityActionHandlerCallback& callback) override {
        const EntityActionData& action = *context.curAction;
        // Many actions name no quest, entity or target, so quest and target can be null and are
        // tested before use.
        Quest* quest = system.QuestManager().GetQuestById(action.refQuestId);
        const QuestObjectiveTargetContext* target = context.owner->DynamicContext();
        const Ptr<Entity> named = system.EntityManager().GetEntityById(action.refEntityId);
        // The entity that the action names is meant, or else the one that was pressed.
        Entity& entity = named ? *named : *context.owner;
        switch (action.type) {
            case EntityActionType::AcceptQuest:
            case EntityActionType::ShowQuestAcceptancePopup:
                hasActed |= quest && quest->AcceptQuest();
                break;
            case EntityActionType::CompleteQuest:
                hasActed |= quest && AdventureQuestProcessor::CompleteQuest(*quest);
                break;
            case EntityActionType::ShowAdventureEntryPopup:
                // A battle counts as won once its point goes from rank 0 to 1. A point that
                // already has a rank brings no progress, or Go would run forever.
                if (const auto point = team->adventure->GetWorldPoint(action.refWorldPointUid); point && point->GetRank(0) == 0) {
                    point->SetRank(1, 0);
                    hasActed = true;
                }
                // Winning also finishes the objective for which the battle was entered.
                [[fallthrough]];
            case EntityActionType::FinishObjectiveTarget:
                hasActed |= target && target->quest->FinishObjectiveTarget(*target);
                break;
            // Flags leave hasActed alone: a behavior that sets one at each press would otherwise
            // keep Go running.
            case EntityActionType::SetEntityFlag:
                entity.SetFlag(action.entityFlag);
                break;
            case EntityActionType::UnsetEntityFlag:
                entity.UnsetFlag(action.entityFlag);
                break;
            case EntityActionType::SetEntityLocalFlag:
                entity.SetLocalFlag(action.entityFlag);
                break;
            case EntityActionType::UnsetEntityLocalFlag:
                entity.UnsetLocalFlag(action.entityFlag);
                break;
            default:
                break;
        }
        // Every action is answered at once with Ok, even one that does nothing here, as no popup
        // is there to wait for.
        callback(IEntityActionHandlerResult::Ok);
    }

    AdventureMainSystem& system = AdventureMainSystem::Instance();
    AdventureSurroundings nothingAround;  // no screen takes part
    // Read while the members are set up, before the constructor's body replaces the current
    // surroundings.
    AdventureSurroundings* before = AdventureSurroundings::current;
    Ptr<TeamSchema> team;
    bool hasActed = false;
};

}  // namespace

// The temporary player lives until Play has returned its list, and then clears session and system
// away.
std::vector<std::string> PlayStory(const Ptr<AdventureCoreData>& story) { return Player(story).Play(); }

}  // namespace content
