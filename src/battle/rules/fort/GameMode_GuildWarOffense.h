#pragma once

#include <memory>
#include <vector>

#include "battle/rules/fort/GuildFortressArea.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/rules/stage/GameModes.h"
#include "data/GuildWarRecords.h"

namespace game {

/// Whose fort is attacked, and who can be called for help.
struct GuildWarBattle : BattleFeature {
    Ptr<GuildWarFortressSchema> fortress;                 // with its owner's company
    List<Ptr<GuildWarFortressUnitSchema>> units = Empty;  // the attacker's own: his hired hands among them can be called
    String guildId = Empty;
    int32_t type = 0;  // of the fort

    /// Of the battle that goes on; null in another.
    static const GuildWarBattle* Current();
    /// As a screen begins it. Null: there is no such season.
    static Ptr<BattleViewParam> ParamOf(Ptr<GuildWarBattle> battle);
};

/// Through a fort, room by room. Between two rooms everybody rests, and others may come in for those who are spent; what one has lost he
/// has lost. It is won when no room ahead is held, or when the player has had enough.
///
/// What it has to say is told by its events; it shows nothing itself.
class GameMode_GuildWarOffense : public GameMode_BattleContentsManual, public Living {
public:
    enum class State : int32_t {
        None,
        PreBattle,  // before a room: it begins when the player wants it
        Battle,
        PostBattle  // the room is free, and the next one waits
    };

    GameMode_GuildWarOffense();

    float Progress() const override;
    float PlayTime() const override { return _playTime; }  // in this room
    float TimeAttackDuration() const override;
    IActor* DefaultControlActor() const override { return IsInIntermission() ? nullptr : Leader(); }
    bool CanControlPlayer() const override;
    bool IsResting() const override { return IsInIntermission(); }
    bool Pausable() const override { return _state != State::PreBattle && GameMode_BattleContentsManual::Pausable(); }
    AutoBattleModeType GetAutoBattleModeOfActor(const IActor& actor) const override;
    AutoBattleModeType GetAutoBattleModeOfActorGroup(const ActorGroup& group) const override;
    void Init() override;
    void SetObjectives() override;
    void ShowSubUI() override;
    bool ShouldChange(const IActor& actor) const override;

    // ---- how far it has come ----
    State CurState() const { return _state; }
    bool IsInIntermission() const { return _state == State::PreBattle; }
    const GuildFortressArea* CurArea() const { return _curArea; }
    int32_t MaxAreaCount() const { return int32_t(_areas.size()); }
    const List<float>& AreaClearTimes() const { return _clearTimes; }
    /// Of the room that wasn't taken; none while one is between two.
    int32_t EnemyNumInCurArea() const;
    int32_t KillNumInCurArea() const;
    float TimeToWarp() const { return _untilWarp; }

    // ---- who goes on ----
    const String& LeaderId() const { return _leaderId; }
    /// False: he isn't here.
    bool SetLeader(std::string_view actorId);
    bool IsUsableHero(std::string_view actorId) const;
    int32_t GetHeroUseCount(std::string_view actorId) const;
    bool IsInGroup(std::string_view actorId) const;
    /// `next` comes in for him; null: nobody does. Without a `curActorId` he takes a free place.
    bool ChangeHero(const String& curActorId, const Ptr<ActorSchema>& next);
    /// In a battle that plays itself the strongest who hasn't fought yet comes in for whoever is spent. False: he stays.
    bool CheckAndDoAutoChange(IActor& actor);
    void ChangeAllGroupActors();

    // ---- what the player does; a refusal is Said ----
    /// Whoever leads is led again, and StartBattle follows as soon as one looks at him. False: they can't go in yet.
    bool PrepareBattle();
    /// A key of the reason why they can't go into the next room; null: they can.
    const char* WhyNotYet() const;
    void StartBattle();
    void GiveUp();
    /// Nobody can rest before a room: who wants to leave is asked there.
    bool AskBeforeExit() override;
    bool SummonMercenary(std::string_view unitId);
    /// A key of the reason why no hired creature can be called now; null: one can.
    const char* WhyNobodyComes() const;
    const List<Ptr<GuildWarFortressUnitSchema>>& Mercenaries() const { return _mercenaries; }
    float MercenarySummonCoolTime() const { return _mercenarySummonCoolTime; }  // 0: now

    Event<State> StateChanged;
    Event<> HeroesChanged;
    Event<const String&> Said;
    Event<> ExitWanted;  // before a room
    /// From this second in the room on everybody has these, too.
    Event<float, const List<int32_t>&> EverybodyBuffed;

protected:
    void OnStart() override;
    void OnUpdate(float seconds) override;

private:
    struct Arrival {
        Ref<IActor> actor;
        float time;
    };
    IActor* Leader() const;
    void ChangeState(State state);
    void EnterArea(GuildFortressArea& area);
    void Warp(IActor& actor, Vec3 place);
    void UpdateArrivals(float seconds);
    void UpdateTimeBuffs();
    void BuffEverybody();
    void OnClearArea();
    IActor* CreateHero(const Ptr<ActorSchema>& hero, const IActor* inPlaceOf);

    const GuildWarBattle* _battle = nullptr;
    State _state = State::None;
    float _playTime = 0, _untilWarp = 0, _mercenarySummonCoolTime = 0;
    std::vector<std::unique_ptr<GuildFortressArea>> _areas;
    GuildFortressArea* _curArea = nullptr;
    List<float> _clearTimes = Empty;
    std::vector<Arrival> _arrivals;
    List<Ptr<GuildWarFortressUnitSchema>> _mercenaries = Empty;

    static constexpr int32_t Fallen = -1;  // as a use count: he lay there when a room was taken
    Dict<String, int32_t> _heroUseCounts;
    Dict<String, float> _heroHps;  // of those who have gone out
    Dict<String, int32_t> _heroPowers;
    List<String> _notUsableHeros = Empty;
    String _leaderId = Empty;

    List<int32_t> _extraBuffOps = Empty;
    float _timeBuffTimer = 0;
};

}  // namespace game
