#pragma once

#include "battle/rules/actor/Character.h"
#include "core/RecordBasics.h"

namespace game {

/// The heroes of a room on the places of the stage behind it. Whoever stays stands where he stood.
class RoomFigures {
public:
    /// One for each place; null: nobody.
    void Show(const List<Ptr<ActorSchema>>& heroes);
    void Clear() { Show(Empty); }

private:
    struct Figure {
        String id;
        int32_t race = 0, costume = 0;
        Ref<Character> character;
    };
    std::vector<Figure> figures;
};

}  // namespace game
