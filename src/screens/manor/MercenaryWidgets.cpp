/*
 * Draws mercenaries and the slots they are assigned to, for lists and detail panels alike. The
 * source objects look up ownership, slot, costs and locks in the team's data each time they are
 * asked, and store none of these answers. The widgets therefore show the present state whenever
 * OnRefresh runs, but have to be refreshed after a change. Many parts of a layout may be absent,
 * which is why they are tested before use.
 */
#include "screens/manor/MercenaryWidgets.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/team/Session.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "data/BalanceManager.h"
#include "data/ManorDataUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(UIMercenaryInfo, labelFormatters, switchers, texIcon, modelViewer, infoPrice, upgradeCostList, beforeActorInfo, afterActorInfo)
MAY_LACK(UIMercenaryInfo)
MEMBERS(UIMercenaryListElem)
MEMBERS(UIMercenaryList)
MEMBERS(UIMercenarySlotInfo, labelName, labelLevel, labelReqBp, labelUnlockCondition, modelViewer, switcherByIsEmpty, switcherByIsLocked)
MEMBERS(UIMercenarySlotListElem)
MEMBERS(UIMercenarySlotList)

// ---- a hired hand ----

Ptr<MercenarySchema> UIMercenaryInfoSource::Own() const { return Team().GetManorDefense()->FindMercenary(data->type); }
int32_t UIMercenaryInfoSource::Slot() const {
    // A type below 1 stands for no manor at all. The result is then -1, which the callers read as
    // not assigned.
    return manorType < 1 ? -1 : Team().GetManorDefense()->GetManor(manorType)->GetAssignedMercenarySlot(data->type);
}
const List<Ptr<GameResourceData>>* UIMercenaryInfoSource::Costs() const {
    // The price of hiring for somebody not yet hired, otherwise that of the next upgrade. Null can
    // only come from the upgrades, and is taken to mean that there is nothing more to learn.
    return Own() ? ManorDataUtil::GetUpgradeCost(*data, UpgradeCount()) : &data->buyCosts;
}

void UIMercenaryInfo::OnRefresh() {
    if (!Source()) return;
    const UIMercenaryInfoSource& hand = *Source();
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); }, [&hand](LabelFormatterConditionType condition) {
        switch (condition) {
            case LabelFormatterConditionType::IsOwned:
                return hand.Own() != nullptr;
            case LabelFormatterConditionType::IsDeployed:
                return hand.Slot() >= 0;
            case LabelFormatterConditionType::CanLearn:
                // Also true for somebody not hired, since the hiring price is never null.
                // CanBeTaught asks for ownership as well.
                return hand.Costs() != nullptr;
            case LabelFormatterConditionType::CanBeTaught:
                return hand.Own() && hand.Costs();
            case LabelFormatterConditionType::Always:
                break;
        }
        // Reached by Always, and by a condition not listed above, so an unknown one counts as met.
        return true;
    });
    if (texIcon) texIcon->SetPicture(PortraitTable::Instance().GetTexture(hand.data->raceType, 0));
    // A copy, because the first entry is taken out below and the data row must stay whole.
    GameResources costs = hand.Costs() ? *hand.Costs() : GameResources(Empty);
    if (infoPrice && !costs.empty()) {
        // The first cost goes to the price and the others to the list: of [A, B, C] the list shows
        // B and C. In a layout without a price part the list shows all three.
        infoPrice->SetSource(costs.front());
        costs.erase(costs.begin());
    }
    if (upgradeCostList) upgradeCostList->SetSourceList(costs).Renew();
    if (modelViewer) modelViewer->SetActorRaceType(hand.data->raceType, 0).RefreshInternal();
    const auto after = [&hand](int32_t lessons) {
        return GameCharacterMaker::MakeStranger(hand.data->raceType, ManorDataUtil::GetLevel(*hand.data, lessons));
    };
    // Added as 0 or 1 to the upgrade count. With 2 upgrades and a third to be had, the panels
    // compare 2 with 3. If nothing can be taught, the second panel shows the present state and the
    // first is hidden.
    const bool canBeTaught = hand.Own() && hand.Costs();
    if (afterActorInfo) afterActorInfo->SetSource(after(hand.UpgradeCount() + canBeTaught));
    if (!beforeActorInfo) return;
    beforeActorInfo->Object().SetActive(canBeTaught);
    if (canBeTaught) beforeActorInfo->SetSource(after(hand.UpgradeCount()));
}

