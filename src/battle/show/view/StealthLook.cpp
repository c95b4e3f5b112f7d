/*
 * Changes how a fighter looks while the Stealth condition is on him. The condition events call
 * Veil and Unveil, which share the flags and the saved material: whoever the player may not see
 * isn't drawn at all, the others turn to glass.
 */
#include "battle/rules/fog/FogOfWar.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "data/Enums.h"
#include "engine/model/Figure.h"
#include "engine/object/GameObject.h"
#include "engine/render/Renderer.h"

namespace game {
namespace {

/// Who hides himself is gone for his enemies; the player sees his own heroes as through glass.
class StealthLook : public ActorSystem {
public:
    void Init(IActor& actor) override {
        actor.Events().ConditionAdded.Add([this](IActor& who, IActor*, ActorConditionType type) {
            // A second Stealth on top of the first must not veil again: _before would then keep
            // the glass look as the one to go back to.
            if (type == ActorConditionType::Stealth && !_isVeiled) Veil(who);
        });
        actor.Events().ConditionRemoved.Add([this](IActor& who, ActorConditionType type) {
            if (type == ActorConditionType::Stealth && _isVeiled) Unveil(who);
        });
    }

private:
    void Veil(IActor& actor) {
        _isVeiled = true;
        // Asked once and kept, so that Unveil undoes just what was done here, even if the answer
        // would be another by then.
        _isHidden = !FogOfWar::VisibleManager::ShowsToPlayer(actor);
        Figure* figure = actor.Object().Get<Figure>();
        if (_isHidden) actor.RenderingSystem().SetEnabled(false);
        if (_isHidden || !figure) return;
        constexpr float Glass = 0.45f;
        _before = figure->look;
        figure->look.queue = Queue::Glass;
        figure->look.oneLayer = true;
        SetColor(actor, {1, 1, 1, Glass});
    }
    void Unveil(IActor& actor) {
        _isVeiled = false;
        Figure* figure = actor.Object().Get<Figure>();
        if (_isHidden) actor.RenderingSystem().SetEnabled(true);
        if (_isHidden || !figure) return;
        // Only these two fields come back from _before; the tint is set to plain white instead.
        figure->look.queue = _before.queue;
        figure->look.oneLayer = _before.oneLayer;
        SetColor(actor, {1, 1, 1, 1});
    }
    /// Also his own from now on: after a great moment everybody goes back to that.
    static void SetColor(IActor& actor, Color color) {
        actor.RenderingSystem().SetDefaultTintColor(color);
        actor.RenderingSystem().SetTintColor(color);
    }

    bool _isVeiled = false, _isHidden = false;
    Material _before;
};

const FighterPart stealth([](IActor& actor) { actor.AddSystem<StealthLook>(); });

}  // namespace
}  // namespace game
