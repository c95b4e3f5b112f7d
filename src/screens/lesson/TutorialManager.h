#pragma once

#include "account/adventure/AdventureMainSystem.h"
#include "core/Singleton.h"
#include "engine/object/Event.h"
#include "engine/object/Routine.h"
#include "screens/lesson/TutorialData.h"

namespace game {

class UIPopupBase;
class ViewBase;

/// Gives lessons: chooses the one that may begin at an occasion, leads the player through it, and sees to it that he gets what belongs to
/// it, also when he skips it or loses the connection. Two a day lead his hand, and on the road there is one between two fights.
///
/// While a lesson runs, fingers reach nothing. Whoever needs one (the speech box, a pointer, a popup that a lesson opens) holds an
/// `InputRelease` for as long.
class TutorialManager : public Component, public Singleton<TutorialManager>, public IAdventureEventHandler {
    COMPONENT(TutorialManager, Component)
public:
    static constexpr const char* ObjectName = "~TutorialManager";
    static constexpr const char* TurorialResourcePath = "text/Tutorial/TutorialResource.json";

    /// Once a sign-in, before the first screen.
    void Init();
    void Reload();

    TutorialData* CurTutorial() const { return _curTutorial; }
    bool HasRunningOrDelayedTutorial() const { return _curTutorial || _delayedTutorial; }
    TutorialData* DelayedTutorial() const { return _delayedTutorial; }
    void SetDelayedTutorial(TutorialData* value) { _delayedTutorial = value; }
    /// Nobody is taught: whoever drives the game by a script knows the way.
    static bool SuppressStartTutorial() { return *_suppressStartTutorial; }
    static void SetSuppressStartTutorial(bool value) { *_suppressStartTutorial = value; }

    /// False when nothing begins at this occasion.
    bool TryStart(TutorialStartCondType startCondType, const String& startCondVar = Empty);
    /// Whatever it waits for. False while another one runs.
    bool Begin(TutorialData& tutorial);
    /// Chooses now and begins when both have passed; a lesson that waits already counts as running.
    bool TryStartDelayed(TutorialStartCondType startCondType, const String& startCondVar, int32_t delayFrames, int64_t delayMillis);
    TutorialData* GetStartableTutorial(TutorialStartCondType startCondType, const String& startCondVar) const;
    TutorialData* FindTutorialData(int32_t id) const;

    /// Tells the running lesson, which goes on within the call if it has waited for this.
    void InvokeEvent(ReqEventType eventType, const String& eventVar);
    Event<ReqEventType, const String&> eventListener;

    /// A question of the client covers the screen meanwhile.
    bool IsPaused() const { return _isPaused; }
    void PauseCurTutorial();
    void ResumeCurTutorial();
    Event<> onPause, onResume;

    void ClearCurTutorialAndDelayedTutorial();
    /// The same, for whoever closes the place of a lesson: there may be none.
    static void EndAll();
    /// Its rewards come all the same.
    void SkipCurTutorial();
    /// Offers what earlier lessons still owe the player; false when they owe nothing.
    bool TryRecoveryTutorialRewards(TeamSchema& team);

    void OnQuestEvent(AdventureEventType eventType, int32_t questId) override;

protected:
    void OnUpdate() override { UpdateCurTutorialInternal(); }
    void OnDestroy() override;

private:
    friend class InputRelease;

    bool IsAtSomething(const ViewBase& view);
    bool WaitsForNextFight(TutorialStartCondType startCondType, const String& startCondVar) const;
    void OnBeforeStartupView(const ViewBase& view);
    void OnAfterStartupView(const ViewBase& view);
    void UpdateCurTutorialInternal();
    bool HasToWait();
    void GiveWay();
    Routine StartLater(TutorialStartCondType startCondType, String startCondVar, int32_t delayFrames, int64_t delayMillis);
    /// Small ones are told in a line, as in the lesson. `goesOn`: one that is refused holds up none of the others.
    Routine TakeRewards(List<int32_t> achievementIds, List<int32_t> small, List<String> refreshTargets, bool goesOn);
    void SettleInput();

    bool _inited = false;
    std::vector<std::unique_ptr<TutorialData>> _tutorials;  // in the order in which they are tried
    TutorialData *_curTutorial = nullptr, *_delayedTutorial = nullptr;
    static inline PerWorld<bool> _suppressStartTutorial;
    double coveredSince = 0;  // what is pointed at
    bool _isPaused = false, givesWay = false, isStepping = false, stepsAgain = false;
    bool taughtOnRoad = false;  // since the last fight

    size_t depth = 0;  // of the pages, at the last one's start
    uint32_t run = 0;  // counts lessons
    int32_t releases = 0, blocks = 0;
    List<int32_t> recovered;  // asked for in this sign-in
};

/// Lets fingers through while a lesson runs, until it is closed or gone. What is still open at the lesson's end is settled then.
class InputRelease {
public:
    InputRelease() = default;
    InputRelease(const InputRelease&) = delete;
    InputRelease& operator=(const InputRelease&) = delete;
    ~InputRelease() { Close(); }
    void Open();
    void Close();

private:
    uint32_t run = 0;  // of the lesson that it was opened in; 0: closed
};

/// Which lesson is tried first: the one for the smallest company.
struct TutorialSorter {
    static int32_t GetWeight(const TutorialData& tutorial);
};

}  // namespace game
