#pragma once

#include "battle/rules/actor/Character.h"
#include "data/LayoutRecords.h"
#include "data/RewardRecords.h"

namespace game {

/// The squad on the stage behind its screen. Whoever stays is only moved: one hero more loads one figure.
class SquadFigures {
public:
    /// Where they stand when two squads share a stage, and as whose.
    struct Side {
        int32_t firstPlace = 0;
        TeamFlagType flag{};
        int32_t equipPreset = 0;
    };
    SquadFigures() = default;
    explicit SquadFigures(Side side) : side(side) {}

    /// Who stands on which place of the stage, when the first place is its middle. An even number leaves the middle free.
    static List<Ptr<ActorSchema>> GetSortedActorSchemasForBackground(List<Ptr<ActorSchema>> heroes);

    /// All on their places, also who has been moved since.
    void Show(const List<Ptr<ActorSchema>>& heroes);
    /// He stands in the light, the others in the shade. Empty: all in the light.
    void Light(const String& actorId);
    Character* Find(const String& actorId) const;
    /// Who stands under a finger, in shares of the window; the nearest of several. Empty: nobody.
    String At(Vec2 finger) const;
    void Clear();

private:
    void CloseRanks() const;

    struct Figure {
        Ptr<ActorSchema> hero;
        Ref<Character> character;
        int32_t place = 0;
    };
    std::vector<Figure> figures;
    Side side;
};

}  // namespace game
