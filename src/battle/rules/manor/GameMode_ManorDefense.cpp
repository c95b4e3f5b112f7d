/*
 * Runs the battle for a manor's door. Init takes the manor from the running battle, subscribes to
 * deaths and wave starts, through which battle points and gifts come in, and sets up the towers.
 * OnUpdate then starts the next wave once the field is clear, ages the hired hands, and under
 * FullAuto spends gifts and points by the same methods that a screen would call. Those paths share
 * _bp, _life, _coolTimes and _unusedRewards, so the checks sit in the spending methods themselves.
 */
#include "battle/rules/manor/GameMode_ManorDefense.h"

#include <algorithm>

#include "account/hero/AbilityUtility.h"
#include "account/hero/SkillDescTool.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/manor/ManorBuilder.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/MinionSpawnPoint.h"
#include "battle/rules/stage/Stage.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ManorDataUtil.h"
#include "data/StageRecords.h"
#include "engine/text/Format.h"
#include "text/Localizer.h"

namespace game {
namespace {

const ModeOf<GameMode_ManorDefense> mode(GameModeType::ManorDefense);

template <class Visit>
void ForEachPoint(Visit visit) {
    if (const StageLayout* layout = Stage::Instance() ? Stage::Instance()->Layout() : nullptr)
        for (const auto& point : layout->All<MinionSpawnPoint>())
            if (point) visit(*point);
}

}  // namespace

const ManorBattle* ManorBattle::Current() {
    const Stage* stage = Stage::Instance();
    return stage && stage->Battle() ? stage->Battle()->As<ManorBattle>() : nullptr;
}

Ptr<BattleViewParam> ManorBattle::ParamOf(Ptr<ManorBattle> battle) {
    const int32_t degree = battle->layout->degree;
    const auto param = std::make_shared<BattleViewParam>();
    param->battleType = BattleType::ManorDefense;
    param->contentsType = BattleContentsType::ManorDefense;
    param->modeType = GameModeType::ManorDefense;
    param->stageData = BattleViewParam::StageOf(ManorDataUtil::GetStageId(*battle->manor, degree));
    param->customLayoutId = ManorDataUtil::GetLayoutId(*battle->manor, degree);
    param->levelSceneNames = {battle->manor->levelName};
    // Moved last, because the lines above still read the manor and the layout through this
    // pointer.
    param->feature = std::move(battle);
    return param->stageData ? param : nullptr;
}

GameMode_ManorDefense::GameMode_ManorDefense() {
    traits.shouldPlayReadyAnimation = traits.hasWave = true;
    traits.battleKind = BattleType::ManorDefense;
}

void GameMode_ManorDefense::Init() {
    GameMode_BattleContentsManual::Init();
    _battle = ManorBattle::Current();
    Stage& stage = *Stage::Instance();
    // DegreeOf looks into the ManorBattle without a check, so this has to come before it. In
    // another battle nothing is subscribed and no tower is built.
    if (!_battle) return;
    _degree = ManorBattle::DegreeOf(*stage.Battle());
    if (const ManorDegreeData* row = _battle->manor->GetDegreeData(_degree)) _life = _maxLife = row->life;
    // No side is asked here: a death is worth whatever BattlePoint that actor carries.
    ActorManager::Instance().ActorDied.Add(this, [this](IActor& actor) { _bp += actor.BattlePoint; });
    stage.WaveStartedEvent.Add(this, [this](int wave) {
        // The start of a wave brings the gifts of the one before it: as wave 3 starts, those of
        // wave 2 are offered. They are appended together, and SelectableWaveClearRewardCount
        // counts on their standing side by side.
        for (const auto& reward : ManorDataUtil::GetWaveClearRewards(*_battle->manor, wave - 1)) _unusedRewards.push_back(reward);
    });
    ManorBuilder::Load(*_battle->manor, *_battle->layout, true);
}

void GameMode_ManorDefense::SetObjectives() {
    GameObjectiveManager& judge = GameObjectiveManager::Instance();
    judge.Add(GameObjectiveConditionType::AllWaveEnemyDead, GameObjectiveType::Victory);
    judge.Add(GameObjectiveConditionType::AllPlayerDead, GameObjectiveType::Defeat);
    judge.Add(GameObjectiveConditionType::Life, GameObjectiveType::Defeat);  // none is left
}

void GameMode_ManorDefense::ShowSubUI() {
    GameMode::ShowSubUI();
    ShowPanel({.name = "UIBattleWaveProgress", .templateName = "UIBattleWaveProgressWithLife"});
    ShowPanel({.name = "UIBattleManorDefense"});
}

/// Left to themselves they keep to the posts, the one by the door first: who is past them costs a piece of the manor, and can't be caught.
/// Whoever is led is told when to strike.
std::optional<GameMode::HeroWatch> GameMode_ManorDefense::WatchOf(IActor& hero) const {
    constexpr float CloseBy = 2.5f, Around = 5, Far = 10, WellWithin = 0.95f;
    using enum AutoBattleModeType;
    const AutoBattleModeType how = GetAutoBattleModeOfActor(hero);
    const StageLayout* layout = Stage::Instance()->Layout();
    // Without FullAuto there is no post to keep to, just a reach: 2.5 for whoever is controlled
    // under SemiAuto, 5 for the rest.
    if (how != FullAuto) return HeroWatch{{}, hero.IsControlled() && how == SemiAuto ? CloseBy : Around};
    // Hired hands are Npc and end here too, as do heroes on a layout without a common defence
    // point.
    if (hero.ActorType != ActorType::Hero || !layout || !layout->GetFriendCommonDefensePoint()) return HeroWatch{{}, Far};
    for (const auto& post : layout->All<WayPoint>()) {
        if (!post || post->wayType != WayPointType::FriendCommon) continue;
        // The reach stays a little inside the post's own range: a range of 8 gives 7.6.
        const HeroWatch watch{post->Object().Position(), post->defenseMode_KeepRange * WellWithin};
        const IActor* nearest = hero.AISystem().GetNearestTarget(*watch.center);
        // The first post with a target in reach wins, even if a later one has a foe closer to it.
        // The order of the layout therefore decides.
        if (nearest && MathHelper::ActorDistanceWithRadius(*watch.center, *nearest) <= watch.reach) return watch;
    }
    // No post has a target in reach, so this watch has no centre and a reach of 0.
    return HeroWatch{{}, 0};
}

// ---- waves ----

int GameMode_ManorDefense::MaxWave() const {
    int last = 0;
    ForEachPoint([&](const MinionSpawnPoint& point) { last = std::max(last, int(point.MaxWave())); });
    return last;
}
float GameMode_ManorDefense::CalcWaveLength(int wave) const {
    // Starts below zero, so that -1 comes back when there is no spawn point at all.
    float longest = -1;
    ForEachPoint([&](const MinionSpawnPoint& point) { longest = std::max(longest, point.GetWaveLength(wave)); });
    return longest;
}
void GameMode_ManorDefense::SetSkippableWave(int wave, int enemyCountToCheck) {
    // The first call for a wave counts: a second one changes neither its number of foes nor what
    // was already enabled.
    if (std::ranges::find(_skippableWaves, wave, &SkippableWave::wave) == _skippableWaves.end())
        _skippableWaves.push_back({wave, enemyCountToCheck, false});
}
// Asking can change the answer for good, which is why the list is mutable. With a count of 3, a
// current wave with 5 minions left isn't skippable yet; at 3 it becomes so and stays so when more
// arrive. It has to be asked while the wave is current, or the moment passes unnoticed.
bool GameMode_ManorDefense::IsSkippableWave(int wave) const {
    const auto found = std::ranges::find(_skippableWaves, wave, &SkippableWave::wave);
    // A wave that was not registered can't be skipped, nor can the last one, as nothing follows
    // it.
    if (found == _skippableWaves.end() || wave >= MaxWave()) return false;
    int left = 0;
    ForEachPoint([&](const MinionSpawnPoint& point) { left += int(point.TotalMinionCount()); });
    const bool isCurrent = Stage::Instance() && Stage::Instance()->CurWave() == wave;
    found->enabled |= isCurrent && (found->minionCount == 0 || left <= found->minionCount);  // and so it stays, whoever comes
    return found->enabled;
}

void GameMode_ManorDefense::OnPlay() { Stage::Instance()->StartWave(1); }

void GameMode_ManorDefense::OnUpdate(float seconds) {
    GameMode_BattleContentsManual::OnUpdate(seconds);
    if (!IsPlayed() || IsEnded() || seconds <= 0) return;
    Stage& stage = *Stage::Instance();
    // Both are needed: even when the wave is done, the next one waits until the red team, which is
    // the player's, has no enemy left.
    if (stage.IsWaveDone(stage.CurWave()) && !ActorManager::Instance().HasEnemyByTeamFlag(TeamFlagType::Red, false))
        stage.StartWave(stage.CurWave() + 1);
    UpdateMercenaries(seconds);
    if (AutoBattleMode() == AutoBattleModeType::FullAuto) UpdateFullAutoAI(seconds);
}

// ---- hired hands ----

bool GameMode_ManorDefense::IncBattlePoint(int amount) {
    _bp += amount;
    return true;
}
float GameMode_ManorDefense::GetMercenaryCoolTime(int32_t type) const {
    const auto found = std::ranges::find(_coolTimes, type, &CoolTime::type);
    // UpdateMercenaries lets the times run on below zero and keeps the entries, so the answer is
    // held at 0.
    return found == _coolTimes.end() ? 0 : std::max(0.0f, found->time);
}

IActor* GameMode_ManorDefense::SpawnManorDefenseMercenary(const MercenaryData& data, int32_t upgradeCnt, Vec3 pos) {
    constexpr float Beside = 1.5f;
    // When points are short and the cool time runs as well, the lack of points is what gets told.
    const bool isTooDear = _bp < data.reqBattlePoint;
    if (isTooDear || GetMercenaryCoolTime(data.type) > 0) {
        Said(Localizer::LT(isTooDear ? "code.gamemode_manordefense.1" : "code.gamemode_manordefense.2"));
        return nullptr;
    }
    GameCharacterCreateParam param;
    param.type = ActorType::Npc;
    param.schema = GameCharacterMaker::MakeStranger(data.raceType, ManorDataUtil::GetLevel(data, upgradeCnt));
    param.pos = PathFinder::GetRandomPosition(pos, Beside);
    param.teamFlag = TeamFlagType::Red;
    IActor* hand = GameCharacterMaker::Create(param);
    // Nothing is spent up to here: points and cool time are touched once the figure exists, so a
    // failed creation costs nothing.
    if (!hand) return nullptr;
    hand->EffectSystem().PlayEffect("Effect/Common/Effect_Common_Playerteleport_01", false);
    // He keeps to the spot where he was put, not to the one that was asked for.
    if (data.keepRange > 0) hand->AISystem().SetKeepPoint(*param.pos, data.keepRange);
    // The old entry must go first. GetMercenaryCoolTime takes the first one of a type, and a stale
    // one that has run out would let the next hand come at once.
    std::erase_if(_coolTimes, [&data](const CoolTime& known) { return known.type == data.type; });
    // The tables count in milliseconds, the battle in seconds: 15000 becomes 15.
    _coolTimes.push_back({data.type, float(data.spawnCoolTime) / 1000});
    _bp -= data.reqBattlePoint;
    _mercenaries.push_back({hand, float(data.lifeTime) / 1000});
    return hand;
}

// Cool times and lifetimes go down by the same step. Hands who died or vanished are merely
// forgotten; one whose time is up is dissolved and destroyed here, and then dropped from the list.
void GameMode_ManorDefense::UpdateMercenaries(float seconds) {
    for (CoolTime& cool : _coolTimes) cool.time -= seconds;
    std::erase_if(_mercenaries, [seconds](Mercenary& hand) {
        if (!hand.actor || hand.actor->IsDead()) return true;
        if ((hand.lifeTime -= seconds) > 0) return false;
        hand.actor->DestroyActor(hand.actor->RenderingSystem().Dissolve("die"));
        return true;
    });
}

/// Gifts are taken as they come, but none that mends a whole manor, and whoever is in danger gets help.
void GameMode_ManorDefense::UpdateFullAutoAI(float seconds) {
    // A copy, for the choice is narrowed here while the offer itself must stay. At full life the
    // mending gifts leave this copy alone and remain in _unusedRewards, to be considered again
    // once life is lost.
    std::vector<Ptr<WaveClearRewardData>> useful(_unusedRewards.begin(), _unusedRewards.end());
    if (_life >= _maxLife)
        std::erase_if(useful, [](const auto& gift) { return WaveClearRewardType(gift->type) == WaveClearRewardType::Life; });
    // At most one gift is taken per update, and the others of its wave go with it. The check for
    // empty matters, since the upper bound would otherwise be -1.
    if (!useful.empty()) UseWaveClearReward(*useful[size_t(MersenneTwister::Range(0, int32_t(useful.size()) - 1))]);
    // A hero for whom help came is passed over until his time runs out; entries whose hero is gone
    // are dropped as well.
    std::erase_if(_helped, [seconds](Helped& one) { return !one.hero || (one.time -= seconds) <= 0; });
    const ActorGroup* team = Stage::PlayerGroup();
    IActor* weakest = nullptr;
    for (const auto& hero : team ? team->Actors() : List<Ref<IActor>>(Empty)) {
        if (!hero || hero->IsDead() || hero->CurHpRatio() > ManorDefenseRows().hpRatioToJudgeAsDangerous) continue;
        if (std::ranges::find(_helped, hero.Get(), [](const Helped& one) { return one.hero.Get(); }) != _helped.end()) continue;
        // The lowest share of health wins, not the lowest health; between equals the earlier in
        // the team is kept.
        if (!weakest || hero->CurHpRatio() < weakest->CurHpRatio()) weakest = hero.Get();
    }
    if (!weakest) return;
    for (const auto& hand : _battle->hands) {
        const MercenaryData* data = hand->CachedData();
        // These conditions are asked here although SpawnManorDefenseMercenary asks them again: it
        // would Say its refusal on each update.
        if (!data || GetMercenaryCoolTime(data->type) > 0 || _bp < data->reqBattlePoint) continue;
        // The loop goes on after a success, so several types may come for one hero while the
        // points last. With 100 points and prices of 60, 50 and 30, the first leaves 40, the
        // second is too dear, and the third still comes and leaves 10.
        if (!SpawnManorDefenseMercenary(*data, hand->upgradeCnt, weakest->Position())) continue;
        // Keeps one entry per hero, however many hands came for him in this loop.
        std::erase_if(_helped, [weakest](const Helped& one) { return one.hero.Get() == weakest; });
        _helped.push_back({weakest, ManorDefenseRows().mercenarySpawnCoolTimeByFullAuto});
    }
}

// ---- gifts ----

int GameMode_ManorDefense::SelectableWaveClearRewardCount() const {
    // Counts the places where the wave changes: gifts of waves 1, 1, 2, 2, 2 give 2. This holds
    // because Init appends wave by wave and UseWaveClearReward removes a whole wave at once.
    int waves = 0;
    for (size_t i = 0; i < _unusedRewards.size(); ++i)  // those of a wave stand together
        waves += i == 0 || _unusedRewards[i]->wave != _unusedRewards[i - 1]->wave;
    return waves;
}

bool GameMode_ManorDefense::UseWaveClearReward(const WaveClearRewardData& reward) {
    // Compared by address: an equal copy of a gift isn't on offer, it has to be the very object
    // from the list.
    const auto offered = std::ranges::find(_unusedRewards, &reward, [](const auto& known) { return known.get(); });
    if (offered == _unusedRewards.end()) return false;
    // Own pointer, not a reference into the list: the erase below shifts and drops entries while
    // it still reads the wave from this one, and the iterator is no good afterwards.
    const Ptr<WaveClearRewardData> taken = *offered;
    std::erase_if(_unusedRewards, [&taken](const auto& other) { return other->wave == taken->wave; });
    _usedRewards.push_back(taken);
    switch (WaveClearRewardType(taken->type)) {
        case WaveClearRewardType::Life: {
            const int before = _life;
            IncLife(taken->life);
            // Tells what was really gained, as IncLife stops at the maximum: a gift of 5 at 18 of
            // 20 says 2.
            Said(Format(Localizer::LT("code.gamemode_manordefense.5"), _life - before));
            break;
        }
        case WaveClearRewardType::Buff: {
            const auto ability = ActorAbilityType(taken->buffType);
            DynamicValue::Buff buff;
            buff.val = float(taken->buffVal);
            buff.keepValue = -1;
            // Reaches the heroes who are there at this moment. Hired hands are Npc and get
            // nothing.
            for (const auto& actor : ActorManager::Instance().Actors())
                if (actor && actor->ActorType == ActorType::Hero && actor->TeamFlag == TeamFlagType::Red)
                    actor->ChangeParameter().AddBuffDebuff(ability, buff);
            Said(Format(Localizer::LT("code.gamemode_manordefense.4"), SkillDescTool::BuildAbilityName(ability),
                        Format(AbilityUtility::IsNonPercentAbility(taken->buffType) ? "{0}" : "{0}%", taken->buffVal)));
            break;
        }
        case WaveClearRewardType::BattlePoint:
            _bp += taken->bp;
            Said(Format(Localizer::LT("code.gamemode_manordefense.3"), taken->bp));
            break;
        case WaveClearRewardType::None:
            break;
    }
    return true;
}

int GameMode_ManorDefense::CalcScore() const {
    const ActorGroup* team = Stage::PlayerGroup();
    if (!_battle || !team) return 0;
    const auto& heroes = team->Actors();
    const auto alive = std::ranges::count_if(heroes, [](const auto& hero) { return hero && !hero->IsDead(); });
    // The size counts the whole team, the fallen and the vanished included, whereas the other
    // number has just those who still stand. Unspent battle points go in too.
    return ManorDefenseRows().CalcScore(_battle->manor->type, _degree, PlayTime(), _life, int32_t(heroes.size()), int32_t(alive), _bp);
}

}  // namespace game
