/*
 * Remembers what has hurt a hero lately and, when one of the player's team dies, lets a living
 * team mate name the cause. Marks on the ground are gathered per world as actors raise them; an
 * enemy's blow is matched against them and noted in the hero's own wounds. His death turns those
 * wounds into a text key, spoken after a short pause unless this battle has had its telling.
 */
#include <algorithm>
#include <optional>
#include <vector>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/GameModes.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/speech/CallOut.h"
#include "engine/base/PerWorld.h"
#include "engine/object/World.h"

// Nobody falls without knowing why: a friend says what it was, once in a battle.

namespace game {
namespace {

using Shape = ActionArg::ShowWarningMark::Shape;

struct Mark {
    Ref<IActor> of;
    Shape shape = Shape::Circle;
    double until = 0;
};
PerWorld<std::vector<Mark>> marks;
PerWorld<std::optional<int32_t>> toldIn;  // the battle's seed

double Now(const IActor& actor) { return actor.GetWorld().Clock().time; }

/// What has hurt somebody most lately.
struct Wounds {
    // The clock would have to stand below -97 for -100 to count as lately, so an unused place adds
    // nothing to the count and is the first to be filled.
    double marked = -100, last[4] = {-100, -100, -100, -100};  // when: under a mark, and by each of the last four who struck him
    Shape shape = Shape::Circle;
    Ref<IActor> by[4];

    void Add(const IActor& hero, IActor& attacker) {
        const double now = Now(hero);
        // Any blow of an attacker whose mark still runs counts as the marked one; where the hero
        // stood is not asked.
        const auto mark = std::ranges::find_if(*marks, [&](const Mark& one) { return one.of.Get() == &attacker && one.until >= now; });
        if (mark != marks->end()) marked = now, shape = mark->shape;
        // An attacker keeps one place however often he strikes, so Reason counts different
        // attackers. A fifth takes the place whose last blow is oldest.
        size_t place = size_t(std::ranges::find_if(by, [&](const auto& one) { return one.Get() == &attacker; }) - by);
        if (place == std::size(by)) place = size_t(std::ranges::min_element(last) - last);
        by[place] = &attacker;
        last[place] = now;
    }
    /// Empty: nothing that one could do otherwise.
    const char* Reason(double now) const {
        constexpr double Lately = 3;
        constexpr int Many = 3;
        // A mark goes before numbers: with a marked blow 2 seconds ago and three attackers, the
        // mark is named.
        if (now - marked < Lately) return shape == Shape::Circle ? "ui.battle.fell.ring" : "ui.battle.fell.line";
        return std::ranges::count_if(last, [&](double when) { return now - when < Lately; }) >= Many ? "ui.battle.fell.many" : "";
    }
};

void Tell(IActor& hero, IActor* by, const char* reason) {
    constexpr float AfterHisWords = 1.6f;
    const BattleView* view = BattleView::Instance();
    const ActorGroup* team = Stage::PlayerGroup();
    const GameMode& rules = Stage::CurrentMode();  // whoever only watches can't do otherwise
    if (!*reason || !by || !view || !view->Param() || !team || !team->IsMember(hero) || !rules.IsSupportedController() ||
        GameModeUtility::IsArenaMode(rules.Type))
        return;
    const auto friends = std::ranges::find_if(team->Actors(), [&](const auto& one) { return one && one.Get() != &hero && !one->IsDead(); });
    // The seed is stored only after a friend is found, so a death with nobody left to speak
    // doesn't use up the telling. The exchange gives back the former seed, which equals the
    // present one from the second telling on.
    if (friends == team->Actors().end() || std::exchange(*toldIn, view->Param()->battleSeed) == view->Param()->battleSeed) return;
    hero.GetWorld().GetTweens().After(friends->Get(), AfterHisWords, [speaker = *friends, about = Ref<IActor>(by), reason] {
        if (!speaker || speaker->IsDead() || Stage::CurrentMode().IsEnded()) return;
        if (about && !about->IsDead()) CallOut(*speaker, reason, *about);
        else speaker->Events().Said(*speaker, reason);
    });
}

const FighterPart reasons([](IActor& actor) {
    actor.Events().WarningInfoAdded.Add([](IActor& owner, const WarningInfo& info) {
        constexpr double Falls = 0.6;  // the blow comes with the end of its mark, or just after
        std::erase_if(*marks, [&](const Mark& mark) { return !mark.of || mark.until < Now(owner); });
        // A mark of 1.5 seconds raised at 10 counts until 12.1.
        marks->push_back({&owner, info.arg->type, Now(owner) + info.duration + Falls});
    });
    if (actor.ActorType != ActorType::Hero) return;
    // Both handlers below share these wounds and keep them alive.
    const auto wounds = std::make_shared<Wounds>();
    actor.Events().Damaged.Add([wounds](IActor& hero, const DamageInfo& blow) {
        if (blow.attacker && blow.attacker->IsEnemyOf(hero)) wounds->Add(hero, *blow.attacker);
    });
    actor.Events().Died.Add([wounds](IActor& hero, IActor* by) { Tell(hero, by, wounds->Reason(Now(hero))); });
});

}  // namespace
}  // namespace game