FormatValue UIMercenaryInfo::ValueOf(LabelFormatterValueType value) const {
    const UIMercenaryInfoSource& hand = *Source();
    switch (value) {
        case LabelFormatterValueType::Name:
            return ActorDescTool::GetActorName(hand.data->raceType);
        case LabelFormatterValueType::Desc:
            return ManorDefenseDescTool::BuildMercenaryDesc(hand.data->raceType);
        case LabelFormatterValueType::ReqBattlePoint:
            return hand.data->reqBattlePoint;
        case LabelFormatterValueType::Level:
            // Levels are shown from 1 while upgrades count from 0.
            return hand.UpgradeCount() + 1;
        case LabelFormatterValueType::AfterLevel:
            // The level after the next upgrade, held at the highest. With 4 upgrades at most, 3
            // done gives 5, and 4 done gives 5 too, not 6.
            return std::min(hand.UpgradeCount() + 2, ManorDataUtil::GetMaxUpgrade(*hand.data) + 1);
        case LabelFormatterValueType::MaxLevel:
            return ManorDataUtil::GetMaxUpgrade(*hand.data) + 1;
        case LabelFormatterValueType::NameWithLevel:
            return Format("Lv.{0} {1}", hand.UpgradeCount() + 1, ActorDescTool::GetActorName(hand.data->raceType));
        case LabelFormatterValueType::LifeTime:
            // Divided as a float, so that fractions survive: 1500 becomes 1.5.
            return hand.data->lifeTime / 1000.0f;
        case LabelFormatterValueType::None:
            break;
    }
    return String("");
}

// ---- his place ----

bool UIMercenarySlotInfoSource::IsLocked() const {
    // Depends on the index, the team's level and its mercenaries, not on who is in the slot. That
    // is why the slot view can ask with nothing but an index.
    return !ManorDefenseRows().IsUnlockedMercenarySlot(index, Team().level, Team().GetManorDefense()->mercs);
}

void UIMercenarySlotInfo::OnRefresh() {
    if (!Source()) return;
    const UIMercenarySlotInfoSource& slot = *Source();
    const MercenaryData* hand = ManorDefenseRows().FindMercenary(slot.type);
    // A type without a data row is shown as an empty slot. Its labels are then not rewritten, so
    // the layout has to hide them through this switcher.
    Switch(switcherByIsEmpty, !hand);
    Switch(switcherByIsLocked, slot.IsLocked());
    if (hand) {
        const Ptr<MercenarySchema> own = Team().GetManorDefense()->FindMercenary(slot.type);
        if (modelViewer) modelViewer->SetActorRaceType(hand->raceType, 0).RefreshInternal();
        Write(labelName, ActorDescTool::GetActorName(hand->raceType));
        // Level 0 is shown when the slot names somebody the team does not have.
        Write(labelLevel, Format("Lv.{0}", own ? own->GetApparentLevel() : 0));
        Write(labelReqBp, Format("{0}", hand->reqBattlePoint));
    }
    // Looked up whether or not the slot is locked; showing the text is left to the switcher. A
    // slot without a condition keeps its label untouched.
    const MercenarySlotUnlockConditionData* asked = ManorDefenseRows().FindMercenaryUnlockCondition(slot.index);
    if (!asked) return;
    // A team level is written as it stands. An upgrade count is raised by one to match the levels
    // shown elsewhere, so a required 4 upgrades reads as level 5.
    if (asked->type == int32_t(MercenarySlotUnlockConditionType::TeamLevel))
        Write(labelUnlockCondition, Localizer::LTFormat("code.uimercenaryslotinfo.1", asked->value));
    else if (asked->type == int32_t(MercenarySlotUnlockConditionType::MercenaryUpgradeCount))
        Write(labelUnlockCondition, Localizer::LTFormat("code.uimercenaryslotinfo.2", asked->value + 1));
}

}  // namespace game
