/*
 * Keeps a table of the kinds of places where things can be got, and answers from it where a wish
 * can be met, how a place stands for the player, and how he gets there. Kinds enter the table
 * through the constructor of LocationKind. Find asks them in turn and stamps type and wish on what
 * they bring; by that stamp a place later finds its way back to its kind's `look` and `go` when it
 * is judged, sorted or tapped. Search tells whether rewards or a draw can give the wish, and
 * follows draws inside draws.
 */
#include "screens/parts/economy/Locations.h"

#include <algorithm>
#include <set>
#include <tuple>

#include "account/progress/UnlockDescTool.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "engine/base/Sort.h"
#include "screens/parts/menu/Ways.h"
#include "text/Localizer.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// In the order in which places are found.
std::vector<LocationKind::Facts>& Kinds() {
    // Made on first use, so that a LocationKind defined as a global in another source file can
    // register whichever file is initialized first.
    static std::vector<LocationKind::Facts> kinds;
    return kinds;
}

/// Draws hold tickets for draws: each is looked into once.
struct Search {
    const LocationWish& wish;
    // Lasts for one question. If draw 7 gives a ticket for draw 9, and 9 one for 7, the second
    // visit to 7 answers false and the recursion ends.
    std::set<int32_t> seen = {};

    bool IsIn(const List<Ptr<RewardGenData>>& rewards, bool wildcard) {
        for (const Ptr<RewardGenData>& reward : rewards)
            if (!reward->notSearchable && Gives(*reward, wildcard)) return true;
        return false;
    }
    bool Gives(const RewardGenData& reward, bool wildcard) {
        const auto type = GameResourceType(reward.type);
        // A draw counts for what it can give, not for itself, so its type is never compared with
        // the wish.
        if (type == GameResourceType::Gotcha) return reward.gotcha && IsInGotcha(reward.gotcha->gotchaId);
        const int32_t item = type == GameResourceType::Item && reward.item ? reward.item->itemType : 0;
        // A ticket is first taken for what its draw gives. If that isn't the wish, it goes on
        // below as a plain item, so a wish for the ticket itself can still be met.
        if (ItemTypeUtil::IsGotchaTicket(item) && IsInGotcha(ItemTypeUtil::GotchaTicketTypeToGotchaId(item))) return true;
        if (type != wish.type) return false;
        switch (type) {
            case GameResourceType::Item:
                return item == wish.subject ||
                       (wildcard && item == ItemTypeUtil::ActorCard_Wildcard && ItemTypeUtil::IsActorCard(wish.subject));
            case GameResourceType::GuildSquare:
                return reward.guildSquare == wish.subject;
            case GameResourceType::GuildOrnament:
                return reward.guildOrnament == wish.subject;
            case GameResourceType::Costume:
                return reward.raceAndCostume == wish.subject;
            default:
                return true;
        }
    }
    // Looks into the groups with `wildcard` set, whatever the caller of IsIn chose: that choice
    // holds for the list he passed, not for what lies in a draw.
    bool IsInTable(const GotchaUnitTableData* table) {
        if (!table) return false;
        for (const auto& pack : table->groupPacks)
            for (const auto& group : pack->groups)
                if (IsIn(group->units, true)) return true;
        return false;
    }
    bool IsInGotcha(int32_t gotchaId) {
        const GotchaBalanceData* gotchas = BalanceManager::GetGotchaBalanceData();
        // A repeated draw becomes null here, and so false. Nothing is lost by it: had the first
        // visit found the wish, its true would have ended the whole search.
        const GotchaData* gotcha = gotchas && seen.insert(gotchaId).second ? gotchas->FindGotchaData(gotchaId) : nullptr;
        return gotcha && (IsInTable(gotcha->table.get()) || (!gotcha->guaranteeChances.empty() && IsInTable(gotcha->guaranteeTable.get())));
    }
};

