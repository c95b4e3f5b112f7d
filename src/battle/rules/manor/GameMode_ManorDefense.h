#pragma once

#include <vector>

#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameModes.h"
#include "data/ManorRecords.h"
#include "engine/object/Event.h"
#include "engine/object/Ref.h"

namespace game {

class MinionSpawnPoint;

/// Whose door is held, behind which towers, and who can be called for help. All of it is in here: no account is asked while it lasts.
struct ManorBattle : BattleFeature {
    const ManorData* manor = nullptr;
    Ptr<const ManorLayoutSchema> layout;
    List<Ptr<MercenarySchema>> hands = Empty;  // in the order of their slots

    /// Of the battle that goes on; null in another.
    static const ManorBattle* Current();
    /// As a screen begins it, but for who goes. Null: the manor has no such step.
    static Ptr<BattleViewParam> ParamOf(Ptr<ManorBattle> battle);
    static int32_t DegreeOf(const BattleViewParam& battle) { return battle.As<ManorBattle>()->layout->degree; }
};

/// Waves walk both ways to a manor's door, and whoever gets there takes a piece of it. Every foe who falls earns battle points, for which
/// hired hands come. After each wave one may choose a gift, at once or later.
///
/// What it has to say is told by Said; it shows nothing itself.
class GameMode_ManorDefense : public GameMode_BattleContentsManual, public Living {
public:
    GameMode_ManorDefense();

    void Init() override;
    void SetObjectives() override;
    void ShowSubUI() override;
    std::optional<HeroWatch> WatchOf(IActor& hero) const override;

    // ---- waves ----
    int MaxWave() const override;
    float CalcWaveLength(int wave) const override;
    float GetWaveDelay(int) const override { return 0; }
    bool IsSkippableWave(int wave) const override;
    void SetSkippableWave(int wave, int enemyCountToCheck) override;

    // ---- what is left ----
    int Degree() const { return _degree; }
    int Life() const override { return _life; }
    int MaxLife() const override { return _maxLife; }
    void IncLife(int amount) override { _life = std::min(_life + amount, _maxLife); }
    void DecLife(int amount) override { _life = std::max(_life - amount, 0); }
    /// Degree and points in one number, see ManorDefenseBalanceData::ExtractScore.
    int CalcScore() const override;

    // ---- battle points, and who comes for them ----
    int BattlePoint() const { return _bp; }
    bool IncBattlePoint(int amount) override;
    /// Somebody who stays for a while. Null: he can't come now, and Said why.
    IActor* SpawnManorDefenseMercenary(const MercenaryData& data, int32_t upgradeCnt, Vec3 pos);
    /// Seconds until another of that type may come; 0: now.
    float GetMercenaryCoolTime(int32_t type) const;

    // ---- gifts ----
    const List<Ptr<WaveClearRewardData>>& UnusedWaveClearRewards() const { return _unusedRewards; }
    const List<Ptr<WaveClearRewardData>>& UsedWaveClearRewards() const { return _usedRewards; }
    /// For how many waves one may still choose.
    int SelectableWaveClearRewardCount() const;
    /// The others of its wave are gone with it. False: it isn't offered.
    bool UseWaveClearReward(const WaveClearRewardData& reward);

    Event<const String&> Said;

protected:
    void OnPlay() override;
    void OnUpdate(float seconds) override;

private:
    struct SkippableWave {
        int wave, minionCount;  // 0: however many are left
        bool enabled;
    };
    struct Mercenary {
        Ref<IActor> actor;
        float lifeTime;
    };
    struct CoolTime {
        int32_t type;
        float time;
    };
    struct Helped {
        Ref<IActor> hero;
        float time;
    };
    void UpdateMercenaries(float seconds);
    void UpdateFullAutoAI(float seconds);

    const ManorBattle* _battle = nullptr;
    int _degree = 0, _life = 1, _maxLife = 0, _bp = 0;
    mutable std::vector<SkippableWave> _skippableWaves;
    std::vector<Mercenary> _mercenaries;
    std::vector<CoolTime> _coolTimes;
    std::vector<Helped> _helped;  // heroes for whom somebody was called by himself
    List<Ptr<WaveClearRewardData>> _unusedRewards = Empty, _usedRewards = Empty;
};

}  // namespace game
