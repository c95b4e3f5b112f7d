/*
 * Shows a duel that is fought in rounds: the two sides with their health, a lantern for each
 * round, the countdowns and the result between rounds. UIBattleDuel reads the state from the
 * arena's game info and takes the server's round messages only as the sign to read it again. Init
 * fills the panel every time it is called but registers the handlers once. OnUpdate derives the
 * clock from the start and end times of the round, while the entries follow their heroes' health
 * on their own.
 */
#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/ArenaRule.h"
#include "arena/battle/DuelRecord.h"
#include "arena/battle/LiveSigns.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "arena/room/RoomNotices.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/panel/UIBattleSubUi.h"
#include "core/TimeUtil.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISprite.h"
#include "showcase/UIEffectTexture.h"
#include "text/PercentLeft.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"

namespace game {

/// One of the two: who he is, and what he has left.
class UIDuelEntryInfo : public Component {
    COMPONENT(UIDuelEntryInfo, Component)
public:
    void Show(const Ptr<Arena_GameEntryInfo>& entry, bool isEnemy) {
        // The entry is kept, because OnUpdate finds the hero and the state of the connection
        // through it. Null hides this place.
        source = entry;
        // Forgets the last owner's health, so that the new one's is written even if it should be
        // the same.
        shown = -1;
        Object().SetActive(entry != nullptr);
        if (!entry) return;
        if (labelTeamName) labelTeamName->SetPlainText(entry->teamName);
        if (hpBar) hpBar->SetSprite(isEnemy ? "Battle_Pvp_TeamGauge_EnemyTeam" : "Battle_Pvp_TeamGauge_MyTeam");
        // Without a hero only the name and the bar's colour can be shown; OnUpdate does nothing
        // then either.
        if (!entry->actorInfo) return;
        Write(labelBattlePower, Format("{0:N0}", ActorSchemaUtil::CalcBattlePower(*entry->actorInfo, 0, 15)));
        if (texPortrait) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(entry->actorInfo->race, entry->actorInfo->costume));
    }

protected:
    void OnUpdate() override {
        if (!source || !source->actorInfo) return;
        game::Show(stateDisconnect, ArenaExtensions::IsAway(*source));
        // Searched for on each frame instead of being kept, so it doesn't matter when the hero
        // appears or whether he is replaced.
        const IActor* hero = ActorManager::Instance().FindActorByActorId(source->actorInfo->_id);
        // While the hero isn't there his last share stays. If he has never been seen, that is -1
        // and nothing is written.
        const float share = hero ? hero->CurHpRatio() : shown;
        if (std::exchange(shown, share) == share) return;
        if (hpBar) hpBar->SetFillAmount(share);
        Write(labelHpRate, Format("{0}%", PercentLeft(share)));
    }

private:
    Ref<UILabel> labelTeamName, labelBattlePower, labelHpRate;
    Ref<UISprite> hpBar;
    Ref<UITexture> texPortrait;
    Ref<GameObject> stateDisconnect;
    Ptr<Arena_GameEntryInfo> source;
    float shown = -1;
};
MEMBERS(UIDuelEntryInfo, labelTeamName, labelBattlePower, labelHpRate, hpBar, texPortrait, stateDisconnect)

/// Between two rounds: their lanterns, and the last one flares up or goes out.
class UIArenaRoundResult : public Component {
    COMPONENT(UIArenaRoundResult, Component)
public:
    struct Mark {
        Ref<GameObject> won, lost;
        Ref<UIEffectTexture> glow;
        static const RecordType Type;
    };

    // With stays at 3 the panel fades in until 0.25, the lanterns light up at 0.6, and it fades
    // out from 3 to 3.5 seconds. With stays at 0 the fading begins at 0.6, so the lanterns still
    // get their turn.
    void Show(const std::vector<bool>& wins, bool isDraw, float stays) {
        constexpr float Comes = 0.25f, Fades = 0.5f, TurnsAfter = 0.6f;
        // An empty list has to stop here, since Light takes the last element.
        if (!panel || wins.empty()) return;
        Tweens& tweens = GetWorld().GetTweens();
        // A fade that is left from an earlier result would switch the panel off in the middle of
        // this one.
        tweens.CancelAllOf(this);
        panel->Object().SetActive(true);
        game::Show(stateDraw, isDraw);
        for (size_t i = 0; i < marks.size(); ++i) {
            // For rounds that haven't been played both pictures are hidden, as i is then past the
            // end of wins.
            game::Show(marks[i]->won, i < wins.size() && wins[i]);
            game::Show(marks[i]->lost, i < wins.size() && !wins[i]);
            if (marks[i]->glow) marks[i]->glow->Hide();
        }
        tweens.Run(this, 0, 1, {.seconds = Comes}, [this](float share) { panel->SetAlpha(share); });
        // The list is copied into the callback, because the caller's own is gone by the time it
        // runs.
        tweens.After(this, TurnsAfter, [this, wins] { Light(wins); });
        tweens.Run(this, 1, 0,
                   {.seconds = Fades, .delay = std::max(stays, TurnsAfter), .done = [this] { panel->Object().SetActive(false); }},
                   [this](float share) { panel->SetAlpha(share); });
    }

private:
    void Light(const std::vector<bool>& wins) const {
        UISoundTable::PlaySound(wins.back() ? UISoundType::RoundWin : UISoundType::RoundLose);
        for (size_t i = 0; i < std::min(marks.size(), wins.size()); ++i) {
            // Measured by the rounds played and not by the lanterns there are. After a win and a
            // loss the first glows as "won" and the second as "lostNow".
            const bool isLast = i + 1 == wins.size();
            if (marks[i]->glow) marks[i]->glow->Spawn(wins[i] ? isLast ? "wonNow" : "won" : isLast ? "lostNow" : "lost");
        }
    }

