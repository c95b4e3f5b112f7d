#include <cmath>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/mind/TreeTools.h"
#include "core/MersenneTwister.h"

// What pets do where nobody fights: they keep to their master's side.

namespace game {
namespace {

using State = AnimationStateType;

/// A pet has one master for life, so he is looked up once.
class PetTask : public TreeTask {
protected:
    const IActor* MasterOf(const IActor& body) {
        if (!bond) bond = body.FindSystem<SummonSlave>();
        return bond ? bond->Master() : nullptr;
    }

private:
    const SummonSlave* bond = nullptr;
};

/// Goes to a place beside the master, a little behind him. A new one is chosen now and then, and whenever he turns.
struct PetFollowMaster : PetTask {
    String DistanceThreshold = "$distance", RepositionInterval = "$interval";
    static const engine::RecordType Type;
    void Start(IActor&) override {
        untilNext = rest = 0;
        executed = false;
    }
    TaskStatus Update(IActor& body, float seconds) override {
        constexpr float Turned = 45, Settling = 0.1f;
        const IActor* master = MasterOf(body);
        if (!master) return TaskStatus::Failure;
        untilNext -= seconds;
        rest -= seconds;
        if (untilNext <= 0 || Dot(master->Forward(), facing) < std::cos(Turned * Pi / 180)) {
            constexpr float Side = -110, Apart = 0.7f, Search = 1.5f;
            facing = master->Forward();
            const Vec3 beside = master->Position() + MathHelper::RotateVector(facing, Side) * (body.Radius() + Apart);
            // Masters stand about most of the time, and the ground is slow to ask.
            if (beside != wanted) place = PathFinder::SamplePosition(wanted = beside, Search);
            untilNext = NumberNamed(RepositionInterval, *variables, 1);
        }
        if (MathHelper::Distance2D(body.Position(), place) > NumberNamed(DistanceThreshold, *variables, 0.3f)) {
            const MoveResult result = body.ActionSystem().MoveTo(place, MoveType::Formation, false);
            if (result == MoveResult::Fail) return TaskStatus::Failure;
            if (result == MoveResult::Success) {
                executed = true;
                rest = Settling;
                return TaskStatus::Running;
            }
        }
        return rest <= 0 ? TaskStatus::Success : TaskStatus::Running;
    }
    void End(IActor& body) override {
        constexpr float Ahead = 10;
        if (!std::exchange(executed, false)) return;
        body.AISystem().ResetTarget(true);
        body.ActionSystem().Stop();
        if (const IActor* master = MasterOf(body)) body.LookAt(body.Position() + master->Forward() * Ahead, false);
    }

private:
    Vec3 place, facing, wanted{NAN, NAN, NAN};
    float untilNext = 0, rest = 0;
    bool executed = false;
};
TREE_TASK(PetFollowMaster, DistanceThreshold, RepositionInterval)

/// While the master stands about, his pet finds something to do now and then. Chance is drawn apart from the battle's.
struct PetIdle : PetTask {
    String socialAnimStartMin = "$firstMin", socialAnimStartMax = "$firstMax", socialAnimInterval = "$again";
    static const engine::RecordType Type;
    TaskStatus Update(IActor& body, float seconds) override {
        const IActor* master = MasterOf(body);
        if (!master) return TaskStatus::Failure;
        if (wait < 0) wait = float(MersenneTwister::Range(Thousandths(socialAnimStartMin), Thousandths(socialAnimStartMax))) / 1000;
        IAnimationSystem& pose = body.AnimationSystem();
        const State his = master->AnimationSystem().CurState();
        if (his == State::NStay1 || his == State::Victory1) {
            elapsed += seconds;
            if (pose.CurState() != State::Action1 && elapsed >= wait) {
                elapsed -= wait;
                wait = NumberNamed(socialAnimInterval, *variables, 0);
                pose.ResetState(State::Action1, 0);
            }
        } else if (pose.CurState() != State::NStay1) {
            elapsed = 0;
            pose.ResetState(State::NStay1, 0);
        }
        return TaskStatus::Success;
    }

private:
    int32_t Thousandths(const String& seconds) const { return int32_t(NumberNamed(seconds, *variables, 0) * 1000); }
    float elapsed = 0, wait = -1;
};
TREE_TASK(PetIdle, socialAnimStartMin, socialAnimStartMax, socialAnimInterval)

}  // namespace
}  // namespace game
