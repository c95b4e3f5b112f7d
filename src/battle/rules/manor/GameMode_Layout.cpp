#include "battle/rules/stage/GameMode.h"

namespace game {
namespace {

/// Nobody fights while towers are placed, or a fort's guards: whoever stands there waits.
class GameMode_Layout : public GameMode {
public:
    GameMode_Layout() { traits.shouldCreatePlayerTeam = traits.enableAutoSkillUse = false; }
};

const ModeOf<GameMode_Layout> manor(GameModeType::ManorDefenseTowerLayout);
const ModeOf<GameMode_Layout> fort(GameModeType::GuildFortressLayout);

}  // namespace
}  // namespace game
