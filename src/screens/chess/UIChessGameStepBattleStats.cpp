/*
 * Shows numbers for the pieces of both sides, one page at a time. Toggle opens the panel and fills
 * the team heads; MovePage sets the page and its titles; Renew turns the player's stats into rows
 * for two lists, and each row draws its own bar and text. The page is kept while the panel is
 * hidden. Renew needs the panel active, so Toggle activates it before it moves to a page.
 */
#include "screens/chess/UIChessGameStepBattleStats.h"

#include <algorithm>

#include "data/tables/ColorTable.h"
#include "engine/ui/UILabel.h"
#include "screens/chess/ChessBattleView.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIChessGameStepBattleActorStat, infoGameActor, barMain, labelMain, labelValues)
MEMBERS(UIChessGameStepBattleActorStatList)
MEMBERS(UIChessGameStepBattleStats, root, labelTitle, labelBars, pageOns, teamHeads, listMyStats, listEnemyStats)
METHODS(UIChessGameStepBattleStats, Toggle, Hide, MoveToPrevPage, MoveToNextPage)

using Page = ChessStatRow::Page;

/// "Defence 310   Effects 7": what is nothing isn't said.
String UIChessGameStepBattleActorStat::Values() const {
    std::string text;
    const auto add = [&text](const String& name, const String& value) {
        if (!text.empty()) text += "    ";
        std::string whole = "[a9b0d8]" + name + "[-] " + value;
        // The character put in contains no plain space, so the search ends. The four spaces
        // between entries were added to text before and remain the places where a line may break.
        for (size_t at; (at = whole.find(' ')) != std::string::npos;) whole.replace(at, 1, "\u00A0");  // no line ends within one
        text += whole;
    };
    const auto count = [&](const char* key, int32_t value) {
        if (value != 0) add(Localizer::LT(key), Format("{0:N0}", value));
    };
    const ChessActorStat& stat = Source()->stat;
    const auto abilities = [&](std::initializer_list<ChessAbilityType> types) {
        for (const ChessAbilityType type : types) {  // the other side keeps its own to itself
            const int32_t value = stat.finalAbilitySet.Get(type);
            // The second number is what the duel has added: a final 130 over a base of 100 passes
            // 130 and 30.
            add(ChessDescTool::GetAbilityName(type),
                Source()->isOwn ? ChessDescTool::GetAbilityValue(value, value - stat.baseAbilitySet.Get(type)) : String("-"));
        }
    };
    switch (Source()->page) {
        case Page::Stat:
            count("ChessActorStat_Def", stat.def);
            count("ChessActorStat_Heal", stat.heal);
            count("ChessActorStat_EftCnt", stat.eftCnt);
            count("ChessActorStat_CriCnt", stat.criCnt);
            break;
        case Page::Ability:
            abilities({ChessAbilityType::Attack, ChessAbilityType::Defense, ChessAbilityType::AttackSpeed, ChessAbilityType::EffectHit,
                       ChessAbilityType::EffectRes});
            break;
        case Page::Critical:
            abilities({ChessAbilityType::CriticalHit, ChessAbilityType::CriticalRes, ChessAbilityType::CriticalDmg});
            break;
        case Page::Effect:
            for (const auto& effect : stat.effects) {
                // Effects with a negative time aren't listed.
                if (effect.keepTime < 0) continue;
                // What mends a piece each turn knows a share of its life; said is how much that is.
                const float share = effect.type == ChessEffect::Recovery ? float(stat.finalAbilitySet.hp) / 100 : 1;
                // With 500 hp and a v1 of 8, Recovery tells 500 / 100 * 8 = 40; other types pass
                // v1 as it is.
                const String value = ChessDescTool::GetEffectValue(effect.type, effect.v1 * share);
                const auto lasts = Format("({0})", ChessDescTool::GetEffectTurn(effect.type, effect.keepTime));
                // A dash means that the effect has no amount to tell, so only its duration follows
                // the name.
                add(ChessDescTool::GetEffectName(effect.type), value == "-" ? lasts : Format("{0} {1}", value, lasts));
            }
            if (text.empty()) text = Localizer::LT("code.uichessgamestepbattleactorstat.1");
            break;
        case Page::Max:
            break;
    }
    return text;
}

