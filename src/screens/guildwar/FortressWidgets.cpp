/*
 * Fills the small guild fortress widgets: a unit's card, the edit menu for a selected unit, and
 * the summary of one room. A source pairs a unit's context with its room and battle power, and the
 * widget redraws from that source in OnRefresh. The edit menu runs the card's refresh first and
 * then decides which of its buttons apply. The area widget has only a room number as its source
 * and looks up the populations itself.
 */
#include "screens/guildwar/FortressWidgets.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "battle/rules/fort/GuildFortress.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/HeroPower.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIGuildFortressUnitInfo, labelName, labelBattlePower, labelArea, labelSize, texPortrait, sprGradeBg, objStars, switcherByIsPlaced,
        switcherByIsHero, switcherByIsNull)
MAY_LACK(UIGuildFortressUnitInfo)
MEMBERS(UIGuildFortressUnitListElem)
MEMBERS(UIGuildFortressUnitList)
MEMBERS(UIGuildFortressUnitEditMenu, rotate, remove)
MEMBERS(UIGuildFortressAreaInfo, labelName, labelPopulations)

using Category = GuildFortressUnitCategoryType;

// BattlePower is worked out from the member Context, not from the parameter, which has been moved
// from by then. This relies on Context being declared before BattlePower in the struct.
UIGuildFortressUnitInfoSource::UIGuildFortressUnitInfoSource(Ptr<GuildFortressUnitContext> context)
    : Context(std::move(context)), BattlePower(Context ? PowerOf(*Context->actorSchema) : -1) {}
int32_t UIGuildFortressUnitInfoSource::PowerOf(const ActorSchema& body) { return HeroPower::Of(body, int32_t(EquipPresetIdx::Pvp)); }

void UIGuildFortressUnitInfo::OnRefresh() {
    const auto unit = Source();
    if (!unit) return;
    // This switch is set before the early return, so a card without a context still changes its
    // look. The labels below it are then left as they were.
    Switch(switcherByIsNull, !unit->Context);
    if (!unit->Context) return;
    const ActorSchema& body = *unit->Context->actorSchema;
    Switch(switcherByIsHero, unit->Context->category == Category::Hero);
    Switch(switcherByIsPlaced, unit->IsPlaced());
    if (unit->IsPlaced()) Write(labelArea, Localizer::LTFormat("code.uiguildfortressunitinfo.1", unit->AreaId));
    if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(body.race, body.costume));
    // Grades below 1 share the first background: grade 0 gives "card-1", grade 3 gives "card-3".
    if (sprGradeBg) sprGradeBg->SetSprite(Format("card-{0}", std::max(1, body.grade)));
    Write(labelBattlePower, Format("{0:N0}", unit->BattlePower));
    Write(labelName, ActorDescTool::GetActorName(body.race));
    Write(labelSize, Format("{0}×{1}", unit->Context->cellWidth, unit->Context->cellHeight));
    for (size_t i = 0; i < objStars.size(); ++i) Show(objStars[i], int32_t(i) < unit->Context->star);
}

void UIGuildFortressUnitEditMenu::OnRefresh() {
    UIGuildFortressUnitInfo::OnRefresh();
    const auto unit = Source();
    Show(remove, unit && unit->IsPlaced());
    Show(rotate, unit && unit->IsPlaced() && unit->Context->category == Category::Tower);
}

void UIGuildFortressAreaInfo::OnRefresh() {
    Write(labelName, Localizer::LTFormat("code.uiguildfortressunitinfo.1", Source()));
    const StageGrid* room = StageGridManager::FindByAreaId(Source());
    // The label's index is also the category's value, so the labels must be listed in the order of
    // the enum. Without a room they keep their old text.
    for (size_t i = 0; room && i < labelPopulations.size(); ++i)
        Write(labelPopulations[i], Format("{0}/{1}", GuildFortress::GetPopulation(Category(i), room->Center()),
                                          GuildFortress::Instance().GetMaxPopulation(Category(i))));
}

}  // namespace game
