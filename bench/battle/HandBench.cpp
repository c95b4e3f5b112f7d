#include <benchmark/benchmark.h>

#include <algorithm>
#include <bit>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <set>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/skill/WarningInfoUtil.h"
#include "battle/rules/stage/GameObjective.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/CameraTarget.h"
#include "battle/show/scene/CutsceneEvent.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "battle/show/speech/ToldBefore.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/AssetTable.h"
#include "engine/app/Application.h"
#include "engine/json/Json.h"
#include "engine/object/World.h"
#include "engine/record/RecordJson.h"
#include "engine/scene/SceneCamera.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/FairFight.h"

using namespace game;

namespace {

/// How somebody plays: seconds until he notices, between two taps, between two skills, and between two friends whom he calls (0: none).
struct Hand {
    const char* name;
    float notices, taps, skills, calls;
    float leaves = 0;      // seconds until he steps out of a mark on the ground; 0: he stays
    float retreats = 0;    // with less health than this he keeps away from foes, and his friends fight
    bool watches = false;  // the company fights by itself
    bool listens = false;  // whoever is called out goes first, and one great skill is kept for whom it is called for
    float late = 0;        // seconds more until he leaves every second mark: that blow finds him
    bool heeds = false;    // begins nothing in a mark, and waits outside until the blow has fallen
};
constexpr Hand Hands[] = {{"nothing", 0, 0, 0, 0},
                          {"walks and taps", 0.9f, 0.8f, 0, 0},
                          {"average", 0.6f, 0.5f, 5, 9, 0.7f, 0.15f},
                          {"well", 0.25f, 0.3f, 1.5f, 3, 0.35f, 0.4f},
                          {"auto", 0, 0, 0, 0, 0, 0, true},
                          {"with the hint", 0.6f, 0.5f, 5, 9, 0.5f, 0.15f, false, true},
                          {"without it", 0.6f, 0.5f, 5, 9, 0, 0.15f},
                          {"late", 0.6f, 0.5f, 5, 9, 0.7f, 0, false, false, 2},
                          {"heeds calls", 0.6f, 0.5f, 5, 9, 0.5f, 0, false, false, 0, true}};

/// What is called out on the night of a lamp: who goes first, and for whom one keeps a great skill, until he does that.
struct CalledOut {
    std::string night;                              // its place, where the calls are; empty: none
    std::vector<std::pair<int32_t, String>> calls;  // about whom, and its key
    std::vector<int32_t> first;
    std::vector<std::pair<int32_t, AnimationStateType>> kept;
};

CalledOut CalledOn(int32_t stageId) {
    const auto saysFirst = [](std::string_view key) {
        static const Ptr<const Json> texts = Json::Load("content/text/texts-battle.json");
        for (const Json& text : (*texts)["texts"])
            if (text["key"].Text() == key) return text["en"].Text().find("first") != std::string_view::npos;
        return false;
    };
    CalledOut called;
    const Ptr<const Json> road = Json::Load("content/data/AdventureCoreData.json");
    for (const Json& point : (*road)["pointDatas"]) {
        constexpr std::string_view Before = "Battle_", Behind = "Night";
        const std::string_view scene = point["levelSceneName"].Text();
        if (point["stageId"].Int() != stageId || !scene.starts_with(Before) || !scene.ends_with(Behind)) continue;
        const std::string name(scene.substr(Before.size(), scene.size() - Before.size() - Behind.size()));
        const Ptr<const Json> night = Json::Load(("content/template/night/" + name + ".json").c_str());
        if (!night) break;
        called.night = "night/" + name;
        for (const Json& part : (*night)["children"])
            for (const Json& component : part["components"])
                for (const Json& line : component["lines"]) {
                    if (!line["isCall"].Bool()) continue;
                    called.calls.emplace_back(line["near"].Int(), line["text"].Text());
                    if (line.Has("during"))
                        called.kept.emplace_back(line["near"].Int(), AnimationStateUtility::Parse(line["during"].Text()));
                    else if (saysFirst(line["text"].Text())) called.first.push_back(line["near"].Int());
                }
    }
    return called;
}

/// What list, strip and buttons cover of a picture of 1280 by 720, when somebody leads by hand.
constexpr Rect Covered[] = {{0, 0, 150, 300}, {0, 0, 1280, 60}, {930, 420, 350, 300}, {700, 610, 580, 110}, {1180, 0, 100, 260}};

Vec2 OnScreen(const IActor& actor, const SceneCamera& eye) {
    const CameraView seen = eye.View({16.0f / 9, 1});
    const Vec3 p = seen.view.Point(actor.Position() + Vec3{0, actor.Height() / 2, 0});
    const Vec4 c = seen.projection.Transform({p.x, p.y, p.z, 1});
    return c.w <= 0 ? Vec2{-1, -1} : Vec2{(0.5f + c.x / c.w / 2) * 1280, (0.5f - c.y / c.w / 2) * 720};
}
bool IsSeen(const IActor& actor, const SceneCamera& eye) {
    const Vec2 at = OnScreen(actor, eye);
    if (at.x < 0 || at.y < 0 || at.x > 1280 || at.y > 720) return false;
    return std::ranges::none_of(Covered, [&](const Rect& part) { return part.Contains(at); });
}

bool IsDown(const IActor& actor) {
    const AnimationStateType state = actor.AnimationSystem().CurState();
    return actor.ConditionSystem().Has(ActorConditionType::Down) || actor.ConditionSystem().Has(ActorConditionType::Airborne) ||
           state == AnimationStateType::Down1 || state == AnimationStateType::CriDamage1;
}
bool CantAct(const IActor& actor) {
    return IsDown(actor) || actor.ActionSystem().IsInMovingCC() || actor.ConditionSystem().CantCommandActorByConditions() ||
           actor.ConditionSystem().CantExecuteSkillByConditions();
}

/// What one skill of the foes did to heroes.
struct Harm {
    double amount = 0, blows = 0, shares = 0, greatest = 0;  // shares of a hero's whole health, that one blow took
    double soonest = 1000;                                   // after his coming
    bool isMarked = false;                                   // on the ground, before the blow
};

/// What the marks of one kin did to whom the player leads.
struct Marked {
    int marks = 0, over = 0, hit = 0, calls = 0, blows = 0;  // over: he stood there when it came; blows: the first ones after a call
    double shares = 0, warned = 0, soonest = 1000;           // of his health; seconds from a call to the first blow
};

/// Foes of one kin that fell.
struct Felled {
    int all = 0, byLeader = 0, byThemselves = 0;  // some end themselves
};

struct Told {
    int won = 0, plays = 0, wonWithoutLeader = 0;
    std::map<int32_t, Harm> harms;   // by skill
    std::map<int32_t, Felled> kins;  // by race
    std::map<int32_t, Marked> marks;
    double firstFall = 0, soonestFall = 1000, stars = 0;
    double length = 0, firstBlow = 0, firstFelled = 0, felled = 0, felledByLeader = 0, dealt = 0, dealtByLeader = 0, idle = 0,
           longestIdle = 0;
    double knocks = 0, twoDown = 0, twoDownBattle = 0, hidden = 0;
    double fallen = 0, lowest = 0, foes = 0, foesHidden = 0;
    double down = 0, cant = 0, dead = 0, alive = 0, leaderDown = 0, leaderCant = 0, leaderDead = 0, blows = 0, seen = 0, leaderSeen = 0,
           foeSeconds = 0, fights = 0, ultimates = 0, called = 0, hurt = 0, hurtBySkills = 0;
};

/// Leads the first hero as a finger does: it drags towards a foe or towards those who are still to come, lets go, and taps.
class Finger {
public:
    Finger(const Hand& hand, const CalledOut& called) : hand(hand), called(called) {}
    void Frame(float seconds) {
        IActor* hero = Stage::PlayerActor();
        if (!hand.notices || !hero || hero->IsDead()) return;
        untilThinks -= seconds, untilTaps -= seconds, untilSkill -= seconds, untilCalls -= seconds, untilAnswers -= seconds;
        IActor* gathers = hand.listens ? Gathering(*hero) : nullptr;
        sinceGathers = gathers ? sinceGathers + seconds : 0;
        const WarningInfo* danger = hand.leaves ? WarningInfoUtil::FindDanger(*hero, hero->Position()) : nullptr;
        marks += danger && inDanger == 0;
        inDanger = danger ? inDanger + seconds : 0;
        if (sinceGathers > hand.notices && untilAnswers <= 0) {
            constexpr float Again = 1.5f;  // whoever was called may have been knocked down
            meant = gathers;
            const bool isFree = !danger && MathHelper::ActorDistanceWithRadius(hero->Position(), *gathers) < 5;
            if (isFree && Cast(*hero, true)) {
                untilAnswers = Again;
                return;
            }
            if (CallFriend(*hero)) untilAnswers = Again;
        }
        if (danger && (hasLeft || inDanger > hand.leaves + (marks % 2 == 0 ? hand.late : 0)))
            return hasLeft = hand.heeds, Lead(*hero, hero->Position() + WarningInfoUtil::WayOut(*danger, hero->Position()));
        hasLeft &= !hero->GetWorld().Service<WarningMarks>().owners.empty();
        if (hand.heeds && (danger || hasLeft)) return LetGo(*hero);
        if (hero->CurHpRatio() < hand.retreats && Stage::PlayerGroup()->LiveActorCount() > 1) {
            constexpr float Safe = 4.5f;
            IActor* near = ActorFinder::FindNearestActorInRange({.actor = *hero}, hero->Position(), Safe);
            if (near && hand.calls && untilCalls <= 0 && (meant = near, CallFriend(*hero))) untilCalls = hand.calls;
            if (near) return Lead(*hero, hero->Position() * 2 - near->Position());
        }
        if (untilThinks <= 0) {
            untilThinks = hand.notices;
            IActor* nearest = ActorFinder::FindNearestActorInRange({.actor = *hero}, hero->Position(), 14);
            if (IActor* first = hand.listens && nearest ? Called(*hero) : nullptr) {
                if (meant.Get() != first) untilCalls = untilSkill = 0;  // with all he has
                nearest = first;
            }
            if (!nearest && meant) untilThinks += hand.notices;  // looks around
            const bool looked = !nearest && !meant;
            meant = nearest;
            goes = looked;
        }
        if (meant && (!meant->IsDead())) {
            const float reach = hero->ActionSystem().DefaultAttackRange() * 0.85f;
            const float away = MathHelper::ActorDistanceWithRadius(hero->Position(), *meant);
            constexpr int Kept = 1;
            const bool keeps = hand.listens && !called.kept.empty() && GreatSkills() <= Kept;
            if (hand.calls && untilCalls <= 0 && away < 5 && meant->CurHpRatio() > 0.4f && !keeps && CallFriend(*hero))
                untilCalls = hand.calls;
            if (hand.skills && untilSkill <= 0 && away < 5 && Cast(*hero, false, keeps)) {
                untilSkill = hand.skills;
                return;
            }
            if (away > reach) {
                const Vec3 next = hero->Position() + Normalized((meant->Position() - hero->Position()) * Vec3{1, 0, 1}) * 1.2f;
                if (hand.leaves && WarningInfoUtil::FindDanger(*hero, next)) return LetGo(*hero);  // waits until the blow has fallen
                return Lead(*hero, meant->Position());
            }
            LetGo(*hero);
            if (untilTaps > 0) return;
            untilTaps = hand.taps;
            Strike(*hero, *meant);
        } else if (goes) {
            const auto next = Stage::Instance()->NextWavePosition(hero->Position());
            if (next) Lead(*hero, *next);
            else LetGo(*hero);
        } else LetGo(*hero);
    }

private:
    IActor* Called(const IActor& hero) const {
        constexpr float Sight = 10;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && !actor->IsDead() && actor->TeamFlag != TeamFlagType::Red &&
                std::ranges::find(called.first, actor->Parameter().RaceType()) != called.first.end() &&
                MathHelper::Distance2D(hero.Position(), actor->Position()) < Sight)
                return actor.Get();
        return nullptr;
    }
    /// Whoever does now what a great skill is kept for.
    IActor* Gathering(const IActor& hero) const {
        constexpr float Sight = 10;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && !actor->IsDead() && MathHelper::Distance2D(hero.Position(), actor->Position()) < Sight &&
                std::ranges::find(called.kept, std::pair(actor->Parameter().RaceType(), actor->AnimationSystem().CurState())) !=
                    called.kept.end())
                return actor.Get();
        return nullptr;
    }
    /// How many of the company's are ready.
    static int GreatSkills() {
        int ready = 0;
        for (const auto& one : Stage::PlayerGroup()->Actors()) {
            const Skill* skill = one && !one->IsDead() ? one->SkillSystem().UltimateSkill() : nullptr;
            ready += skill && skill->CanUse();
        }
        return ready;
    }
    void Lead(IActor& hero, Vec3 to) {
        hero.AISystem().CancelReservedAction(false, true);
        if (hero.AISystem().HasReservedAction(true, false)) return;
        hero.AISystem().ClearAllAggros();
        hero.ControlSystem().CommandMoveTo(hero.Position() + Normalized((to - hero.Position()) * Vec3{1, 0, 1}) * 2.0f);
        drags = true;
    }
    void LetGo(IActor& hero) {
        if (std::exchange(drags, false)) hero.ControlSystem().DeleteAllCommand();
    }
    static void Strike(IActor& hero, IActor& foe) {
        if (hero.ActionSystem().IsInMovingCC() || hero.ActionSystem().IsInActionMove() ||
            hero.ConditionSystem().CantCommandActorByConditions() ||
            AnimationStateUtility::IsAttackState(hero.AnimationSystem().CurState()))
            return;
        const AnimationStateType blow = hero.ActionSystem().NextDefaultAttackState();
        if (!hero.SkillSystem().GetBindingSkill(blow) || !hero.ActionSystem().CanExecute(blow, false)) return;
        hero.ControlSystem().DeleteAllCommand();
        hero.Exec(&ExecuteActionCmd::Create(hero, blow, {ActionTargetType::Actor, Ref<IActor>(&foe), {}}));
    }
    bool Cast(IActor& hero, bool onlyGreat, bool keepsGreat = false) {
        for (Skill* skill : hero.SkillSystem().ControllSkills()) {
            if (skill->IsUltimateSlot() ? keepsGreat : onlyGreat) continue;
            if (!AnimationStateUtility::IsSkillState(skill->NextAnimation()) || !skill->CanUse() || hero.ActionSystem().IsInMovingCC() ||
                hero.ConditionSystem().CantExecuteSkillByConditions())
                continue;
            LetGo(hero);
            hero.Exec(&ExecuteActionCmd::Create(hero, skill->NextAnimation(), {ActionTargetType::Actor, meant, {}}));
            return true;
        }
        return false;
    }
    /// For his great skill, as the touch of a face does.
    bool CallFriend(const IActor& hero) {
        for (const auto& other : Stage::PlayerGroup()->Actors()) {
            if (!other || other.Get() == &hero || other->IsDead() || other->AISystem().HasReservedAction(true, true)) continue;
            const Skill* skill = other->SkillSystem().UltimateSkill();
            if (!skill || !skill->CanUse()) continue;
            other->AISystem().ReserveAction(skill->FirstAnimation(), {ActionTargetType::Actor, meant, {}});
            return true;
        }
        return false;
    }
    const Hand& hand;
    const CalledOut& called;
    float untilThinks = 0, untilTaps = 0, untilSkill = 0, untilCalls = 0, untilAnswers = 0, inDanger = 0, sinceGathers = 0;
    Ref<IActor> meant;
    int marks = 0;  // in which he stood
    bool goes = false, drags = false, hasLeft = false;
};

