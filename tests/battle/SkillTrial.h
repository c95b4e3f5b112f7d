#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/rules/actor/Character.h"
#include "tests/battle/PlainBattle.h"

namespace game {

class Skill;
struct SkillData;

/// One skill on an empty field, between two foes and two friends, and all that comes of it. Nobody defends himself and luck has no part:
/// so the numbers are those of the skill's words. Needs a BattleContent. One at a time.
class SkillTrial {
public:
    struct Setting {
        int32_t race = 0, skill = 0, level = 1;
        float distance = 1.4f;  // of the foes
        int32_t gathered = 0;   // of everything that the skill counts, on everybody
        int32_t seed = 1;
    };
    struct Change {
        const Character* who;
        std::string what;         // an ability, a condition, a mark, or one of the words below
        float amount;             // of hits: percent of the attack; of life: percent of all of it
        float from, lasted = -1;  // seconds; below 0: for good
    };
    static constexpr const char* Hit = "is hit";
    static constexpr const char* Ailing = "ails";  // life that goes by the second
    static constexpr const char* Healed = "is healed";

    explicit SkillTrial(const Setting& setting);

    /// With all its steps, one after another.
    void Use();
    void Wait(float seconds);
    /// A blow or a skill of anybody.
    void Strike(Character& who, Character& whom, AnimationStateType how);
    Skill* Tried() const;
    const std::vector<Change>& Changes() const { return changes; }

    Character *hero, *foe, *otherFoe, *hurt, *well;

    /// What a skill counts of what has been gathered.
    static std::vector<int32_t> GatheredFor(const SkillData& skill);

private:
    struct Known {
        Character* who;
        std::vector<float> abilities;
        std::map<int32_t, float> conditions, rests;
        std::map<int32_t, int32_t> marks = {};
    };
    Character& Place(int32_t race, TeamFlagType side, Vec3 place, bool isHero);
    void Follow(Character& who);
    void Note(const Character& who, std::string what, float amount);
    void End(const Character& who, std::string_view what, float amount);  // 0: whatever it was
    void Compare(Known& known);
    void CompareConditions(Known& known);
    void CompareMarks(Known& known);

    const Setting setting;
    PlainField field;
    std::vector<Known> everybody;
    std::vector<Change> changes;
    float now = 0;
};

}  // namespace game
