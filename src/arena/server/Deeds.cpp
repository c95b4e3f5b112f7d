/*
 * Carries out one actor's batch of commands on the server's world and gathers in a second message
 * what everybody shall hear of it. Actor::ExecCmd reads the orders as pairs of kind and index, and
 * Deeds::Pass fetches the command, runs its handler and moves it over if that returns true.
 * Handlers change actors, tallies and the world, and many write the server's own results over the
 * sender's fields before the command is relayed. A refused command is dropped by itself, but an
 * index that points nowhere ends the batch.
 */
#include <algorithm>

#include "arena/server/Actor.h"
#include "arena/server/Messages.h"
#include "arena/server/World.h"
#include "battle/rules/actor/ActionTarget.h"
#include "battle/rules/actor/ActorCmd.h"
#include "core/Numbers.h"
#include "data/Enums.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/HeroRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"

namespace game::Arena::Virtual {
namespace {

constexpr int MaxSummons = 20;   // at once
constexpr size_t MaxAreas = 50;  // of one actor
constexpr size_t MaxBuffs = 200;
constexpr size_t MaxActors = 500;    // in one world: whoever asks for more gets nobody
// Pairs of orders, so at most 2000 numbers are read; what follows them is left unread.
constexpr int MaxDeeds = 1000;       // in one batch
constexpr size_t MaxLetters = 64;    // of an area's name, which everybody is told
constexpr float LongestStay = 3600;  // seconds, of areas and summons
constexpr int32_t LampMoth = 16001;  // finds its targets by itself
constexpr int32_t Physical = int32_t(DamageType::Physical), Magic = int32_t(DamageType::Magic);

}  // namespace

/// What each kind of command does to those whom the server knows, and what it writes into the command for everybody. False: it comes to
/// nothing, and nobody hears of it. Amounts, chances and places are the sender's.
struct Deeds {
    // ---- where he stands ----

    static bool Move(Actor& self, Protocol::MoveArg& arg) {
        self.SetPos({arg.cx(), arg.cz()}, {arg.x(), arg.z()});
        return true;
    }
    template <class Arg>
    static bool Place(Actor& self, Arg& arg) {
        self.SetPos({arg.x(), arg.z()});
        return true;
    }
    static bool ExecuteAction(Actor& self, Protocol::ExecuteActionArg& arg) {
        // Comes before the turn, which is reckoned from where he stands now.
        if (arg.flash()) self.SetPos({arg.fx(), arg.fz()});
        const Actor* target = self._world.FindActor(arg.target());
        const Vec2 aim{arg.tx(), arg.tz()};
        const bool isSpot = ActionTargetType(arg.type()) == ActionTargetType::Position;
        // A known target gives the direction from him to it. Without one, a Position action names
        // a place, so his own position is taken off; for other actions the numbers are a direction
        // already. Standing at (2, 3) with (5, 7) sent, he turns towards (3, 4) in the one case
        // and (5, 7) in the other.
        self.Turn(target ? target->_goal - self._goal : isSpot ? aim - self._goal : aim);
        return true;
    }
    template <class Arg>
    static bool Tell(Actor&, Arg&) {
        // Changes nothing here; the command goes on to everybody just as it was sent.
        return true;
    }

    // ---- blows ----

