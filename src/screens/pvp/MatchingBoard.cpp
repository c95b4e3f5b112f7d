/*
 * Builds either half of the matching floor and fills it with the heroes of a squad, turning grid
 * cells into positions relative to a place of the background.
 */
#include "screens/pvp/MatchingBoard.h"

#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {
namespace {

constexpr int32_t MyMiddle = 2, TheirFirst = 5, TheirMiddle = 7;  // places of the background
constexpr int32_t Gear = int32_t(EquipPresetIdx::Pvp);

/// From the middle of the stage, whose boards are painted there. Both see the same from where they stand.
Vec3 OnBoards(int32_t middle, float side, SquadGrid::Cell cell) {
    // Column 2 lies 1.2 * 2 - 4.3 = -1.9 from the anchor for side 1 and +1.9 for side -1. The sign
    // turns the rows as well, so the halves are half a turn apart.
    constexpr float SizeX = 1.2f, SizeY = 1.5f, Farthest = 4.3f;
    const GameObject* anchor = ViewBackgroundManager::Instance().GetActorPosition(middle);
    if (!anchor) return {};
    // Halved as a float, so an even number of rows is centred too.
    const float row = float(cell.y) - float(SquadEditor::GridNumY - 1) / 2;
    return anchor->Position() + Vec3{side * (SizeX * float(cell.x) - Farthest), 0, side * SizeY * row};
}
Vec3 MyPlaceOf(SquadGrid::Cell cell) { return OnBoards(MyMiddle, 1, cell); }
Vec3 TheirPlaceOf(SquadGrid::Cell cell) { return OnBoards(TheirMiddle, -1, cell); }

}  // namespace

MatchingBoard MatchingBoard::Ours(const FlagPvpBattle::Side& who, const Ptr<SquadSchema>& squad) {
    return {who, squad, SquadFigures({0, TeamFlagType::Red, Gear}), SquadGrid(MyPlaceOf, 90)};
}
MatchingBoard MatchingBoard::Theirs(const FlagPvpBattle::Side& who, const Ptr<SquadSchema>& squad) {
    return {who, squad, SquadFigures({TheirFirst, TeamFlagType::Blue, Gear}), SquadGrid(TheirPlaceOf, -90)};
}

void MatchingBoard::ShowFigures() {
    // Returns before touching the figures, so those shown earlier remain.
    if (!who.team || !squad) return;
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const auto& slot : squad->slots) {
        const Ptr<ActorSchema> hero = who.team->FindActor(slot->actorId);
        // An empty hero fills in for one the team doesn't have, so that the list keeps one entry
        // per slot, in slot order.
        heroes.push_back(hero ? hero : std::make_shared<ActorSchema>());
    }
    figures.Show(heroes);
}

}  // namespace game
