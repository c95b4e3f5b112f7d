#pragma once

#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/skill/ActionArg.h"

namespace game {

class AreaOfEffect;
struct ProjectileRicochetModule;

// What an action leaves in the world: shots, areas, marks and effects. They travel by the action's key, which is the same on every machine.

/// An action of the actor's own model.
class ActionRef {
public:
    void Set(const ActionArg::Header& arg) { _arg = &arg; }
    void Travel(CmdArchive& archive);
    /// Null when the model has no such action, or it is none of that kind.
    template <class T>
    const T* Get(const IActor& actor) const {
        return dynamic_cast<const T*>(_arg ? _arg : Find(actor));
    }

private:
    const ActionArg::Header* Find(const IActor& actor) const;

    const ActionArg::Header* _arg = nullptr;
    String _argKey = Empty;
};

class FireProjectileCmd : public PooledCmd<FireProjectileCmd, CmdArgType::FireProjectile> {
public:
    static FireProjectileCmd& Create(IActor& shooter, const ActionArg::FireProjectile& arg);
    /// One of a group, which springs off `source`.
    static FireProjectileCmd& Create(IActor& shooter, const ActionArg::FireProjectile& arg, const ProjectileRicochetModule& group,
                                     IActor& source, IActor& target);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    ActionRef _action;
    ActionTarget _target;
    int32_t _ricochetId = 0;  // 0: such shots don't split
    Ref<IActor> _ricochetSrc;
};

class ReturnProjectileCmd : public PooledCmd<ReturnProjectileCmd, CmdArgType::ReturnProjectile> {
public:
    static ReturnProjectileCmd& Create(IActor& shooter, const ActionArg::ReturnProjectile& arg);
    void Travel(CmdArchive& archive) override { _action.Travel(archive); }

protected:
    void OnRun() override;

private:
    ActionRef _action;
};

/// The area of an action that makes one, or of a shot that leaves one.
class CreateAoeCmd : public PooledCmd<CreateAoeCmd, CmdArgType::CreateAoe> {
public:
    static CreateAoeCmd& Create(IActor& caster, const ActionArg::Header& arg, Vec3 position, IActor* attachTarget);
    /// The area of that action, by a server's number or this machine's own. Null when the action makes none.
    static AreaOfEffect* Make(IActor& caster, const ActionArg::Header* arg, Vec3 position, IActor* attachTarget, int32_t id);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    ActionRef _action;
    Vec3 _position;
    Ref<IActor> _attachTarget;
    int32_t _id = 0;        // by the server that decides; 0: this machine counts
    int32_t _duration = 0;  // whole seconds, for that server
};
class AttachAoeCmd : public PooledCmd<AttachAoeCmd, CmdArgType::AttachAoe> {
public:
    static AttachAoeCmd& Create(IActor& caster, int32_t aoeId, IActor& attachTarget);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    int32_t _aoeId = 0;
    Ref<IActor> _attachTarget;
};
class DestroyAoeCmd : public PooledCmd<DestroyAoeCmd, CmdArgType::DestroyAoe> {
public:
    static DestroyAoeCmd& Create(IActor& caster, int32_t aoeId);
    void Travel(CmdArchive& archive) override { archive.Field("aoeId", _aoeId); }

protected:
    void OnRun() override;

private:
    int32_t _aoeId = 0;
};

class ShowWarningMarkCmd : public PooledCmd<ShowWarningMarkCmd, CmdArgType::ShowWarningMark> {
public:
    static ShowWarningMarkCmd& Create(IActor& actor, const WarningInfo& info);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    ActionRef _action;
    WarningInfo _info;
};

class ShowEffectCmd : public PooledCmd<ShowEffectCmd, CmdArgType::ShowEffect> {
public:
    static ShowEffectCmd& Create(IActor& actor, const String& effect, Vec3 position, Vec3 scale);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    String _effect = Empty;
    Vec3 _position, _scale;
};

}  // namespace game
