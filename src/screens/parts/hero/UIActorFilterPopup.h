#pragma once

#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/hero/UIActorListSorter.h"
#include "ui/UIFilterBasePopup.h"
#include "ui/UISwitcher.h"

namespace game {

/// Sorts a list of heroes and narrows it to a role: as a popup, or as a panel of a screen.
class UIActorFilterPopup : public UIFilterBasePopup<ActorFilterContext> {
    COMPONENT(UIActorFilterPopup, UIFilterBasePopup<ActorFilterContext>)
public:
    static void Show(const Ptr<ActorFilterContext>& ctx, CallbackDelegate callback);
    void Set(const Ptr<ActorFilterContext>& ctx, CallbackDelegate callback) { Init(ctx, std::move(callback)); }
    void Init(const Ptr<ActorFilterContext>& ctx, CallbackDelegate callback) override;
    void Reset() override;
    /// Fills a list with races, which this panel then sorts by `order` and narrows. Null: every hero there is. `shown` hears how many are
    /// left.
    void ListRaces(UIActorList& list, const List<int32_t>& races, Func<void(int count)> shown, const String& order = "OnlyCollectionRace");
    void ChangeRoleFilter(const String& role);
    void ShowNotExistActorAlert(const String& role);

    // ---- what a list does with the context ----
    static int32_t ToRoleType(const String& role);  // bits; 0 for an unknown role
    static UIActorListSorter::Sorter Sorter(const ActorFilterContext& ctx);
    static UIActorListFilter::Filter Filter(const ActorFilterContext& ctx);
    static void Apply(const ActorFilterContext& ctx, UIActorList& list) {
        list.customSorter = Sorter(ctx);
        list.customFilter = Filter(ctx);
    }
    /// Whoever is chosen stays so while the list shows him: another role is no other choice.
    static void RenewAndKeep(UIActorList& list);
    /// Whether one of them would be left, everything else as in the context.
    static bool HasRole(ActorFilterContext ctx, const String& role, const List<Ptr<ActorSchema>>& heroes);
    /// A role that nobody has here can't be chosen.
    static void LockRoles(UITabString& tabs, const ActorFilterContext& ctx);

private:
    Ref<UITabString> roleFilterTab;
};

/// Some races, told by a title: whom a thing suits.
class UIActorListPopup : public UIPopupBase {
    COMPONENT(UIActorListPopup, UIPopupBase)
public:
    static UIActorListPopup* Show(const String& title, const String& desc, const List<int32_t>& raceTypes, UIPopupCallback callback);
    void Init(const String& title, const String& desc, const List<int32_t>& raceTypes);

private:
    Ref<UILabel> labelTitle, labelDesc;
    Ref<UIActorList> listActor;
    Ref<UIActorFilterPopup> actorFilter;
    Ptr<UISwitcherByBool> isHeroListEmpty;
};

}  // namespace game
