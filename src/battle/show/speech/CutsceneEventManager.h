#pragma once

#include <optional>

#include "battle/show/scene/CutsceneEvent.h"
#include "core/Singleton.h"
#include "engine/object/Event.h"

namespace game {

class UICutsceneFrame;

/// Plays scenes of the story, one at a time, each in a place of its own: behind a cover it takes the stage from the battle, and gives it
/// back at the end.
///
/// Others may ask it at any time: while nothing plays, scenes and groups of scenes aren't there.
class CutsceneEventManager : public Component, public Singleton<CutsceneEventManager> {
    COMPONENT(CutsceneEventManager, Component)
public:
    static constexpr const char* ObjectName = "~CutsceneEventManager";
    static constexpr bool DiesWithItsScene = true;
    using CutsceneType = CutsceneEvent::CutsceneType;

    // ---- what battles and speech ask ----
    static bool IsPlaying() { return HasInstance() && Instance()._playingCutscene; }
    /// False: there is none of that name.
    static bool PlayByName(const String& name) { return HasInstance() && Instance().PlayByName(name, -1, -1, false); }
    static bool CanJumpToNextPoint() { return HasInstance() && Instance().FindNextJumpPoint(); }
    static bool JumpToNextPoint();
    static void Hold();
    static void Resume();

    void Register(CutsceneEventGroup& group);
    CutsceneEvent* FindCutscene(CutsceneType type, int32_t stageId = -1) const;  // -1: of any stage
    CutsceneEvent* FindCutsceneByName(const String& name) const;
    /// What belongs before or after this lamp's battle, until it has been lit. Null in battles of any other kind.
    static CutsceneEvent* FindUnseen(CutsceneType type, const BattleViewParam& battle);
    List<CutsceneEvent*> GetCutscenesByStageId(int32_t stageId) const;

    // ---- playing ----
    /// Seconds in which the cover comes and goes; below 0: as it does by itself. `ended` hears once, also when the scene can't be loaded.
    void Play(CutsceneEvent& event, float fadeOutDuration, float fadeInDuration, bool forceReload, Func<void()> ended = nullptr);
    bool PlayByName(const String& name, float fadeOutDuration, float fadeInDuration, bool forceReload, Func<void()> ended = nullptr);
    /// Without its ending.
    void StopCurCutscene();
    void Skip();
    CutsceneEvent* CurCutsceneEvt() const { return _playingCutscene.Get(); }
    Timeline::State State() const;

    Event<CutsceneEvent&> CutsceneBeginEvent, CutsceneEndEvent;

protected:
    void OnDestroy() override;

private:
    struct JumpPoint {
        float fireTime = 0;
        bool waitForInput = false;
    };
    std::optional<JumpPoint> FindNextJumpPoint();
    void JumpTo(JumpPoint point);
    Timeline* Playing() const { return _playingCutscene ? _playingCutscene->Cutscene() : nullptr; }
    Routine Load(Ref<CutsceneEvent> event, float fadeOutDuration, float fadeInDuration, bool forceReload);
    void OnLoaded(const Ref<CutsceneEvent>& event, uint32_t turn, bool isThere);
    void OnCutsceneBegan(CutsceneEvent& event);
    void OnFinished(Timeline& sender);
    void OnCutsceneEnd(CutsceneEvent& event);
    void TakeStage(bool takes, const CutsceneEvent& event);
    void End();

    std::vector<Ref<CutsceneEventGroup>> _groups;
    Ref<CutsceneEvent> _playingCutscene;
    Func<void()> _ended;
    Ref<UICutsceneFrame> _frame;
    uint32_t turn = 0;  // only the latest call's answer counts
    bool hasStage = false;
};

}  // namespace game
