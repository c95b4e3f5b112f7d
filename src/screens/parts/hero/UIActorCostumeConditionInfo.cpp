/*
 * Lists what a costume asks for and whether the player's team meets it. ListFor() looks the
 * costume up in its race's data and makes one source for each condition; the list then draws a row
 * for each, which words the condition and switches its sign. A source without a condition stands
 * for a costume that needs none.
 */
#include "screens/parts/hero/UIActorCostumeConditionInfo.h"

#include "account/hero/CostumeManager.h"
#include "account/progress/AchievementDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIActorCostumeConditionListElem, labelDesc, switcherIsSatisfied)
MEMBERS(UIActorCostumeConditionList)

String UIActorCostumeConditionListElem::Words(const RaceData_CostumeCondData& cond) {
    // A type that isn't handled here falls through to the empty text at the end.
    switch (CostumeCondType(cond.condType)) {
        case CostumeCondType::AwkLevel:
            return Localizer::LTFormat("code.uiactorcostumeconditioninfo.1", cond.awkLevel);
        case CostumeCondType::Grade:
            return Localizer::LTFormat("code.uiactorcostumeconditioninfo.2", cond.grade);
        case CostumeCondType::Quest:
            return QuestWords::CompleteCondition(cond.questName);
        case CostumeCondType::Achievement:
            return AchievementDescTool::BuildDesc(cond.aid);
    }
    return Empty;
}

void UIActorCostumeConditionListElem::OnRefresh() {
    if (!Source()) return;
    const RaceData_CostumeCondData* cond = Source()->condData;
    // No condition counts as met, and the test for null comes first because IsSatisfied takes a
    // reference.
    if (switcherIsSatisfied) switcherIsSatisfied->Switch(!cond || CostumeManager::IsSatisfied(*cond, Source()->raceType, Team()));
    Write(labelDesc, cond ? Words(*cond) : Localizer::LT("code.uiactorcostumeconditioninfo.3"));
}

void UIActorCostumeConditionList::ListFor(int32_t raceType, int32_t costumeType) {
    List<Ptr<UIActorCostumeConditionInfoSource>> conditions = Empty;
    // The race travels with each condition, since the row needs it to ask whether the condition is
    // met.
    const auto add = [&](const RaceData_CostumeCondData* cond) {
        conditions.push_back(std::make_shared<UIActorCostumeConditionInfoSource>(UIActorCostumeConditionInfoSource{cond, raceType}));
    };
    const RaceData* race = RowOf::Race(raceType);
    // The default costume gets a single row without a condition. An unknown race or costume adds
    // nothing, but the empty list is still set below, so the rows of the costume shown before
    // don't stay.
    if (costumeType == int32_t(CostumeType::Default)) add(nullptr);
    else if (const RaceData_CostumeData* data = race ? race->FindCostumeData(costumeType) : nullptr)
        for (const auto& cond : data->condDatas) add(cond.get());
    SetSourceList(conditions).Renew();
}

}  // namespace game