    /// Summons fight for their master's record.
    static Actor::Tally& TallyOf(Actor& actor) {
        // A summon whose master is no longer in the world keeps its own record.
        Actor* master = actor.IsHero() ? nullptr : actor._world.FindActor(actor.traits.masterId);
        return master ? master->tally : actor.tally;
    }
    // The damage is what the target really lost, measured by the callers as health before less
    // health after, and not the amount that was asked for.
    static void CountHurt(Actor* attacker, Actor& target, float damage, int32_t type) {
        // The type is tested as bits: with the Physical bit set the whole amount is physical,
        // whatever other bits there are, and without it the whole amount is magic. The two parts
        // therefore add up to the damage.
        const float physical = type & Physical ? damage : 0, magic = type & Physical ? 0 : damage;
        target.tally.damageTaken += damage;
        target.tally.physicalDamageTaken += physical;
        target.tally.magicDamageTaken += magic;
        // There may be none, as when the invoker of a poisoning has left the world; then only the
        // victim's side is counted.
        if (!attacker) return;
        Actor::Tally& tally = TallyOf(*attacker);
        tally.damageDealt += damage;
        tally.maxDamageDealt = std::max(tally.maxDamageDealt, damage);
        tally.physicalDamageDealt += physical;
        tally.magicDamageDealt += magic;
    }

    /// Clients work out how hard somebody strikes. More than he can is nobody's loss but the liar's. Summons strike by their master's
    /// strength: how strong they are only his client says.
    static float MayDeal(Actor& striker, float damage) {
        // Whoever comes from a spawn point is measured by himself, even where a master is named.
        // So is a summon whose master can't be found.
        Actor* master = striker.traits.spawnPoint ? nullptr : striker._world.FindActor(striker.traits.masterId);
        return (master ? *master : striker).MayDeal(damage);
    }

    static bool Damage(Actor& self, Protocol::DamageArg& arg) {
        Actor* target = self._world.FindActor(arg.target());
        // Amounts are taken from health, so a negative one is refused.
        if (!target || target->CantBeTarget() || arg.hpdmg() < 0) return false;
        // _toldOf is the timestamp of the batch being carried out. A blow stamped before the
        // target's _begunAt was meant for an earlier state of him and is dropped: 900 against 1000
        // comes to nothing, 1000 against 1000 passes. A batch without a timestamp isn't held to
        // this.
        if (self._toldOf > 0 && self._toldOf < target->_begunAt) return false;
        // The sender may have marked the blow as evaded himself. It is relayed as such either way,
        // but only an evasion found here goes into the tally.
        const bool evades = target->ApplyEvade(self, arg.evadechance());
        if (evades) {
            arg.set_isevaded(true);
            ++target->tally.evades;
        }
        if (arg.isevaded() || target->IsDamageImmune(arg.damagetype())) {
            // Whoever has come later doesn't know what keeps him safe, and would take him for dead.
            arg.set_hpret(target->_hp);
            arg.set_life(target->_life);
            return true;
        }
        // Only a blow that gets past evasion and immunity counts as fighting for the striker.
        self._lastBattleTime = self._world.Now();
        const float before = target->_hp;
        // Written back before it is applied, so that everybody hears the amount allowed and not
        // the one claimed.
        arg.set_hpdmg(MayDeal(self, arg.hpdmg()));
        if (!target->PreDecreaseHp(arg.hpdmg(), &self)) return false;
        arg.set_hpret(target->_hp);
        arg.set_life(target->_life);
        CountHurt(&self, *target, before - target->_hp, arg.damagetype());
        if (arg.iscritical()) ++TallyOf(self).criticals;
        // This second "before" is the striker's health and hides the target's. The gain is
        // measured from it because IncreaseHp needn't add all that was asked for.
        if (const float before = self._hp; arg.exploitamt() > 0 && self.IncreaseHp(arg.exploitamt())) {
            arg.set_attackerhpretafterexploit(self._hp);
            self.tally.exploitedHp += self._hp - before;
        }
        // Comes last, so that the fields and tallies above hold the state right after the loss,
        // whatever else follows from it.
        target->PostDecreaseHp(&self);
        return true;
    }

