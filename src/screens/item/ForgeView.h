#pragma once

#include <optional>

#include "account/economy/GameResourceDataUtil.h"
#include "data/ItemRecords.h"
#include "engine/object/Tween.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace engine {
class SceneCamera;
class UILabel;
}  // namespace engine

namespace game {

class ForgeViewContext;
class UINpcSpeech;
enum class UISoundType : int32_t;

/// Where things are made and grow: with the smith, with the astrologer, or at the pets' bench. Each mode is a sub-screen; one visit shows
/// the tabs of one group.
class ForgeView : public ViewBaseEx<ForgeViewParam> {
    COMPONENT(ForgeView, ViewBaseEx<ForgeViewParam>)
public:
    enum class TabMenuType : int32_t {
        None,
        EquipCraft,
        EquipEnchant,
        RuneCraft,
        RuneEnchant,
        ElStoneEnchant,
        PetEnchant,
        ElStoneMix,
        PetMix
    };

    struct TabConfig {
        TabMenuType tabMenuType{};
        Ref<UITabString> tab;
        static const RecordType Type;
    };

    int32_t GetCurTabMenuType() const override { return int32_t(_curTabMenuType); }
    void CheckWhenBack(Func<void(bool)> callback) override;
    static TabMenuType GetTabMenuTypeByContextName(const String& name);
    /// The mode whose tab is open, also while the forge is being left.
    String OpenMode() const;

    // ---- what modes ask for ----
    void ShowNpcSpeech(const String& msg);
    void HideNpcSpeech();
    /// Whoever works here stands at the left, beside a list; or at the right, so that the thing hangs before the fire. The callback hears
    /// when the camera has arrived.
    void BackgroundCameraFocusCenter(Func<void()> callback = nullptr) { Focus(-2.6f, std::move(callback)); }
    void BackgroundCameraFocusLeft(Func<void()> callback = nullptr) { Focus(0, std::move(callback)); }
    /// Between the two, where a list covers the right.
    void BackgroundCameraFocusBesideList() { Focus(-1.4f, nullptr); }
    /// Leaves only the tabs in which something can be done with the thing.
    void RefreshTabMenuActives(const ItemSchema& item);
    /// Nothing lies on the anvil, or the player wants another thing there: he chooses one.
    void ChooseThing();
    bool HasWorkFor(const ItemSchema& item) const;
    /// The open tab goes on with it, or the first that has something for it.
    void WorkOn(const ItemSchema& item);

    /// Whoever works here sets about it.
    struct Worker {
        List<float> blows;  // seconds from now
        Vec3 where;         // on the stage
    };
    Worker StartWork();
    void EndWork();

    /// From strengthening to making, and back: one visit shows the tabs of one of them.
    void ChangeBench();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    void OnContextEntered(ViewContext& context) override;
    String GetTargetViewContextName() const override;

private:
    UITabString* FindCurTab() const;
    void SetupViewBackground(TabMenuType group);
    void Focus(float offset, Func<void()> callback);
    SceneCamera* StageCamera() const;

    List<Ptr<TabConfig>> tabConfigs;
    Ptr<UISwitcherByString> switcherByTabMenu;
    Ref<UILabel> labelNpcName;
    Ref<UINpcSpeech> npcSpeech;
    Ref<GameObject> npcSpeechRoot;

    TabMenuType _curTabMenuType = TabMenuType::None;
    bool isChoosing = false;
    Ptr<ForgeViewParam> otherBench;        // where the player goes just now, from making to strengthening or back
    float focus = 0, focusBeforeWork = 0;  // how far to the right of its own place the camera stands
    std::optional<Vec3> cameraPlace;
    TweenHandle cameraMove;
};
const EnumType* EnumNames(const ForgeView::TabMenuType*);

/// One mode of the forge.
class ForgeViewContext : public ViewContextEx<ForgeView, ForgeViewParam> {
    COMPONENT(ForgeViewContext, ViewContextEx<ForgeView, ForgeViewParam>)
public:
    /// The stage behind the forge has been set up, maybe anew.
    virtual void OnViewBackgroundChanged() {}
    /// Purses or bags have changed: by a letter, a purchase on the spot, or the mode's own work.
    virtual void OnAccountChanged() {}
    /// Back from the thing that is being made to the list of recipes; false when the mode isn't there.
    virtual bool ChangeSelectMode() { return false; }
    void OnChangeBtn() { View()->ChooseThing(); }
    /// Where a thing can be got that the work takes.
    void ShowPlacesOf(int32_t itemType);

protected:
    /// The work, and then what came of it. Neither is seen by somebody who has left meanwhile. What it `costs` goes into the thing.
    void ShowWork(const Ptr<ItemSchema>& item, UISoundType sound, Func<void()> result, const GameResources& costs = Empty);
    static GameResources AsCosts(const List<Ptr<ItemSchema>>& things);
    /// Some of what would go is worth more to the player than the rest: the question names the first, and says how many there are besides.
    /// Where there are none he isn't asked.
    void AskAboutDear(const char* question, const List<Ptr<ItemSchema>>& dear, Func<void()> goOn);
    /// The thing that came along from the tab before, or the one that the mode was opened on. Null: neither, or it is gone.
    Ptr<ItemSchema> TakeTarget(String& startupId);
};

}  // namespace game