void UIChessGameStepBattleActorStat::OnRefresh() {
    if (!Source()) return;
    const ChessActorStat& stat = Source()->stat;
    if (infoGameActor)
        infoGameActor->SetSource(std::make_shared<ChessGameActor>(ChessGameActor{stat.externalId, stat.race, stat.level, stat.attr}),
                                 std::make_shared<UIChessGameActorInfoParam>(stat.isLeader));
    const bool isLife = Source()->page != Page::Stat;
    // On the Stat page the bar compares atk with the highest of both sides, so 300 beside a best
    // of 1200 fills a quarter. On the other pages it is the life left of the final hp.
    const int32_t value = isLife ? stat.hp : stat.atk, whole = isLife ? stat.finalAbilitySet.hp : Source()->most;
    if (barMain) {
        barMain->SetFillAmount(whole > 0 ? Clamp01(float(value) / float(whole)) : 0);
        barMain->SetColor(ColorTable::GetColor(Source()->isOwn ? ColorType::CombatGauge_PlayerHp : ColorType::CombatGauge_EnemyHp));
    }
    // A value below 0 is written as 0; the bar is clamped in the same way.
    Write(labelMain, Format("{0:N0}", std::max(value, 0)));
    Write(labelValues, Values());
}

void UIChessGameStepBattleStats::Toggle() {
    // Hide does half of the toggle: if the panel was shown it closes it and returns true, and
    // nothing is left to do.
    if (!root || Hide()) return;
    root->SetActive(true);
    // Heads are filled on opening only, since Renew touches just the lists. Place 0 is one's own
    // side and 1 the other; the first piece of a team counts as its leader.
    for (const ChessGameTeam& team : _view->GameSystem().GameTeams())
        if (const Ptr<ChessTeamHead>* head = teamHeads.At(_view->IsOwn(team.clientId) ? 0 : 1)) {
            (*head)->Show(team);
            (*head)->ShowLeaderSkill(team.gameActors.empty() ? 0 : team.gameActors[0].race);
        }
    // A step of 0 keeps the page last seen, but writes its titles and renews the lists.
    MovePage(0);
}
bool UIChessGameStepBattleStats::Hide() {
    const bool wasShown = root && root->ActiveSelf();
    // Hides in any case, so calling it twice does no harm; the state was read before to tell
    // whether anything changed.
    Show(root, false);
    return wasShown;
}

void UIChessGameStepBattleStats::MovePage(int32_t by) {
    constexpr int32_t Count = int32_t(Page::Max);
    // Indexed by the page, so the order must follow that of the enum, with one title for each page
    // before Max.
    constexpr const char* Titles[] = {"code.uichessgamestepbattlestats.5", "ChessActorStat_CriCnt", "code.uichessgamestepbattlestats.6",
                                      "code.uichessgamestepbattlestats.7"};
    // Count is added because the remainder of a negative number is negative in C++: with 4 pages,
    // one back from 0 gives (0 - 1 + 4) % 4 = 3. This holds for steps down to -Count.
    _page = Page((int32_t(_page) + by + Count) % Count);
    Write(labelTitle, Localizer::LT(Titles[int32_t(_page)]));
    Write(labelBars, Localizer::LT(_page == Page::Stat ? "ui.chess.dealt" : "ChessAbilityType_Hp"));
    for (size_t i = 0; i < pageOns.size(); ++i) Show(pageOns[i], int32_t(i) == int32_t(_page));
    Renew();
}

void UIChessGameStepBattleStats::Renew() {
    ChessBattlePlayer* player = _view ? _view->BattlePlayer() : nullptr;
    // Turn events call this whether or not the panel is seen, so a hidden one returns before any
    // rows are built.
    if (!root || !root->ActiveSelf() || !player) return;
    List<Ptr<ChessStatRow>> own = Empty, others = Empty;
    // Starting at 1 keeps the bars from dividing by 0 before anybody has dealt a blow.
    int32_t most = 1;
    // A pass of its own, because each row carries the highest value of both sides and it must be
    // final before the first row is made.
    for (const ChessActorStat& stat : player->Stats()) most = std::max(most, stat.atk);
    for (const ChessActorStat& stat : player->Stats()) {
        const bool isOwn = _view->IsOwn(stat.clientId);
        (isOwn ? own : others).push_back(std::make_shared<ChessStatRow>(ChessStatRow{stat, _page, isOwn, most}));
    }
    // Only the Stat page is ranked, highest atk first, and equal ones keep their order. The other
    // pages keep the order of the player's stats.
    if (_page == Page::Stat)
        for (auto* side : {&own, &others}) std::ranges::stable_sort(*side, std::greater(), [](const auto& row) { return row->stat.atk; });
    if (listMyStats) listMyStats->SetSourceList(own).Renew();
    if (listEnemyStats) listEnemyStats->SetSourceList(others).Renew();
}

}  // namespace game