/// What a new company had before each lamp of the first two areas, as LiveFirstDays tells it.
constexpr int32_t BeginnersPower[2][12] = {{3118, 3587, 3692, 3785, 3805, 3883, 3883, 4002, 4028, 4058, 4095, 4188},
                                           {4465, 4565, 4618, 4700, 4896, 4926, 4977, 5072, 5076, 5334, 5386, 5450}};

/// Watches one battle from its first step, and adds what it sees to all that is told.
class Witness {
public:
    Witness(const BattleRunner& battle, CameraController& camera, const CalledOut& called, Told& told)
        : battle(battle), camera(camera), called(called), told(told) {
        for (const auto& actor : ActorManager::Instance().Actors()) Follow(*actor);
        ActorManager::Instance().ActorAdded.Add([this](IActor& actor) { Follow(actor); });
    }

    /// After each frame.
    void Look(float seconds) {
        constexpr double Pause = 2;
        const double gap = battle.Seconds() - lastBlow;
        if (gap > Pause) told.idle += seconds, longestIdle = std::max(longestIdle, gap);
        if (const IActor* led = Stage::PlayerActor()) lowest = std::min(lowest, double(led->CurHpRatio()));
        LookAtHeroes(seconds, LookAtFoes(seconds));
        LookAtBlows();
        ListenToCalls();
    }

