/*
 * Sorts the playable heroes into three lists for a popup: melee, ranged and melee assassins. Show
 * opens the popup and Init fills it once from the race rows, so which heroes a player owns has no
 * part in it.
 */
#include "screens/pvp/UIFlagPvpFirstTargetInfoPopup.h"

#include "data/BalanceManager.h"
#include "data/Enums.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "screens/parts/hero/UIActorInfo.h"

namespace game {

MEMBERS(UIFlagPvpFirstTargetInfoPopup, gridMelee, gridRange, gridMeleeAssassin)

void UIFlagPvpFirstTargetInfoPopup::Show() {
    if (auto* popup = UIPopupBase::Show<UIFlagPvpFirstTargetInfoPopup>("Ui/Popup/FlagPvp/FlagPvpFirstTargetInfoPopup")) popup->Init();
}

void UIFlagPvpFirstTargetInfoPopup::Init() {
    List<Ptr<ActorSchema>> melee = Empty, range = Empty, assassins = Empty;
    for (const auto& [type, race] : ActorRows().raceDataMap) {
        if (!race->IsHero() || race->HasTag(int32_t(RaceTag::Dummy)) || race->contentsFilter & int32_t(RaceContentsFilter::NoAvailable))
            continue;
        const bool isMelee = race->HasTag(int32_t(RaceTag::Melee));
        // A race with neither tag lands in no list; one with both counts as melee, since Melee is
        // asked first.
        if (!isMelee && !race->HasTag(int32_t(RaceTag::Range))) continue;
        const auto hero = std::make_shared<ActorSchema>();
        // The role is asked only of melee heroes, so an assassin who fights at range stays in the
        // ranged list.
        hero->race = type;
        (!isMelee ? range : race->roleType == int32_t(ActorRoleType::Assassin) ? assassins : melee).push_back(hero);
    }
    const auto show = [](const Ref<UIActorList>& list, const List<Ptr<ActorSchema>>& heroes) {
        if (list) list->SetSourceList(heroes).Renew();
    };
    show(gridMelee, melee);
    show(gridRange, range);
    show(gridMeleeAssassin, assassins);
}

}  // namespace game
