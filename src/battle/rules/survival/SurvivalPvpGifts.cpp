/*
 * Turns a bonus of the run into a gimmick for one door. Create picks the kind: the wall and the
 * mimic enter when the battle state starts, while the buff chest and the potion wait for a boss or
 * a leader to fall. Winnings go into the shared context as gold, chest pairs or buffs; the potion
 * heals the heroes directly. Those that put an actor into the ring hold it in _actor and clear
 * that when it dies or leaves, which also stops their Update.
 */
#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/mind/AISystem.h"
#include "battle/rules/skill/HealCmd.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageDropManager.h"
#include "battle/rules/survival/SurvivalPvpGimmick.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"

// The Button Wall, the False Chest, and what great foes leave behind. A gift's seed says what is in it, here and at the servers.

namespace game {

// Each call but the last pays about a hundredth of the total, up to a fifth more or less. Of 1000
// gold the base is 10; a random 0 makes it 8, and 0.5 leaves it at 10. The last call pays whatever
// remains, so the rounding and the spread even out there; calls after it give 0.
int32_t GoldDistributor::Distribute() {
    constexpr float Share = 0.01f, Spread = 0.2f;
    if (_totalCoinDropCount <= 1) {
        _totalCoinDropCount = 0;
        return std::exchange(_remainedGoldAmt, 0);
    }
    --_totalCoinDropCount;
    const int32_t base = int32_t(float(_totalGoldAmount) * Share);
    const int32_t amount = base + int32_t(float(base) * (2 * _random.NextFloat() - 1) * Spread);
    _remainedGoldAmt -= amount;
    return amount;
}

namespace {

/// It has got away.
void Escape(IActor& actor) {
    actor.CantBeTarget = true;
    actor.EffectSystem().PlayEffect("Effect/Common/Effect_Common_Playerteleport_01", true);
    SurvivalPvpActorCreator::LetGo(actor);
}
void Drop(const char* name, const IActor& from, float radius, Func<void(StageObject&)> taken) {
    // Without a drop manager nothing falls, and `taken` is never called.
    if (auto* drops = Stage::Instance()->Object().Get<StageDropManager>()) drops->Drop(name, from, radius, std::move(taken));
}

class SurvivalPvpGift : public SurvivalPvpGimmick {
public:
    SurvivalPvpGift(SurvivalPvpContext& context, const SurvivalPvpBonusStateSchema& state)
        : SurvivalPvpGimmick(context, state.cycle), _idx(state.idx), _seed(state.seed) {}

protected:
    List<Ptr<GameResourceData>> Rewards() const {
        // A fresh generator from the gift's own seed gives the same rewards however often this is
        // asked, and leaves the door's generator untouched.
        MersenneTwister random(_seed);
        return StageRows().MakeSurvivalPvpBonusRewards(_idx, random);
    }
    int32_t _idx, _seed;
    Ref<IActor> _actor;
};

// ---- the Button Wall: every blow shakes gold out of it, and it runs ----

class SurvivalPvpGimmick_GoldMonster : public SurvivalPvpGift {
public:
    using SurvivalPvpGift::SurvivalPvpGift;