    Ref<UIPanel> panel;
    Ref<GameObject> stateDraw;  // the last one was nobody's
    List<Ptr<Mark>> marks = Empty;
};
RECORD_IN(UIArenaRoundResult, Mark, won, lost, glow)
MEMBERS(UIArenaRoundResult, panel, stateDraw, marks)

/// The two, the rounds between them, and the clock.
class UIBattleDuel : public UIBattleSubUi {
    COMPONENT(UIBattleDuel, UIBattleSubUi)
public:
    /// A round's lantern: still to come, won by that side, or not.
    struct RoundMark {
        Ref<GameObject> open, won, lost;
        static const RecordType Type;
    };

    bool IsCourse() const override { return true; }
    void Init(const BattleSubUi&) override {
        NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        if (!arena || !arena->GameInfo()) return;
        // These two run on every Init, so a panel that is opened again shows the present state.
        ShowEntries(*arena);
        RefreshRound();
        if (std::exchange(listens, true)) return;
        arena->GetResponse<ArenaNet::OnRoundReady>().Register(this, [this](const auto&) { RefreshRound(); });
        arena->GetResponse<ArenaNet::OnRoundStart>().Register(this, [this](const auto&) {
            RefreshRound();
            // Nothing waits for this animation, hence the empty callback.
            if (const Stage* stage = Stage::Instance()) stage->ReadyAnimationWanted([] {});
        });
        // Both calls read the list of rounds, so the finished round has to be in it when this
        // handler runs.
        arena->GetResponse<ArenaNet::OnRoundEnd>().Register(this, [this](const auto&) {
            RefreshRound();
            ShowResult();
        });
        arena->GetResponse<ArenaNet::OnStartSuddenDeath>().Register(this, [this](const auto&) { ShowSuddenDeath(); });
    }

protected:
    void OnUpdate() override {
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        const Arena_GameInfo* room = arena ? arena->GameInfo() : nullptr;
        if (!room) return;
        const int64_t now = TimeUtil::GetCurrentClientTick(), wait = room->roundStartTime - now, left = room->roundEndTime - now;
        // All of these are milliseconds of the client's clock. Before the first round there is no
        // result yet, which is how the two countdowns are told apart.
        const bool waits = wait > 0, isFirst = room->rounds.empty();
        game::Show(rootStartCountdown, waits && isFirst);
        game::Show(rootRoundCountdown, waits && !isFirst);
        const bool isTimed = !waits && room->roundEndTime > 0;
        // The switch is on once the round's end has passed, as long as no new round is waited for.
        Switch(switcherBySuddenDeath, isTimed && left <= 0);
        // Whole seconds, rounded up, as clocks show them.
        const int32_t seconds = waits ? int32_t(wait / 1000) : isTimed && left > 0 ? int32_t((left + 999) / 1000) : -1;
        // With 9001 ms left it is 10 seconds, and the counting begins. The wait before a round
        // isn't counted this way, and neither is -1, which stands for no time to show.
        const bool isNear = !waits && seconds >= 1 && seconds <= Last;
        game::Show(rootCountdown, isNear);
        if (std::exchange(_lastSec, seconds) == seconds && std::exchange(waited, waits) == waits) return;
        if (waits && isFirst) Write(labelStartCountdown, Localizer::LTFormat("code.uibattleduel.4", seconds));
        else if (waits) Write(labelRoundCountdown, Format("{0}", seconds));
        // A dash stands for a round that hasn't begun or has no end time. Otherwise 75 seconds are
        // written as 01:15.
        if (waits || room->roundEndTime <= 0) Write(labelTime, String("-"));
        else if (seconds >= 0) Write(labelTime, Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
        if (isNear) Pop(seconds);
    }

private:
    static constexpr int32_t Last = 10;  // seconds that are counted aloud

    void ShowEntries(const NS_Arena& arena) {
        const auto show = [&](const List<Ref<UIDuelEntryInfo>>& infos, int32_t flag) {
            const auto entries = ArenaExtensions::GetEntries(arena.GameInfo(), flag);
            // Places without an entry get null and hide themselves. Whether it is the enemy
            // depends on the player's side, so red may be shown in his own colour.
            for (size_t i = 0; i < infos.size(); ++i) infos[i]->Show(i < entries.size() ? entries[i] : nullptr, flag != arena.MyTeamFlag());
        };
        show(redTeamInfo, int32_t(TeamFlagType::Red));
        show(blueTeamInfo, int32_t(TeamFlagType::Blue));
    }
    void RefreshRound() {
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        if (!arena || !arena->GameInfo()) return;
        const List<int32_t>& rounds = arena->GameInfo()->rounds;
        const auto all = size_t(arena->Rule() ? arena->Rule()->round : 0);
        const bool goesOn = !DuelRecord::IsDecided(*arena);
        // The round being fought is one more than those finished, unless the duel is decided. Two
        // finished and undecided gives 3, two finished and decided stays 2. It is never below 1.
        Write(labelRound, Localizer::LTFormat("ui.league.round", int32_t(std::max(rounds.size() + goesOn, size_t(1)))));
        const auto mark = [&](const List<Ptr<RoundMark>>& marks, int32_t flag) {
            // With three rounds by the rule, five lanterns and one round won by red, red's row
            // shows one won and two open, and the last two stay hidden. Blue's row shows the first
            // as lost. A round that nobody won is lost in both rows.
            for (size_t i = 0; i < marks.size(); ++i) {
                const bool isPlayed = i < rounds.size(), isWon = isPlayed && rounds[i] == flag;
                game::Show(marks[i]->open, !isPlayed && i < all);
                game::Show(marks[i]->won, isWon);
                game::Show(marks[i]->lost, isPlayed && !isWon);
            }
        };
        mark(redTeamResult, int32_t(TeamFlagType::Red));
        mark(blueTeamResult, int32_t(TeamFlagType::Blue));
    }
    /// As the player has fought.
    void ShowResult() {
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        // Wins and losses are told from the player's side, so without one there is no result to
        // show.
        if (!roundResult || !arena || !arena->GameInfo() || !arena->Rule() || arena->MyTeamFlag() == 0) return;
        std::vector<bool> wins;
        // A draw is false here like a loss; for the last round isDraw tells the difference.
        for (const int32_t winner : arena->GameInfo()->rounds) wins.push_back(winner == arena->MyTeamFlag());
        const bool isDraw = !wins.empty() && arena->GameInfo()->rounds.back() == int32_t(TeamFlagType::None);
        // The result stays as long as the rule's pause before a round, turned from milliseconds
        // into seconds: 3000 gives 3.
        roundResult->Show(wins, isDraw, float(arena->Rule()->roundStartDelay) / 1000);
    }
    void Pop(int32_t seconds) {
        if (!rootCountdown) return;
        Write(labelCountdown, Format("{0}", seconds));
        // The number starts half as large again and shrinks to its size in 0.2 seconds, well
        // before the next one comes.
        rootCountdown->SetLocalScale(1.5f);
        GetWorld().GetTweens().Scale(*rootCountdown, {1, 1, 1}, {.seconds = 0.2f});
    }
    void ShowSuddenDeath() {
        if (!suddenDeathEft) return;
        Tweens& tweens = GetWorld().GetTweens();
        GameObject& banner = *suddenDeathEft;
        // The banner's tweens belong to the banner itself, so only they are cancelled and the
        // countdown's go on. An old one that was still running would switch the banner off at its
        // end.
        tweens.CancelAllOf(&banner);
        banner.SetActive(true);
        banner.SetLocalScale(0.01f);
        tweens.Scale(banner, {1, 1, 1}, {.seconds = 0.2f, .ease = Ease::InCirc});
        // The second movement waits 2 seconds, then flattens the banner in 0.3 and switches it
        // off.
        tweens.Scale(banner, {1, 0, 1}, {.seconds = 0.3f, .delay = 2, .done = [&banner] { banner.SetActive(false); }});
    }

    Ref<UILabel> labelTime, labelRound, labelStartCountdown, labelRoundCountdown, labelCountdown;
    Ref<GameObject> rootStartCountdown, rootRoundCountdown, rootCountdown, suddenDeathEft;
    List<Ptr<RoundMark>> redTeamResult = Empty, blueTeamResult = Empty;
    List<Ref<UIDuelEntryInfo>> redTeamInfo = Empty, blueTeamInfo = Empty;
    Ptr<UISwitcherByBool> switcherBySuddenDeath;
    Ref<UIArenaRoundResult> roundResult;
    bool listens = false, waited = false;
    // Starts at -2, because -1 is already a real result in OnUpdate and the first frame has to
    // count as a change.
    int32_t _lastSec = -2;
};
RECORD_IN(UIBattleDuel, RoundMark, open, won, lost)
MEMBERS(UIBattleDuel, labelTime, labelRound, labelStartCountdown, labelRoundCountdown, labelCountdown, rootStartCountdown,
        rootRoundCountdown, rootCountdown, suddenDeathEft, redTeamResult, blueTeamResult, redTeamInfo, blueTeamInfo, switcherBySuddenDeath,
        roundResult)

}  // namespace game
