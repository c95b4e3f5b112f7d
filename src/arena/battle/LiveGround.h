#pragma once

#include <unordered_map>
#include <vector>

#include "arena/net/ArenaNet.h"
#include "battle/rules/stage/StageVolume.h"
#include "engine/object/GameObject.h"

namespace Arena::Protocol {
class ActivatePortalNotifyMsg;
class ChangeCaptureStateNotifyMsg;
class StartCaptureNotifyMsg;
}  // namespace Arena::Protocol

namespace game {

class StageLayout;

/// Places to which a server gives their power: where sides begin and recover, and what they take. It hears of this machine's fighters who
/// steps on one and who leaves it; a lamp tells whose it is.
class LiveGround {
public:
    LiveGround() = default;
    ~LiveGround();
    LiveGround(const LiveGround&) = delete;

    void Update(const StageLayout& layout);
    static bool IsOn(const Component& place, float range, const IActor& actor);
    /// None: it is nobody's.
    enum class Owner { None, We, They };
    void ShowOwner(const StageLayout& layout, Owner owner);

private:
    std::unordered_map<const Component*, std::vector<Ref<IActor>>> inside;  // by place
    std::vector<Ref<GameObject>> lamps;
};

/// Ground that hurts whoever stands on it. The server deals it; here one sees it, and tells who is there. It is its object's collider, and
/// looks like what stands below that.
class ArenaDamageArea : public Component {
    COMPONENT(ArenaDamageArea, Component)
public:
    String areaName;  // as the rules of the game call it
    bool activeOnStart = true;

    void Activate() { Show(true); }
    void Deactivate() { Show(false); }

protected:
    void OnCreate() override { Show(activeOnStart); }
    void OnUpdate() override;

private:
    void Show(bool on);
    StageVolume volume;
};

/// A way out that the server opens.
class WarpPoint : public Component {
    COMPONENT(WarpPoint, Component)
public:
    enum class ConfigType : int32_t { Active, Deactive, Exit };
    struct Config {
        ConfigType type = ConfigType::Active;
        Ref<GameObject> obj;
        static const RecordType Type;
    };
    int32_t id = 0;
    List<Config> configs = Empty;

    void Activate(bool on);

protected:
    void OnCreate() override { Activate(false); }
};
const EnumType* EnumNames(const WarpPoint::ConfigType*);

namespace ArenaNet {

/// Whoever shows it hears the end by this machine's clock.
struct OnStartCapture : ResponseEx<ArenaPacketId::NET_ARENA_START_CAPTURE_NOTIFY, ::Arena::Protocol::StartCaptureNotifyMsg> {
    void Process(const ::Arena::Protocol::StartCaptureNotifyMsg& told) override;
};
struct OnChangeCaptureState
    : ResponseEx<ArenaPacketId::NET_ARENA_CHANGE_CAPTURE_STATE_NOTIFY, ::Arena::Protocol::ChangeCaptureStateNotifyMsg> {
    void Process(const ::Arena::Protocol::ChangeCaptureStateNotifyMsg& told) override;
    int32_t owner = 0;  // the side, for whoever begins to show it later
};
struct OnActivatePortal : ResponseEx<ArenaPacketId::NET_ARENA_ACTIVATE_PORTAL, ::Arena::Protocol::ActivatePortalNotifyMsg> {
    void Process(const ::Arena::Protocol::ActivatePortalNotifyMsg& told) override;
};

}  // namespace ArenaNet
}  // namespace game
