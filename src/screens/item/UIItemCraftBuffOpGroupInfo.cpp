/*
 * Flattens all that an item may turn out to have into one list of headings and options. OnRefresh
 * reads the counts for type and rarity, has ItemSchemaUtil build a preview from them, and appends
 * its groups in a fixed order: certain options, choices, hero, set, awakening, stone. Each line of
 * listOps then shows itself as a heading or as an option. What the options need beyond themselves,
 * such as potential limits and the set, goes to the lines as one shared parameter.
 */
#include "screens/item/UIItemCraftBuffOpGroupInfo.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIItemCraftOpListElem, labelHeading, infoOption, switcherIsHeading, switcherIsRange)
MEMBERS(UIItemCraftOpList)
MEMBERS(UIItemCraftBuffOpGroupInfo, listOps, switcherHasShares)

void UIItemCraftOpListElem::OnRefresh() {
    if (!Source()) return;
    const Ptr<ItemBuffOpResultData>& option = Source()->option;
    Switch(switcherIsHeading, !option);
    // An amount of -1 marks an option that has a range instead of one value.
    if (switcherIsRange) switcherIsRange->Switch(option && option->amount == -1);
    if (labelHeading) labelHeading->SetText(Source()->heading);
    if (option && infoOption) infoOption->SetSource(option, Param());
}

void UIItemCraftBuffOpGroupInfo::OnRefresh() {
    const ItemSchema* item = Source().get();
    const ItemData* data = item ? item->CachedItemData() : nullptr;
    if (!data) return;
    const ItemBalanceData& rules = ItemRows();
    // Without a parameter of this type the defaults hold: no potential limits, and craft ranges
    // instead of the amounts at one seed.
    const auto* given = dynamic_cast<const UIItemCraftBuffOpGroupParam*>(Param().get());
    const UIItemCraftBuffOpGroupParam param = given ? *given : UIItemCraftBuffOpGroupParam{};
    const int32_t count = rules.GetBuffOpCount(item->type, item->rarity),
                  heroCount = rules.FindHeroBonusBuffOpCount(item->type, item->rarity);
    const auto preview =
        param.isCollectionBuffOpGroup
            ? ItemSchemaUtil::BuildCollectionBuffOps(item->type, count, item->heroBonus, heroCount, item->level, param.collectionOpSeed)
            : ItemSchemaUtil::BuildCraftBuffOps(item->type, count, item->heroBonus, heroCount);
    if (!preview) return;

    using Options = ItemOptionPreview::Options;
    List<Ptr<UIItemCraftOpSource>> lines = Empty;
    // An empty group leaves nothing behind, not even its heading. A source with a null option is
    // what the list element takes for a heading, so each option gets its own copy here.
    const auto add = [&lines](const String& heading, const Options& options) {
        if (options.empty()) return;
        if (!heading.empty()) lines.push_back(std::make_shared<UIItemCraftOpSource>(UIItemCraftOpSource{heading, nullptr}));
        for (const auto& option : options)
            lines.push_back(
                std::make_shared<UIItemCraftOpSource>(UIItemCraftOpSource{Empty, std::make_shared<ItemBuffOpResultData>(option)}));
    };
    add(Empty, preview->mainBuffOps);
    const size_t groups = preview->subBuffOpsList.size();
    // A single group gets a heading without a number; three groups are counted 1, 2, 3 for the
    // player.
    for (size_t i = 0; i < groups; ++i)
        add(groups == 1 ? Localizer::LT("code.forgeviewcontextrare.1") : Localizer::LTFormat("code.forgeviewcontextrare.2", i + 1),
            preview->subBuffOpsList[i]);
    const int32_t hero = item->heroes.ValueAt(0);
    String forHero = hero != 0 ? Localizer::LTFormat("code.uiitemcraftbuffopgroupinfo.1", ActorDescTool::GetActorName(hero))
                               : Localizer::LT("code.uiitemcraftbuffopgroupinfo.2");
    // The exchange gives the heading to the first list and Empty to those after it, so that it
    // isn't repeated above each of them.
    for (const Options& options : preview->heroBonusBuffOpsList) add(std::exchange(forHero, Empty), options);
    if (!data->setBonusTypes.empty())
        add(ItemDescTool::BuildItemSetName(data->setBonusTypes[0]),
            ItemSchemaUtil::BuildSetBuffOps(item->type, item->rarity, data->setBonusTypes[0]));
    add(Localizer::LT("ui.forge.awakened"), preview->awkBuffOps);
    add(Localizer::LT("ui.forge.withpane"), preview->elStoneBuffOps);

    // Headings are in the list too, so the option has to be tested for null before it is read.
    Switch(switcherHasShares,
           std::ranges::any_of(lines, [](const auto& line) { return line->option && UIItemBuffOpInfo::IsShare(*line->option); }));
    if (!listOps) return;
    const auto about = std::make_shared<UIItemBuffOpInfoParam>();
    // A clone, because the set bonus written on the next line must not end up in the item that is
    // being shown.
    about->itemSchema = Clone(Source());
    about->itemSchema->setBonus = data->setBonusTypes.ValueAt(0);  // a sample has none yet, and each line says how many have to be worn
    about->minPoten = param.minPoten;
    about->maxPoten = param.maxPoten;
    // Set before Renew, so that the lines it refreshes can get their parameter. The lambda holds
    // `about` by shared pointer and keeps it alive after this method ends.
    listOps->postProcessor = [about](UIItemCraftOpListElem& line) { line.SetParamOnly(about); };
    listOps->SetSourceList(lines).Renew();
}

}  // namespace game
