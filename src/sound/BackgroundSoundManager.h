#pragma once

#include "engine/base/Func.h"
#include "engine/object/Event.h"
#include "engine/object/Holders.h"
#include "sound/Ambience3D.h"
#include "sound/BackgroundSoundFader.h"
#include "sound/SoundRules.h"

namespace game {

class ViewBase;
class ViewContext;
enum class ViewType : int32_t;

/// Decides which music and which ambience play. Screens, battles and areas each make a context; one of the same category changes
/// nothing, so music goes on from screen to screen.
class BackgroundSoundManager : public Component {
    COMPONENT(BackgroundSoundManager, Component)
public:
    using CategoryType = SoundCategory;
    using CustomMusicSelectorDelegate = Func<Ptr<AudioClip>(CategoryType)>;  // null: as the table says

    struct SoundContext {
        bool retainOnce = false;           // its music plays to the end before another context takes over
        bool isForceStopAmbience = false;  // no ambience while it is set
        float fadeSpeed = 0.2f;            // 0: at once
        bool isNonMusic = false;           // a category without music: what plays fades out
        Ptr<SoundHandle> music, ambience;
        CategoryType type = CategoryType::None;
        int32_t subType = -1;  // a hero, a language; -1: any

        bool PlayMusic(const Ptr<AudioClip>& selected);  // false: nothing new plays
        bool PlayAmbience();
        void Stop();
        void Pause();
        void Resume();
        void AdjustVolume(float change);
    };

    static BackgroundSoundManager& Instance();  // made at first use; survives scenes
    static bool HasInstance();
    static void DestroyInstance();
    static void Preload() { Instance(); }

    // ---- for screens ----
    const SoundContext* CurContext() const { return _curContext.get(); }
    CategoryType CurCategoryType() const { return _curContext ? _curContext->type : CategoryType::None; }
    void PauseSound();
    void ResumeSound();  // undoes any number of pauses
    /// Silent as long as one of its holders lives: a film, say, that may be left halfway.
    void PauseSoundFor(const Living& owner);
    void ResumeSoundFor(const Living& owner);
    /// Lower behind a reward's own sound, and up again.
    void AdjustVolume(float change);
    void ForceFadeOutAll(float fadeSpeed);
    void BeforeMoveAdventureArea() { ForceFadeOutAll(1); }
    void SetCustomMusicSelector(CustomMusicSelectorDelegate selector) { _customMusicSelector = std::move(selector); }
    void ChangeSoundContext(const SoundContext& context);
    void RefreshSoundContextByView(ViewType view) { ChangeSoundContext(CreateSoundContextByView(view)); }
    SoundContext CreateSoundContextByView(ViewType view) const;
    SoundContext CreateSoundContextByViewContext(const ViewContext& context) const;

    // ---- for battles ----
    void RefreshSoundContextByGameMode(const BattleSoundFacts& battle, bool isCutsceneOnly);
    void OnStageTrigger(CategoryType type);
    void OnSurvivalPvpPhaseChanged(bool isWorldBossAlarm);
    void OnChessBattleOverStep(bool isWin);
    void OnArenaBossAdded(int32_t race);
    /// When somebody of the player's side has fallen: how many of his group are lost and how many still stand.
    void OnActorDied(int32_t modeType, int32_t lost, int32_t alive);
    void OnActorSelectedByCollectionView(int32_t race);

    // ---- questions, answered by the features that know. Without an answer: no battle, no cutscene ----
    static inline Func<bool(BattleSoundFacts& battle, bool& isCutsceneOnly)> currentBattle;
    /// Whether the battle begins with a cutscene; then `ended` is called after it, and the battle's music waits for that.
    static inline Func<bool(Func<void()> ended)> introCutscene;

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    struct Ambience3DContext {
        CategoryType type;
        std::vector<Ref<Ambience3D>> ambiences;
    };

    void OnAfterStartupView(ViewBase& view);
    void OnBeforeCleanupView(ViewBase& view);
    void ChangeMusic();
    void ChangeAmbience();
    void Play3DAmbiences();
    void StopAll3DAmbience();
    void UnloadAll3DAmbience();
    bool IsInBattleView() const;
    void Forget();

    Ptr<SoundContext> _curContext, _nextContext;
    bool _isPaused = false;
    Holders pausers;
    BackgroundSoundFader _soundFader;
    std::vector<Ambience3DContext> _3DAmbienceContexts;
    int32_t introCutsceneTurn = 0;  // only the last battle's cutscene starts music
    CustomMusicSelectorDelegate _customMusicSelector;
};

}  // namespace game