    void Conclude() {
        const double end = battle.Seconds();
        const auto orEnd = [end](double moment) { return moment < 0 ? end : moment; };
        ++told.plays;
        told.length += end;
        told.longestIdle += longestIdle;
        told.lowest += lowest;
        told.firstBlow += orEnd(firstBlow);
        told.firstFelled += orEnd(firstFelled);
        told.firstFall += orEnd(firstFall);
        if (firstFall >= 0) told.soonestFall = std::min(told.soonestFall, firstFall);
        for (const auto& hero : Stage::PlayerGroup()->Actors()) told.fallen += !hero || hero->IsDead();
        if (battle.Result() != BattleResult::GameClear) return;
        ++told.won;
        told.wonWithoutLeader += isLed && (!leader || leader->IsDead());
        told.stars += std::popcount(uint32_t(GameObjectiveManager::Instance().Rank()));
    }

private:
    void Follow(IActor& actor) {
        came[&actor] = battle.Seconds();
        actor.Events().Damaged.Add([this](IActor& hurt, const DamageInfo& blow) {
            lastBlow = battle.Seconds();
            if (!blow.attacker) return;
            if (hurt.TeamFlag == TeamFlagType::Red) NoteHarm(hurt, blow);
            else NoteBlow(hurt, blow);
        });
        actor.Events().WarningInfoAdded.Add([this](IActor& foe, const WarningInfo& mark) { NoteMark(foe, mark); });
        actor.Events().Died.Add([this](IActor& who, IActor* by) { NoteEnd(who, by); });
        actor.Events().SkillUse.Add([this](IActor& who, Skill& skill) {
            if (who.TeamFlag == TeamFlagType::Red && skill.IsUltimateSlot() && &who != Stage::PlayerActor()) ++told.ultimates;
        });
    }