/// Of two things that come from one place the better one is named when both can be got, else the simpler one.
void RemoveDuplicates(LocationKind::Places& places) {
    // Worked out once for each place and kept by index, so `places` must not change its order
    // until `kept` is full.
    std::vector<bool> canGet;
    for (const auto& place : places) canGet.push_back(UILocationUtil::GetLocationContext(*place).canGetNow);
    const auto isLess = [&](size_t a, size_t b) {
        if (canGet[a] != canGet[b]) return bool(canGet[b]);
        // Say one shop gives subjects 11, 12 and 13. If 11 and 12 can be got now, 12 stays; if
        // none can, 11 stays.
        return canGet[a] ? places[a]->wish.subject < places[b]->wish.subject : places[a]->wish.subject > places[b]->wish.subject;
    };
    LocationKind::Places kept = Empty;
    for (size_t i = 0; i < places.size(); ++i) {
        bool isKept = true;
        // A place is dropped when another at the same location beats it. Equals don't beat each
        // other, so one mission found at two degrees for the same subject stays twice if both can
        // be got, or neither.
        for (size_t j = 0; j < places.size() && isKept; ++j) isKept = j == i || !places[i]->IsSameLocation(*places[j]) || !isLess(i, j);
        if (isKept) kept.push_back(places[i]);
    }
    places = kept;
}

}  // namespace

bool LocationWish::IsIn(const List<Ptr<RewardGenData>>& rewards, bool wildcard) const { return Search{*this}.IsIn(rewards, wildcard); }
bool LocationWish::IsInGotcha(int32_t gotchaId) const { return Search{*this}.IsInGotcha(gotchaId); }

// Type must agree, so shop 3 is not mission 3. The degree isn't compared: two degrees of one
// mission are the same location.
bool UILocationInfoSource::IsSameLocation(const UILocationInfoSource& other) const {
    const LocationKind::Facts* kind = LocationKind::Find(type);
    return type == other.type && (id == other.id || (kind && kind->isOnePlace));
}

LocationKind::LocationKind(const Facts& facts) {
    // Keeps the table sorted by type, so the order in which globals are initialized doesn't show:
    // 200, 110, 150 registered in turn stand as 110, 150, 200.
    const auto place = std::ranges::upper_bound(Kinds(), facts.type, {}, &Facts::type);
    Kinds().insert(place, facts);
}
// The pointer leads into the vector, and a later registration may move its elements. Look the kind
// up again rather than keep the pointer.
const LocationKind::Facts* LocationKind::Find(UILocationType type) {
    for (const Facts& kind : Kinds())
        if (kind.type == type) return &kind;
    return nullptr;
}

UILocationInfoSource& LocationKind::Add(Places& places, int32_t id, int32_t degree) {
    const auto place = std::make_shared<UILocationInfoSource>();
    place->id = id;
    place->degree = degree;
    places.push_back(place);
    // The list shares ownership, so the reference stays good while the list grows, and the caller
    // can fill in more, such as `itemId`.
    return *place;
}

UILocationFinder::Places UILocationFinder::Find(const LocationWish& wish) {
    Places places = Empty;
    for (const LocationKind::Facts& kind : Kinds()) {
        // Marks where this kind's finds begin, so that those of earlier kinds keep their own type.
        const size_t before = places.size();
        if (kind.find) kind.find(wish, places);
        for (size_t i = before; i < places.size(); ++i) {
            places[i]->type = kind.type;
            places[i]->wish = wish;
        }
    }
    return places;
}

/// Of polish and whetstones any size will do.
UILocationFinder::Places UILocationFinder::FindLocationsByItemType(int32_t itemType) {
    List<int32_t> types{itemType};
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const ItemData* item = RowOf::Item(itemType);
    // A type without a row, or of another sort, is searched for just as it was asked.
    if (item && (ItemTypeUtil::IsExpPotion(itemType) || ItemTypeUtil::IsEnchantStone(itemType))) {
        types = Empty;
        for (const ItemData* other : items->FindItemDatasByKindType(ItemKindType(item->kindType))) types.push_back(other->itemType);
    }
    Places places = Empty;
    for (const int32_t type : types)
        for (const auto& place : Find({GameResourceType::Item, type})) places.push_back(place);
    // Has to come after Find, because judging a place needs the type and wish stamped there.
    // Several sizes at one shop would otherwise fill the list with the same shop.
    RemoveDuplicates(places);
    return places;
}

