/*
 * Shows a rival's name, rank, success rates and squads in a popup. The data comes from a team at
 * hand, from the record of a past battle, or from a ranking entry whose squads are first fetched
 * from the server and then shown like a team at hand. These ways meet in InitSquads, which sets
 * _team and _squads before OnChangeTab draws the heroes from them. A null _team marks a battle
 * record.
 */
#include "screens/pvp/UIFlagPvpOppEntryInfoPopup.h"

#include <algorithm>
#include <cmath>

#include "account/team/ServerBulkDatas.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "server/AskServer.h"
#include "server/requests/TeamRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIFlagPvpOppEntryInfoPopup, labelTeamName, labelRank, labelBattlePower, labelSquadPowers, labelAttacks, labelDefences, listActor,
        tabSquad, tabBreakInto, switcherHasBoth, switcherHasReserves, switcherHasAttacks, switcherHasDefences)
MAY_LACK(UIFlagPvpOppEntryInfoPopup, labelSquadPowers)
METHODS(UIFlagPvpOppEntryInfoPopup, OnChangeSquad, OnChangeTab)

namespace {

const char* TemplateOf(int32_t type) {
    return type == int32_t(FlagPvpType::Grand) ? "Ui/Popup/FlagPvp/FlagPvpGrandOppEntryInfoPopup"
                                               : "Ui/Popup/FlagPvp/FlagPvpOppEntryInfoPopup";
}

// The length of this list matters too: it sets how many squads a battle record is split into.
List<int32_t> DefencesOf(int32_t type) {
    if (type != int32_t(FlagPvpType::Grand)) return {SquadSchema::FlagPvpDefXSquadIdx};
    return {SquadSchema::FlagPvpGrandSquad1Idx, SquadSchema::FlagPvpGrandSquad2Idx, SquadSchema::FlagPvpGrandSquad3Idx};
}
/// The one that goes up; on the Great Stage those who defend do.
List<int32_t> AttackOf(const FlagPvpEntrySchema& entry) {
    // An index below the first attack squad counts as having none. The empty list then keeps the
    // squad tab away.
    if (entry.type == int32_t(FlagPvpType::Grand) || entry.curAtkSquadIdx < SquadSchema::FlagPvpAtk1SquadIdx) return Empty;
    return {entry.curAtkSquadIdx};
}
String Fared(float share, int32_t battles) {
    if (battles < 1) return Localizer::LT("ui.rival.nobattles");
    // The wins are worked back from the share, because a battle record brings only a rate and a
    // number of battles. A share of 0.6666 over 3 battles gives 1.9998, which rounds to 2; a plain
    // cut would give 1.
    return Localizer::LTFormat("code.uiflagpvpoppentryinfopopup.3", share, battles, int32_t(std::lround(share * float(battles))));
}
// Keeps zero battles away from the division. The 0 it gives is not shown, as Fared has a text of
// its own for that case.
float Share(int32_t won, int32_t battles) { return battles > 0 ? float(won) / float(battles) : 0; }

// Adds only records whose id is not in the list yet, since answers for several squads can bring
// the same hero or item again. Nulls are dropped, and the first copy of a record wins.
template <class T, class Id>
void Merge(List<Ptr<T>>& all, const List<Ptr<T>>& more, Id T::* id) {
    for (const Ptr<T>& one : more)
        if (one && !FindRecord(all, id, (*one).*id)) all.push_back(one);
}

}  // namespace

void UIFlagPvpOppEntryInfoPopup::Show(const FlagPvpEntrySchema& entry, const Ptr<TeamSchema>& team) {
    auto* popup = team ? UIPopupBase::Show<UIFlagPvpOppEntryInfoPopup>(TemplateOf(entry.type)) : nullptr;
    if (!popup) return;
    const int32_t attacks = entry.atkWin + entry.atkLose, defences = entry.defWin + entry.defLose;
    popup->Init(team->name, team->level, entry.rank);
    // Both rates are shown at first. Where there is a squad tab, OnChangeSquad leaves only the one
    // that fits the chosen squad.
    Switch(popup->switcherHasAttacks, true);
    Switch(popup->switcherHasDefences, true);
    Write(popup->labelAttacks, Fared(Share(entry.atkWin, attacks), attacks));
    Write(popup->labelDefences, Fared(Share(entry.defWin, defences), defences));
    const auto read = [&team](const List<int32_t>& idxs) {
        std::vector<Squad> squads;
        for (const int32_t idx : idxs) {
            const Ptr<SquadSchema> squad = team->GetSquad(idx);
            if (!squad) continue;
            const auto add = [&team](std::vector<Hero>& to, const String& id) {
                // Empty slots and ids the team cannot resolve are left out, so a squad may hold
                // fewer heroes than slots. Power is worked out with the Pvp equipment preset.
                if (const Ptr<ActorSchema> hero = id == NilId ? nullptr : team->FindActor(id))
                    to.push_back({hero, team->CalcBattlePowerByActorIds({id}, int32_t(EquipPresetIdx::Pvp))});
            };
            Squad& shown = squads.emplace_back();
            for (const auto& slot : squad->slots) add(shown.heroes, slot->actorId);
            for (const String& id : squad->breakIntoSlots) add(shown.reserves, id);
        }
        return squads;
    };
    popup->InitSquads(read(DefencesOf(entry.type)), team);
    // _squads is what is on show and changes with the tab; _defence and _attack are the copies to
    // return to. Both must be filled before the tab is started, as OnChangeSquad reads them.
    popup->_defence = popup->_squads;
    popup->_attack = read(AttackOf(entry));
    const bool hasBoth = !popup->_attack.empty() && popup->tabSquad;
    Switch(popup->switcherHasBoth, hasBoth);
    if (hasBoth) popup->tabSquad->Init("Def");
}

