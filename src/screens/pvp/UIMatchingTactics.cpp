/*
 * Lists the heroes and orders of both sides of a match, one squad at a time. Open stores both
 * sides and sets round and isReserve to their start; the two tabs change these, and every change
 * ends in Refresh, which draws both sides through ShowSide. While it is closed, Refresh and
 * ChangeOurs do nothing, and Close lets go of both sides.
 */
#include "screens/pvp/UIMatchingTactics.h"

#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/pvp/FlagPvpViewUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIMatchingTactics, listMyTacticsActor, listOppTacticsActor, labelMyTeam, labelOppTeam, labelMyBattlePower, labelOppBattlePower,
        tabTacticsSquad, tabTacticsMode)
METHODS(UIMatchingTactics, OnChangeTacticsSquad, OnChangeTacticsMode, ShowActorDetailPopup)

void UIMatchingTactics::Open(const FlagPvpBattle::Side& own, const FlagPvpBattle::Side& others, bool hasReserves) {
    ours = own;
    theirs = others;
    round = 0;
    isReserve = false;
    isOpen = true;
    UISoundTable::PlaySound(UISoundType::ClickSub_1);
    Object().SetActive(true);
    const auto head = [this](const Ref<UILabel>& label, const FlagPvpBattle::Side& side, const char* key) {
        // When everybody may be seen, both sides go by their teams' names, since neither need be
        // the player's.
        if (label) showsEverybody ? label->SetPlainText(side.team->name) : label->SetText(Localizer::LT(key));
    };
    head(labelMyTeam, ours, "ui.league.yours");
    head(labelOppTeam, theirs, "ui.league.theirs");
    const bool hasRounds = ours.squads.size() > 1;
    if (tabTacticsSquad) tabTacticsSquad->Object().SetActive(hasRounds);
    if (tabTacticsMode) tabTacticsMode->Object().SetActive(hasReserves);
    if (tabTacticsSquad && hasRounds) tabTacticsSquad->Init(0);
    if (tabTacticsMode && hasReserves) tabTacticsMode->Init("Main");
    // Needed even when both tabs are hidden, as neither of them is set then.
    Refresh();
}
void UIMatchingTactics::Close() {
    // The exchange keeps a second Close silent; hiding and emptying do no harm when repeated.
    if (std::exchange(isOpen, false)) UISoundTable::PlaySound(UISoundType::ClickSub_1);
    Object().SetActive(false);
    ours = FlagPvpBattle::Side();
    theirs = FlagPvpBattle::Side();
}

void UIMatchingTactics::ChangeOurs(const List<Ptr<SquadSchema>>& squads) {
    if (!isOpen) return;
    ours.squads = squads;
    Refresh();
}

void UIMatchingTactics::OnChangeTacticsSquad(int32_t value) {
    round = value;
    Refresh();
}
void UIMatchingTactics::OnChangeTacticsMode(const String& mode) {
    // Any word other than Main counts as the reserves.
    isReserve = mode != "Main";
    Refresh();
}

void UIMatchingTactics::Refresh() {
    if (!isOpen) return;
    ShowSide(listMyTacticsActor, labelMyBattlePower, ours);
    ShowSide(listOppTacticsActor, labelOppBattlePower, theirs);
}

void UIMatchingTactics::ShowSide(const Ref<UIActorList>& list, const Ref<UILabel>& power, const FlagPvpBattle::Side& side) const {
    const Ptr<SquadSchema> squad = side.squads.ValueAt(round);
    if (!list || !squad || !side.team) return;
    List<Ptr<ActorSchema>> heroes = Empty;
    const auto add = [&](const String& id) {
        // Empty slots and ids that the team doesn't know are left out, so the list may be shorter
        // than the squad has slots.
        if (const Ptr<ActorSchema> hero = id == NilId ? nullptr : side.team->FindActor(id)) heroes.push_back(hero);
    };
    if (isReserve)
        for (const String& id : squad->breakIntoSlots) add(id);
    else
        for (const auto& slot : squad->slots) add(slot->actorId);
    // One's own heroes keep the order of their slots. Any other team's are put in order of battle
    // power, so the list doesn't tell who stands where.
    if (side.team->_id != Team()._id) heroes = FlagPvpViewUtil::SortActorSchemasByBattlePower(heroes);

    const auto about = std::make_shared<UIActorInfoParam>();
    about->teamSchema = side.team;
    about->targetPresetIdx = int32_t(EquipPresetIdx::Pvp);
    // The league is read from the number of squads: more than one means Grand.
    const FlagPvpData* league = FlagPvpDeals::DataOf(int32_t(side.squads.size() > 1 ? FlagPvpType::Grand : FlagPvpType::Normal));
    const int32_t reserves = league ? league->breakIntoAiTargetTactics : 0;
    // Everything is captured by copy, so the list may call this after ShowSide has returned.
    list->postProcessor = [squad, about, reserves](UIActorListElem& element) {
        element.SetParamOnly(about);
        // A hero without a slot in the squad gets the league's target orders for reserves, or 0
        // without league data, and an aggression of 0.
        const Ptr<SquadSlotSchema> slot = squad->FindSquadSlotByActorId(element.Source()->_id);
        element.squadIdx = squad->idx;
        element.AIAggressionTactics = slot ? slot->aiAggressionTactics : 0;
        element.AITargetTactics = slot ? slot->aiTargetTactics : reserves;
    };
    list->SetSourceList(heroes).Renew();
    const TeamSchema& team = *side.team;
    // With several squads the figure is the whole squad's and stays the same on both mode tabs.
    // With a single one it follows the tab: main heroes or reserves.
    Write(power, Format("{0:N0}", side.squads.size() > 1 ? team.CalcSquadBattlePower(squad->idx)  // as the Great Stage counts everywhere
                                  : isReserve            ? team.CalcSquadBattlePowerOnlyBreakIntoActors(squad->idx)
                                                         : team.CalcSquadBattlePowerOnlyMainActors(squad->idx)));
}

void UIMatchingTactics::ShowActorDetailPopup(UIActorListElem& element) {
    if (!element.Source()) return;
    // The team's id has to be compared too, because the side called ours may belong to somebody
    // else.
    const bool isOurs = ours.team && ours.team->_id == Team()._id && ours.team->FindActor(element.Source()->_id);
    if (isOurs || showsEverybody) element.ShowDetailPopup();
    else UIAlert::Refuse("code.flagpvpmatchingviewcontextnormal.2");
}

}  // namespace game
