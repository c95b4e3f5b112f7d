/*
 * Shows a thing beside a copy that is one rarity higher, with the costs and level this takes, and
 * carries the upgrade out. Entering picks the thing and fills the page; the button may ask about
 * weight first, then hands over to UpgradeItemSequence, whose answer redraws the page, plays the
 * work and opens a popup. The helpers read `_targetEquip` without a test, so whoever calls them
 * has to know that it is set.
 */
#include "screens/item/ForgeViewContextUpgrade.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "screens/item/ItemGrowthSequences.h"
#include "screens/item/UIItemUpgradePopup.h"
#include "screens/lesson/TutorialManager.h"
#include "screens/parts/item/CostList.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "text/Localizer.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ForgeViewContextUpgrade, listUpgradeMaterial, infoUpgradeTargetEquip, infoAfterUpgradeTargetEquip, labelUpgradeCostGold,
        labelRequiredLevel, switcherCanUpgrade, switcherHasEnoughLevel)
METHODS(ForgeViewContextUpgrade, OnUpgrade, FindMaterial, LookAhead)
MEMBERS(ForgeViewContextRuneUpgrade)

void ForgeViewContextUpgrade::OnEnter() {
    ForgeViewParam& param = *Param();
    // One class serves both modes: only the name of the context tells a rune's startup id from
    // that of other equipment.
    String& startupId =
        GetName() == "RuneUpgrade" ? param.runeUpgradeContextParam.startupUpgradeRuneId : param.upgradeContextParam.startupUpgradeEquipId;
    // With no thing wanted, the one chosen before stays; only when there is none either does the
    // player have to choose.
    if (const Ptr<ItemSchema> wanted = TakeTarget(startupId)) _targetEquip = wanted;
    if (!_targetEquip) return View()->ChooseThing();
    View()->RefreshTabMenuActives(*_targetEquip);
    View()->BackgroundCameraFocusCenter();
    View()->HideNpcSpeech();
    RenewForUpgradeMode();
    const ItemUpgradeData* row = ItemRows().FindItemUpgradeData(_targetEquip->type, _targetEquip->rarity);
    if (row && _targetEquip->level >= row->matItemLevel)
        TutorialManager::Instance().TryStart(TutorialStartCondType::SpecialCond_ItemUpgrade);
}
void ForgeViewContextUpgrade::OnExit() {
    if (_targetEquip) Param()->prevContextEquipId = _targetEquip->_id;
}

GameResources ForgeViewContextUpgrade::Costs() const {
    const ItemSchema& item = *_targetEquip;
    const ItemUpgradeData* row = ItemRows().FindItemUpgradeData(item.type, item.rarity);
    return row ? row->MakeCosts(item.type, item.rarity, item.heroes) : GameResources(Empty);
}

Ptr<ItemSchema> ForgeViewContextUpgrade::Upgraded() const {
    const Ptr<ItemSchema> after = Clone(_targetEquip);
    // The commas tie all three changes to the one condition. A thing of rarity 3 at level 40
    // becomes rarity 4, level 1, without experience; with no row the copy stays at 3 and 40.
    if (ItemRows().FindItemUpgradeData(after->type, after->rarity)) ++after->rarity, after->level = 1, after->exp = 0;
    return after;
}

void ForgeViewContextUpgrade::RenewForUpgradeMode() {
    const ItemSchema& item = *_targetEquip;
    const ItemUpgradeData* row = ItemRows().FindItemUpgradeData(item.type, item.rarity);
    if (infoUpgradeTargetEquip) infoUpgradeTargetEquip->SetSource(_targetEquip);
    if (infoAfterUpgradeTargetEquip) infoAfterUpgradeTargetEquip->SetSource(Upgraded());

    const GameResources costs = Costs();
    ListCosts(listUpgradeMaterial, costs);
    WriteGoldCost(labelUpgradeCostGold, costs);
    if (labelRequiredLevel) labelRequiredLevel->SetText(Format("{0}", row ? row->matItemLevel : 0));
    const bool hasLevel = row && item.level >= row->matItemLevel;
    // Without a row there is no level to miss, so this shows as enough, while CanUpgrade still
    // says no.
    Switch(switcherHasEnoughLevel, hasLevel || !row);
    if (switcherCanUpgrade) switcherCanUpgrade->Switch(CanUpgrade());
}
bool ForgeViewContextUpgrade::CanUpgrade() const {
    const ItemUpgradeData* row = ItemRows().FindItemUpgradeData(_targetEquip->type, _targetEquip->rarity);
    return row && _targetEquip->level >= row->matItemLevel && GameResourceDataUtil::CanPayCosts(Costs(), Team(), Now());
}

void ForgeViewContextUpgrade::FindMaterial(UIGameResourceListElem& elem) {
    if (elem.Source() && elem.Source()->item) ShowPlacesOf(elem.Source()->item->type);
}

void ForgeViewContextUpgrade::LookAhead() {
    if (!_targetEquip) return;
    const Ptr<ItemSchema> grown = Upgraded();
    grown->_id = NilId;  // nobody owns it yet
    // Asked of the raised copy, so it is the limit at the new rarity and not at the present one.
    grown->level = grown->CachedMaxLevel();
    UIItemSheetPopup::Show(grown);
}

/// A worn rune stays on, however heavy it becomes.
void ForgeViewContextUpgrade::OnUpgrade() {
    const Ptr<ActorSchema> wearer = _targetEquip ? Team().FindActor(_targetEquip->actorId) : nullptr;
    // It may be worn in several presets; one that becomes too heavy is enough to ask.
    const bool isTooHeavy = wearer && std::ranges::any_of(_targetEquip->slots, [&](const auto& place) {
        return ActorSchemaUtil::IsOverCost(*Upgraded(), _targetEquip.get(), *wearer, place->preset);
    });
    // The question comes only when the upgrade could go ahead. Otherwise the sequence runs at
    // once, and its own check turns it down.
    if (!isTooHeavy || !CanUpgrade()) return Upgrade();
    AskPlayer(*this, Localizer::LTFormat("ui.forge.tooheavy", ActorDescTool::GetActorName(wearer->race)), [this] { Upgrade(); });
}

/// Afterwards nothing is left to do here: back to where the player came from.
void ForgeViewContextUpgrade::Upgrade() {
    if (!_targetEquip) return;
    // The sequence changes this very object, so its old state is copied first. The costs are
    // captured early, too: after a step from rarity 3 to 4, Costs() would tell those of the step
    // from 4.
    const Ptr<ItemSchema> before = Clone(_targetEquip);
    UpgradeItemSequence::Run(_targetEquip, {this, [this, before, costs = Costs()](bool done) {
        if (!done || !_targetEquip) return;  // the player may have left
        RenewForUpgradeMode();
        const auto tell = [this, before] {
            UIItemUpgradePopup::Show(before, _targetEquip, [mode = Ref(this)](UIPopupResult) {
                // The popup may outlive the page, or the player may be elsewhere by then; going
                // back would then leave the wrong view.
                if (mode && mode->Object().IsActive()) ViewLoader::Instance().BackToPrev();
            });
        };
        const bool isRune = ItemTypeUtil::IsRune(before->type);
        ShowWork(before, isRune ? UISoundType::RuneUpgrade : UISoundType::ItemUpgrade, tell, costs);
    }});
}

}  // namespace game