    void NoteMark(const IActor& foe, const WarningInfo& mark) {
        const IActor* led = Stage::PlayerActor();
        if (!led || led->IsDead() || !foe.IsEnemyOf(*led)) return;
        Marked& marked = told.marks[foe.Parameter().RaceType()];
        ++marked.marks;
        marked.over += WarningInfoUtil::IsCollide(mark, led->Position(), led->Radius());
        isHitBy[&foe] = false;
        const auto call = said.find(foe.Parameter().RaceType());
        if (call == said.end() || call->second < 0) return;
        const double warned = battle.Seconds() + double(mark.duration) - std::exchange(call->second, -1);
        ++marked.blows;
        marked.warned += warned;
        marked.soonest = std::min(marked.soonest, warned);
    }
    void ListenToCalls() {
        for (const auto& [race, key] : called.calls)
            if (ToldBefore::Has(key) && said.emplace(race, battle.Seconds()).second) ++told.marks[race].calls;
    }

    void NoteHarm(const IActor& hero, const DamageInfo& blow) {
        constexpr double Lies = 1;  // at most, from a mark's end to its blow
        const double now = battle.Seconds(), share = double(blow.amount) / std::max(1, int(hero.MaxHp()));
        const bool isSkill = blow.hitType & HitTypeDefine::Skill;
        told.hurt += blow.amount;
        if (isSkill) told.hurtBySkills += blow.amount;
        Harm& harm = told.harms[blow.skillType];
        harm.amount += blow.amount;
        ++harm.blows;
        harm.shares += share;
        harm.greatest = std::max(harm.greatest, share);
        harm.soonest = std::min(harm.soonest, now - came[blow.attacker]);
        const auto mark = showedMark.find(blow.attacker);
        const bool isMarked = isSkill && mark != showedMark.end() && now - mark->second < Lies;
        harm.isMarked |= isMarked;
        if (!isMarked || &hero != Stage::PlayerActor()) return;
        Marked& marked = told.marks[blow.attacker->Parameter().RaceType()];
        marked.hit += !std::exchange(isHitBy[blow.attacker], true);
        marked.shares += share;
    }
    void NoteBlow(IActor& foe, const DamageInfo& blow) {
        told.dealt += blow.amount;
        if (blow.attacker != Stage::PlayerActor()) return;
        told.dealtByLeader += blow.amount;
        if (firstBlow < 0) firstBlow = battle.Seconds();
        blows.push_back({blow.attacker, &foe});
    }
    void NoteEnd(const IActor& who, const IActor* by) {
        if (who.TeamFlag == TeamFlagType::Red) {
            const auto& heroes = Stage::PlayerGroup()->Actors();  // others may have been summoned
            if (firstFall < 0 && std::ranges::find(heroes, &who, [](const auto& hero) { return hero.Get(); }) != heroes.end())
                firstFall = battle.Seconds();
            return;
        }
        if (ActorTypeUtil::IsNonCharacterType(who.ActorType)) return;  // a chest
        Felled& kin = told.kins[who.Parameter().RaceType()];
        ++told.felled, ++kin.all;
        kin.byThemselves += !by || by->TeamFlag == who.TeamFlag;
        if (!by || by != Stage::PlayerActor()) return;
        ++told.felledByLeader, ++kin.byLeader;
        if (firstFelled < 0) firstFelled = battle.Seconds();
    }