    /// What goes on hurting, or comes back: self is the victim.
    template <class Arg>
    static bool Hurt(Actor& self, Arg& arg, int32_t type) {
        if (arg.hpdmg() < 0) return false;
        if (self.IsDamageImmune(type)) {
            // Still relayed, with his health as it stands, so that clients who reckoned with a
            // loss can put it right.
            arg.set_hpret(self._hp);
            return true;
        }
        Actor* invoker = self._world.FindActor(arg.invoker());
        const float before = self._hp;
        // Where the invoker has gone, the victim's own strength sets the limit.
        arg.set_hpdmg(MayDeal(invoker ? *invoker : self, arg.hpdmg()));
        if (!self.PreDecreaseHp(arg.hpdmg(), invoker)) return false;
        arg.set_hpret(self._hp);
        CountHurt(invoker, self, before - self._hp, type);
        self.PostDecreaseHp(invoker);
        return true;
    }
    static bool Bleeding(Actor& self, Protocol::BleedingArg& arg) { return Hurt(self, arg, Physical); }
    template <class Arg>
    static bool MagicHurt(Actor& self, Arg& arg) {
        // Poisoning and burning come through here and count as magic, while bleeding is physical.
        return Hurt(self, arg, Magic);
    }
    static bool ReflectDmg(Actor& self, Protocol::ReflectDmgArg& arg) { return Hurt(self, arg, arg.dmgtype()); }

    static bool Drain(Actor& self, Protocol::DrainArg& arg) {
        Actor* target = self._world.FindActor(arg.target());
        // Whatever results the sender put in are thrown away; those for health are filled in below
        // from what happened here.
        arg.clear_results();
        if (!target || target->_dead || arg.amount() < 0) return false;
        if (arg.type() == int32_t(SkillDrainType::Mp)) return true;  // nobody here keeps mana
        if (arg.type() != int32_t(SkillDrainType::Hp)) return false;
        // The limit holds for both sides: the same capped amount is given to the one and taken
        // from the other.
        arg.set_amount(MayDeal(self, arg.amount()));
        const float own = self._hp, other = target->_hp;
        self.IncreaseHp(arg.amount());
        const bool isHurt = target->PreDecreaseHp(arg.amount(), &self);
        // Both tallies take differences of health, so they count what was really won and lost, not
        // the amount.
        self.tally.drainedHp += self._hp - own;
        target->tally.losedHp += other - target->_hp;
        // Result 0 is the one who drains and result 1 his victim. Health is cut to whole numbers
        // for it: 99.7 is told as 99.
        for (const auto& [type, actor] : {std::pair(0, &self), {1, target}}) {
            auto& result = *arg.add_results();
            result.set_type(type);
            result.set_id(actor->_id);
            result.set_result(int32_t(actor->_hp));
        }
        // Only where the loss was accepted; the command is relayed in both cases.
        if (isHurt) target->PostDecreaseHp(&self);
        return true;
    }

    // ---- help ----

    static bool Heal(Actor& self, Protocol::HealArg& arg) {
        Actor* target = self._world.FindActor(arg.target());
        // The dead can't be healed, only revived by other ways.
        if (!target || target->_dead || arg.amount() < 0) return false;
        const float before = target->_hp;
        target->IncreaseHp(arg.amount());
        // If IncreaseHp adds only 100 of 300, both tallies count 100. A summon's healing goes to
        // its master's record.
        TallyOf(self).heal += target->_hp - before;
        target->tally.healed += target->_hp - before;
        return true;
    }
    template <class Arg>
    static bool Recover(Actor& self, Arg& arg) {
        if (arg.amount() < 0) return false;
        const float before = self._hp;
        self.IncreaseHp(arg.amount());
        // Counts as healed but not as heal, for nobody else has given it.
        self.tally.healed += self._hp - before;
        return true;
    }

