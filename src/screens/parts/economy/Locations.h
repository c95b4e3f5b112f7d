#pragma once

#include "data/Enums.h"
#include "data/RewardRecords.h"
#include "engine/base/Func.h"

namespace game {

class ViewParam;
enum class UnlockId : int32_t;
enum class ViewType : int32_t;

enum class UILocationType : int32_t {
    Adventure = 100,
    Mission = 110,
    ManorDefense = 115,
    Raid = 120,
    WorldBoss = 125,
    SpecialQuest = 130,
    CraftItem = 140,
    Alchemy = 150,
    Shop = 200,
    Gotcha = 210,
    DailyReward = 220,
    Achievement = 240,
    GotchaTicket = 250,
    SpecialGotcha = 260,
    ChessActorRewardTicket = 270,
    ChessShop = 300
};

/// What somebody looks for.
struct LocationWish {
    GameResourceType type{};
    int32_t subject =
        0;  // the item's type, the house's square or ornament, the chess hero, the costume with its race; 0: the points themselves

    /// Whether rewards can give it, also by a draw among them. A card for any hero is every hero's card, where `wildcard` counts.
    bool IsIn(const List<Ptr<RewardGenData>>& rewards, bool wildcard = true) const;
    bool IsInGotcha(int32_t gotchaId) const;
};

/// A place where a thing can be got.
struct UILocationInfoSource {
    UILocationType type{};
    LocationWish wish;
    int32_t id = 0;      // which one of its kind: the mission, the shop, the draw ...
    int32_t degree = 0;  // of missions and the like, from 0
    String itemId;       // of a ticket that the player has

    bool IsSameLocation(const UILocationInfoSource& other) const;
};

/// How a place stands for the player now.
struct LocationContext {
    enum class ActionType : int32_t { Move, Buy, Check, Cook, Extend };
    bool isUnlocked = false;
    UnlockId unlockId{};     // what it waits for; 0: the words of `whyNot`
    bool isActable = false;  // he can go there and do something
    bool canGetNow = false;  // and would get it
    bool canPay = true;      // also when it is sold there
    bool canMake = false;    // there, of what he has
    ActionType actionType = ActionType::Move;
    String name, desc;
    const char* sprite = nullptr;  // null: its kind's
    String whyNot;                 // when he taps it all the same; empty: the usual words
};

enum class LocationResult : int32_t { Fail, OkAndViewChange, OkButNoViewChange };
using LocationCallback = Func<void(LocationResult)>;

/// One kind of place. The feature that opens it says beside its screen how to find such places, how they stand, and how one gets there:
///
///     const LocationKind missions({.type = UILocationType::Mission, .order = 102, .sprite = "Main_Icon_Camp_Challenge",
///                                  .find = FindMissions, .look = LookAtMission, .go = GoToMission});
struct LocationKind {
    using Places = List<Ptr<UILocationInfoSource>>;
    struct Facts {
        UILocationType type{};
        int32_t order = 9999;  // in lists, among places that stand alike
        const char* sprite = "";
        bool isOnePlace = false;  // whatever it gives, of one wish it is named once
        void (*find)(const LocationWish& wish, Places& places) = nullptr;
        LocationContext (*look)(const UILocationInfoSource& place) = nullptr;
        void (*go)(const UILocationInfoSource& place, const LocationCallback& callback) = nullptr;  // null: it isn't open yet
    };
    explicit LocationKind(const Facts& facts);
    static const Facts* Find(UILocationType type);
    /// What `find` does with each place; type and wish are known.
    static UILocationInfoSource& Add(Places& places, int32_t id = 0, int32_t degree = 0);
};

/// Finds places. Each is named once: by the thing that can be got there now.
struct UILocationFinder {
    using Places = LocationKind::Places;
    static Places FindLocationsByItemType(int32_t itemType);
    static Places FindLocationsByGameResourceType(GameResourceType type) { return Find({type, 0}); }
    static Places FindLocationsOf(const GameResourceData& thing);
    static Places Find(const LocationWish& wish);
    /// First those where it can be had now.
    static void DefaultSorter(Places& places);
};

struct UILocationUtil {
    static LocationContext GetLocationContext(const UILocationInfoSource& place);
    /// Goes there, or says why not.
    static void CheckAndMoveToLocation(const UILocationInfoSource& place, const LocationCallback& callback);
    /// What most `go` do. A screen that isn't there yet says so, and the player stays.
    /// Whoever is there already, on that tab, needn't come back from there to the same page.
    static void GoToView(ViewType view, Ptr<ViewParam> param, const LocationCallback& callback, const String& tab = Empty);
};

}  // namespace game
