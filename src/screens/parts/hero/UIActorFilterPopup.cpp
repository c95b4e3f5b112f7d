/*
 * Turns the player's choice of order and role into a sorter and a filter for a list of heroes. The
 * choice lives in a context shared with the caller: the panel writes into it and reports the
 * change, and the caller's callback applies it to the list and draws that anew. ListRaces() does
 * the caller's part itself for a list of races, which is how the popup at the end shows whom
 * something suits.
 */
#include "screens/parts/hero/UIActorFilterPopup.h"

#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIActorFilterPopup, roleFilterTab)
METHODS(UIActorFilterPopup, Reset, SortAscending, SortDescending, ChangeSorterType, ChangeRoleFilter, ShowNotExistActorAlert)
MEMBERS(UIActorListPopup, labelTitle, labelDesc, listActor, actorFilter, isHeroListEmpty)

void UIActorFilterPopup::Show(const Ptr<ActorFilterContext>& ctx, CallbackDelegate callback) {
    // If the popup can't be opened, the callback is dropped without being called.
    if (auto* popup = UIPopupBase::Show<UIActorFilterPopup>("Ui/Popup/FilterPopup/ActorFilterPopup")) popup->Init(ctx, std::move(callback));
}
void UIActorFilterPopup::Init(const Ptr<ActorFilterContext>& ctx, CallbackDelegate callback) {
    UIFilterBasePopup::Init(ctx, std::move(callback));
    if (!roleFilterTab) return;
    // Locks are set before the tab is told its role, so that it starts with them in place.
    LockRoles(*roleFilterTab, *ctx);
    roleFilterTab->Init(ctx->role);
}
void UIActorFilterPopup::Reset() {
    UIFilterBasePopup::Reset();
    if (sortTypeTab) sortTypeTab->SetSourceOnly("Power");
    if (roleFilterTab) roleFilterTab->SetSourceOnly("Basic");
}
void UIActorFilterPopup::ChangeRoleFilter(const String& role) {
    if (!Context()) return;
    // The context is the caller's own object, so it must hold the new role before Changed()
    // reports it.
    Context()->role = role;
    Changed();
}
void UIActorFilterPopup::ShowNotExistActorAlert(const String&) { UIAlert::Refuse("code.uiactorfilterpopup.1"); }

bool UIActorFilterPopup::HasRole(ActorFilterContext ctx, const String& role, const List<Ptr<ActorSchema>>& heroes) {
    // The context came by value, so trying out a role leaves the caller's choice alone.
    ctx.role = role;
    return !Filter(ctx)(heroes).empty();
}
void UIActorFilterPopup::LockRoles(UITabString& tabs, const ActorFilterContext& ctx) {
    // "Basic" stands for all roles and is never locked, and without a predicate nothing is. A role
    // that has no tab here is passed over.
    for (const char* role : {"Basic", "Warrior", "Supporter", "Specialist", "Assassin"})
        if (auto* tab = tabs.GetTabConfigBySource(role))
            tab->isLocked =
                ToRoleType(role) != int32_t(ActorRoleType::All) && ctx.actorRoleValidityPredicate && !ctx.actorRoleValidityPredicate(role);
}

int32_t UIActorFilterPopup::ToRoleType(const String& role) {
    using enum ActorRoleType;
    return int32_t(role == "Basic"        ? All
                   : role == "Warrior"    ? Warrior
                   : role == "Supporter"  ? Supporter
                   : role == "Specialist" ? Specialist
                   : role == "Assassin"   ? Assassin
                                          : None);
}

UIActorListSorter::Sorter UIActorFilterPopup::Sorter(const ActorFilterContext& ctx) {
    using Sorters = UIActorListSorter;
    static const struct {
        const char* name;
        Sorters::Sorter (*make)(const Sorters::Context&, bool);
    } sorters[] = {
        {"Level", Sorters::LevelSorter}, {"Power", Sorters::BattlePowerSorter},
        {"Name", Sorters::NameSorter},   {"Collection", Sorters::CollectionSorter},
        {"Food", Sorters::FoodSorter},   {"OnlyCollectionRace", Sorters::OnlyCollectionRaceSorter},
    };
    const Sorters::Context order{ctx.sortSquadIdx, ctx.equipPresetIdx};
    // The first name that matches wins. "Basic" isn't in the table because its order depends on
    // the view; it ends in the line below, as does an unknown name, which sorts by grade.
    for (const auto& sorter : sorters)
        if (ctx.sorterType == sorter.name) return sorter.make(order, ctx.isAscending);
    return (ctx.sorterType == "Basic" && ctx.isCollectionView ? Sorters::CollectionSorter : Sorters::GradeSorter)(order, ctx.isAscending);
}