    void OnStartState(SurvivalPvpStateType type) override {
        if (type == SurvivalPvpStateType::Battle && IsItsCycle()) Spawn();
    }
    void Update(float) override {
        // Counted in battle time from the moment it appeared, not in play time.
        if (!_actor || !IsTime(_spawnedBattleTime + Rows().goldWallDespawnTime)) return;
        Escape(*_actor);
        _actor = nullptr;
    }

private:
    static const SurvivalPvpData& Rows() { return *StageRows().survivalPvpData; }
    void Spawn() {
        const auto points = Stage::Instance()->Layout()->GetAllStartPointsWithTeamFlag(TeamFlagType::Blue);
        if (points.empty()) return;
        // Drawn from the battle's general random source, so the door's own sequence isn't moved on
        // by it.
        const StartPoint& point = *points[size_t(BattleRandom::Range(0, int32_t(points.size())))];
        _actor = SurvivalPvpActorCreator::Create({.race = SurvivalPvpConsts::RaceTypeForGoldWall, .pos = point.Object().Position()});
        if (!_actor) return;
        _actor->AISystem().ChangeAIType(int32_t(ActorAIType::SurvivalPvp_Npc));
        _actor->Group().AddGroupAI(ActorGroup::AIType::Wander);
        _actor->Group().AddGroupAI(ActorGroup::AIType::KeepPoint);
        SetKeepPoint();
        _spawnedBattleTime = Context().BattleTime();
        Announce(SurvivalPvpConsts::RaceTypeForGoldWall, 0);
        if (StageRows().GetSurvivalPvpBonusData(_idx))
            _distributor = std::make_unique<GoldDistributor>(
                _seed, GameResourceDataUtil::GetTotalPointReward(Rewards(), GameResourceType::Gold), _actor->Parameter().MaxLife());
        _actor->Events().Damaged.Add(this, [this](IActor&, const DamageInfo&) { OnDamaged(); });
        // Clearing the actor ends the despawn check in Update, and clearing the distributor ends
        // the payouts.
        _actor->Events().Died.Add(this, [this](IActor& wall, IActor* killer) {
            Context().Fell(wall, killer, -1);
            _actor = nullptr;
            _distributor = nullptr;
        });
    }
    /// Never where it is already: whoever strikes it sees it run.
    void SetKeepPoint() {
        auto places = Stage::Instance()->Layout()->GetDummyPointsWithKey("goldWall");
        // With places A, B and C and the wall sent to B, only A and C are left to draw from. A
        // single place is kept, or there would be nowhere to go. On the first call _place is null
        // and nothing is removed.
        if (places.size() > 1) std::erase(places, _place);
        if (places.empty()) return;
        _place = places[size_t(BattleRandom::Range(0, int32_t(places.size())))];
        _actor->AISystem().SetKeepPoint(_place->Object().Position(), _place->range);
    }
    void OnDamaged() {
        constexpr int32_t LastCoins = 10;
        SetKeepPoint();
        if (!_distributor) return;
        // An ordinary blow drops one coin, the deadly one splits its share into ten equal ones: 57
        // gold become ten coins of 5. A share too small to give each coin 1 drops none.
        const int32_t coins = _actor->CurHp() <= 0 ? LastCoins : 1, amount = _distributor->Distribute() / coins;
        for (int32_t i = 0; amount >= 1 && i < coins; ++i)
            Drop("Coin", *_actor, 2 * _actor->Radius(), [this, amount](StageObject& coin) {
                // Gold counts only when the coin is taken, not when it falls.
                Context().BonusGold += amount;
                Stage::Instance()->Object().Get<StageDropManager>()->GetEvent(StageDropType::Coin, amount, coin);
            });
    }

    std::unique_ptr<GoldDistributor> _distributor;
    const DummyPoint* _place = nullptr;
    float _spawnedBattleTime = 0;
};

// ---- the False Chest: it tiptoes from one side of the ring to the other ----

class SurvivalPvpGimmick_TreasureMimic : public SurvivalPvpGift {
public:
    using SurvivalPvpGift::SurvivalPvpGift;

    void OnStartState(SurvivalPvpStateType type) override {
        if (type == SurvivalPvpStateType::Battle && IsItsCycle()) Spawn();
    }
    void Update(float) override {
        constexpr float Near = 0.3f;
        if (!_actor) return;
        // Within 0.3 of a point the next one becomes the goal, and the move order follows on the
        // next update. It appears on the first point, so it soon heads for the second. After the
        // last one the actor is cleared at once, so the index is never used past the end of the
        // list.
        if (MathHelper::Distance2D(_actor->Position(), _wayPointList[_curWayPointIdx]) > Near) {
            _actor->ActionSystem().MoveTo(_wayPointList[_curWayPointIdx], MoveType::Normal, false);
        } else if (++_curWayPointIdx == _wayPointList.size()) {
            _actor->ActionSystem().ForceStop();
            Escape(*_actor);
            _actor = nullptr;
        }
    }

private:
    /// From one end to the other; luck says from which.
    std::vector<Vec3> GetWayPoints() {
        auto places = Stage::Instance()->Layout()->GetDummyPointsWithKey("mimic");
        const int32_t last = int32_t(places.size()) - 1;
        Shuffle(Context().CurCycleRandom(), places);
        const auto end = std::ranges::find_if(places, [last](const DummyPoint* place) { return place->id == 0 || place->id == last; });
        const bool isForward = end != places.end() && (*end)->id == 0;
        std::ranges::sort(places, {}, [isForward](const DummyPoint* place) { return isForward ? place->id : -place->id; });
        std::vector<Vec3> way;
        for (const DummyPoint* place : places) way.push_back(place->Object().Position());
        return way;
    }
    void Spawn() {
        _wayPointList = GetWayPoints();
        if (_wayPointList.empty()) return;
        // It doesn't think for itself because Update leads it from point to point. Its level comes
        // from the door's monsters, so those must have been set up before.
        _actor = SurvivalPvpActorCreator::Create({.race = SurvivalPvpConsts::RaceTypeForMimic,
                                                  .pos = _wayPointList.front(),
                                                  .forward = _wayPointList.back() - _wayPointList.front(),
                                                  .level = Context().StrongestLevel(),
                                                  .thinks = false});
        if (!_actor) return;
        _actor->ModelData().moveSpeed = StageRows().survivalPvpData->mimicMoveSpeed;
        Announce(SurvivalPvpConsts::RaceTypeForMimic, 0);
        _actor->Events().Died.Add(this, [this](IActor& chest, IActor* killer) { OnDied(chest, killer); });
    }
    void OnDied(IActor& mimic, IActor* killer) {
        constexpr int32_t Rare = 3;
        // The rewards are worked out here only to choose how the chest looks; nothing is handed
        // out yet.
        const bool isRare = std::ranges::any_of(Rewards(), [](const Ptr<GameResourceData>& reward) {
            return GameResourceType(reward->type) == GameResourceType::Item && reward->item && reward->item->rarity >= Rare;
        });
        Drop(isRare ? "RareChest" : "NormalChest", mimic, mimic.Radius(), [this](StageObject&) {
            // Index and seed must go in together and in this order, as the list is read in pairs
            // and its length halved gives the number of chests. They are added only when the chest
            // is picked up.
            Context().BonusChestIdxs.push_back(_idx);
            Context().BonusChestIdxs.push_back(_seed);
        });
        Context().Fell(mimic, killer, -1);
        _actor = nullptr;
    }

