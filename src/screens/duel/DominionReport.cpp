/*
 * Shows the report after a game at the Ring of Lamps. On entering, it writes the result, lamp,
 * heroes, marks and rewards in their state before any animation, then lets the ReportViewSequence
 * run. The sequence calls back into RunSequence for each step, which plays effects, counts the
 * points, reveals the newest mark or opens a popup. What was before comes from the reward
 * parameters that DominionEnd::Apply made, what is now from the live account; the difference
 * decides what moves.
 */
#include "account/modes/ArenaDescTool.h"
#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "data/ArenaRecords.h"
#include "data/HeroRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/duel/DominionEnd.h"
#include "screens/duel/DominionLists.h"
#include "screens/report/ReportView.h"
#include "screens/report/ReportViewSequence.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UINumberCounter.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

/// After a game at the Ring of Lamps: the lamp, how far it is to the next one, and what the heroes have done.
class ReportViewContextDominion : public ReportViewContext, public IReportViewSequenceHandler {
    COMPONENT(ReportViewContextDominion, ReportViewContext)
public:
    /// Nobody stays on the field. Who else goes home from there would be told as if he had left the next game.
    void ExitStage() override {
        NetworkServiceManager::Shutdown<NS_Arena>();
        ReportViewContext::ExitStage();
    }
    // True means the step was dealt with here, false leaves it to the caller. `processedDuration`
    // reports how long it takes: usually the step's own time, but 0 where there is nothing to play
    // or a popup sets the pace.
    bool RunSequence(const Step& step, float& processedDuration) override {
        using enum ReportViewSequence::SequenceType;
        processedDuration = step.duration;
        switch (step.type) {
            case ClearTextAnim:
                AttachEffect(IsWon() ? victoryEffectPath : defeatEffectPath, effectRoot);
                UISoundTable::PlaySound(IsWon() ? UISoundType::Victory : UISoundType::RoundLose);
                return true;
            case DominionLpAnim:
                processedDuration = PlayPoints(step.duration);
                return true;
            case DominionRecentGameAnim:
                PlayNewest(step.duration);
                return true;
            case DominionPreNotice:
                processedDuration = 0;
                // Wait() is an argument and so runs first: the sequence is paused before
                // TellOfLamp begins. Even if there is nothing to tell and `done` is called at
                // once, the resume comes after its pause.
                DominionEnd::TellOfLamp(*Game(), Wait());
                return true;
            case DominionPostNotice:
                processedDuration = 0;
                DominionEnd::TellOfSeries(*Game(), Wait());
                return true;
            default:
                return false;
        }
    }

protected:
    void OnStartup() override {
        ReportViewContext::OnStartup();
        _viewSequence = Object().Get<ReportViewSequence>();
        // Registers this object as the one that handles the steps, which is how RunSequence comes
        // to be called.
        if (_viewSequence) _viewSequence->OnStartupViewContext(*this, this);
    }
    void OnEnter() override {
        ReportViewContext::OnEnter();
        SetBasicInfo();
        SetHeroes();
        SetGames();
        SetRewards(gameResourceList, nullptr, stateNoRewards);
        // Must stay last: the steps rely on the points, the marks and the hidden newest mark being
        // in place.
        if (_viewSequence) _viewSequence->OnEnterViewContext();
    }

private:
    // The view works only with parameters of this type; the callers use the pointer without a
    // check.
    const DominionReportRewardParam* Game() const { return Param()->Reward<DominionReportRewardParam>(); }
    bool IsWon() const { return Game()->result == int32_t(Arena::GameResultState::Victory); }
    static const DominionSchema& Now() { return *Team().dominion; }
    // Pauses at once and returns what resumes. The callback holds the sequence rather than this
    // view, and checks that it still exists, since a popup may be closed late. Without a sequence
    // both halves do nothing.
    Func<void()> Wait() {
        if (_viewSequence) _viewSequence->PauseSequence();
        return [sequence = _viewSequence] {
            if (sequence) sequence->ResumeSequence();
        };
    }

    void SetBasicInfo() {
        // Looks at the series before the game, since one that was decided by it is already gone
        // from the account.
        const bool wasSeries = Game()->IsRanked() && !Game()->before->promotionSeries.empty();
        ViewBackgroundManager::Instance().ChangeBackground(wasSeries ? "DominionPromotionSeries" : "BattleReport");
        if (switcherByResult) switcherByResult->Switch(Game()->result);
        Write(labelGameType, Localizer::LT(Game()->IsRanked() ? "code.reportviewcontextdominion.3" : "code.reportviewcontextdominion.4"));
        Write(labelTierName, ArenaDescTool::GetTierName(Now().tier));
        if (texTier) texTier->SetPicture(DominionTierTextureTable::Instance().GetTexture(Now().tier));
        // With the same lamp the old points stand first, and PlayPoints counts on from them. With
        // another lamp nothing will be counted, so the new ones are shown right away.
        ShowPoints(HasSameLamp() ? Game()->before->lp : Now().lp);
        Write(labelLpDelta, String(Empty));
    }
    bool HasSameLamp() const { return Game()->before->tier == Now().tier; }
    void ShowPoints(int32_t points) {
        if (!lpCounter) return;
        // Start and end are equal and the duration is 0, so the number simply stands there.
        lpCounter->sequences = {UINumberCounter::Sequence{0, points, points, 100, Localizer::LT("Fixed_Points"), 0}};
        lpCounter->Reset();
    }