    /// Health that a buff lends stays for good, and adds up with every cast.
    static bool AddBuff(Actor& self, Protocol::AddBuffArg& arg) {
        Actor* target = self._world.FindActor(arg.target());
        // An unknown target doesn't silence the command: it goes out with its health fields as
        // they were sent.
        if (!target) return true;
        List<int32_t> ops = Empty;
        // Only buffs on health matter to the server and are turned into ops. The others are merely
        // passed on.
        for (const auto& buff : arg.buffs())
            if (buff.abilitytype() == int32_t(ActorAbilityType::Hp) || buff.abilitytype() == int32_t(ActorAbilityType::HpRate)) {
                // The first level gives the fixed amount alone. With 100 fixed, 20 for each
                // further level and level 4, it is 100 + 20 * 3 = 160.
                const float amount = buff.fixamount() + buff.amountinc() * float(arg.skilllevel() - 1);
                if (amount > 0)  // nobody is felled by a gift
                    ops.push_back(ExtraBuffOpUtil::MakeOpVal(buff.abilitytype(), float(FloatUtil::ToInt(amount))));
            }
        if (!ops.empty() && target->traits.extraBuffOps.size() < MaxBuffs) {
            // Whoever was at full health stays so under the new maximum, and a wounded one keeps
            // the health he had: with 200 more, 1000 of 1000 becomes 1200 of 1200, but 600 of 1000
            // becomes 600 of 1200.
            const bool isWhole = target->_hp == target->_maxHp;
            List<int32_t>& own = target->traits.extraBuffOps;
            // Reckoned before the ops go in, because only the growth is added below. With _maxHp
            // at 1500 and CalcMaxHp going from 1000 to 1200, he gets 1700, so whatever else made
            // up his maximum is kept.
            const int32_t before = target->CalcMaxHp();
            own.insert(own.begin(), ops.begin(), ops.end());
            target->_maxHp = std::max(1.0f, target->_maxHp + float(target->CalcMaxHp() - before));
            if (isWhole) target->_hp = target->_maxHp;
        }
        arg.set_targethp(target->_hp);
        arg.set_targetmaxhp(target->_maxHp);
        return true;
    }
    static bool AddCondition(Actor& self, Protocol::AddConditionArg& arg) {
        Actor* target = self._world.FindActor(arg.target());
        if (target) target->AddCondition(ActorConditionType(arg.type()), ConditionKeepType(arg.keeptype()), arg.keeptime());
        return target != nullptr;
    }
    static bool RemoveCondition(Actor& self, Protocol::RemoveConditionArg& arg) {
        Actor* target = self._world.FindActor(arg.target());
        if (target) target->RemoveCondition(ActorConditionType(arg.type()));
        return target != nullptr;
    }
    static bool AddGlobalBuff(Actor& self, Protocol::AddGlobalBuffArg& arg) {
        if (self._dead) return false;  // nothing would ever end it
        for (const auto& buff : arg.buffs()) self._world.AddGlobalBuff(GlobalBuffTargetType(buff.target()), self, buff.value());
        // The buffs have been read by now; what the sender wrote gives way to the server's list.
        arg.Clear();
        self._world.FillGlobalBuffs(*arg.mutable_result());  // all that there is, not what has come
        return true;
    }

    // ---- areas ----

    template <class Arg>
    static float StayOf(const Arg& arg) {
        // A negative duration becomes 0, and 4000 seconds become 3600.
        return std::clamp(float(arg.duration()), 0.0f, LongestStay);
    }

    static bool CreateAoe(Actor& self, Protocol::CreateAoeArg& arg) {
        if (arg.argkey().size() > MaxLetters) return false;
        const int64_t now = self._world.Now();
        // The server gives the id, whatever was sent. AttachAoe and DestroyAoe find the area by it
        // later.
        arg.set_id(self._world.GenerateActorId());
        // Areas that have ended make room before the limit is looked at.
        std::erase_if(self.areas, [now](const Actor::Area& one) { return one.endTime <= now; });
        // An area beyond the limit is still announced with its id, but isn't kept here.
        if (self.areas.size() < MaxAreas)
            self.areas.push_back({arg.id(), {arg.x(), arg.z()}, arg.attachtarget(), arg.argkey(), now + int64_t(StayOf(arg)) * 1000});
        return true;
    }
    static bool AttachAoe(Actor& self, Protocol::AttachAoeArg& arg) {
        // Only his own areas are searched, so he can't touch anybody else's. An unknown id changes
        // nothing and is relayed all the same.
        for (Actor::Area& area : self.areas)
            if (area.id == arg.aoeid()) area.attachTarget = arg.attachtarget();
        return true;
    }
    static bool DestroyAoe(Actor& self, Protocol::DestroyAoeArg& arg) {
        std::erase_if(self.areas, [&arg](const Actor::Area& one) { return one.id == arg.aoeid(); });
        return true;
    }

