/*
 * Keeps a table from popup names to functions that can show them, and makes up what those
 * functions need. A PopupTrial adds its entry when it is constructed; Open looks the name up and
 * hands the script's words to the stored Show, which asks TrialWords for one argument after
 * another. Numbers and texts use up words in order, while heroes and items come from the current
 * page or, failing that, from the team.
 */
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
#include "screens/hero/CollectionView.h"
#include "screens/hero/HeroView.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

struct Known {
    void (*function)();
    PopupTrial::Show show;
};
// A static inside a function is built at the first call, so trials that are constructed during
// static initialisation in any source file find the map ready, whatever order those files come in.
std::map<std::string, Known>& All() {
    static std::map<std::string, Known> all;
    return all;
}

// A popup tells of whatever the page beneath it is about, or it seems to mean something else.
Ptr<ActorSchema> HeroOfPage() {
    const ViewBase* page = ViewLoader::Instance().CurrentView();
    if (const auto* heroes = dynamic_cast<const HeroView*>(page)) return heroes->SelectedActorSchema();
    if (const auto* notebook = dynamic_cast<const CollectionView*>(page)) return notebook->SelectedActorSchema();
    return nullptr;
}
Ptr<ItemSchema> ThingOfPage() {
    std::vector<UIItemInfo*> shown;
    if (const ViewBase* page = ViewLoader::Instance().CurrentView()) page->Object().GetAllInChildren(shown);
    // Elements of item lists are passed over, and an id that the team doesn't own doesn't end the
    // search.
    for (const UIItemInfo* info : shown)
        if (info->Source() && !dynamic_cast<const UIItemListElem*>(info))
            if (const Ptr<ItemSchema> own = Team().FindItemById(info->Source()->_id)) return own;
    return nullptr;
}

/// The best that the company has, where the page is about nobody.
Ptr<ActorSchema> BestHero() {
    const auto& heroes = Team().actors;
    const auto best = std::ranges::max_element(heroes, {}, [](const Ptr<ActorSchema>& hero) {
        // Grade outweighs the rest as long as level and pieces of gear together stay below 1000:
        // grade 3 at level 20 with 4 pieces gives 3024, grade 2 at level 60 with 6 gives 2066.
        return hero->grade * 1000 + hero->level + int32_t(hero->GetAllPresetEquips().size());
    });
    return best == heroes.end() ? nullptr : *best;
}
Ptr<ItemSchema> BestThing() {
    const auto& things = Team().items;
    const auto best = std::ranges::max_element(things, {}, [](const Ptr<ItemSchema>& thing) { return thing->rarity; });
    return best == things.end() ? nullptr : *best;
}

}  // namespace

// A word that is no number is used up all the same and counts as 0, as atoi has it.
int32_t TrialWords::Number() { return next < words.size() ? std::atoi(words[next++].c_str()) : 1; }
String TrialWords::Text() { return next < words.size() ? String(words[next++]) : String(Empty); }

/// As he was a step earlier: whatever a popup tells of has grown since.
Ptr<ActorSchema> TrialWords::Earlier(const ActorSchema& hero) {
    const Ptr<ActorSchema> earlier = hero.Clone();
    // Enhancement and awakening may fall to 0, level and grade only to 1, so a hero at the very
    // beginning stays as he is.
    for (int32_t* number : {&earlier->encLevel, &earlier->awkLevel}) *number = std::max(0, *number - 1);
    for (int32_t* number : {&earlier->level, &earlier->grade}) *number = std::max(1, *number - 1);
    return earlier;
}

Ptr<ActorSchema> TrialWords::Hero() {
    const Ptr<ActorSchema> chosen = HeroOfPage(), hero = chosen ? chosen : BestHero();
    // The count falls with each call. With two heroes the first call leaves 1 and gives the
    // earlier one, the second leaves 0 and gives the hero himself; with one, he comes at once.
    return !hero || --heroCount < 1 ? hero : Earlier(*hero);
}

Ptr<ItemSchema> TrialWords::Thing() {
    const Ptr<ItemSchema> chosen = ThingOfPage(), thing = chosen ? chosen : BestThing();
    // Counts down as Hero() does, so of two items the first is the lesser.
    if (!thing || --thingCount < 1) return thing;
    const Ptr<ItemSchema> earlier = Clone(thing);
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

// A second trial under the same name replaces the first without a word.
PopupTrial::PopupTrial(const char* name, void (*function)(), Show show) { All()[name] = {function, show}; }

std::vector<std::string> PopupTrial::Names() {
    std::vector<std::string> names;
    for (const auto& [name, known] : All()) names.push_back(name);
    return names;
}

bool PopupTrial::Open(const std::string& name, TrialWords words) {
    const auto found = All().find(name);
    if (found == All().end()) return false;
    // What Show throws, such as NotHere, passes through to the caller; false is only for an
    // unknown name.
    found->second.show(words, found->second.function);
    return true;
}

}  // namespace game
