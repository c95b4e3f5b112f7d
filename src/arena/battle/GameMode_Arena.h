#pragma once

#include <memory>

#include "arena/battle/ArenaStage.h"
#include "arena/battle/LiveGround.h"
#include "battle/rules/stage/GameMode.h"

namespace game {

class NetworkService;

/// What all battles on live servers have in common: who fights, how long, and how it ends is told by the server. Nobody stops it for the
/// others. A line that was lost is mended in the middle of it.
///
/// Raids, duels and the like derive from it.
class GameMode_Arena : public GameMode {
public:
    GameMode_Arena();
    void Init() override;
    float RemainTime() const override;
    float PlayTime() const override;
    bool Pausable() const override { return false; }
    void OnControlStateChanged(ControlState) override {}
    void OnCompleteLoadingView() override;
    void ShowSubUI() override;

    bool CanControlPlayer() const override;
    bool CanUseAutoBattleMode(AutoBattleModeType mode) const override { return mode == AutoBattleModeType::Manual; }
    /// Whom this machine leads for others, he leads himself.
    AutoBattleModeType GetAutoBattleModeOfActor(const IActor& actor) const override;
    AutoBattleModeType GetAutoBattleModeOfActorGroup(const ActorGroup& group) const override;
    AISkillUseModeType AiSkillUseMode() const override { return AISkillUseModeType::Full; }
    /// For the looks of those that derive from it.
    static bool ShouldShowOffscreenIndicators(const IActor& actor);

    /// The player's own heroes fight by themselves, too: for whoever only watches.
    bool playsItself = false;

    bool AskBeforeExit() override;
    /// Gives up, and goes home.
    void Retire() override;
    /// Home, where he is told how it ends.
    static void GoBackEarly();

protected:
    void OnUpdate(float seconds) override;
    /// Where the other panels leave room for it.
    virtual String LatencyTemplate() const { return Empty; }
    /// The line stands again, and the battle is as its server has it: everybody in it was made anew, which the panels are told.
    virtual void OnReconnect() { ShowSubUI(); }
    virtual void GoHome();
    /// What somebody hears who would lose by leaving what he has won; null: he may go.
    virtual const char* WhyStay() const;

private:
    void OnDisconnect(NetworkService& service);
    struct Search;
    void TryReconnect(const String& ip, int32_t port, std::shared_ptr<Search> search = nullptr);
    static void Listen(NetworkService& service);

    ArenaStage server;
    LiveGround ground;
    int64_t patience = 8000;  // ms with a line on which nothing comes
    mutable float _playTime = 0, _remainTime = 0;
    mutable int64_t _endTick = 0;  // by the clock of this client
};

}  // namespace game
