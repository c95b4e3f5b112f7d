#pragma once

#include "screens/parts/item/UIItemInfo.h"
#include "screens/parts/item/UIItemTags.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

/// All about one thing: the number for which it is worn, and what else it does. What it does for its set, for one hero or once awakened
/// is folded, a row each.
class UIItemSheetPopup : public UIPopupBase {
    COMPONENT(UIItemSheetPopup, UIPopupBase)
public:
    /// `about`: for whom it is looked at; null: for its wearer. `changed` hears when it was locked or unlocked.
    static void Show(const Ptr<ItemSchema>& item, const Ptr<UIItemInfoParam>& about = nullptr, Func<void()> changed = nullptr);

    /// Something that was won or is asked for: all about it if it can be worn, else where there is more of it. No signpost leads to
    /// a hero: nothing opens for him.
    static void ShowThing(const Ptr<GameResourceData>& thing);

    void ShowSet() { Unfold("Set"); }
    void ShowHero() { Unfold("Hero"); }
    void ShowAwakening() { Unfold("Awakening"); }
    void ShowElStone() { Unfold("ElStone"); }
    /// As it would be at its highest level, and as it is.
    void ShowAtBest();
    void ShowNow() { ShowGrown(false); }
    void FindIt();
    void LockItem();
    void UseItem();
    /// To whoever would gain most by it, with the thing in his hand.
    void GoToHero();

private:
    void Init();
    void ShowGrown(bool isGrown);
    void MakeRoomForTraits();
    /// Once more folds it again.
    void Unfold(const String& part);
    void ShowSetPieces();
    void RefreshLock();

    Ref<UIItemInfo> infoItem;
    Ref<UIItemSetInfo> infoSet;
    Ref<UIItemActorBonusInfo> infoHero;
    Ref<GameObject> rootTraits, rootAwakening, rootElStone;
    Ref<UIGrid> gridParts;
    List<Ref<UISprite>> setPieces;
    Ref<UILabel> labelDesc, labelSkill, labelLocation, labelUse;
    Ptr<UISwitcherByString> switcherByPart;  // "Traits", or what is unfolded
    Ptr<UISwitcherByString> switcherByUse;   // "Wear", "Forge" or "Raise"
    Ptr<UISwitcherByBool> switcherLocked, switcherIsOwn, switcherHasForge, switcherPotential, switcherCanGrow;

    Ptr<ItemSchema> _item;
    Ptr<UIItemInfoParam> _about;
    int32_t _hero = -1;  // who would gain most by wearing it; -1: nobody
    String _part = "Traits";
    float _more = 0, _useLower = 0;  // by how much the traits' lists are higher, and what is said below them lower, than in the layout
    Func<void()> _changed;
};

}  // namespace game