    void SetHeroes() {
        using Row = UIDominionHeroResultListSource;
        List<Ptr<Row>> rows = Empty;
        Row all;
        const auto add = [](Row& to, const auto& hero) {
            to.kill += hero.kill;
            to.death += hero.death;
            to.assist += hero.assist;
        };
        for (const auto& hero : Game()->actors) {
            if (!hero) continue;
            // Actors of the same race share one row: two with 2 and 3 kills give a single row with
            // 5. Proficiency is taken from the first of them and not added up. The totals take in
            // every actor, whichever row it went to.
            Ptr<Row> row = FindRecord(rows, &Row::raceType, hero->race);
            if (!row) rows.push_back(row = std::make_shared<Row>(Row{.raceType = hero->race, .proficiency = hero->proficiency}));
            add(*row, *hero);
            add(all, *hero);
        }
        if (heroResultList) heroResultList->SetSourceList(rows).Renew();
        Show(rootTotal, rows.size() > 1);  // of one hero they stand there already
        for (const auto& [label, sum] : {std::pair{labelTotalKill, all.kill}, {labelTotalDeath, all.death}, {labelTotalAssist, all.assist}})
            Write(label, Format("{0}", sum));
    }
    /// The new one comes last, and is revealed by its step. While games decide about the lamp, only those count.
    void SetGames() {
        constexpr size_t Shown = 5;
        List<int32_t> games = Game()->before->promotionSeries;
        // The marks before the game decide, so the last game of a series is still shown as part of
        // it.
        const bool isSeries = Game()->IsRanked() && !games.empty();
        if (isSeries) {
            // The first open place gets the result: a series with one mark and two places of -1
            // then has two marks and one -1.
            const auto next = std::find(games.begin(), games.end(), -1);
            if (next != games.end()) *next = Game()->result;
        } else {
            games = Game()->before->recentGames;
            // Five old marks and the new one make six, so the oldest goes. Two old ones and the
            // new one make three, filled up with -1 to five. Dropping a single mark is enough only
            // while recentGames holds five at most; with more, the resize would cut off the
            // newest.
            games.push_back(Game()->result);
            if (games.size() > Shown) games.erase(games.begin());
            games.resize(Shown, -1);
        }
        Write(labelRecentGame, !Game()->IsRanked()
                                   ? String(Empty)
                                   : Localizer::LT(isSeries ? "code.reportviewcontextdominion.1" : "code.reportviewcontextdominion.2"));
        if (!recentGameResultList) return;
        recentGameResultList->Object().SetActive(Game()->IsRanked());
        recentGameResultList->SetSourceList(games).Renew();
        // Hidden only after Renew, which gives the elements their new marks; PlayNewest brings it
        // back.
        if (UIWidget* newest = Newest()) newest->SetAlpha(0);
    }
    // The last element whose mark is not -1. Marks are filled from the front, so that is the game
    // just played. Null when there is no list or no such mark.
    UIWidget* Newest() const {
        UIWidget* newest = nullptr;
        if (recentGameResultList)
            for (const auto* game : recentGameResultList->ContElems())
                if (game && game->Source() >= 0) newest = game->Object().widget;
        return newest;
    }

    // Returning 0 lets the step pass without taking time: in unranked games, after a change of
    // lamp, or when the points are the same. From 40 to 58 the counter runs through that range
    // while the label beside it grows to (+18).
    float PlayPoints(float duration) {
        const int32_t from = Game()->before->lp, to = Now().lp;
        if (!Game()->IsRanked() || !HasSameLamp() || from == to) return 0;
        if (lpCounter) {
            lpCounter->sequences = {UINumberCounter::Sequence{0, from, to, 100, Localizer::LT("Fixed_Points"), duration}};
            lpCounter->Play();
        }
        GetWorld().GetTweens().Run(this, 0, float(to - from), {.seconds = duration}, [this](float delta) {
            // The cast cuts toward zero, so the label moves in whole points. A negative number
            // brings its own minus, which is why only the other format writes a sign: (-15), but
            // (+18).
            const auto whole = int32_t(delta);
            Write(labelLpDelta, Format(whole < 0 ? "({0})" : "(+{0})", whole));
        });
        return duration;
    }
    void PlayNewest(float duration) {
        UIWidget* newest = Newest();
        if (!newest) return;
        // The sound belongs to the whole game's result, and is played only if there is a mark to
        // reveal.
        UISoundTable::PlaySound(IsWon() ? UISoundType::RoundWin : UISoundType::RoundLose);
        PopIn(Ref<UIWidget>(newest), recentGameScaleCurve, duration);
    }

    Ref<UILabel> labelGameType, labelTierName, labelLpDelta, labelRecentGame, labelTotalKill, labelTotalDeath, labelTotalAssist;
    Ref<UIDominionHeroResultList> heroResultList;
    Ref<UIPromotionSeriesList> recentGameResultList;
    Ref<UIGameResourceList> gameResourceList;
    Ref<GameObject> effectRoot, stateNoRewards, rootTotal;
    Ref<UITexture> texTier;
    Ref<UINumberCounter> lpCounter;
    Ptr<UISwitcherByInt> switcherByResult;
    String victoryEffectPath, defeatEffectPath;
    Ptr<Curve> recentGameScaleCurve;
    // Not among the MEMBERS below: OnStartup fetches it from this view's own object. It may be
    // missing, so each use checks it.
    Ref<ReportViewSequence> _viewSequence;
};
MEMBERS(ReportViewContextDominion, labelGameType, labelTierName, labelLpDelta, labelRecentGame, labelTotalKill, labelTotalDeath,
        labelTotalAssist, rootTotal, heroResultList, recentGameResultList, gameResourceList, effectRoot, stateNoRewards, texTier, lpCounter,
        switcherByResult, victoryEffectPath, defeatEffectPath, recentGameScaleCurve)

}  // namespace game