    std::vector<Vec3> _wayPointList;
    size_t _curWayPointIdx = 0;
};

// ---- the Gilded Trunk: the first great foe of its door leaves it, and there is strength in it ----

class SurvivalPvpGimmick_BuffChest : public SurvivalPvpGift {
public:
    using SurvivalPvpGift::SurvivalPvpGift;

    void OnOppActorDead(IActor& actor) override {
        if (_dropped || !IsItsCycle() || !Context().IsBossMonster(actor.Parameter().ActorId())) return;
        // Set before anything can fail, so a boss without a buff to leave still uses up the only
        // chance.
        _dropped = true;
        const int32_t buff = StageRows().GetSurvivalPvpRandomBuff(_seed, _idx);
        if (buff < 1) return;
        _actor = SurvivalPvpActorCreator::Create(
            {.race = SurvivalPvpConsts::RaceTypeForBuffChest, .pos = actor.Position(), .hasBar = false, .thinks = false});
        if (!_actor) return;
        _remainTime = StageRows().survivalPvpData->chestDespawnTime;
        _actor->Events().Died.Add(this, [this, buff](IActor& chest, IActor* killer) {
            // The fall is told first and the buff added after it, so listeners hear of the chest
            // before they hear of the changed strength.
            Context().Fell(chest, killer, buff);
            Context().AddNewBuff(buff);
            _actor = nullptr;
        });
    }
    void Update(float seconds) override {
        // The time runs only while the chest stands. If nobody breaks it before then, it goes and
        // its buff is lost.
        if (!_actor || (_remainTime -= seconds) > 0) return;
        SurvivalPvpActorCreator::LetGo(*_actor);
        _actor = nullptr;
    }

private:
    float _remainTime = 0;
    bool _dropped = false;
};

// ---- a draught: the first leader of his door has it with him ----

class SurvivalPvpGimmick_Potion : public SurvivalPvpGift {
public:
    using SurvivalPvpGift::SurvivalPvpGift;

    void OnOppActorDead(IActor& actor) override {
        // Later leaders of the same door leave nothing, and neither do ordinary opponents.
        if (_dropped || !IsItsCycle() || !Context().IsOppLeader(actor.Parameter().ActorId())) return;
        _dropped = true;
        Drop("Potion", actor, 0, [](StageObject&) {
            const ActorGroup* group = Stage::PlayerGroup();
            if (!group) return;
            for (const auto& hero : group->Actors()) {
                // Checked when the potion is taken, not when it drops: whoever is alive then is
                // healed, and actors in the group who don't belong to the team are passed over.
                if (!hero || hero->IsDead() || !Team().FindActor(hero->Parameter().ActorId())) continue;
                // Maximum health is cut to a whole number before the ratio and the result once
                // more: 1234.7 at 0.3 gives 370.
                const int32_t amount = int32_t(StageRows().survivalPvpData->potionRecoverRatio * float(int32_t(hero->MaxHp())));
                hero->Exec(&UsePotionCmd::Create(*hero, float(amount)));
            }
        });
    }

private:
    bool _dropped = false;
};

}  // namespace

// The caller has to expect null, both for an index without a row and for a bonus type that has no
// gimmick here.
SurvivalPvpGimmickPtr SurvivalPvpGifts::Create(SurvivalPvpContext& context, const SurvivalPvpBonusStateSchema& state) {
    const SurvivalPvpBonusData* bonus = StageRows().GetSurvivalPvpBonusData(state.idx);
    if (!bonus) return nullptr;
    switch (bonus->bonusType) {
        case SurvivalPvpBonusType::Gold:
            return std::make_unique<SurvivalPvpGimmick_GoldMonster>(context, state);
        case SurvivalPvpBonusType::Item:
            return std::make_unique<SurvivalPvpGimmick_TreasureMimic>(context, state);
        case SurvivalPvpBonusType::Buff:
            return std::make_unique<SurvivalPvpGimmick_BuffChest>(context, state);
        case SurvivalPvpBonusType::Potion:
            return std::make_unique<SurvivalPvpGimmick_Potion>(context, state);
    }
    return nullptr;
}

}  // namespace game
