/*
 * Fills the rows of the Ring's lists: marks of a series, the league's ranking, the records of a
 * running battle and the heroes' results. A screen hands its rows to a list with SetSourceList and
 * Renew, and each element writes its own source into its labels in OnRefresh. Ranking rows hold a
 * list of marks themselves, filled in the same way. The order of battle records is defined here
 * too, but the caller must sort before handing them over.
 */
#include "screens/duel/DominionLists.h"

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIPromotionSeriesElem, state)
MEMBERS(UIPromotionSeriesList)
MEMBERS(UIDominionRankingListElem, labelRank, labelName, labelLeaguePoint, labelWinningStreak, promotionSeriesList, stateSelf)
MEMBERS(UIDominionRankingList)
MEMBERS(UIDominionBattleRecordListElem, labelName, labelKill, labelDeath, labelAssist, switcherByType)
MEMBERS(UIDominionBattleRecordList)
MEMBERS(UIDominionHeroResultListElem, texPortrait, labelHeroName, labelProficiency, labelKill, labelDeath, labelAssist, barProficiency)
MAY_LACK(UIDominionHeroResultListElem, labelHeroName, labelKill, labelDeath, labelAssist)
MEMBERS(UIDominionHeroResultList)

static void WriteNumber(const Ref<UILabel>& label, int32_t number) { Write(label, Format("{0}", number)); }

// The source is the mark itself, not a pointer to a record, so there is no check for an empty one:
// 0 and -1 are marks like others.
void UIPromotionSeriesElem::OnRefresh() { Switch(state, Source()); }

void UIDominionRankingListElem::OnRefresh() {
    if (!Source()) return;
    WriteNumber(labelRank, Source()->rank);
    if (labelName) labelName->SetPlainText(Source()->teamName);
    WriteNumber(labelLeaguePoint, int32_t(Source()->point));
    const int32_t streak = Source()->winningStreak;
    // The sign picks the text and the text gets the bare number: 3 uses the one ending in .4 with
    // 3, -2 the one ending in .5 with 2, and 0 has a text without a number.
    Write(labelWinningStreak, streak == 0
                                  ? Localizer::LT("code.dominionview.6")
                                  : Localizer::LTFormat(streak > 0 ? "code.dominionview.4" : "code.dominionview.5", std::abs(streak)));
    if (promotionSeriesList) promotionSeriesList->SetSourceList(Source()->promotionSeries).Renew();
    Switch(stateSelf, Source()->teamId == Team()._id);
}

// Tuples compare from left to right, and false comes before true, so one's own row leads even with
// no kills. Kills and assists are negated to put more first, deaths are not: 5 kills, 2 assists, 3
// deaths stands before 5, 2, 4. Teammates and enemies are not kept apart. Equal rows give false
// both ways, as a sort requires.
bool UIDominionBattleRecordListSource::IsBefore(const UIDominionBattleRecordListSource& a, const UIDominionBattleRecordListSource& b) {
    const bool isOther = a.type != Type::Mine, isOtherB = b.type != Type::Mine;
    return std::tuple(isOther, -a.kill, -a.assist, a.death) < std::tuple(isOtherB, -b.kill, -b.assist, b.death);
}
void UIDominionBattleRecordListElem::OnRefresh() {
    if (!Source()) return;
    if (labelName) labelName->SetPlainText(Source()->name);
    WriteNumber(labelKill, Source()->kill);
    WriteNumber(labelDeath, Source()->death);
    WriteNumber(labelAssist, Source()->assist);
    if (switcherByType) switcherByType->Switch(int32_t(Source()->type));
}

void UIDominionHeroResultListElem::OnRefresh() {
    if (!Source()) return;
    const UIDominionHeroResultListSource& hero = *Source();
    const auto& rules = ArenaRows().dominionCommonData;
    if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(hero.raceType, hero.costume));
    Write(labelHeroName, ActorDescTool::GetActorName(hero.raceType));
    WriteNumber(labelProficiency, hero.proficiency);
    // Both sides become float first, as whole numbers would give 0 below the maximum: 30 of 120
    // fills a quarter. Without rules, or with a maximum of 0, the bar stays empty instead of
    // dividing by zero.
    if (barProficiency)
        barProficiency->Set(rules && rules->maxProficiency > 0 ? float(hero.proficiency) / float(rules->maxProficiency) : 0);
    WriteNumber(labelKill, hero.kill);
    WriteNumber(labelDeath, hero.death);
    WriteNumber(labelAssist, hero.assist);
}

}  // namespace game
