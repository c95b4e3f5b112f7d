#pragma once

#include "arena/IArenaGame.h"
#include "ui/LoadingScreen.h"
#include "ui/UIInfo.h"

namespace engine {
class UILabel;
class UITexture;
}  // namespace engine

namespace game {

class UIScreenFade;
struct Arena_GameEntryInfo;

/// A player of a dominion, with his best hero.
struct UIDominionLoadingScreenEntryInfoSource {
    Ptr<Arena_GameEntryInfo> entryInfo;
};
class UIDominionLoadingScreenEntryInfo : public UIInfo<UIDominionLoadingScreenEntryInfoSource> {
    COMPONENT(UIDominionLoadingScreenEntryInfo, UIInfo<UIDominionLoadingScreenEntryInfoSource>)
protected:
    void OnRefresh() override;
    void OnUpdate() override;

private:
    Ref<UILabel> labelTeamName, labelBattlePower, labelLoadingProgress;
    Ref<UITexture> texActorPort, texTier;  // texTier: his lamp among those who play for it
};

/// Before battles on live servers: all players load at the same time, and nobody begins before the others are there, unless somebody takes
/// very long.
///
/// The screen therefore stays after the load: it asks for the battle's state, enters, and goes when the server starts the battle, when
/// that isn't waiting any more, or when the line is lost. Whoever still loads at the start enters the battle that goes on.
class LoadingScreenContextArena : public LoadingScreenContext {
    COMPONENT(LoadingScreenContextArena, LoadingScreenContext)
public:
    void Begin(Func<void()> startLoad, float transitionDuration) final;
    void End() final;

protected:
    virtual void Cover(Func<void()> startLoad, float transitionDuration);
    virtual void Uncover();
    virtual void OnRefused(Arena::ResultCode) {}
    virtual void OnGameStarted() {}
    /// It began while the player was loading: does he still go in?
    virtual void OnLate(Func<void(bool)> decide) { decide(true); }
    virtual bool TellsWhenTooLate() const { return true; }
    /// Told to the other players.
    void ReportProgress(float progress);
    /// What he is asked now lies above this screen.
    void LetPopupsThrough();
    static Arena_GameEntryInfo* MyEntry();
    /// "{0} of {1} are here", with other words when nobody is missing or nobody else comes.
    void ShowWhoIsHere(bool (*isHere)(const Arena_GameEntryInfo&), const char* aloneKey);
    bool IsLoaded() const { return _done; }

    Ref<GameObject> root;
    Ref<UILabel> labelMsg;

private:
    void Close();
    void Enter();
    static void Entered(Arena::ResultCode result, bool tellsWhenTooLate);

    Ref<UIScreenFade> _screenFade;
    bool _done = false, _closed = false;
    bool _hasEntered = false, _isLate = false;
};

/// Both teams with their heroes.
class LoadingScreenContextDominion : public LoadingScreenContextArena {
    COMPONENT(LoadingScreenContextDominion, LoadingScreenContextArena)
public:
    void SetProgress(float progress) override { ReportProgress(progress); }

protected:
    void Cover(Func<void()> startLoad, float transitionDuration) override;
    void Uncover() override;
    bool TellsWhenTooLate() const override { return false; }

private:
    List<Ref<UIDominionLoadingScreenEntryInfo>> blueTeam, redTeam;
};

class LoadingScreenContextDuel : public LoadingScreenContextArena {
    COMPONENT(LoadingScreenContextDuel, LoadingScreenContextArena)
public:
    void SetProgress(float progress) override { ReportProgress(progress); }

protected:
    void OnUpdate() override;
};

class LoadingScreenContextRaid : public LoadingScreenContextArena {
    COMPONENT(LoadingScreenContextRaid, LoadingScreenContextArena)
public:
    void SetProgress(float progress) override;

protected:
    void Cover(Func<void()> startLoad, float transitionDuration) override;
    void OnUpdate() override;
    void OnRefused(Arena::ResultCode result) override;
    void OnLate(Func<void(bool)> decide) override;
};

class LoadingScreenContextWorldBoss : public LoadingScreenContextRaid {
    COMPONENT(LoadingScreenContextWorldBoss, LoadingScreenContextRaid)
protected:
    /// He greets his guests, and all of them look at him.
    void OnGameStarted() override;
};

}  // namespace game