UIActorListFilter::Filter UIActorFilterPopup::Filter(const ActorFilterContext& ctx) {
    return UIActorListFilter::MakeFilter(
        {.raceContentsFilter = ctx.raceContentsFilter, .roleType = ToRoleType(ctx.role), .raceTypesFilter = ctx.raceTypesFilter});
}

void UIActorFilterPopup::RenewAndKeep(UIActorList& list) {
    const Ptr<ActorSchema> chosen = list.Source();  // whom the player hasn't got has no id: UIList::KeepChosen would take one for another
    // The chosen hero has to be read before this, and is then looked for by pointer, so it works
    // for as long as the list keeps the same objects. If the filter has dropped him, nobody is
    // selected here.
    list.Renew();
    if (chosen && list.FilteredSources().Contains(chosen))
        list.Select([&chosen](UIActorListElem& element) { return element.Source() == chosen; });
}

// ---- some races ----

void UIActorFilterPopup::ListRaces(UIActorList& list, const List<int32_t>& races, Func<void(int)> shown, const String& order) {
    List<Ptr<ActorSchema>> heroes = Empty;
    const auto add = [&heroes](int32_t race) {
        Ptr<ActorSchema> hero = Team().FindActorByRaceType(race);
        if (!hero) {
            // Whom the team lacks is stood in for by an empty hero who has just his race, so that
            // the list can show him too.
            hero = std::make_shared<ActorSchema>();
            hero->race = race;
        }
        heroes.push_back(hero);
    };
    // Null and empty differ: null brings in all heroes but dummies and those marked as not
    // available, an empty list shows nobody.
    if (races.IsNull()) {
        for (const auto& [race, data] : ActorRows().raceDataMap)
            if (data->IsHero() && !data->HasTag(int32_t(RaceTag::Dummy)) &&
                !(data->contentsFilter & int32_t(RaceContentsFilter::NoAvailable)))
                add(race);
    }
    for (const int32_t race : races) add(race);
    const auto ctx = std::make_shared<ActorFilterContext>();
    ctx->isAscending = true;
    ctx->sorterType = order;
    // Judged with a fresh context, so a role's lock depends on the listed heroes and the default
    // contents filter, not on what the player has chosen.
    ctx->actorRoleValidityPredicate = [heroes](const String& role) { return HasRole({}, role, heroes); };
    // The panel gets this as its callback, so it holds the context and `shown` by value, and looks
    // each time whether the list is still there.
    const auto renew = [list = Ref<UIActorList>(&list), ctx, shown] {
        if (!list) return;
        Apply(*ctx, *list);
        RenewAndKeep(*list);
        shown(list->FilteredSourceCount());
    };
    // The heroes must be in the list before the first renewal, which filters and counts what it
    // holds.
    list.SetSourceList(heroes);
    Set(ctx, [renew](bool canRenew) {
        if (canRenew) renew();
    });
    // Draws the list for the first time, without waiting for the player to change something.
    renew();
}

UIActorListPopup* UIActorListPopup::Show(const String& title, const String& desc, const List<int32_t>& raceTypes,
                                         UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorListPopup>("Ui/Popup/ActorListPopup", std::move(callback));
    if (popup) popup->Init(title, desc, raceTypes);
    return popup;
}
void UIActorListPopup::Init(const String& title, const String& desc, const List<int32_t>& raceTypes) {
    Write(labelTitle, title);
    Write(labelDesc, desc);
    // The count comes back after each change of filter, so the sign for an empty list follows the
    // role chosen. Without a filter panel the list isn't filled.
    if (actorFilter) actorFilter->ListRaces(*listActor, raceTypes, [this](int count) { Switch(isHeroListEmpty, count == 0); });
}

}  // namespace game
