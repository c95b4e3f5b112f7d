/*
 * Keeps one list for each world of who gives which value to which side, and copies a side's values
 * into the parameters of its actors. Additions, a replaced side and the end of a giver change the
 * list first and ask for a refresh afterwards. With a stage, the refresh waits for its tweens, so
 * that many changes share one pass over the actors.
 */
#include "battle/rules/skill/GlobalBuffs.h"

#include <algorithm>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/IStage.h"
#include "engine/object/World.h"

namespace game {

void GlobalBuffs::AddGlobalBuff(IActor& giver, GlobalBuffTargetType target, int32_t value) {
    GlobalBuffs& all = giver.GetWorld().Service<GlobalBuffs>();
    bool any = false;
    // For a red giver, MyTeam leaves Red, OtherTeam leaves Blue, Green and Yellow, and another
    // target type keeps all four.
    for (const TeamFlagType side : {TeamFlagType::Red, TeamFlagType::Blue, TeamFlagType::Green, TeamFlagType::Yellow}) {
        const bool own = side == giver.TeamFlag;
        if ((target == GlobalBuffTargetType::MyTeam && !own) || (target == GlobalBuffTargetType::OtherTeam && own)) continue;
        any |= all.Add(side, giver, value);
    }
    if (any) all.RefreshGlobalBuffs();
}

void GlobalBuffs::Replace(World& world, TeamFlagType side, const std::vector<Given>& given) {
    GlobalBuffs& all = world.Service<GlobalBuffs>();
    std::erase_if(all._units, [side](const GlobalBuffUnit& unit) { return unit.side == side; });
    for (const auto& [giver, value] : given)
        if (giver && !giver->IsDead() && side != TeamFlagType::None) all.Add(side, *giver, value);
    // Needed even when nothing was given, or the actors would keep the values just removed.
    all.RefreshGlobalBuffs();
}

bool GlobalBuffs::Add(TeamFlagType side, IActor& giver, int32_t value) {
    if (std::any_of(_units.begin(), _units.end(),
                    [&](const GlobalBuffUnit& unit) { return unit.side == side && unit.value == value && unit.giver.Get() == &giver; }))
        return false;
    _units.push_back({side, &giver, value});
    // References to givers who are gone are dropped here, so the list doesn't grow with them.
    std::erase_if(_givers, [](const auto& known) { return !known; });
    // One pair of handlers serves all that a giver gives. End leaves him in `_givers`, so giving
    // again after it doesn't add a second pair.
    if (std::find(_givers.begin(), _givers.end(), &giver) != _givers.end()) return true;
    _givers.emplace_back(&giver);
    // The handlers hold a bare `this`: the service has to last as long as they can be called.
    giver.Events().Died.Add([this](IActor& gone, IActor*) { End(&gone); });
    giver.Events().Destroyed.Add([this](IActor& gone) { End(&gone); });
    return true;
}

void GlobalBuffs::End(const IActor* giver) {
    // Units whose giver has vanished go too. If Destroyed follows Died and finds nothing left, no
    // refresh is asked for.
    if (std::erase_if(_units, [giver](const GlobalBuffUnit& unit) { return !unit.giver || unit.giver.Get() == giver; }))
        RefreshGlobalBuffs();
}
void GlobalBuffs::Refresh(IActor& actor) {
    List<int32_t> values = Empty;
    for (const GlobalBuffUnit& unit : actor.GetWorld().Service<GlobalBuffs>()._units)
        if (unit.side == actor.TeamFlag) values.push_back(unit.value);
    ActorParameter& parameter = actor.ChangeParameter();
    // An empty list is written only to clear what was there before.
    if (parameter.IsValid() && (!values.empty() || !parameter.GlobalBuffOps().empty())) parameter.SetGlobalBuffOps(values);
}
void GlobalBuffs::RefreshGlobalBuffs() {
    const auto refresh = [this] {
        // Cleared before the pass, so that a change made during it can ask for another.
        _due = nullptr;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor) Refresh(*actor);
    };
    IStage* stage = IStage::Current();
    if (!stage) return refresh();
    // Only a wait on this same stage counts; after a change of stage the refresh is ordered anew.
    if (_due.Get() == stage) return;
    _due = stage;
    stage->GetTweens().After(stage, 0, refresh);
}

}  // namespace game
