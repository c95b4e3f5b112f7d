/*
 * Lists the supplies of a boss season with the score that unlocks each, how many are open and how
 * long the round still lasts. Init works all this out from the season's data and the player's
 * score, and runs again when the round's time is up. The rows hold a supply and whether it is
 * unlocked; their texts are made when the layout asks for them.
 */
#include "screens/boss/UIWorldBossSupplyListPopup.h"

#include "account/hero/AbilityUtility.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "core/TimeUtil.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/UINetPicture.h"

namespace game {

MEMBERS(UIWorldBossSupplyListElem, labelFormatters, switchers)
MEMBERS(UIWorldBossSupplyList)
MEMBERS(UIWorldBossSupplyListPopup, texBoss, labelScore, labelSupplyProgress, labelRemainedRoundTime, supplyList)

/// What it gives to whoever opens it.
static String DescOf(const ArenaSupplyData& supply) {
    constexpr int32_t Nothing = -1, Everybody = 1;
    if (supply.buffType == Nothing) return Localizer::LT("code.uiworldbosssupplylistelem.1");
    // A value of 15 reads "15" or "15%", depending on the kind of ability.
    const String amount =
        AbilityUtility::IsNonPercentAbility(supply.buffType) ? Format("{0}", supply.buffVal) : Format("{0}%", supply.buffVal);
    return Localizer::LTFormat(supply.buffTargetType == Everybody ? "code.uiworldbosssupplylistelem.2" : "code.uiworldbosssupplylistelem.3",
                               SkillDescTool::BuildAbilityName(ActorAbilityType(supply.buffType)), amount);
}

void UIWorldBossSupplyListElem::OnRefresh() {
    const Value row = Source();
    if (!row) return;
    const ArenaSupplyData& supply = *row->supply;
    const auto holds = [&](LabelFormatterConditionType condition) {
        // Always holds for each row; whatever else the layout asks is answered by whether the
        // supply is unlocked.
        return condition == LabelFormatterConditionType::Always || row->isUnlocked;
    };
    const auto valueOf = [&](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::Step:
                // Steps count from 0 in the data and from 1 on the screen.
                return supply.step + 1;
            case LabelFormatterValueType::Name:
                // Only a supply that spawns somebody has a name to show; for others the text is
                // empty.
                return supply.supplyType == int32_t(WorldBossSupplyType::Spawn) ? ActorDescTool::GetActorName(supply.raceType) : String();
            case LabelFormatterValueType::UnlockScore:
                return FormatValue(supply.unlockScore).Text("N0");
            case LabelFormatterValueType::Desc:
                return DescOf(supply);
            case LabelFormatterValueType::None:
                break;
        }
        // Reached for None, and for a value that has no case above.
        return String();
    };
    AnswerLayout(valueOf, holds);
}

void UIWorldBossSupplyListPopup::Show(const Ptr<WorldBossSchema>& worldBoss) {
    if (auto* popup = UIPopupBase::Show<UIWorldBossSupplyListPopup>("ui/popup/WorldBossSupplyListPopup")) popup->Init(worldBoss);
}

// Needs a worldBoss, which is read at once. If its season is unknown or has no difficulties, the
// popup is left unwritten and no timer is started.
void UIWorldBossSupplyListPopup::Init(const Ptr<WorldBossSchema>& worldBoss) {
    const WorldBossData* season = ArenaRows().FindWorldBossData(worldBoss->season);
    if (!season || season->difficulties.empty()) return;
    // The score is asked for this moment, so a later Init can get another one from the same
    // record.
    const int32_t score = worldBoss->GetScore(Now());
    Write(labelScore, Localizer::LTFormat("code.uiworldbosssupplylistpopup.2", score));
    UINetPicture::Show(texBoss, Format("poster/Tex_Raid_Enemy_{0}.jpg", ArenaDescTool::GetBossRaceType(*season->difficulties[0])));
    List<Ptr<UIWorldBossSupplyListElemSource>> rows = Empty;
    int32_t unlocked = 0;
    for (const auto& supply : season->supplies) {
        // Reaching the score is enough: 500 points open a supply that needs 500.
        rows.push_back(
            std::make_shared<UIWorldBossSupplyListElemSource>(UIWorldBossSupplyListElemSource{supply, score >= supply->unlockScore}));
        // The bool counts as 1 or 0, so two open supplies out of five give 2 and 5 in the progress
        // text.
        unlocked += rows.back()->isUnlocked;
    }
    if (supplyList) supplyList->SetSourceList(rows).Renew();
    Write(labelSupplyProgress, Localizer::LTFormat("code.uiworldbosssupplylistpopup.3", unlocked, int32_t(rows.size())));
    // Tied to this popup's object and to the plan of the round; the handler below keeps the
    // label's remaining time up to date.
    TimeEventSystem::Attach(Object())
        .SetPlanStartTime("reset", TimeEventPriority::VeryHigh, season->roundPlan)
        .SetOnUpdate([this](int64_t left) {
        Write(labelRemainedRoundTime, Localizer::LTFormat("code.uiworldbosssupplylistpopup.1", TimeFormatter::GetRemainTimeString(left)));
    }).SetOnTime([this, worldBoss](int64_t) {  // its trunks are locked again
        // Reads the score anew and rebuilds rows and progress for the new round. The handler's own
        // copy of worldBoss keeps the record alive until then.
        Init(worldBoss);
        return TimeEventOnTimeResult::StopRunning;
    });
}

}  // namespace game
