/*
 * Works out what the heading of a room shows: the boss's name and pictures, the powers, the
 * difficulty and the limits on who may come. The source reads the game's record and finds the rule
 * and the boss once, when it is made. OnRefresh draws the boss and then calls Answer, which gives
 * the layout its texts and conditions. Answer also runs alone when only the people have changed,
 * so the boss isn't drawn again.
 */
#include "screens/room/UIArenaGameInfo.h"

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "arena/net/ArenaExtensions.h"
#include "data/BalanceManager.h"
#include "data/WorldBossRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIArenaGameInfo, modelViewerBoss, texBoss, labelBossName, labelFormatters, switchers)

UIArenaGameInfoSource::UIArenaGameInfoSource(const Ptr<Arena_GameInfo>& gameInfo)
    : _gameInfo(gameInfo), _rule(ArenaRows().GetRule(gameInfo->type, gameInfo->randBoss, gameInfo->randSeed)) {
    if (_rule) _bossType = _rule->GetBossRaceType();
}
// Without a rule both answers are false, so ConstraintText then names the ban on same heroes and
// roles.
bool UIArenaGameInfoSource::AllowSameHero() const { return _rule && _rule->allowSameHero; }
bool UIArenaGameInfoSource::AllowSameRole() const { return _rule && _rule->allowSameRole; }
int32_t UIArenaGameInfoSource::TotalBattlePower() const {
    return ArenaExtensions::CalcTotalBattlePower(_gameInfo.get(), int32_t(TeamFlagType::Red));
}
int32_t UIArenaGameInfoSource::SuggestedBattlePower() const {
    return ArenaRows().CalcSuggestedBattlePower(_gameInfo->type, _gameInfo->randSeed, false);
}
const SquadConstraint* UIArenaGameInfoSource::SquadConstraint() const {
    // Other categories get null without a search, and so does a boss without data. The constraint
    // stays owned by the boss's data.
    const WorldBossData* boss = Category() == GameCategoryType::WorldBoss ? ArenaRows().FindWorldBossData(SubType()) : nullptr;
    return boss ? boss->squadConstraint.get() : nullptr;
}

void UIArenaGameInfo::OnRefresh() {
    const UIArenaGameInfoSource* room = Source().get();
    if (!room) return;
    const int32_t boss = room->BossRaceType();
    const String name = ActorDescTool::GetActorName(boss);
    // A world boss has his sub-name before his name, a raid boss has the difficulty in the text,
    // and others have the bare name.
    Write(labelBossName, room->Category() == GameCategoryType::WorldBoss ? Format("{0} {1}", ActorDescTool::GetActorSubName(boss), name)
                         : room->Category() == GameCategoryType::Raid
                             ? Localizer::LTFormat("code.uiarenagameinfo.1", room->Difficulty(), name)
                             : name);
    if (texBoss) texBoss->SetPicture(PortraitTable::Instance().GetTexture(boss));
    if (modelViewerBoss) modelViewerBoss->SetActorRaceType(boss, 0).Refresh();
    Answer();
}

void UIArenaGameInfo::Answer() {
    const UIArenaGameInfoSource* room = Source().get();
    if (!room) return;
    // Both are taken once, so that the numbers shown and the condition below agree.
    const int32_t power = room->TotalBattlePower(), advised = room->SuggestedBattlePower();
    const auto valueOf = [&](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::None:
                break;
            case LabelFormatterValueType::BattlePower:
                return Format("{0:N0}", power);
            case LabelFormatterValueType::SuggestedBattlePower:
                return Format("{0:N0}", advised);
            case LabelFormatterValueType::Difficulty:
                return DifficultyText();
            case LabelFormatterValueType::Constraint:
                return ConstraintText();
            case LabelFormatterValueType::HashTag:
                // Outside raids there are no hash tags; the break leads to the empty text below,
                // as it does for None.
                if (room->Category() != GameCategoryType::Raid) break;
                return ArenaDescTool::GetRaidHashTags(room->SubType(), room->Difficulty(), room->BossRaceType(), room->RandSeed());
        }
        return String();
    };
    AnswerLayout(valueOf, [&](LabelFormatterConditionType condition) {
        // Equal power is enough: 12,000 against 12,000 advised meets the condition, 11,999
        // doesn't.
        return condition == LabelFormatterConditionType::Always || power >= advised;
    });
}

String UIArenaGameInfo::DifficultyText() const {
    const UIArenaGameInfoSource& room = *Source();
    if (room.Category() == GameCategoryType::WorldBoss) return ArenaDescTool::GetWorldBossDifficultyName(room.SubType(), room.Difficulty());
    // Raids show their difficulty as it is stored, other games count from one: a stored 3 reads
    // "3" in a raid and "4" elsewhere, and a stored 0 reads "1".
    return Format("{0}", room.Difficulty() + (room.Category() == GameCategoryType::Raid ? 0 : 1));
}

String UIArenaGameInfo::ConstraintText() const {
    const UIArenaGameInfoSource& room = *Source();
    String text = Empty;
    // Key 3 forbids the same hero only, key 2 hero and role, key 4 the role only. Where both are
    // allowed the text stays empty, and without a squad constraint key 5 is shown at the end.
    if (!room.AllowSameHero()) text = Localizer::LT(room.AllowSameRole() ? "code.uiraidinfo.3" : "code.uiraidinfo.2");
    else if (!room.AllowSameRole()) text = Localizer::LT("code.uiraidinfo.4");
    List<String> wanted = Empty, banned = Empty;
    ArenaDescTool::GetSquardConstraint(room.SquadConstraint(), wanted, banned);
    if (!wanted.empty() || !banned.empty()) text = Format("{0}/{1}", text, ArenaDescTool::BuildSquadConstraintDesc(wanted, banned));
    return text.empty() ? Localizer::LT("code.uiraidinfo.5") : text;
}

}  // namespace game
