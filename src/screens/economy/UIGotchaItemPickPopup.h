#pragma once

#include <array>

#include "data/GotchaRecords.h"
#include "ui/UIList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

/// A place for a wish: the thing, and whom it is for.
class UIGotchaItemPickUnitListElem : public UIInfo<GotchaItemPickUnitSchema> {
    COMPONENT(UIGotchaItemPickUnitListElem, UIInfo<GotchaItemPickUnitSchema>)
public:
    /// It can be made for somebody.
    static bool CanSelectHero(int32_t itemType);
    void OnSelectActorBtn();

protected:
    void OnRefresh() override;

private:
    Ref<UIGameResourceInfo> infoItem;
    Ref<UISprite> sprFrame;
    Ref<UITexture> texHero;
    Ptr<UISwitcherByBool> switcherIsEmpty, switcherCanSelectHero;
};
class UIGotchaItemPickUnitList : public UIList<UIGotchaItemPickUnitListElem, GotchaItemPickUnitSchema> {
    COMPONENT(UIGotchaItemPickUnitList, UIList<UIGotchaItemPickUnitListElem, GotchaItemPickUnitSchema>)
};

/// The player's own deck: some things of each rarity that shall come more often. Saved when the popup closes.
class UIGotchaItemPickPopup : public UIPopupBase {
    COMPONENT(UIGotchaItemPickPopup, UIPopupBase)
public:
    static void Show(int32_t gotchaId, UIPopupCallback callback);
    void OnRarityTabFilter(int32_t rarity);
    void OnKindTypeTabFilter(const String& kind);
    void OnCandidateItemSelected(UIGameResourceListElem& elem);
    void OnUnitSelected(UIGotchaItemPickUnitListElem& elem);
    void MoveToHeroView();
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    using Units = List<Ptr<GotchaItemPickUnitSchema>>;
    struct Shelf {
        int32_t rarity = 0;
        Ref<UIGotchaItemPickUnitList> list;
        Units units = Empty;
    };
    void Init(int32_t id);
    void RefreshUnits();
    void RenewCandidates();
    void ShowKinds(const GameResources& candidates);
    Shelf* ShelfOf(int32_t rarity);  // null: nothing of it can be wished for
    Ptr<GotchaItemPickUnitSchema> FindUnit(int32_t itemType) const;
    void Save(const Func<void()>& then);

    Ref<UIGotchaItemPickUnitList> listT6Units, listT4Units, listT8Units;
    Ref<UITabInt> tabRarityFilter;
    Ref<UITabString> tabKindTypeFilter;
    Ref<UIGameResourceList> listCandidateItem;
    Ptr<UISwitcherByBool> switcherIsCandidateListEmpty;
    int32_t initialGotchaId = 0, gotchaId = 0;
    std::array<Shelf, 3> shelves;  // in the order in which the server keeps them
    bool isSaved = false;
    String kind;
    int32_t rarity = 0;  // 0: all
};

}  // namespace game