    /// Whether there are any.
    bool LookAtFoes(float seconds) {
        constexpr float Near = 7;
        const IActor* led = Stage::PlayerActor();
        bool hasFoes = false, isCalledThere = false;
        for (const auto& actor : ActorManager::Instance().Actors()) {
            if (!actor || actor->IsDead() || actor->TeamFlag == TeamFlagType::Red || ActorTypeUtil::IsNonCharacterType(actor->ActorType))
                continue;
            hasFoes = true;
            if (const auto* marks = actor->ActionSystem().GetWarningInfos(); marks && marks->size() > 0)
                showedMark[actor.Get()] = battle.Seconds();
            isCalledThere |= std::ranges::find(called.first, actor->Parameter().RaceType()) != called.first.end();
            if (!led || MathHelper::Distance2D(led->Position(), actor->Position()) > Near) continue;
            told.foes += seconds;
            told.foesHidden += !IsSeen(*actor, camera.Eye()) * seconds;
        }
        told.foeSeconds += hasFoes * seconds;
        told.called += isCalledThere * seconds;
        return hasFoes;
    }
    void LookAtHeroes(float seconds, bool hasFoes) {
        constexpr float RightEdge = 880;
        const IActor* led = Stage::PlayerActor();
        int lying = 0;
        for (const auto& hero : Stage::PlayerGroup()->Actors()) {
            if (!hero) continue;
            const bool isDown = !hero->IsDead() && IsDown(*hero);
            lying += isDown;
            if (!std::exchange(wasDown[hero.Get()], isDown) && isDown) ++told.knocks;
            if (hero->IsDead()) told.dead += seconds;
            if (hero->IsDead() || !hasFoes) continue;
            const bool cantAct = CantAct(*hero);
            told.alive += seconds;
            told.down += isDown * seconds;
            told.cant += cantAct * seconds;
            if (hero.Get() != led) continue;
            told.fights += seconds;
            told.leaderDown += isDown * seconds;
            told.leaderCant += cantAct * seconds;
        }
        told.twoDown += (lying > 1) * seconds;
        if (led && hasFoes) told.hidden += (OnScreen(*led, camera.Eye()).x > RightEdge) * seconds;
    }
    /// Those that the leader has struck in this frame.
    void LookAtBlows() {
        for (const Blow& blow : std::exchange(blows, {})) {
            if (!blow.by || !blow.whom) continue;
            const bool seesLeader = IsSeen(*blow.by, camera.Eye());
            ++told.blows;
            told.leaderSeen += seesLeader;
            told.seen += seesLeader && IsSeen(*blow.whom, camera.Eye());
        }
    }

    struct Blow {
        Ref<IActor> by, whom;
    };
    const BattleRunner& battle;
    CameraController& camera;
    const CalledOut& called;
    Told& told;
    const Ref<IActor> leader = Stage::PlayerActor();  // when he has fallen somebody else is
    const bool isLed = bool(leader);
    std::vector<Blow> blows;
    std::map<const IActor*, double> came, showedMark;         // when
    std::map<const IActor*, bool> wasDown, isHitBy;           // by the last mark of that foe
    std::map<int32_t, double> said;                           // when a call about that race came; -1: a blow has followed
    double lastBlow = 0, longestIdle = 0, lowest = 1;         // lowest: the leader's share of health
    double firstBlow = -1, firstFelled = -1, firstFall = -1;  // -1: not yet
};

/// Where everybody is and what he does.
void Trace(double seconds) {
    std::printf("%5.1f ", seconds);
    for (const auto& actor : ActorManager::Instance().Actors())
        if (actor && !actor->IsDead())
            std::printf(" %d(%.1f,%.1f %d%% %s%s)", actor->Parameter().RaceType(), double(actor->Position().x), double(actor->Position().z),
                        int(actor->CurHpRatio() * 100), AnimationStateUtility::Str(actor->AnimationSystem().CurState()).data(),
                        IsDown(*actor) ? " DOWN" : "");
    std::printf("\n");
}

