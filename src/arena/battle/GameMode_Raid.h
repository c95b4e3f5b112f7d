#pragma once

#include "arena/battle/GameMode_Arena.h"

namespace game {

class IActor;
class NS_Arena;

/// Several fight one boss: raids, and great bosses, which derive from this. Whoever likes lets his hero fight by himself, and those whom
/// his machine leads for others do as he does.
class GameMode_Raid : public GameMode_Arena {
public:
    GameMode_Raid();
    void Init() override;
    void ShowSubUI() override;

    bool CanUseAutoBattleMode(AutoBattleModeType mode) const override { return mode != AutoBattleModeType::SemiAuto; }
    /// Once the battle is over everybody walks by hand.
    AutoBattleModeType AutoBattleMode() const override;
    void SetAutoBattleMode(AutoBattleModeType mode) override;
    AutoBattleModeType GetAutoBattleModeOfActor(const IActor& actor) const override;

    // A touch on the face of a fallen hero mends him.
    bool CanChangeDeadActor(const IActor& fallen) const override;
    void ChangeActorOnDead(IActor& fallen) override;

    // The boss has a panel of his own.
    void OnSpawn(IActor&) override {}
    void OnDead(IActor&) override {}

protected:
    /// By which the chat's room is called.
    virtual const char* ChatName() const { return "raid"; }
    /// To the camp: the room from which they came is gone.
    void GoHome() override;

private:
    void Listen(NS_Arena& arena);
    void ReviveByHimself(IActor& fallen) const;

    AutoBattleModeType _autoBattleMode = AutoBattleModeType::Manual;
};

}  // namespace game
