/*
 * Shows elements as icon, name and description, lets the player pick one from a set, and shows how
 * a race fares against a target. A tag travels as an int bit: UIActorStrongWeakPopup hands it to
 * UIActorStrongWeakInfo, which wraps it in a source for UIActorRaceTagInfo to draw. The tag a
 * panel was opened with stays its Source(), while a touch changes just the mark and the
 * explanation. UIActorStrongWeakInfoForTarget works apart from these and only drives a switcher.
 */
#include "screens/parts/hero/UIActorRaceTagInfo.h"

#include "account/hero/ActorDescTool.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Log.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIEffectTexture.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(UIActorRaceTagInfo, texIcon, sprElement, labelFormatters, switchers)
MAY_LACK(UIActorRaceTagInfo, sprElement)
MEMBERS(UIActorRaceTagListElem)
MEMBERS(UIActorRaceTagList)
RECORD_IN(UIActorStrongWeakInfo, StrongWeakConfig, tag, root, select, effectTexture)
MEMBERS(UIActorStrongWeakInfo, strongWeakConfigs, infoTag)
MEMBERS(UIActorStrongWeakPopup, info, labelTitle)
MEMBERS(UIActorStrongWeakInfoForTarget, switcherByRaceTagRelationState)

// ---- one element ----

List<Ptr<UIActorRaceTagInfoSource>> UIActorRaceTagInfoSource::Of(int32_t raceTags) {
    // Walks the bits from Water to Light by doubling, which needs the elements to be single bits
    // in an unbroken run. If Water were 2 and Light 16, it would test 2, 4, 8 and 16. Other tags
    // are ignored, and the result is in bit order.
    List<Ptr<UIActorRaceTagInfoSource>> elements = Empty;
    for (int32_t tag = int32_t(RaceTag::Water); tag <= int32_t(RaceTag::Light); tag <<= 1)
        if (raceTags & tag) elements.push_back(std::make_shared<UIActorRaceTagInfoSource>(UIActorRaceTagInfoSource{tag}));
    return elements;
}

void UIActorRaceTagInfo::SetChainedSource(const Ptr<ActorSchema>& hero, const Ptr<UIParam>& param) {
    // The mask strips tags that aren't elements, since a race carries other kinds too. Without a
    // hero or race data the source becomes null. Redrawing is left to RefreshChained.
    const RaceData* race = hero ? hero->CachedRaceData() : nullptr;
    SetSourceOnly(
        race ? std::make_shared<UIActorRaceTagInfoSource>(UIActorRaceTagInfoSource{race->tag & int32_t(RaceTag::AttrTagMask)}) : nullptr,
        param);
}

void UIActorRaceTagInfo::OnRefresh() {
    const Ptr<UIActorRaceTagInfoSource> shown = Source();
    // Without a source nothing is touched, so what was drawn before stays.
    if (!shown) return;
    if (texIcon) {
        // A tag without a picture is logged and the icon keeps its former one.
        if (const auto picture = RaceTagIconTable::Instance().GetTexture(shown->tag)) texIcon->SetPicture(picture);
        else LogError(Format("failed to get texture: tag:{0}", shown->tag));
    }
    if (const char* sign = sprElement ? ActorDescTool::GetElementSpriteName(shown->tag) : nullptr) sprElement->SetSprite(sign);
    const auto valueOf = [&](LabelFormatterValueType type) -> FormatValue {
        switch (type) {
            case LabelFormatterValueType::Name:
                return Localizer::LT(Format("RaceTag_{0}", RaceTag(shown->tag)));
            case LabelFormatterValueType::Desc:
                return Localizer::LT(Format("RaceTagDesc_{0}", RaceTag(shown->tag)));
            case LabelFormatterValueType::Type:
                // If both flags are set, strong wins; if neither is, the text is empty.
                if (shown->isStrong || shown->isWeak)
                    return Localizer::LT(shown->isStrong ? "code.uiactorracetaginfo.1" : "code.uiactorracetaginfo.2");
                break;
            case LabelFormatterValueType::None:
                break;
        }
        return String(Empty);
    };
    AnswerLayout(valueOf, [](LabelFormatterConditionType type) { return type == LabelFormatterConditionType::Always; });
}

// ---- all of them ----

void UIActorStrongWeakInfo::OnStart() {
    for (const auto& config : strongWeakConfigs) {
        if (!config || !config->root) continue;
        config->root->SetActive(true);
        // The tag is captured by value, so each button keeps its own after the loop has ended.
        if (auto* button = config->root->Get<UIButton>()) button->OnClick.Add(this, [this, tag = int32_t(config->tag)] { SelectTag(tag); });
    }
}
void UIActorStrongWeakInfo::OnRefresh() {
    // Refreshing drops the player's pick and selects the opening tag again.
    Highlight();
    SelectTag(Source());
}
void UIActorStrongWeakInfo::Highlight() {
    for (const auto& config : strongWeakConfigs) {
        if (!config || !config->effectTexture) continue;
        // Compares with Source() and not with the picked tag, so the light stays put while
        // SelectTag moves the mark. OnEnable runs this too, which spawns the effect again.
        const bool isOpened = int32_t(config->tag) == Source();
        config->effectTexture->Object().SetActive(isOpened);
        if (isOpened) config->effectTexture->Spawn("selected");
    }
}
void UIActorStrongWeakInfo::SelectTag(int32_t tag) {
    for (const auto& config : strongWeakConfigs)
        if (config && config->select) config->select->SetActive(int32_t(config->tag) == tag);
    // The new source leaves isStrong and isWeak false, so the Type text stays empty here.
    if (infoTag) infoTag->SetSource(std::make_shared<UIActorRaceTagInfoSource>(UIActorRaceTagInfoSource{tag}));
}

void UIActorStrongWeakPopup::Show(int32_t tag, int32_t race, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorStrongWeakPopup>("Ui/Popup/ActorStrongWeakPopup", std::move(callback));
    if (!popup) return;
    if (popup->labelTitle)
        popup->labelTitle->SetText(Localizer::LTFormat("code.uiactorstrongweakpopup.1", ActorDescTool::GetActorName(race)));
    if (popup->info) popup->info->SetSource(tag);
}

// ---- against those who wait ----

void UIActorStrongWeakInfoForTarget::OnRefresh() {
    if (!switcherByRaceTagRelationState) return;
    const auto& fight = Source();
    // A target tag of 0 counts as unknown. The switcher is then given an empty string rather than
    // left at its previous state.
    const bool isKnown = fight && fight->raceData && fight->targetRaceTag;
    switcherByRaceTagRelationState->Switch(isKnown ? String(fight->raceData->GetRaceTagRelationState(fight->targetRaceTag))
                                                   : String(Empty));
}

}  // namespace game
