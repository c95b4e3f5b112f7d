#pragma once

#include "data/MinigameRecords.h"
#include "engine/object/Routine.h"
#include "screens/minigame/MiniGameMode.h"
#include "server/AskServer.h"
#include "server/GameRequestDesc.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UILabel;
class UITween;
}  // namespace engine

namespace game {

class UIEffectSpawner;
class UIMiniGameTimeAttackProgress;
class UINumberCounter;
class UISlide;

struct MiniGameViewParam : ViewParam {
    MiniGameType miniGameType = MiniGameType::None;
    int32_t miniGameSeed = 0;  // goes back to the server with the score
};

/// The course that all games of Skitta's stalls take: who is there, how it goes, ready, go, the play, its end, what it was worth, and home.
///
/// A game says what differs: its rules by Prepare and Play, its end by Finish, and what the server hears of it by TellServer.
class MiniGameView : public ViewBaseEx<MiniGameViewParam> {
    COMPONENT(MiniGameView, ViewBaseEx<MiniGameViewParam>)
public:
    const MiniGameMode* Mode() const { return _mode.get(); }
    bool IsOver() const { return _isOver; }
    bool IsWon() const { return _isWon; }
    virtual int32_t Score() const = 0;
    /// What somebody who knows the game would touch now; null while he would wait. The guide points there.
    virtual GameObject* NextTouch() const { return nullptr; }
    /// The way out that a button takes: as the back key.
    void ExitGame();
    /// From the result, while tries are left.
    void PlayAgain();
    void CheckWhenBack(Func<void(bool)> callback) override;

protected:
    struct Course {
        bool asksBeforeStart = true;  // otherwise the back key rests until the play begins
        bool endsByTime = false;      // which then is no defeat
        bool endsWithAnswer = false;  // the play counts as over only when the server has the score: leaving asks until then
        float timeOverLasts = 1;      // seconds between the end and the request
        float bonusLasts = 1;         // at most so many seconds, in which the time that is left becomes points
        float bonusPerSecond = 1;     // of it
    };
    virtual Course CourseOf() const = 0;
    virtual std::unique_ptr<MiniGameMode> NewMode() const = 0;

    // ---- what a game does on the way ----
    /// Sets everything up. False when there are no rules to play by.
    virtual bool Prepare() = 0;
    virtual Routine Enter();   // before the guide
    virtual void ShowGuide();  // points at the first touch
    virtual Routine Open();    // between the guide and "ready"
    virtual void Begin() {}
    virtual void Play(float seconds) = 0;
    virtual void Halt() {}               // the play is over, whatever ended it
    virtual void AddTimeScore(float) {}  // of the seconds that are left
    virtual void TellServer() = 0;
    virtual void Clear() {}  // the field, before the result
    virtual void ShowResult(bool isWon) { (void)isWon; }

    /// The play is over. Only the first call counts. Time that is left becomes points when it was `isWon`, in games that give any for it.
    void Finish(bool isWon);

    /// Sends the end of the play. Its answer is the same for all games.
    template <class R>
    void SendEnd(typename R::RequestData data) {
        const MiniGameViewParam& param = *Param();
        if (param.miniGameSeed == 0) return OnAnswer(Score(), 0, 0);  // nobody's play
        data.type = int32_t(param.miniGameType);
        data.minigameSeed = param.miniGameSeed;
        data.curScore = Score();
        AskServer<R>(this, std::move(data), [this](const auto& answer) {
            if (IsStarted()) OnAnswer(answer.bestScore, answer.oldRank, answer.newRank);
        }, [this](GameResponseType type) {
            if (!IsStarted()) return;
            _isRefused = true;
            if (type == GameResponseType::SpecifiedError) NoteGoingOn(_costsTry);
        });
    }

    void RefreshScore();  // once the play is over, what the time brings is counted up to it
    static void Slide(const List<Ref<UISlide>>& slides, bool in);
    void Block(bool on);
    /// An effect of the spawner that stays where it began.
    void Splash(std::string_view key, const Ref<GameObject>& place);

    void OnStartup() override;
    void OnCleanup() override;
    void ResetPrivateVariables() override;
    void OnUpdate() override;

    Ptr<UISwitcherByString> switcherByState;        // "Entry", "Playing", "Result"
    Ptr<UISwitcherByString> switcherGameOverState;  // "TimeBonus", "TimeOver"; none while it is played
    List<Ref<UISlide>> slidesByEntryState, slidesByPlayingState, slidesByResultState;
    Ref<UISlide> slideGuide;
    List<Ref<GameObject>> objSubGuides;  // what the guide points with
    Ref<UITween> tweenGuideNext;
    Ref<GameObject> rootTimeAttackProgress, rootVictoryEffect, rootDefeatEffect, objNewRank;
    String victoryEffectPrefabPath, defeatEffectPrefabPath;
    Ref<UILabel> labelCurScore;
    Ref<UINumberCounter> numberCounter;  // counts the time that was left into the score
    Ref<UIEffectSpawner> effectSpawner;
    Ptr<UISwitcherByBool> switcherIsGameClear, switcherCanPlayAgain;
    Ref<UILabel> labelResultName, labelResultSpeech, labelRankByResult, labelHighestScoreByResult, labelCurScoreByResult,
        labelMaxComboByResult;

    std::unique_ptr<MiniGameMode> _mode;

private:
    Routine Run();
    Routine Guide();
    Routine End(bool isWon);
    Routine Result(bool isNewRank);
    void OnAnswer(int32_t bestScore, int32_t oldRank, int32_t newRank);
    bool CanPlayAgain() const;
    void Tell();
    void Leave();
    /// Whose try is gone for nothing hears of it at home. 0: nobody has to.
    static void NoteGoingOn(int32_t game);

    Ref<UIMiniGameTimeAttackProgress> _timeAttackProgress;
    bool _isOver = false, _isWon = false;
    bool _standByResultRequest = false;  // the server has been told
    bool _isRefused = false;             // and didn't count it
    int32_t _costsTry = 0;               // this game, where it isn't free
    bool _isExitGame = false;
    bool _isAway = false;  // the game is in the background
};

}  // namespace game
