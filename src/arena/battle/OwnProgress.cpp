/*
 * Saves rage, mana, skill progress and stacks of the player's living heroes and puts them onto the
 * heroes made anew. Keep has to run while the old actors still exist, GiveBack once the new ones
 * and the givers of their stacks are there. Records are matched by ActorId and givers by NetId,
 * because pointers to the old actors are of no use afterwards.
 */
#include "arena/battle/OwnProgress.h"

#include "arena/battle/ArenaLink.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/Skill.h"
#include "engine/base/PerWorld.h"
#include "engine/record/Type.h"

namespace game {
namespace {

struct Kept {
    struct Stacks {
        ActorStackType type;
        int32_t giver, count;  // whoever has given them is made anew as well
        float duration;
    };
    String hero;
    float rage = 0, mana = 0;
    std::vector<std::pair<int32_t, Skill::Progress>> skills;
    std::vector<Stacks> stacks;
};
PerWorld<std::vector<Kept>> kept;

template <class Do>
void ForOwnHeroes(Do&& each) {
    if (!ActorManager::HasInstance()) return;
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && actor->ActorType == ActorType::Hero && actor->IsControllable && !actor->IsDead()) each(*actor);
}

std::vector<Kept::Stacks> StacksOf(const IActor& hero) {
    constexpr float Endless = -1;
    std::vector<Kept::Stacks> all;
    const ActorStacks& stacks = hero.Parameter().Stacks;
    for (const auto& kind : EnumNames(static_cast<const ActorStackType*>(nullptr))->names) {
        const auto type = ActorStackType(kind.value);
        // Counts down what no giver accounts for. Of 5 stacks, 3 of them from the actor with NetId
        // 12 and the others from nobody present, this makes one record {12, 3} and one {0, 2}.
        int32_t left = stacks.Count(type);
        if (left <= 0) continue;
        // All records of a type share that type's one duration; one that is not above zero is kept
        // as -1.
        const float duration = stacks.Duration(type) > 0 ? stacks.Duration(type) : Endless;
        for (const auto& giver : ActorManager::Instance().Actors())
            if (const int32_t given = giver && giver->NetId != 0 ? stacks.CountBy(type, giver.Get()) : 0; given > 0) {
                all.push_back({type, giver->NetId, given, duration});
                left -= given;
            }
        if (left > 0) all.push_back({type, 0, left, duration});
    }
    return all;
}

}  // namespace

void OwnProgress::Keep(const NetworkService& service) {
    ForOwnHeroes([&service](IActor& hero) {
        if (ArenaLink::ServiceOf(hero) != &service) return;
        Kept own{.hero = hero.Parameter().ActorId(), .rage = hero.CurRp(), .mana = hero.CurMp()};
        for (const Skill* skill : hero.SkillSystem().ActiveSkills()) own.skills.emplace_back(skill->Type(), skill->GetProgress());
        own.stacks = StacksOf(hero);
        // A later break replaces the hero's former record; with two of them GiveBack would add his
        // stacks twice.
        std::erase_if(*kept, [&own](const Kept& before) { return before.hero == own.hero; });
        kept->push_back(std::move(own));
    });
}

void OwnProgress::GiveBack() {
    ForOwnHeroes([](IActor& hero) {
        for (const Kept& own : *kept) {
            if (own.hero != hero.Parameter().ActorId()) continue;
            hero.SetCurRp(own.rage);
            hero.SetCurMp(own.mana);
            for (const auto& [type, progress] : own.skills)
                if (Skill* skill = hero.SkillSystem().FindSkill(type)) skill->SetProgress(progress);
            for (const auto& [type, giver, count, duration] : own.stacks)
                hero.ChangeParameter().Stacks.Add(giver ? ActorManager::Instance().FindActorByNetId(giver) : nullptr, type,
                                                  ActorStackTag::None, duration, count, -1);
        }
    });
    // Stacks are added and not set, so the records must go, or a second call would add them again.
    Forget();
}

void OwnProgress::Forget() { kept->clear(); }

}  // namespace game
