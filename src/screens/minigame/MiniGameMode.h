#pragma once

#include <algorithm>

#include "core/Game.h"
#include "engine/object/Ref.h"

namespace game {

/// One play of a stall's game: whether it runs, and how long it still may. Made anew for each play.
class MiniGameMode {
public:
    virtual ~MiniGameMode() = default;

    /// Takes over the rules, before the play begins.
    virtual void Init() {}
    void Start() {
        IsStarted = true;
        OnStart();
    }
    void End() {
        IsEnded = true;
        OnEnd();
    }
    void Update(float seconds) { OnUpdate(seconds); }

    bool IsStarted = false, IsEnded = false;
    bool IsRunning() const { return IsStarted && !IsEnded; }

    // ---- seconds. A game without a limit has the duration 0 ----
    virtual float PlayTime() const { return 0; }
    virtual float RemainTime() const { return 0; }
    virtual float Progress() const { return 0; }  // 0 at the start, 1 when the time is up
    virtual float TimeAttackDuration() const { return 0; }

protected:
    virtual void OnStart() {}
    virtual void OnEnd() {}
    virtual void OnUpdate(float) {}
};

/// A game against the clock.
class TimedMiniGameMode : public MiniGameMode {
public:
    float PlayTime() const override { return _playTime; }
    float RemainTime() const override { return std::max(0.0f, _duration - _playTime); }
    float Progress() const override { return _duration > 0 ? _playTime / _duration : 0; }
    float TimeAttackDuration() const override { return _duration; }

protected:
    void OnUpdate(float seconds) override {
        if (!IsEnded) _playTime += seconds;
    }
    float _playTime = 0, _duration = 0;
};

class MiniGameMode_CookingRecipe : public TimedMiniGameMode {
public:
    void Init() override;

protected:
    void OnEnd() override;
};

class MiniGameMode_KnifeHit : public TimedMiniGameMode {
public:
    void Init() override;
};

class MiniGameMode_EllaDefense : public MiniGameMode {
protected:
    void OnEnd() override;
};

/// The world runs faster than the clock on the wall, which the player has.
class MiniGameMode_MobDivision : public TimedMiniGameMode {
public:
    /// The speed ends with this screen, however it is left.
    explicit MiniGameMode_MobDivision(const Living& screen) : _screen(screen) {}
    ~MiniGameMode_MobDivision() override;
    void Init() override;

protected:
    void OnStart() override;
    void OnEnd() override;
    void OnUpdate(float seconds) override { TimedMiniGameMode::OnUpdate(seconds / _timeScale); }

private:
    const Living& _screen;
    float _timeScale = 1;
};

}  // namespace game
