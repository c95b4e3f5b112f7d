#pragma once

#include "data/ForgeRecords.h"
#include "engine/object/Routine.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIGrid;
class UIWidget;
}  // namespace engine

namespace game {

struct ForgeViewParam;
class UIItemInfo;

/// What the forge can do with a thing.
enum class ForgeQuickSubType : int32_t {
    None,
    EquipEnchant,
    EquipUpgrade,
    RuneEnchant,
    RuneUpgrade,
    Disassemble,
    UpgradeCraft,
    EquipPotenEnc,
    EquipOpChange,
    RunePotenEnc,
    RuneOpChange,
    EquipAwakening,
    RuneAwakening,
    Mix,
    ElStoneEnchant,
    PetEnchant,
    ElStoneMix,
    PetMix
};
const EnumType* EnumNames(const ForgeQuickSubType*);

/// A thing's ways into the forge: one button for each mode that has something for it.
class UIForgeQuickMenuPopup : public UIPopupBase {
    COMPONENT(UIForgeQuickMenuPopup, UIPopupBase)
public:
    struct MenuConfig {
        ForgeQuickSubType type{};
        Ref<UIWidget> fadeIn;
        static const RecordType Type;
    };
    /// The callback hears before the forge opens.
    static void Show(const Ptr<ItemSchema>& itemSchema, Func<void()> onMoveForgeViewCallback = nullptr);

    // ---- whether a mode has anything for such a thing ----
    static bool IsEnchantAvalilable(const ItemSchema& item);
    static bool IsUpgradeAvailable(const ItemSchema& item);
    static bool IsPotentialEnchantAvailable(const ItemSchema& item);
    static bool IsOpChangeAvailable(const ItemSchema& item);
    static bool IsDisassembleAvailable(const ItemSchema& item);
    static bool IsAwakeningAvailable(const ItemSchema& item);
    static bool IsMixAvailable(const ItemSchema& item);
    /// Recipes that take it as their main piece.
    static List<const ItemCraftData*> FindUpgradeCraftDatas(const ItemSchema& item);
    /// The words for what makes more of it once it has its highest level; null: nothing does.
    static const char* WhatLeadsOn(const ItemSchema& item);

    // ---- the buttons ----
    void OnEnchant();
    void OnUpgrade();
    void OnEnchantPotential();
    void OnChangeOp();
    void OnAwakening();
    void OnDisassemble();
    void OnUpgradeCraft();
    void OnMix();

private:
    static List<ForgeQuickSubType> MenuOf(const ItemSchema& item);
    void Init(const Ptr<ItemSchema>& itemSchema, Func<void()> callback);
    engine::Routine FadeIn();
    /// Opens the forge in a mode, on this thing.
    void Go(const char* mode, const Func<void(ForgeViewParam&, const String& id)>& aim);
    bool CanEnchant(bool showAlert) const;
    bool CanUpgrade(bool showAlert) const;
    bool CanAwaken(bool showAlert) const;
    /// Nobody wears it, and it isn't locked.
    bool CanBeSpared(bool showAlert) const;
    bool CanDisassemble(bool showAlert) const;
    bool CanMix(bool showAlert) const;
    bool CanBecomeMore(bool showAlert) const;
    bool CanChangeOp(bool showAlert) const;

    Ref<UIItemInfo> infoThing;
    Ref<UIGrid> grid;
    float fadeInInterval = 0.1f, fadeInTime = 0.5f;
    List<Ptr<MenuConfig>> menuConfigs;
    Ptr<UISwitcherByBool> switcherEnchantBtnEnabled, switcherUpgradeBtnEnabled, switcherAwakeningBtnEnabled, switcherDisassembleBtnEnabled,
        switcherUpgradeCraftBtnEnabled, switcherOpChangeBtnEnabled, switcherMixBtnEnabled, switcherIsForgeOpen;

    Ptr<ItemSchema> _itemSchema;
    Func<void()> _onMoveForgeViewCallback;
};

}  // namespace game
