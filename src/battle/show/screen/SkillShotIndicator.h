#pragma once

#include <vector>

#include "battle/rules/actor/IActor.h"
#include "data/tables/BattleTables.h"
#include "engine/scene/SceneCamera.h"

namespace game {

/// Shapes on the ground while the player aims: how far a blow reaches, what a skill will cover. Of several at once the most important
/// one is seen.
class SkillShotIndicator : public Drawable {
    COMPONENT(SkillShotIndicator, Drawable)
public:
    enum Priority { DefaultAttackRange, Skill };

    static SkillShotIndicator* Show(IActor& actor, const SkillControlData& control, Priority priority);
    void Hide();

    /// Where the aim goes, how far, and at whom; without a direction it is where the actor looks.
    void Rotate(Vec3 direction, float distance, const IActor* target);
    /// Whether letting go would do it.
    void SetUsable(bool usable) { _usable = usable; }

    void Collect(SceneItems& items) override;

protected:
    void OnDestroy() override;

private:
    /// A shape around its own origin, ahead along +z: its outline, and for rings the inner edge too.
    struct Shape {
        const SkillIndicator* row;
        std::vector<Vec3> outer, inner;
        bool isRing;
        Vec3 place;
        float angle = 0;  // degrees
    };
    void AddShapes(const List<SkillIndicator>& rows, int depth);
    float Value(float own, bool usesVariable, const String& variable) const;
    bool IsShown() const;

    Ref<IActor> _actor;
    SkillControlData _control;
    std::vector<Shape> _shapes;
    Priority _priority = DefaultAttackRange;
    bool _usable = true;
};

}  // namespace game
