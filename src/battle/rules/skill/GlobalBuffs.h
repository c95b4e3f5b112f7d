#pragma once

#include <vector>

#include "data/LayoutRecords.h"
#include "data/SkillRecords.h"
#include "engine/object/Ref.h"

namespace engine {
class World;
}

namespace game {

class IActor;

/// What somebody does for his whole side, or to the others', for as long as he lives. Whoever comes later gets it too.
class GlobalBuffs {
public:
    explicit GlobalBuffs(World&) {}
    /// `value` is packed, see ExtraBuffOpUtil. Nobody gives the same twice.
    static void AddGlobalBuff(IActor& giver, GlobalBuffTargetType target, int32_t value);
    struct Given {
        IActor* giver;
        int32_t value;
    };
    /// All that a side has, by the server that decides. What nobody here has given is left out.
    static void Replace(World& world, TeamFlagType side, const std::vector<Given>& all);
    /// Of one who has just come.
    static void Refresh(IActor& actor);

private:
    struct GlobalBuffUnit {
        TeamFlagType side;
        Ref<IActor> giver;
        int32_t value;
    };
    /// False when it is there already.
    bool Add(TeamFlagType side, IActor& giver, int32_t value);
    void End(const IActor* giver);
    /// With the stage's next step, however much changes until then.
    void RefreshGlobalBuffs();

    std::vector<GlobalBuffUnit> _units;
    std::vector<Ref<IActor>> _givers;  // whose end is listened for
    Ref<Living> _due;                  // the stage whose next step refreshes them
};

}  // namespace game
