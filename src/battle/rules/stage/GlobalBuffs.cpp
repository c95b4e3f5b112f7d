/*
 * Keeps the buffs that actors give to whole sides, one unit for each side, giver and value, and
 * hands each actor the values of his side. New units, or a giver's death or removal, lead to
 * RefreshGlobalBuffs, which gathers several changes into one pass over the actors.
 */
#include "battle/rules/stage/GlobalBuffs.h"

#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "engine/object/World.h"

namespace game {

void GlobalBuffs::AddGlobalBuff(IActor& giver, GlobalBuffTargetType target, int32_t value) {
    GlobalBuffs& all = giver.GetWorld().Service<GlobalBuffs>();
    // Asked before units are added, so that a giver of several buffs isn't listened to again for
    // each.
    const bool isNew =
        std::none_of(all._units.begin(), all._units.end(), [&](const GlobalBuffUnit& unit) { return unit.giver.Get() == &giver; });
    bool any = false;
    for (const TeamFlagType side : {TeamFlagType::Red, TeamFlagType::Blue, TeamFlagType::Green, TeamFlagType::Yellow}) {
        const bool own = side == giver.TeamFlag;
        // For a Red giver, MyTeam leaves Red, OtherTeam leaves Blue, Green and Yellow.
        if ((target == GlobalBuffTargetType::MyTeam && !own) || (target == GlobalBuffTargetType::OtherTeam && own)) continue;
        if (std::any_of(all._units.begin(), all._units.end(),
                        [&](const GlobalBuffUnit& unit) { return unit.side == side && unit.value == value && unit.giver.Get() == &giver; }))
            continue;
        all._units.push_back({side, &giver, value});
        any = true;
    }
    if (!any) return;
    if (isNew) {
        giver.Events().Died.Add([&all](IActor& gone, IActor*) { all.End(&gone); });
        giver.Events().Destroyed.Add([&all](IActor& gone) { all.End(&gone); });
    }
    all.RefreshGlobalBuffs();
}

void GlobalBuffs::End(const IActor* giver) {
    if (std::erase_if(_units, [giver](const GlobalBuffUnit& unit) { return !unit.giver || unit.giver.Get() == giver; }))
        RefreshGlobalBuffs();
}
void GlobalBuffs::Refresh(IActor& actor) {
    List<int32_t> values = Empty;
    for (const GlobalBuffUnit& unit : actor.GetWorld().Service<GlobalBuffs>()._units)
        if (unit.side == actor.TeamFlag) values.push_back(unit.value);
    ActorParameter& parameter = actor.ChangeParameter();
    // With no values left this must still run for an actor who has ops, or he would keep the old
    // ones.
    if (parameter.IsValid() && (!values.empty() || !parameter.GlobalBuffOps().empty())) parameter.SetGlobalBuffOps(values);
}
void GlobalBuffs::RefreshGlobalBuffs() {
    const auto refresh = [this] {
        _due = nullptr;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor) Refresh(*actor);
    };
    Stage* stage = Stage::Instance();
    if (!stage) return refresh();
    // The pass already ordered for this stage reads the units when it runs, so it includes this
    // change.
    if (_due.Get() == stage) return;
    _due = stage;
    stage->GetTweens().After(stage, 0, refresh);
}

}  // namespace game