/// `level`, `power`: as BattleRunner takes them; no power: as strong as they are.
void Fight(const StageData& stage, int32_t seed, const Hand& hand, int32_t level, int32_t power, Told& told) {
    constexpr float Patience = 150, Frame = 1 / 30.0f;
    const CalledOut called = CalledOn(stage.stageId);
    const std::string ground = std::getenv("PLAIN") || called.night.empty() ? FairFight::GroundFor(stage) : called.night;
    BattleRunner battle(stage.stageId, seed, ground.c_str(), level, !hand.watches);
    if (power > 0) battle.Equip(power);
    World& world = Application::Instance()->GetWorld();
    if (CutsceneEvent* scene = world.Find<CutsceneEvent>())
        CutsceneEventManager::Instance().CutsceneEndEvent(*scene);  // the first night teaches
    CameraController& camera = world.Create("Camera").Add<CameraController>();
    camera.SetCameraDistanceMode(CameraDistanceModeType::Close);
    CameraArea::ActivateCameraAreaLayout(CameraLayoutId::BattleManual, false);
    for (const auto& actor : ActorManager::Instance().Actors())
        if (CameraTarget* target = actor->Object().Get<CameraTargetForPlayer>()) camera.AddTarget(*target);
    GameObjectiveManager::Instance().AddRankObjective(stage.rankObjectives);

    Witness witness(battle, camera, called, told);
    Finger finger(hand, called);
    const bool traces = std::getenv("TRACE");
    for (double traced = 0; battle.Result() == BattleResult::None && battle.Seconds() < Patience;) {
        finger.Frame(Frame);
        battle.Frame(Frame);
        witness.Look(Frame);
        if (!traces || battle.Seconds() - traced < 0.5) continue;
        traced = battle.Seconds();
        Trace(traced);
    }
    witness.Conclude();
}

/// `share`: of the advised power; null: a beginner's in the first nights.
void Play(int32_t stageId, int32_t seed, const Hand& hand, const char* share, Told& told) {
    const Ptr<const StageData> stage = StageRows().stageDataMap.ValueOf(stageId);
    const auto& enemyLevel = stage->enemies.front()->level;
    const size_t area = size_t(stageId / 1000 - 101), lamp = size_t(stageId / 10 % 100 - 1);
    const bool isEarly = area < std::size(BeginnersPower) && lamp < std::size(BeginnersPower[0]);
    const int32_t power = share     ? int32_t(FairFight::AdvisedPower(*stage) * std::atof(share))
                          : isEarly ? BeginnersPower[area][lamp]
                                    : FairFight::AdvisedPower(*stage);
    const int32_t newcomers = enemyLevel ? std::max(1, enemyLevel->x) : 1;  // level
    constexpr float Alone = 0.3f;                                           // of a company's power, that its best hero has
    const int32_t company = stage->stageType == StageType::Solo ? int32_t(float(power) / Alone) : power;
    Fight(*stage, seed, hand, FairFight::BringCompany(company) ? 0 : newcomers, power, told);
}

/// When the first hero falls, and which skills of the foes hurt most.
void TellHarms(const Told& told) {
    std::printf("    %.1f stars | first hero falls at %.0fs", told.stars / told.plays, told.firstFall / told.plays);
    if (told.soonestFall < 1000) std::printf(", at the soonest %.1fs", told.soonestFall);
    std::vector<std::pair<int32_t, Harm>> worst(told.harms.begin(), told.harms.end());
    std::ranges::sort(worst, std::greater(), [](const auto& harm) { return harm.second.amount; });
    constexpr size_t Told = 4;
    if (worst.size() > Told) worst.resize(Told);
    for (const auto& [skill, harm] : worst)
        std::printf(" | %d%s %.0f%% of all harm, a blow %.0f%% of a hero, at most %.0f%%, %.1fs after he came", skill,
                    harm.isMarked ? " (marked)" : "", 100 * harm.amount / std::max(told.hurt, 0.001), 100 * harm.shares / harm.blows,
                    100 * harm.greatest, harm.soonest);
    std::printf("\n");
}

/// Whether the leader stood in their marks, and what came of it.
void TellMarks(const Told& told) {
    for (const auto& [race, marked] : told.marks) {
        std::printf("    marks of %d: %d, %d over who is led, %d hit him (%.0f%% of his health each)", race, marked.marks, marked.over,
                    marked.hit, 100 * marked.shares / std::max(1, marked.hit));
        if (marked.blows)
            std::printf(" | called %d times, %.1fs before the first blow, at the least %.1fs", marked.calls, marked.warned / marked.blows,
                        marked.soonest);
        std::printf("\n");
    }
}

/// Who it is that the leader doesn't get.
void TellFelled(const Told& told) {
    std::printf("    felled by leader:");
    for (const auto& [race, kin] : told.kins) {
        std::printf(" %d %.0f%% of %.1f", race, 100.0 * kin.byLeader / kin.all, double(kin.all) / told.plays);
        if (kin.byThemselves) std::printf(" (by themselves %.0f%%)", 100.0 * kin.byThemselves / kin.all);
    }
    std::printf("\n");
}