    // ---- who comes and goes ----

    static bool Summon(Actor& self, Protocol::SummonArg& arg) {
        World& world = self._world;
        // Cleared before the checks, so that the list holds only ids of actors made here.
        arg.clear_slaveids();
        if (!RowOf::Race(arg.racetype()) || arg.poslist_size() > MaxSummons) return false;
        for (const auto& pos : arg.poslist()) {
            // A full world cuts the command short: those already summoned stay and are announced.
            if (world.Actors().size() >= MaxActors) break;
            const auto schema = std::make_shared<ActorSchema>();
            schema->_id = world.CreateObjectId();
            schema->teamId = self.TeamId();
            schema->race = arg.racetype();
            schema->grade = arg.grade();
            schema->level = arg.level();
            schema->costume = arg.costume();
            ActorTraits traits;
            traits.type = NetActorType::Npc;
            traits.teamFlag = self.traits.teamFlag;
            traits.startPos = {pos.x(), pos.y()};
            traits.masterId = self._id;
            if (arg.racetype() == LampMoth) traits.aiTargetTactics = int32_t(AITargetTacticsType::Auto);
            Actor& summoned = world.AddActor(std::make_shared<Actor>(world, std::move(traits), schema, arg.maxhp()), true);
            arg.add_slaveids(summoned.Id());
            // The timer keeps the id and not the actor, who may have left the world long before it
            // fires.
            summoned.farewell = world.After(StayOf(arg), [&world, id = summoned.Id()] {
                if (Actor* slave = world.FindActor(id)) slave->Despawn();
            });
            // Below 1 there is no limit.
            if (arg.maxsummoncount() < 1) continue;
            std::vector<Actor*> slaves = world.GetAliveSlaveActors(self._id);
            std::erase_if(slaves, [&arg](const Actor* slave) { return slave->RaceType() != arg.racetype(); });
            // Checked after each arrival, so sending one away is enough: with a limit of 2, the
            // third of a race makes the first in the list go. Other races of the same master don't
            // count.
            if (int32_t(slaves.size()) > arg.maxsummoncount()) slaves.front()->Despawn();
        }
        return true;
    }
    static bool Unsummon(Actor& self, Protocol::UnsummonArg& arg) {
        Actor* target = self._world.FindActor(arg.target());
        // Only the master can send somebody away.
        if (!target || target->traits.masterId != self._id) return false;
        target->Despawn();
        return true;
    }
    /// A boss has to be beaten, whoever leads him.
    static bool SelfDestruct(Actor& self, Protocol::SelfDestructArg&) { return self.Type() != NetActorType::Boss && self.SelfDestruct(); }

    // ---- the batch ----

    /// What people do where nobody fights.
    static bool IsPeaceful(CmdArgType kind) {
        using enum CmdArgType;
        return kind == Move || kind == Stop || kind == NullMove || kind == ExecuteAction || kind == CancelAction;
    }