// The subject is a sum of fields of which one at most is set: a costume 305 gives 0 + 0 + 0 + 305,
// and plain points give 0.
UILocationFinder::Places UILocationFinder::FindLocationsOf(const GameResourceData& thing) {
    if (thing.item) return FindLocationsByItemType(thing.item->type);
    // One of them at most.
    return Find({GameResourceType(thing.type), thing.guildSquare + thing.guildOrnament + thing.chessActorCardRace + thing.raceAndCostume});
}

void UILocationFinder::DefaultSorter(Places& places) {
    struct Row {
        std::tuple<bool, bool, bool, int32_t, int32_t, int32_t> key;
        Ptr<UILocationInfoSource> place;
    };
    std::vector<Row> rows;
    for (const auto& place : places) {
        const LocationContext context = UILocationUtil::GetLocationContext(*place);
        const LocationKind::Facts* kind = LocationKind::Find(place->type);
        // False sorts before true, hence the negations. A place with order 102 where the thing can
        // be had now stands before one with order 10 where it can't; id and degree settle what is
        // left.
        rows.push_back(
            {{!context.isUnlocked, !context.isActable, !context.canGetNow, kind ? kind->order : 9999, place->id, place->degree}, place});
    }
    Sort(rows, [](const Row& a, const Row& b) { return a.key < b.key; });
    for (size_t i = 0; i < rows.size(); ++i) places[i] = rows[i].place;
}

LocationContext UILocationUtil::GetLocationContext(const UILocationInfoSource& place) {
    const LocationKind::Facts* kind = LocationKind::Find(place.type);
    // A kind that is unknown or has no `look` gets the default context, which is locked and not
    // actable.
    LocationContext context = kind && kind->look ? kind->look(place) : LocationContext();
    // Holds for every `look`: nothing can be got at a place that is locked or shut, even if `look`
    // said so.
    context.canGetNow = context.canGetNow && context.isUnlocked && context.isActable;
    return context;
}

void UILocationUtil::GoToView(ViewType view, Ptr<ViewParam> param, const LocationCallback& callback, const String& tab) {
    ViewLoader& loader = ViewLoader::Instance();
    // Read before `param` is moved away below. A `param` without a tab may ask for something the
    // open page doesn't show, so it isn't taken for the same page.
    const bool isThere = loader.CanShow(view), isWhole = !param || !tab.empty();
    const ViewBase* page = loader.CurrentViewType() == view ? loader.CurrentView() : nullptr;
    if (isWhole && page && page->CurrentContextName() == tab) loader.ChangeCurrent(view, std::move(param));
    else if (isThere) loader.PushAndRemoveCurViewWhenNextPush(view, std::move(param));
    else SayNotOpenYet();
    if (callback) callback(isThere ? LocationResult::OkAndViewChange : LocationResult::Fail);
}

void UILocationUtil::CheckAndMoveToLocation(const UILocationInfoSource& place, const LocationCallback& callback) {
    const auto refuse = [&callback](const String& why) {
        UIAlert::Show(why);
        if (callback) callback(LocationResult::Fail);
    };
    // Asked anew at the tap, since things may have changed after the list was drawn. `canGetNow`
    // is not tested: the player may go to an open place that has nothing for him today.
    const LocationContext context = GetLocationContext(place);
    if (!context.isUnlocked && context.unlockId != UnlockId{}) return refuse(UnlockDescTool::BuildLockNotice(int32_t(context.unlockId)));
    if (!context.isUnlocked || !context.isActable) {
        // Indexed by ActionType, so it must have an entry for each value in the enum's order: Cook
        // is 3 and shares its words with Move, Extend is 4.
        constexpr const char* usual[] = {"code.uilocationutil.2", "code.uilocationutil.5", "code.uilocationutil.6", "code.uilocationutil.2",
                                         "code.uilocationutil.10"};
        return refuse(context.whyNot.empty() ? Localizer::LT(usual[size_t(context.actionType)]) : context.whyNot);
    }
    // Can't be null here: an unknown kind has a locked context and was refused above. From here on
    // `go` has to answer the callback.
    const LocationKind::Facts* kind = LocationKind::Find(place.type);
    if (kind->go) return kind->go(place, callback);
    SayNotOpenYet();
    if (callback) callback(LocationResult::Fail);
}

}  // namespace game