/// One line a stage, as the heading of PlayByHand names them, its harms, and who fell.
void Tell(int32_t stageId, const Told& told) {
    const double n = told.plays;
    const auto share = [](double a, double b) { return 100 * a / std::max(b, 0.001); };
    std::printf(
        "%d %5.0f%% %5.0fs %4.1f %3.0f%% %3.0f%% %3.0f%% | %5.1fs %5.1fs | %4.0f%% %4.0f%% | %5.1fs %5.1fs | %4.1f%% %4.1f%% (%4.1f%% "
        "%4.1f%%) %4.0f%% | %4.0f%% "
        "%4.0f%% | %.1f | %4.1f %4.1fs %4.1f%% | %3.0f%% %4.1fs\n",
        stageId, share(told.won, n), told.length / n, told.fallen / n, share(told.wonWithoutLeader, told.won), share(told.lowest, n),
        share(told.foesHidden, told.foes), told.firstBlow / n, told.firstFelled / n, share(told.felledByLeader, told.felled),
        share(told.dealtByLeader, told.dealt), told.idle / n, told.longestIdle / n, share(told.down, told.alive),
        share(told.cant, told.alive), share(told.leaderDown, told.fights), share(told.leaderCant, told.fights),
        share(told.dead, told.length * 4), share(told.seen, told.blows), share(told.leaderSeen, told.blows), told.ultimates / n,
        told.knocks / n, told.twoDown / n, share(told.hidden, told.fights), share(told.hurtBySkills, told.hurt), told.called / n);
    TellHarms(told);
    TellMarks(told);
    TellFelled(told);
}

/// How strong a company is that wears nothing.
void PlainPower(benchmark::State& state) {
    const BattleContent content;
    for (auto _ : state)
        for (int level = 0; level <= 6; ++level) {
            BattleRunner battle(101010, 1, "Yard", level, true);
            int32_t power = 0;
            for (const auto& hero : Stage::PlayerGroup()->Actors()) {
                const int32_t his = BattleRows().CalcActorBattlePower(hero->Parameter(), true);
                std::printf(" %d: %d (hp %d)", hero->Parameter().RaceType(), his, int(hero->MaxHp()));
                power += his;
            }
            std::printf("  level %d: %d\n", level, power);
        }
}
BENCHMARK(PlainPower)->Iterations(1);

/// What a battle needs that somebody looks at.
class SeenContent : BattleContent {
public:
    SeenContent() {
        TableFiles::load = [](const String& name) { return Json::Load("content/table/" + name + ".json"); };
        TableFiles::Changed();
        static constexpr const char* Order[] = {"BattleManualUpdator", "ActorManager", "Character", "CameraArea", "CameraController"};
        ComponentType::SetOrder(Order);
    }
    ~SeenContent() { TableFiles::load = nullptr; }
};

std::vector<int32_t> StagesOr(std::vector<int32_t> usual) {
    const char* at = std::getenv("STAGE");
    if (!at) return usual;
    std::vector<int32_t> stages;
    while (*at) {
        char* end;
        stages.push_back(int32_t(std::strtol(at, &end, 10)));
        at = *end ? end + 1 : end;
    }
    return stages;
}
int Plays() {
    const char* plays = std::getenv("PLAYS");
    return plays ? std::atoi(plays) : 10;
}

/// What somebody meets who leads by hand, stage by stage; the argument is his hand. From outside: PLAYS of each, STAGE=101010,101020
/// instead of the first ten, POWER=0.8 of what is advised, PLAIN=1 takes the yard for the first night, too, TRACE=1
/// tells where everybody is. COMPANIES=FOLDER brings companies that LiveFirstDays has left there: a part of their power is in what their
/// gear can do, and at the same power they are weaker than a new player's heroes who are made strong.
void PlayByHand(benchmark::State& state) {
    const SeenContent content;
    const Hand& hand = Hands[state.range(0)];
    for (auto _ : state) {
        std::printf(
            "%-14s  won length, fallen, victories in which who is led falls, his least health, foes hidden | own blow, first felled | "
            "felled, hurt by leader | idle "
            "longest | down cant (leader) dead | both seen "
            "leader seen | friends' ultimates | knocked down, two at once, leader at the right edge | heroes hurt by skills, whoever is "
            "called out lives\n",
            hand.name);
        std::vector<int32_t> stages;
        for (int32_t number = 1; number <= 10; ++number) stages.push_back(101000 + number * 10);
        for (const int32_t id : StagesOr(stages)) {
            Told told;
            for (int seed = 1; seed <= Plays(); ++seed) Play(id, seed, hand, std::getenv("POWER"), told);
            Tell(id, told);
            std::fflush(stdout);
        }
    }
}
BENCHMARK(PlayByHand)->DenseRange(0, int(std::size(Hands)) - 1)->Iterations(1)->Unit(benchmark::kSecond);

/// One step of each mode beside the road, with shares of what it asks for: how many victories somebody has who leads by hand, and how many
/// heroes who are left alone. What is asked for is honest when an average hand wins eight of ten with it and fewer than half with 0.7 of
/// it, and with 0.85 two more than nobody's; but a hero who goes alone has no friends whom a hand could lead. From outside: STAGE, PLAYS
/// and COMPANIES, as for PlayByHand.
void PlayBesideTheRoad(benchmark::State& state) {
    const SeenContent content;
    constexpr const char* Shares[] = {"0.7", "0.85", "1", "1.25"};
    constexpr size_t Weak = 0, Daring = 1, Advised = 2;
    const Hand &average = Hands[2], &alone = Hands[4];
    const int plays = Plays();
    std::string wrong;
    for (auto _ : state)
        for (const int32_t id : StagesOr({300036, 300047, 300055, 300074, 300105, 310075})) {
            int won[2][std::size(Shares)] = {};
            std::printf("%d, %d:", id, FairFight::AdvisedPower(*StageRows().FindStageData(id)));
            for (const bool isLed : {true, false}) {
                std::printf(isLed ? " by hand" : " | alone");
                for (size_t i = 0; i < std::size(Shares); ++i) {
                    Told told;
                    for (int seed = 1; seed <= plays; ++seed) Play(id, seed, isLed ? average : alone, Shares[i], told);
                    won[isLed][i] = told.won;
                    std::printf(" %d (%.1f fell, %.0fs)", told.won, told.fallen / plays, told.length / plays);
                }
            }
            std::printf("\n");
            std::fflush(stdout);
            const bool isAlone = StageRows().FindStageData(id)->stageType == StageType::Solo;
            const bool isHonest = won[true][Advised] * 10 >= 8 * plays && won[true][Weak] * 2 < plays &&
                                  (isAlone || (won[true][Daring] - won[false][Daring]) * 10 >= 2 * plays);
            if (!isHonest) wrong += " " + std::to_string(id);
        }
    if (!wrong.empty()) state.SkipWithError(("asks for more or less than it needs:" + wrong).c_str());
}
BENCHMARK(PlayBesideTheRoad)->Iterations(1)->Unit(benchmark::kSecond);