void UIFlagPvpOppEntryInfoPopup::Show(const FlagPvpRecordSchema& record, FlagPvpType type, bool isAttack) {
    // slotIdx holds squad and place in one number: from 10000 on it is a reserve, and each squad
    // takes five places. So 7 is a hero of squad 1 and 10012 a reserve of squad 2, counted from 0.
    constexpr int32_t Places = 5, Reserve = 10000;
    auto* popup = UIPopupBase::Show<UIFlagPvpOppEntryInfoPopup>(TemplateOf(int32_t(type)));
    if (!popup) return;
    popup->Init(record.oppName, record.oppLevel, record.oppRank);
    Switch(popup->switcherHasBoth, false);
    // Whom one went up against has defended.
    Switch(popup->switcherHasAttacks, !isAttack);
    Switch(popup->switcherHasDefences, isAttack);
    Write(isAttack ? popup->labelDefences : popup->labelAttacks, Fared(record.oppSucRate, record.oppSucRateNum));
    // Sized by type and not by the heroes found, so a squad without heroes keeps its row.
    std::vector<Squad> squads(DefencesOf(int32_t(type)).size());
    for (const auto& who : record.oppActors) {
        if (!who) continue;
        const bool isReserve = who->slotIdx >= Reserve;
        // The max keeps a negative index from turning into a huge size_t; it ends up in squad 0.
        const auto squad = size_t(std::max(0, who->slotIdx - (isReserve ? Reserve : 0)) / Places);
        // Drops heroes of a squad this type does not have, and reserves unless the record has
        // breakInto set.
        if (squad >= squads.size() || (isReserve && !record.breakInto)) continue;
        // The record has no full hero, so one is made with just enough for a portrait. The power
        // is the one noted in the record.
        const auto hero = std::make_shared<ActorSchema>();
        hero->race = who->race;
        hero->costume = who->costume;
        (isReserve ? squads[squad].reserves : squads[squad].heroes).push_back({hero, who->bp});
    }
    popup->InitSquads(std::move(squads), nullptr);
}

void UIFlagPvpOppEntryInfoPopup::ShowFromRanking(const Ptr<FlagPvpEntrySchema>& entry) {
    // Fetches the squads one after another. Each answer is added to known and calls Next again, so
    // three squads take three requests and a fourth call that shows the popup. The callback holds
    // the shared pointer, which keeps this state alive between requests.
    struct Asking {
        Ptr<FlagPvpEntrySchema> entry;
        List<int32_t> squads;
        Ptr<TeamSchema> team;
        TeamSchema::ServerBulkDatas known;
        static void Next(const Ptr<Asking>& asking) {
            if (asking->squads.empty()) {
                // Done once, when the answers for all squads are in, so that the team gets heroes,
                // items and squads together before Show reads them.
                asking->team->SetupServerBulkDatas(asking->known);
                return Show(*asking->entry, asking->team);
            }
            const int32_t squad = asking->squads.front();
            asking->squads.erase(asking->squads.begin());
            AskServer<GameRequest::GetTeams>({{asking->entry->teamId}, squad, int32_t(EquipPresetIdx::Pvp)}, [asking](const auto& answer) {
                // An answer without a team ends the chain, and no popup opens.
                if (answer.teams.empty()) return;
                // A record of its own: of one's own team the account itself would be emptied.
                asking->team->_id = answer.teams[0]->_id;
                asking->team->name = answer.teams[0]->name;
                asking->team->level = answer.teams[0]->level;
                Merge(asking->known.actors, answer.actors, &ActorSchema::_id);
                Merge(asking->known.items, answer.items, &ItemSchema::_id);
                // Each request names its own squad, so these are added without a search for
                // doubles.
                for (const auto& one : answer.squads) asking->known.squads.push_back(one);
                Next(asking);
            });
        }
    };
    List<int32_t> squads = DefencesOf(entry->type);
    for (const int32_t attack : AttackOf(*entry)) squads.push_back(attack);
    Asking::Next(std::make_shared<Asking>(
        Asking{entry, squads, std::make_shared<TeamSchema>(), {.actors = Empty, .squads = Empty, .items = Empty}}));
}

