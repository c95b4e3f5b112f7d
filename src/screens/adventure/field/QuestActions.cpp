/*
 * Carries out the steps of an action list that touch the story: flags, party members, quests, and
 * the popups before a battle or a new quest. Each handler reads its step from `context.curAction`
 * and answers through `reply`, either at once or from a timer or popup callback that holds on to
 * it. A step whose entity, quest or point can't be found is answered with Ok. Where a change sets
 * off reactions, the answer goes out first and the reactions follow.
 */
#include <algorithm>

#include "account/adventure/RelationManager.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureAutoPathFinder.h"
#include "screens/adventure/field/AdventureEntityActionHandler.h"
#include "screens/adventure/field/AdventureMemberBuilder.h"
#include "screens/adventure/field/AdventureViewContextNew.h"
#include "screens/adventure/map/UIAdventureEntryPopup.h"
#include "screens/adventure/quests/UIQuestAcceptancePopup.h"
#include "ui/UIBlockerManager.h"

// What people of the field do to the story: flags, quests, who walks along.

namespace game {
namespace {

/// Whatever follows at once has begun by then: what reacts to a change comes after it.
void GoOn() {
    AdventureQuestProcessor::ProcessWhileAdventure({}, 0);
    AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents();
}

}  // namespace

void AdventureEntityActionHandler::Wait(const Context& context, const Reply& reply) {
    // `reply` is captured by value, because this method has returned before the time is up.
    GetWorld().GetTweens().After(this, context.curAction->time, [reply] { reply->Ok(); });
}

void AdventureEntityActionHandler::ChangeFlags(const Context& context, const Reply& reply) {
    const EntityActionData& action = *context.curAction;
    EntityManager& entities = context.owner->Manager();
    // An id of 0 means the one whose action this is.
    const Ptr<Entity> entity = action.refEntityId ? entities.GetEntityById(action.refEntityId) : context.owner;
    if (!entity) return reply->Ok();
    using enum EntityActionType;
    if (action.type == SetEntityFlag) entity->SetFlag(action.entityFlag);
    else if (action.type == UnsetEntityFlag) entity->UnsetFlag(action.entityFlag);
    else if (action.type == SetEntityLocalFlag) entity->SetLocalFlag(action.entityFlag);
    else entity->UnsetLocalFlag(action.entityFlag);
    reply->Ok();
    // Comes after the answer, as GoOn does, so that a next step that begins at once does so before
    // the flag events go out.
    entities.PropagateReservedEntityFlagEvents();
}

void AdventureEntityActionHandler::ChangeMembers(const Context& context, const Reply& reply) {
    using enum EntityActionType;
    using Effect = AdventureMemberBuilder::SpawnEffectType;
    using Policy = AdventureMemberPolicyType;
    const EntityActionData& action = *context.curAction;
    PlayContext& party = context.owner->MainSystem().PlayContext();
    Effect effect = Effect::None;
    switch (action.type) {
        case MemberWithSquadMembers:
            party.SetMemberPolicyType(Policy::AutoSquadMembers);
            break;
        case MemberWithRefActor:
            party.SetMemberPolicyType(Policy::AutoRefActor);
            break;
        case MemberWithRefActorExceptAreas:
            party.SetMemberPolicyType(Policy::AutoRefActorExceptAreas);
            party.SetMemberPolicyAreaIds(action.refEntityIds);
            break;
        case HideMembers:
        case ShowMembers:
            *AdventureMemberBuilder::IsHideMembers = action.type == HideMembers;
            // For these two types the entity id field carries the number of a spawn effect.
            effect = Effect(action.refEntityId);
            break;
        default: {
            const Policy policy = party.GetMemberPolicyType();
            // Naming members by hand ends an automatic choice of them; only the policy with
            // excepted areas stays in force beside the list.
            if (policy != Policy::None && policy != Policy::AutoRefActorExceptAreas) party.SetMemberPolicyType(Policy::None);
            List<int32_t> members = action.memberRaceVars;
            // `entityFlag` turns the sign of each entry, 12 into -12; for a removal the entries
            // stay as listed.
            if (action.type != RemoveMembers && action.entityFlag)
                for (int32_t& member : members) member = -member;
            if (action.type == NewMembers) party.SetNewMembers(members);
            else if (action.type == AddMembers) party.ChangeMembers(Empty, members);
            else party.ChangeMembers(members, Empty);
            if (action.refEntityId) effect = Effect::Spawn;
        }
    }
    // Reached from every case, so a mere change of policy invalidates the builder too.
    AdventureMemberBuilder::Instance().Invalidate(effect);
    reply->Ok();
}

void AdventureEntityActionHandler::AcceptQuest(const Context& context, const Reply& reply) {
    if (Quest* quest = context.owner->MainSystem().QuestManager().GetQuestById(context.curAction->refQuestId)) quest->AcceptQuest();
    reply->Ok();
}

void AdventureEntityActionHandler::CompleteQuest(const Context& context, const Reply& reply) {
    Quest* quest = context.owner->MainSystem().QuestManager().GetQuestById(context.curAction->refQuestId);
    // What follows a cutscene is completed when the field is seen again.
    const bool waits = !context.indicesShowCutscene.empty() && context.indicesShowCutscene[0] < context.curActionIdx;
    // With a cutscene at index 2 and this step at 4, `waits` is true: the quest isn't completed
    // here, since ShowCutscene hands its id to PrepareCutScene, and the list still goes on.
    const bool completes = quest && !waits && AdventureQuestProcessor::CompleteQuest(*quest, {.looseSyncBlockCountCheck = 1});
    reply->Ok();
    if (completes) GoOn();
}

void AdventureEntityActionHandler::FinishObjectiveTarget(const Context& context, const Reply& reply) {
    const QuestObjectiveTargetContext* target = context.owner->DynamicContext();
    // The target is finished before the answer, while the reactions in GoOn come after it. Without
    // a target nothing is finished and the list goes on.
    const bool finishes = target && target->quest->FinishObjectiveTarget(*target);
    reply->Ok();
    if (finishes) GoOn();
}

void AdventureEntityActionHandler::ShowEntryPopup(const Context& context, const Reply& reply) {
    if (AdventureSyncController* sync = AdventureSyncController::Instance()) sync->SyncImmediately(1);
    const Ptr<AdventureSchema>& adventure = Team().adventure;
    const Ptr<WorldPointSchema> point = adventure ? adventure->GetWorldPoint(context.curAction->refWorldPointUid) : nullptr;
    if (!point) return reply->Ok();
    constexpr float Startled = 0.8f;  // seconds: whoever taps his way through the talk before it must not tap himself into the battle
    // As the first step of a list there is no talk to tap through, so nothing is blocked.
    if (context.curActionIdx > 0) UIBlockerManager::BlockForSeconds(Startled);
    const QuestObjectiveTargetContext* errand = context.owner->DynamicContext();
    const Quest* quest = errand ? errand->quest : nullptr;
    // `quest` is a bare pointer, so the callback touches it only while `life` shows that the main
    // system still exists. Whatever the result, the answer is Ok.
    UIAdventureEntryPopup::Show(point, errand, {}, [reply, quest, life = context.owner->MainSystem().Life()](UIPopupResult) {
        if (quest && !life.expired()) AdventureViewContextNew::LayDownErrand(*quest);  // nobody is led back to a fight that he has declined
        reply->Ok();
    });
}

/// 0: he has come for nothing that this one asks for.
static int32_t QuestHeCameFor(const Entity& host) {
    // Only a search for the way that is still running counts: its quest must be ready to be
    // accepted, and this host must be among those who ask for it.
    const auto* way = AdventureAutoPathFinder::IsFinding() ? AdventureAutoPathFinder::LastFinder() : nullptr;
    const Quest* quest = way ? way->Quest() : nullptr;
    if (!quest || quest->GetState() != QuestStateType::Ready) return 0;
    const auto asksForIt = [&host](const EntityAndQuestRelation& relation) {
        return relation.entity.get() == &host && relation.actionData->type == EntityActionType::ShowQuestAcceptancePopup;
    };
    const auto& hosts = host.MainSystem().RelationManager().GetEntityAndQuestRelations(*quest);
    return std::ranges::any_of(hosts, asksForIt) ? quest->Data().questId : 0;
}

/// A board of the inn has several errands: whoever came for one of them isn't asked for another.
void AdventureEntityActionHandler::ShowAcceptancePopup(const Context& context, const Reply& reply) {
    QuestManager& quests = context.owner->MainSystem().QuestManager();
    // Say the step names quest 7, but he was led here for 9, which this host offers too: then 9 is
    // asked. With no such errand the step's own quest is taken.
    const int32_t wanted = QuestHeCameFor(*context.owner), id = wanted != 0 ? wanted : context.curAction->refQuestId;
    Quest* quest = quests.GetQuestById(id);
    if (!quest || quest->GetState() != QuestStateType::Ready) return reply->Ok();
    // The callback keeps the id and looks the quest up again, because the popup may outlast the
    // main system; if it has, no quest is touched and the answer is Stop.
    UIQuestAcceptancePopup::Show(*quest, [reply, id, life = context.owner->MainSystem().Life()](UIPopupResult result) {
        if (life.expired()) return reply->Stop();
        Quest& asked = *AdventureMainSystem::Instance().QuestManager().GetQuestById(id);
        if (result != UIPopupResult::Yes) {
            if (SpecialQuestManager* inn = SpecialQuestManager::Instance()) inn->Decline(asked);
            // Unlike in the entry popup, a refusal answers Stop and not Ok.
            return reply->Stop();
        }
        UISoundTable::PlaySound(UISoundType::AcceptSubQuest);
        asked.AcceptQuest();
        reply->Ok();
    });
}

}  // namespace game