/// Victories of an average hand, with a company that is kept in that file.
int Wins(const StageData& stage, const std::string& company, int firstSeed, int plays) {
    Told told;
    for (int seed = firstSeed; seed < firstSeed + plays; ++seed) {
        if (!FairFight::BringCompany(company)) throw std::runtime_error("no company in " + company);
        Fight(stage, seed, Hands[2], 0, 0, told);
    }
    return told.won;
}

/// Of lamps and festivals' nights, from those on that ask for what this company has, the one that it wins half the time. Null: there is
/// none.
const StageData* FindEvenBattle(const std::string& company, int32_t power) {
    constexpr int Glances = 6, Apart = 10;  // one battle for each tenth more
    constexpr float Most = 3;
    std::map<int32_t, const StageData*> battles;
    for (const auto& [id, stage] : StageRows().stageDataMap) {
        const bool isLamp = id > 101000 && id < 107000 && id % 10 == 0, isFestival = id > 310000 && id < 320000;
        const int32_t asked = isLamp || isFestival ? FairFight::AdvisedPower(*stage) : 0;
        if (asked >= power && float(asked) < Most * float(power)) battles[asked * Apart / power] = stage.get();
    }
    const StageData* best = nullptr;
    int nearest = Glances, losses = 0;
    for (const auto& [asked, stage] : battles) {
        const int won = Wins(*stage, company, 1, Glances), distance = std::abs(2 * won - Glances);
        if (distance < nearest) best = stage, nearest = distance;
        constexpr int TooMany = 3;  // he gets no further
        if (won == 0 && ++losses == TooMany) break;
    }
    return best;
}

/// Whether advice helps: heroes who were given one while LiveFirstDays went on (ADVISED=FOLDER, which several companies may share) fight
/// a battle that each wins half the time, and again as they are when they have followed it. PLAYS of each; TIMES=20 tries no more of each
/// kind, WAY=3 one kind alone, by its number (GrowthAdvice::Way; 0: a supporter who has stayed in camp).
void FollowAdvice(benchmark::State& state) {
    const SeenContent content;
    const char *folder = std::getenv("ADVISED"), *way = std::getenv("WAY"), *times = std::getenv("TIMES");
    if (!folder) return state.SkipWithError("ADVISED=FOLDER names nobody");
    struct Advised {
        int kind = 0, race = 0, power = 0, gain = 0, turn = 0;
        std::string name;
    };
    std::vector<Advised> all;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        Advised one{.name = file.path().filename().string()};
        if (std::sscanf(one.name.c_str(), "%d-%d-%d-%d", &one.kind, &one.race, &one.power, &one.gain) == 4 &&
            (!way || std::atoi(way) == one.kind))
            all.push_back(one);
    }
    std::ranges::sort(all, {}, &Advised::name);
    std::map<std::pair<int, int>, int> turns;
    for (Advised& one : all) one.turn = ++turns[{one.kind, one.race}];
    std::ranges::stable_sort(all, {}, &Advised::turn);  // each hero once before somebody comes again
    struct Sum {
        int times = 0, before = 0, after = 0;
        std::set<int> heroes;
    };
    std::map<int, Sum> sums;  // by way
    const int plays = Plays();
    for (auto _ : state)
        for (const Advised& one : all) {
            Sum& sum = sums[one.kind];
            if (times && sum.times >= std::atoi(times)) continue;
            const std::string own = folder + ("/" + one.name);
            const StageData* battle = FindEvenBattle(own, one.power);
            if (!battle) continue;
            constexpr int Others = 100;  // seeds than those by which it was found
            const int before = Wins(*battle, own, Others, plays), after = Wins(*battle, folder + ("/after/" + one.name), Others, plays);
            std::printf("advice %d to %d, %d + %d, at %d: of %d won %d, then %d\n", one.kind, one.race, one.power, one.gain,
                        battle->stageId, plays, before, after);
            std::fflush(stdout);
            ++sum.times, sum.before += before, sum.after += after;
            sum.heroes.insert(one.race);
        }
    for (const auto& [kind, sum] : sums)
        std::printf("advice %d: %d times, to %d heroes, of %d won %d, then %d\n", kind, sum.times, int(sum.heroes.size()),
                    sum.times * plays, sum.before, sum.after);
}
BENCHMARK(FollowAdvice)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
