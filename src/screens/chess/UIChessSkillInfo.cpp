/*
 * Fills the texts and icon of a skill from its number and builds the list of skills that a race
 * has. The two free functions word a skill's rest and reach, and OnRefresh uses them to answer the
 * layout. ShowSkillsOf hands the numbers to the list and restores the selection.
 */
#include "screens/chess/UIChessSkillInfo.h"

#include "data/BalanceManager.h"
#include "data/ChessSkillDataExtensions.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"
#include "text/Words.h"

namespace game {

MEMBERS(UIChessSkillInfo, texIcon, labelFormatters, switchers)
MAY_LACK(UIChessSkillInfo, texIcon)
MEMBERS(UIChessSkillListElem)
MEMBERS(UIChessSkillList)

String ChessRestOf(const char* key, int32_t skillType) {
    // The rest is read from the action that selects a target. Without such an action, or with a
    // cooltime of 0, the text is empty.
    const ChessSkillActionData* action = ChessRows().FindChessSkillActionData(skillType, ChessSkillTrigger::SelectTarget);
    return action && action->cooltime > 0 ? Format(Localizer::LT(key).View(), action->cooltime) : String(Empty);
}
String ChessReachOf(const ChessSkillData& skill) {
    if (ChessSkillDataExtensions::IsPassive(skill)) return Localizer::LT("code.uichessskillinfo.3");
    return Localizer::LTFormat("code.uichessskillinfo.2", ChessDescTool::GetSkillTarget(skill.target));
}

void UIChessSkillInfo::OnRefresh() {
    const int32_t type = Source();
    if (type == 0) return;
    if (texIcon) texIcon->SetPicture(ChessSkillIconTable::Instance().GetTexture(type));
    const ChessSkillData* skill = ChessRows().FindChessSkillData(type);
    const auto* param = GetParamAs<UIChessSkillInfoParam>();
    // The layout asks for each value by kind. For a number without data the texts are empty and
    // the conditions false.
    AnswerLayout([&](LabelFormatterValueType value) -> FormatValue {
        using enum LabelFormatterValueType;
        if (!skill) return String(Empty);
        if (value == Name) return ChessDescTool::GetSkillName(type);
        // Without a param no strength is passed, and the description has no particular piece to
        // reckon with.
        if (value == Desc) return ChessDescTool::GetSkillDesc(type, param ? &param->strength : nullptr);
        if (value == Reach) return ChessReachOf(*skill);
        return value == Cooltime ? ChessRestOf("code.uichessskillinfo.1", type) : String(Empty);
    }, [skill](LabelFormatterConditionType) { return skill != nullptr; });
}

void UIChessSkillList::ShowSkillsOf(const ChessRaceData& race) {
    List<int32_t> skills = Empty;
    // A slot of 0 or less holds no skill and is left out.
    for (const int32_t skill : {race.skill1, race.skill2, race.skill3, race.skill4, race.leaderSkill})
        if (skill > 0) skills.push_back(skill);
    postProcessor = [leader = race.leaderSkill](UIChessSkillListElem& elem) {
        elem.SetTagActive("leaderSkill", elem.Source() == leader);
        elem.RefreshTags();
    };
    // Read before the new list is set, since that may change the selection.
    const int32_t before = Source();  // a piece that has grown is still read about
    SetSourceList(skills).Renew();
    // With skills 11, 12 and 15 and 12 chosen before, index 1 is selected; had it been 14, index
    // 0.
    SelectIndex(skills.Contains(before) ? int(std::ranges::find(skills, before) - skills.begin()) : 0);
}

}  // namespace game