void UIFlagPvpOppEntryInfoPopup::Init(const String& name, int32_t level, int32_t rank) {
    if (labelTeamName) labelTeamName->SetPlainText(Format("Lv.{0} {1}", level, name));
    // A rank of 0 or less is no place in the league and takes a text without a number.
    Write(labelRank,
          rank > 0 ? Localizer::LTFormat("code.uiflagpvpoppentryinfopopup.2", rank) : Localizer::LT("code.uiflagpvpoppentryinfopopup.1"));
}
void UIFlagPvpOppEntryInfoPopup::InitSquads(std::vector<Squad> squads, const Ptr<TeamSchema>& team) {
    _team = team;
    _squads = std::move(squads);
    int32_t all = 0;
    bool hasReserves = false;
    for (size_t i = 0; i < _squads.size(); ++i) {
        Squad& squad = _squads[i];
        // The strongest come first, so the five that OnChangeTab takes from a squad are its best.
        for (std::vector<Hero>* heroes : {&squad.heroes, &squad.reserves})
            std::ranges::sort(*heroes, [](const Hero& a, const Hero& b) { return a.power > b.power; });
        int32_t power = 0;
        for (const Hero& hero : squad.heroes) power += hero.power;
        // With heroes of 300 and 200 and a reserve of 100, a lone squad counts 500, but one of
        // several counts 600.
        if (_squads.size() > 1)  // as the Great Stage counts them everywhere
            for (const Hero& hero : squad.reserves) power += hero.power;
        // The template may lack these labels, so the index is checked; the total below is written
        // either way.
        if (i < labelSquadPowers.size()) Write(labelSquadPowers[i], Format("{0:N0}", power));
        all += power;
        hasReserves = hasReserves || !squad.reserves.empty();
    }
    Write(labelBattlePower, Format("{0:N0}", all));
    Switch(switcherHasReserves, hasReserves);
    if (hasReserves && tabBreakInto) tabBreakInto->Init("Main");
    else OnChangeTab("Main");  // a hidden tab tells nobody
}

void UIFlagPvpOppEntryInfoPopup::OnChangeSquad(const String& tab) {
    const bool attacks = tab == "Atk";
    Switch(switcherHasAttacks, attacks);
    Switch(switcherHasDefences, !attacks);
    // Passed by value, so both copies outlast the switch. InitSquads goes back to Main, so a view
    // of the reserves does not carry over.
    InitSquads(attacks ? _attack : _defence, _team);
}
void UIFlagPvpOppEntryInfoPopup::OnChangeTab(const String& tab) {
    constexpr size_t Places = 5;
    if (!listActor) return;
    List<Ptr<ActorSchema>> shown = Empty;  // each squad has a row of its own
    // Short rows are filled up with blank actors before the next begins: after a first squad of 3
    // come two blanks, and the second starts at index 5. More than five heroes would spill into
    // the next row, hence the min below.
    for (size_t row = 0; row < _squads.size(); ++row) {
        while (shown.size() < row * Places) shown.push_back(std::make_shared<ActorSchema>());
        const std::vector<Hero>& heroes = tab == "Main" ? _squads[row].heroes : _squads[row].reserves;
        for (size_t i = 0; i < std::min(heroes.size(), Places); ++i) shown.push_back(heroes[i].actor);
    }
    // Blank actors have no race and get no tags. A hero with a team gets it as parameter, along
    // with the Pvp preset; one from a battle record has no team to look things up in and is tagged
    // Recorded instead.
    listActor->postProcessor = [team = _team](UIActorListElem& element) {
        const bool isThere = element.Source()->race > 0;
        element.SetTagActive("There", isThere);
        element.SetTagActive("Ranked", isThere && team);
        element.SetTagActive("Known", isThere && team);
        element.SetTagActive("Recorded", isThere && !team);
        const auto param = std::make_shared<UIActorInfoParam>();
        param->teamSchema = team;
        param->targetPresetIdx = int32_t(EquipPresetIdx::Pvp);
        if (team) element.SetParamOnly(param);
    };
    listActor->SetSourceList(shown).Renew();
}

}  // namespace game
