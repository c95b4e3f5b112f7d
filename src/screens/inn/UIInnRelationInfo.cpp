/*
 * Shows the guests of the inn, the conditions they set and the toast for a new acquaintance. A
 * guest is given by race alone: the table record supplies the target closeness and the conditions,
 * and the team's inn supplies the relation, if there is one. OnRefresh, ValueOf and Holds look
 * both up again at each call, so nothing is cached in the panel. The helpers below are shared by
 * the guest panel, the condition panel and the sorter, so they agree on what counts as satisfied.
 */
#include "screens/inn/UIInnRelationInfo.h"

#include <algorithm>
#include <tuple>

#include "account/hero/ActorDescTool.h"
#include "account/inn/InnDeals.h"
#include "account/inn/InnDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Toast.h"
#include "ui/resource/OwnLook.h"

namespace game {

MEMBERS(UIInnRelationInfo, infoActorForBefore, infoActorForAfter, textureRelationPortrait, labelRemainedTime, barRemainedTime, barCloseness,
        freeInteractionNotifier, relationNotifier, labelFormatters, switchers)
MAY_LACK(UIInnRelationInfo)
MEMBERS(UIInnRelationListElem)
MEMBERS(UIInnRelationList)
MEMBERS(UIInnRelationConditionInfo, labelFormatters, switchers)
MEMBERS(UIInnRelationConditionListElem)
MEMBERS(UIInnRelationConditionList)
MEMBERS(UIInnRelationAlert, texPortrait, labelActorName)

namespace {

const InnRelationData* GuestOf(int32_t race) { return InnRows().FindRelationData(race); }
// Null if the team has no inn or the inn has no relation with this race, so callers must test it.
Ptr<InnRelationSchema> RelationWith(int32_t race) { return Team().inn ? Team().inn->FindRelation(race) : nullptr; }
bool Holds(const InnRelationCondData& condition) { return InnDeals::IsSatisfied(condition, Team()); }
// With five conditions of which three are met, holding gives 3 for true and 2 for false. A null
// guest gives 0 both ways, so a caller that reads 0 missing as fulfilled has to check the guest as
// well.
int32_t CountOf(const InnRelationData* guest, bool holding) {
    return guest ? int32_t(std::ranges::count_if(guest->conds, [=](const auto& one) { return Holds(*one) == holding; })) : 0;
}

}  // namespace

// ---- a guest ----

void UIInnRelationInfo::OnRefresh() {
    if (!Source()) return;
    const int32_t race = Race();
    const InnRelationData* guest = race == -1 ? nullptr : GuestOf(race);
    if (race != -1) {
        // A record made only for showing, so that a guest who isn't in the team can be drawn too.
        // Both actor panels get the same object. Without a table record the grade is 1.
        const auto hero = std::make_shared<ActorSchema>();
        hero->race = race;
        hero->costume = OwnLook::CostumeOf(race);
        hero->grade = guest ? guest->grade : 1;
        for (const auto& info : {infoActorForBefore, infoActorForAfter})
            if (info) info->SetSource(hero);
        const Ptr<InnRelationSchema> known = RelationWith(race);
        // Closeness 30 of a target of 120 fills a quarter. The target is raised to at least 1, so
        // that a 0 in the table doesn't divide by zero. A guest without a relation gets an empty
        // bar.
        if (barCloseness) barCloseness->Set(known && guest ? float(known->closeness) / float(std::max(1, guest->targetCloseness)) : 0);
        if (textureRelationPortrait) textureRelationPortrait->SetPicture(OwnLook::Face(race));
    }
    // Both contexts are set for a free chair too, with race -1, so that a reused panel doesn't go
    // on watching its former guest.
    if (freeInteractionNotifier) {
        const auto context = std::make_shared<InnFreeInteractionContext>();
        context->raceTypes = {race};
        freeInteractionNotifier->SetContext(context);
    }
    if (relationNotifier) {
        const auto context = std::make_shared<InnRelationContext>();
        context->raceTypes = {race};
        relationNotifier->SetContext(context);
    }
    ProcessSwitchers(switchers, [this](auto condition) { return Holds(condition); });
    ProcessLabelFormatters(labelFormatters, [this](auto value) { return ValueOf(value); },
                           [this](auto condition) { return Holds(condition); });
}

bool UIInnRelationInfo::Holds(LabelFormatterConditionType condition) const {
    const InnRelationData* guest = Race() == -1 ? nullptr : GuestOf(Race());
    switch (condition) {
        case LabelFormatterConditionType::Always:
            return true;
        case LabelFormatterConditionType::IfIsEmpty:
            return Race() == -1;
        case LabelFormatterConditionType::IsBeforeRelation:
            // The race is tested too, or a free chair would pass for a guest one has yet to win.
            return Race() != -1 && !RelationWith(Race());
        case LabelFormatterConditionType::IsAfterRelation:
            return RelationWith(Race()) != nullptr;
        case LabelFormatterConditionType::IsAllConditionsSatisfied:
            // The guest is tested first because CountOf gives 0 for null, which would read as all
            // satisfied. For a free chair neither this nor its opposite holds, while a guest
            // without conditions counts as satisfied.
            return guest && CountOf(guest, false) == 0;
        case LabelFormatterConditionType::IsNotAllConditionsSatisfied:
            return guest && CountOf(guest, false) > 0;
        case LabelFormatterConditionType::KnowsEverybody:
            // A guest counts as known by a relation or by being a hero of the team already. This
            // looks at the whole table, not at the panel's own guest.
            return std::ranges::all_of(InnRows().relationDatas,
                                       [](const auto& one) { return RelationWith(one->race) || Team().FindActorByRaceType(one->race); });
    }
    return false;
}

FormatValue UIInnRelationInfo::ValueOf(LabelFormatterValueType value) const {
    const Ptr<InnRelationSchema> known = RelationWith(Race());
    const InnRelationData* guest = Race() == -1 ? nullptr : GuestOf(Race());
    switch (value) {
        case LabelFormatterValueType::None:
            break;
        case LabelFormatterValueType::Closeness:
            // Without a relation this falls through to the empty text, whereas the percentage
            // below gives 0.
            if (known) return known->closeness;
            break;
        case LabelFormatterValueType::ClosenessPer:
            return known && guest ? float(known->closeness) / float(std::max(1, guest->targetCloseness)) * 100 : 0.0f;
        case LabelFormatterValueType::MaxCloseness:
            return guest ? guest->targetCloseness : 0;
        case LabelFormatterValueType::SatisfiedConditionCount:
            return CountOf(guest, true);
        case LabelFormatterValueType::MaxConditionCount:
            return guest ? int32_t(guest->conds.size()) : 0;
        case LabelFormatterValueType::Dialogue:
            return Localizer::LT(InnDialogueTable::Instance().GetHeroKey(Race(), InnDialogueTable::HeroDialogueType::Normal));
    }
    return String(Empty);
}

void UIInnRelationInfo::SetRemainedTimeLabel(const String& timeMsg) {
    Write(labelRemainedTime, Localizer::LTFormat("code.uiinnrelationinfo.1", timeMsg));
}
void UIInnRelationInfo::SetRemainedTimeProgressBar(int64_t totalTime, int64_t remainedTime) {
    // The share that is left, so the bar runs down: 30 of 120 gives 0.25. The division is done in
    // double and narrowed only afterwards, as large times would lose digits in float. A total of 0
    // or less empties the bar.
    if (barRemainedTime) barRemainedTime->Set(totalTime > 0 ? float(double(remainedTime) / double(totalTime)) : 0);
}

const UIInnRelationListSorter::Sorter& UIInnRelationListSorter::DefaultSorter() {
    // Tuples compare from the left and false comes before true, hence the negated isNew. A new
    // guest with nothing missing has (false, 0, race), one already seen (true, 0, race), one with
    // two conditions open (true, 2, race), and they come in that order. The race settles ties, so
    // the order doesn't depend on how the list arrived.
    static const Sorter sorter = [](List<Ptr<UIInnRelationInfoSource>>& guests) {
        using Key = std::tuple<bool, int32_t, int32_t>;
        // Keys are worked out once per guest before sorting, so the conditions and the save data
        // aren't read again at each comparison.
        std::vector<std::pair<Key, Ptr<UIInnRelationInfoSource>>> keyed;
        const TeamSaveData* seen = Session::Instance().TeamSaveData();
        for (const auto& guest : guests) {
            const int32_t missing = CountOf(GuestOf(guest->race), false);
            // Only a guest with nothing missing can be new. Without save data nobody is, and the
            // number of open conditions decides.
            const bool isNew = missing == 0 && seen && !seen->LoadInnRelationActorChecked(guest->race);
            keyed.push_back({{!isNew, missing, guest->race}, guest});
        }
        std::ranges::sort(keyed, {}, &decltype(keyed)::value_type::first);
        for (size_t i = 0; i < keyed.size(); ++i) guests[i] = keyed[i].second;
    };
    // Built at the first call and kept until the program ends, so the reference may be stored. It
    // captures nothing and reads the team's state each time it runs.
    return sorter;
}

// ---- what he waits for ----

void UIInnRelationConditionInfo::OnRefresh() {
    if (!Source()) return;
    const bool isCleared = game::Holds(*Source());
    // One comparison serves both conditions: if the condition isn't met, IsCleard gives true ==
    // false and fails, while IsNotCleard gives false == false and holds.
    const auto holds = [isCleared](LabelFormatterConditionType condition) {
        return condition == LabelFormatterConditionType::Always || (condition == LabelFormatterConditionType::IsCleard) == isCleared;
    };
    ProcessSwitchers(switchers, holds);
    ProcessLabelFormatters(labelFormatters, [this](LabelFormatterValueType value) -> FormatValue {
        return value == LabelFormatterValueType::Desc ? InnDescTool::BuildInnRelationCondDesc(*Source()) : String(Empty);
    }, holds);
}

// ---- the first hello ----

void UIInnRelationAlert::Show(int32_t race) {
    UISoundTable::PlaySound(UISoundType::InnRelationAlert);
    auto* toast = Toast::Show<UIInnRelationAlert>("Ui/Prefab/Alert/UIInnRelationAlert", 2);
    // Without a toast there is nothing to fill; the sound has been played by then.
    if (!toast) return;
    if (toast->texPortrait) toast->texPortrait->SetPicture(PortraitTable::Instance().GetTexture(race, 0));
    Write(toast->labelActorName, ActorDescTool::GetActorName(race));
}

}  // namespace game
