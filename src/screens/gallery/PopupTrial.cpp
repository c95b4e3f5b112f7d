#include "screens/gallery/PopupTrial.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"

namespace game {
namespace {

struct Known {
    void (*function)();
    PopupTrial::Show show;
};
std::map<std::string, Known>& All() {
    static std::map<std::string, Known> all;
    return all;
}

}  // namespace

int32_t TrialWords::Number() { return next < words.size() ? std::atoi(words[next++].c_str()) : 1; }
String TrialWords::Text() { return next < words.size() ? String(words[next++]) : String(Empty); }

/// As he was a step earlier: whatever a popup tells of has grown since.
Ptr<ActorSchema> TrialWords::Earlier(const ActorSchema& hero) {
    const Ptr<ActorSchema> earlier = hero.Clone();
    for (int32_t* number : {&earlier->level, &earlier->encLevel, &earlier->grade, &earlier->awkLevel}) *number = std::max(0, *number - 1);
    return earlier;
}

Ptr<ActorSchema> TrialWords::Hero() {
    const auto& heroes = Session::Instance().Team().actors;
    const auto best = std::ranges::max_element(heroes, {}, [](const Ptr<ActorSchema>& hero) {
        return hero->grade * 1000 + hero->level + int32_t(hero->GetAllPresetEquips().size());
    });
    if (best == heroes.end()) return nullptr;
    return --heroCount < 1 ? *best : Earlier(**best);
}

Ptr<ItemSchema> TrialWords::Thing() {
    const auto& things = Session::Instance().Team().items;
    const auto best = std::ranges::max_element(things, {}, [](const Ptr<ItemSchema>& thing) { return thing->rarity; });
    if (best == things.end()) return nullptr;
    if (--thingCount < 1) return *best;
    const Ptr<ItemSchema> earlier = Clone(*best);
    --earlier->rarity;
    return earlier;
}

GameResources TrialWords::Rewards() {
    return {GameResourceDataUtil::MakePointReward(GameResourceType::Crystal, 300),
            GameResourceDataUtil::MakePointReward(GameResourceType::Gold, 12000),
            GameResourceDataUtil::MakePointReward(GameResourceType::Energy, 20)};
}

GameResources TrialWords::Pieces() {
    GameResources pieces;
    for (const int32_t race : {1, 4, 7})
        pieces.push_back(GameResourceDataUtil::MakePointReward(GameResourceType::ChessActorCard, race + 1, race, 1));
    return pieces;
}

PopupTrial::PopupTrial(const char* name, void (*function)(), Show show) { All()[name] = {function, show}; }

std::vector<std::string> PopupTrial::Names() {
    std::vector<std::string> names;
    for (const auto& [name, known] : All()) names.push_back(name);
    return names;
}

bool PopupTrial::Open(const std::string& name, TrialWords words) {
    const auto found = All().find(name);
    if (found == All().end()) return false;
    found->second.show(words, found->second.function);
    return true;
}

}  // namespace game
