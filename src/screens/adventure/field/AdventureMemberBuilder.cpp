/*
 * Decides which heroes walk on the field as the party, and rebuilds the stage's group to match.
 * Party picks them by the policy of the play context, and Wanted leaves out those who stand here
 * with a quest of their own. FollowTheStory compares the result with the present group and calls
 * Invalidate only when it differs; Invalidate keeps the actors who fit, sends the others away and
 * creates whoever is missing. WalksAlong tells the layout pass which entities need no object
 * because the party has that hero.
 */
#include "screens/adventure/field/AdventureMemberBuilder.h"

#include <algorithm>
#include <cstdlib>

#include "account/adventure/AdventureMainSystem.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/view/HeldThing.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureActorCompass.h"
#include "screens/adventure/field/AdventureCharacter.h"
#include "screens/adventure/field/AdventureEffectHelper.h"
#include "screens/adventure/field/AdventureEntityObjectFactory.h"

namespace game {

MEMBERS(AdventureMemberBuilder)

namespace {

struct Members {
    std::vector<int32_t> values;  // race and costume; below 0 it keeps that costume
    int32_t leader = -1;          // his race; -1: the first

    bool Has(int32_t race) const {
        return std::ranges::any_of(values, [race](int32_t value) { return RaceTypeUtil::GetRaceType(std::abs(value)) == race; });
    }
};

Members OfSquad(const TeamSchema& team) {
    Members members;
    const Ptr<SquadSchema> squad = team.GetSquad(0);
    if (!squad) return members;
    for (const auto& slot : squad->slots) {
        const Ptr<ActorSchema> hero = slot ? team.FindActor(slot->actorId) : nullptr;
        if (!hero) continue;
        // The bare race will do: Party puts in the costume of the team's hero at its end.
        members.values.push_back(hero->race);
        if (slot->isControlActor) members.leader = hero->race;
    }
    return members;
}

Members OfRepresentative(const TeamSchema& team) {
    Members members;
    Ptr<ActorSchema> hero = team.FindActor(team.repActorId);
    // A representative who isn't in the team gives way to its first hero; an empty team gives an
    // empty party.
    if (!hero && !team.actors.empty()) hero = team.actors[0];
    if (hero) members.values.push_back(hero->race);
    return members;
}

Members OfStory(PlayContext& context) {
    Members members;
    context.ForEachMembersWithCostume([&](int32_t member) { members.values.push_back(member); });
    return members;
}

int32_t HeroOf(const Entity& entity) {
    // 0 stands for nobody: a dynamic entity, or one without looks now.
    const EntityAppearanceData* looks = entity.IsDynamic() ? nullptr : entity.DesiredAppearanceData();
    return looks ? RaceTypeUtil::GetRaceType(looks->raceVar) : 0;
}
bool HasQuest(const Entity& entity) {
    return std::ranges::any_of(entity.GetRelatedQuestIds(false), [&](int32_t id) {
        const Quest* quest = entity.MainSystem().QuestManager().GetQuestById(id);
        // Leans on the order of the states: whatever lies from Ready to WaitComplete counts.
        return quest && quest->GetState() >= QuestStateType::Ready && quest->GetState() <= QuestStateType::WaitComplete;
    });
}
void LeaveOutWhoIsAsked(Members& members) {
    AdventureMainSystem& story = AdventureMainSystem::Instance();
    story.EntityManager().ForEachEntity([&](Entity& entity) {
        // The size is read anew for each entity. If both heroes of a pair have quests here, the
        // first found is left out, and the other stays because only one is left.
        const int32_t hero = members.values.size() > 1 ? HeroOf(entity) : 0;
        if (hero == 0 || !members.Has(hero) || !entity.IsOnLifetime() || !HasQuest(entity)) return;
        const auto place = entity.DesiredLocationData();
        if (!place || place->areaId != story.PlayContext().CurrentAreaId()) return;
        std::erase_if(members.values, [hero](int32_t value) { return RaceTypeUtil::GetRaceType(value) == hero; });
        // With -1, Invalidate lets the first of those left lead.
        if (members.leader == hero) members.leader = -1;
    });
}

Members Party() {
    PlayContext& context = AdventureMainSystem::Instance().PlayContext();
    const TeamSchema& team = Team();
    Members members;
    switch (context.GetMemberPolicyType()) {
        case AdventureMemberPolicyType::None:
            members = OfStory(context);
            break;
        case AdventureMemberPolicyType::AutoRefActor:
            members = OfRepresentative(team);
            break;
        case AdventureMemberPolicyType::AutoRefActorExceptAreas:
            members = context.GetMemberPolicyAreaIds().Contains(context.CurrentAreaId()) ? OfStory(context) : OfRepresentative(team);
            break;
        case AdventureMemberPolicyType::AutoSquadMembers:
            members = OfSquad(team);
            break;
    }
    // The story's party may name people whom these rows don't know. Somebody has to carry the light.
    const ActorBalanceData* actors = BalanceManager::GetActorBalanceData();
    std::erase_if(members.values, [&](int32_t value) { return !actors->FindRaceData(RaceTypeUtil::GetRaceType(std::abs(value))); });
    // Nobody known is left: the squad steps in, and the representative if that is empty too.
    if (members.values.empty()) members = OfSquad(team);
    if (members.values.empty()) members = OfRepresentative(team);
    // Whoever tells his own story is there, and leads where it is told.
    const SpecialQuestManager* stories = SpecialQuestManager::Instance();
    const int32_t teller = stories ? stories->GetTeller() : 0;
    // He joins in any area if the team has him, but is made leader only in the area of his tale.
    if (teller != 0 && !members.Has(teller) && team.FindActorByRaceType(teller)) members.values.push_back(teller);
    if (members.Has(teller) && stories->GetAreaOfTale() == context.CurrentAreaId()) members.leader = teller;
    for (int32_t& value : members.values) {
        // A value of 0 or more gets the costume that the team's hero wears; one below 0, or of a
        // hero the team doesn't have, stays as it was given.
        const Ptr<ActorSchema> owned = value >= 0 ? team.FindActorByRaceType(RaceTypeUtil::GetRaceType(value)) : nullptr;
        if (owned) value = RaceTypeUtil::BuildRaceAndCostumeType(owned->race, owned->costume);
    }
    return members;
}
Members Wanted() {
    Members members = Party();
    LeaveOutWhoIsAsked(members);
    return members;
}

int32_t ValueOf(const IActor& actor) {
    const ActorSchema& schema = *actor.Parameter().Schema();
    return RaceTypeUtil::BuildRaceAndCostumeType(schema.race, schema.costume);
}

}  // namespace

bool AdventureMemberBuilder::WalksAlong(const Entity& entity) {
    const int32_t hero = HeroOf(entity);
    // One with a quest stands on the field to be asked, so he needs his object even if Party names
    // him.
    return hero != 0 && !HasQuest(entity) && Party().Has(hero);
}

void AdventureMemberBuilder::FollowTheStory() {
    const std::shared_ptr<ActorGroup> group = Stage::Instance() ? Stage::Instance()->ControlGroup() : nullptr;
    if (!group || *IsHideMembers) return;
    const Members members = Wanted();
    const auto isWanted = [&](const Ref<IActor>& actor) { return actor && members.Has(actor->Parameter().RaceType()); };
    // Equal size and every actor wanted is taken as the same party. Only races are compared, so a
    // new costume alone brings no rebuild.
    if (group->Actors().size() != members.values.size() || !std::ranges::all_of(group->Actors(), isWanted))
        Invalidate(SpawnEffectType::Spawn);
}

void AdventureMemberBuilder::Leave(IActor& actor, SpawnEffectType effect) {
    actor.ControlSystem().DeleteAllCommand();
    actor.ActionSystem().Stop();
    if (effect == SpawnEffectType::Spawn) AdventureEffectHelper::Announce(actor.Position(), false);
    // Dissolve runs only for that effect, and what it returns goes to DestroyActor; otherwise that
    // gets 0.
    actor.DestroyActor(effect == SpawnEffectType::Dissolve ? actor.RenderingSystem().Dissolve("die") : 0);
}

AdventureCharacter* AdventureMemberBuilder::CreateActor(int32_t raceCostume, int place) {
    constexpr float Behind = 0.9f;
    const PlayContext& context = AdventureMainSystem::Instance().PlayContext();
    const Vec3 ahead = MathHelper::RotateVector({0, 0, 1}, context.CurrentRotation());
    const Vec3 at{context.CurrentPositionX(), 0, context.CurrentPositionZ()};
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    AdventureCharacterParam param;
    param.name = "Hero";
    param.type = ActorType::Hero;
    param.race = RaceTypeUtil::GetRaceType(raceCostume);
    param.costume = RaceTypeUtil::GetCostumeType(raceCostume);
    // Place 0 is the party's own point, and place 2 lies 0.9 * 2 = 1.8 behind it, before
    // SamplePosition adjusts it.
    param.pos = PathFinder::SamplePosition(at - ahead * (Behind * float(place)), 3);
    param.lookPos = param.pos + ahead;
    if (stages && stages->adventureData) param.speedFactor = stages->adventureData->playerSpeedFactor;
    return AdventureCharacter::Create(param);
}

void AdventureMemberBuilder::OnCreate() { Object().Add<AdventureActorCompass>(); }

void AdventureMemberBuilder::Invalidate(SpawnEffectType effect) {
    Stage* stage = Stage::Instance();
    if (!stage) return;
    // Hidden, the party is empty: everybody leaves and an empty group takes over.
    const Members members = *IsHideMembers ? Members() : Wanted();
    const std::shared_ptr<ActorGroup> before = stage->ControlGroup();
    std::vector<Ref<IActor>> staying;
    if (before)
        for (const Ref<IActor>& actor : std::vector<Ref<IActor>>(before->Actors())) {
            if (!actor) continue;
            // Race and costume must both match, so a hero in a new costume leaves and is made
            // again. The loop runs over a copy because Remove takes actors out of the group.
            const bool stays = std::ranges::any_of(members.values, [&](int32_t value) { return std::abs(value) == ValueOf(*actor); });
            before->Remove(*actor);
            if (stays) staying.push_back(actor);
            else Leave(*actor, effect);
        }
    // The camera and the player's fingers are bound anew, whoever leads.
    stage->SetControlGroup(nullptr);
    const std::shared_ptr<ActorGroup> group = ActorGroup::Create(true);
    const auto raceOf = [](int32_t value) { return RaceTypeUtil::GetRaceType(std::abs(value)); };
    // A leader who isn't among them, as with -1, gives way to the first member.
    const int32_t leader = members.Has(members.leader) || members.values.empty() ? members.leader : raceOf(members.values[0]);
    int followers = 0;
    std::vector<IActor*> newcomers;
    for (const int32_t value : members.values) {
        const int32_t race = raceOf(value);
        // The race is enough here: whoever stays has the right costume already.
        const auto known = std::ranges::find_if(staying, [&](const Ref<IActor>& actor) { return actor->Parameter().RaceType() == race; });
        IActor* actor = known == staying.end() ? nullptr : known->Get();
        if (!actor) {
            // Only newcomers count up: if the leader stays, two new followers get places 1 and 2.
            actor = CreateActor(std::abs(value), race == leader ? 0 : ++followers);  // he stands where the party stood
            if (!actor) continue;
            if (Figure* figure = actor->Object().Get<Figure>())
                HeldThing::Show(*figure, race, HeldThing::WeaponOf(Team().FindActorByRaceType(race).get()));
            if (effect == SpawnEffectType::Dissolve) actor->RenderingSystem().Dissolve("appear");
            newcomers.push_back(actor);
        }
        group->Add(*actor, race == leader);
    }
    // Covers a leader who couldn't be created, which would leave the group with nobody to control.
    if (!group->ControlActor()) group->SwitchControlActor();
    for (IActor* actor : newcomers) {  // a talk may begin before anybody has taken a step
        // The formation is asked for after everybody has been added and the leader is settled;
        // until here newcomers stand at the places from CreateActor.
        actor->SetPosition(actor->AISystem().GetAdventureFormationPosition());
        if (effect == SpawnEffectType::Spawn) AdventureEffectHelper::Announce(actor->Position(), true);
    }
    // The stage gets the group only when it is complete and its newcomers stand in place.
    stage->SetControlGroup(group);
    AdventureEntityObjectFactory::AcquireCameraTarget();
}

}  // namespace game
