/*
 * Lists the ways to earn points under a live game's rule. Create turns the rule into pairs of text
 * and score: first clearing, then time left, then the bonuses in the rule's order.
 * UIArenaScoreInfo hands these to its list, whose elements write one pair each, and hides itself
 * when there are none.
 */
#include "screens/raid/UIArenaScoreInfo.h"

#include "account/hero/ActorDescTool.h"
#include "data/ArenaGameRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIArenaScoreDescElem, labelDesc, labelScore)
MEMBERS(UIArenaScoreDescList)
MEMBERS(UIArenaScoreInfo, labelDesc, list)

static String DescribeBonus(const ArenaRule& rule, const ArenaBonusScoreData& bonus) {
    using enum Arena_BonusScoreConditionType;
    // The condition type decides which field holds the value: the number for a role or race, the
    // string for a kill.
    switch (Arena_BonusScoreConditionType(bonus.conditionType)) {
        case UseRole:
            return Localizer::LTFormat("code.uiarenascoredescelem.3", ActorDescTool::BuildRoleName(bonus.conditionValueInt));
        case UseRace:
            return Localizer::LTFormat("code.uiarenascoredescelem.3", ActorDescTool::GetActorName(bonus.conditionValueInt));
        case Kill: {
            const SpawnPointData* point = rule.GetSpawnPointByName(bonus.conditionValueStr);
            // A spawn point that is unknown or has no units leaves the condition's own string as
            // the text. Otherwise its first unit gives the name for the whole point.
            if (!point || point->spawnUnits.empty()) return bonus.conditionValueStr;
            return Localizer::LTFormat("code.uiarenascoredescelem.2", ActorDescTool::GetActorName(point->spawnUnits.front()->raceType));
        }
        // Other conditions have no text, but Create still adds their row with the score.
        default:
            return Empty;
    }
}

List<Ptr<UIArenaScoreDescSource>> UIArenaScoreDescSource::Create(const ArenaRule& rule) {
    List<Ptr<UIArenaScoreDescSource>> ways = Empty;
    const auto add = [&ways](const String& desc, float score) {
        ways.push_back(std::make_shared<UIArenaScoreDescSource>(UIArenaScoreDescSource{desc, score}));
    };
    // Clearing and time left are listed only above zero, while bonuses are added whatever their
    // score.
    if (rule.clearScore > 0) add(Localizer::LT("code.uiarenascoredescelem.5"), float(rule.clearScore));
    if (rule.remainTimeBonusScoreFactor > 0) add(Localizer::LT("code.uiarenascoredescelem.1"), rule.remainTimeBonusScoreFactor);
    for (const auto& bonus : rule.bonusScores) add(DescribeBonus(rule, *bonus), float(bonus->score));
    return ways;
}

void UIArenaScoreDescElem::OnRefresh() {
    if (!Source()) return;
    Write(labelDesc, Source()->desc);
    Write(labelScore, Format("+{0:N0}", Source()->score));
}

void UIArenaScoreInfo::OnRefresh() {
    const List<Ptr<UIArenaScoreDescSource>> ways =
        Source() ? UIArenaScoreDescSource::Create(*Source()) : List<Ptr<UIArenaScoreDescSource>>();
    Write(labelDesc, Localizer::LT("code.uiarenascoreinfo.1"));
    // Switched both ways, so a later rule with scores brings the panel back. A missing source
    // counts as a rule without any. The list isn't renewed while hidden.
    Object().SetActive(!ways.empty());
    if (list && !ways.empty()) list->SetSourceList(ways).Renew();
}

}  // namespace game
