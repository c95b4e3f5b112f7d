#pragma once

#include "data/ItemRecords.h"
#include "screens/item/ForgeViewParam.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
}

namespace game {

class ForgeViewContext;
class UINpcSpeech;
class ViewActorCameraController;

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

    game::ViewType ViewType() const override { return game::ViewType::ForgeView; }
    int32_t GetCurTabMenuType() const override { return int32_t(_curTabMenuType); }
    void CheckWhenBack(Func<void(bool)> callback) override;
    static TabMenuType GetTabMenuTypeByContextName(const String& name);
    static constexpr int32_t SmithRace = 25025, AstrologerRace = 25031;

    // ---- what modes ask for ----
    void ShowNpcSpeech(const String& msg);
    void HideNpcSpeech();
    /// On what is worked on, or on whoever talks beside a list. The callback hears when the camera has arrived.
    void BackgroundCameraFocusCenter(Func<void()> callback = nullptr) { Focus(1, std::move(callback)); }
    void BackgroundCameraFocusLeft(Func<void()> callback = nullptr) { Focus(-1, std::move(callback)); }
    /// Leaves only the tabs in which something can be done with the thing.
    void RefreshTabMenuActives(const ItemSchema& item);

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;
    String GetTargetViewContextName() const override;

private:
    UITabString* FindCurTab() const;
    void SetupViewBackground(TabMenuType group);
    void Focus(int where, Func<void()> callback);

    List<Ptr<TabConfig>> tabConfigs;
    Ptr<UISwitcherByString> switcherByTabMenu;
    Ref<UILabel> labelNpcName;
    Ref<UINpcSpeech> npcSpeech;
    Ref<GameObject> npcSpeechRoot;

    TabMenuType _curTabMenuType = TabMenuType::None;
};
const EnumType* EnumNames(const ForgeView::TabMenuType*);

/// One mode of the forge.
class ForgeViewContext : public ViewContextEx<ForgeView, ForgeViewParam> {
    COMPONENT(ForgeViewContext, ViewContextEx<ForgeView, ForgeViewParam>)
public:
    /// The stage behind the forge has been set up, maybe anew.
    virtual void OnViewBackgroundChanged() {}
    /// Back from the thing that is being made to the list of recipes; false when the mode isn't there.
    virtual bool ChangeSelectMode() { return false; }

protected:
    /// The thing that came along from the tab before, or the one that the mode was opened on. Null: neither, or it is gone.
    Ptr<ItemSchema> TakeTarget(String& startupId);
};

}  // namespace game