    /// False when there is no such command in the batch: whatever follows is no better.
    template <class List, class Do>
    static bool Pass(Actor& self, CmdArgType kind, int32_t index, List& from, List& to, Protocol::ExecCmd& relayed, Do act) {
        if (index < 0 || index >= from.size()) return false;
        auto& arg = *from.Mutable(index);
        // Refused, but the batch goes on with its next order.
        if (!act(self, arg)) return true;
        relayed.add_orders(int32_t(kind));
        // The size before the command is added is the index it will have: 0 for the first of its
        // kind.
        relayed.add_orders(to.size());
        // Swapped instead of copied, which leaves an empty command in the sender's list.
        to.Add()->Swap(&arg);
        return true;
    }
};

void Actor::ExecCmd(Protocol::ExecCmd& batch, Protocol::ExecCmd& relayed) {
    relayed.set_id(_id);
    relayed.set_timestamp(batch.timestamp());
    // Set before the first order is carried out, because Damage compares it with the target's
    // start.
    _toldOf = batch.timestamp();
    // Goes by pairs, and a lone number at the end is passed over: 5 numbers make 2 orders.
    for (int i = 0; i + 1 < std::min(batch.orders_size(), 2 * MaxDeeds); i += 2) {
        const auto kind = CmdArgType(batch.orders(i));
        const int32_t index = batch.orders(i + 1);
        bool isThere = true;
        // Without a battle only this order is skipped; peaceful ones after it still count.
        if (!_world.HasBattle() && !Deeds::IsPeaceful(kind)) continue;
        switch (kind) {
// Takes the kind, the name of its list in the message and the handler. The list's name serves for
// both messages, so a command lands in the list of the same kind. The generic lambda lets handlers
// that are templates take the type of the command.
#define DEED(kind_, list, act)                                                                                 \
    case CmdArgType::kind_:                                                                                    \
        isThere = Deeds::Pass(*this, kind, index, *batch.mutable_##list(), *relayed.mutable_##list(), relayed, \
                              [](Actor& self, auto& arg) { return Deeds::act(self, arg); });                   \
        break;
            DEED(Move, move, Move)
            DEED(NullMove, nullmove, Place)
            DEED(FlashFrag, flashfrag, Place)
            DEED(ExecuteAction, executeaction, ExecuteAction)
            DEED(Damage, damage, Damage)
            DEED(Bleeding, bleeding, Bleeding)
            DEED(Poisoning, poisoning, MagicHurt)
            DEED(Burning, burning, MagicHurt)
            DEED(ReflectDmg, reflect, ReflectDmg)
            DEED(Drain, drain, Drain)
            DEED(Heal, heal, Heal)
            DEED(RecoveryHp, recoveryhp, Recover)
            DEED(UsePotion, usepotion, Recover)
            DEED(AddBuff, addbuff, AddBuff)
            DEED(AddCondition, addcondition, AddCondition)
            DEED(RemoveCondition, removecondition, RemoveCondition)
            DEED(AddGlobalBuff, addglobalbuff, AddGlobalBuff)
            DEED(CreateAoe, createaoe, CreateAoe)
            DEED(AttachAoe, attachaoe, AttachAoe)
            DEED(DestroyAoe, destroyaoe, DestroyAoe)
            DEED(Summon, summon, Summon)
            DEED(Unsummon, unsummon, Unsummon)
            DEED(SelfDestruct, selfdestruct, SelfDestruct)
            // The rest is the clients' alone.
            DEED(Stop, stop, Tell)
            DEED(AddStack, addstack, Tell)
            DEED(RemoveStack, removestack, Tell)
            DEED(RemoveBuff, removebuff, Tell)
            DEED(FireProjectile, fireprojectile, Tell)
            DEED(ReturnProjectile, returnprojectile, Tell)
            DEED(RecoveryMp, recoverymp, Tell)
            DEED(ReduceCooldown, reducecooldown, Tell)
            DEED(CancelAction, cancelaction, Tell)
            DEED(ShowWarningMark, showwarningmark, Tell)
            DEED(ShowEffect, showeffect, Tell)
#undef DEED
            case CmdArgType::IgnoreCondition:  // stays with whoever has noticed it
            // A kind unknown here is skipped without ending the batch.
            default:
                break;
        }
        // What has been relayed up to here stays.
        if (!isThere) return;
    }
}

}  // namespace game::Arena::Virtual
