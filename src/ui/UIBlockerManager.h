#pragma once

#include "core/Singleton.h"
#include "engine/object/Event.h"
#include "engine/object/Holders.h"
#include "engine/object/Routine.h"

namespace engine {
class UICollider;
class UILabel;
class UIPanel;
}  // namespace engine

namespace game {

/// What catches every touch while input is blocked, with a spinner and a message. One for each scene.
class UIBlocker : public Component {
    COMPONENT(UIBlocker, Component)
public:
    enum class LocationType : int32_t { Center, Bottom };

    void SetColliderEnable(bool on);
    /// The spinner shows after 0.3 seconds: short waits show nothing.
    void ShowProgress(const String& message);
    void HideProgress();
    void SetMsg(const String& message);
    void SetLocation(LocationType type);

    Event<> OnBlockerDestoy;

protected:
    void OnUpdate() override;
    void OnDestroy() override { OnBlockerDestoy(); }

private:
    Ref<GameObject> root, progressObj, withoutMsg;  // the last: what is said when nobody says what is on its way
    Ref<UILabel> labelMsg;
    bool _activeProgressTimer = false;
    float _progressTimer = 0;
};

/// Counts who wants input blocked. The count has no lower bound: some release first and block again later.
///
/// Whoever may end halfway (a view, a popup, a request's owner) holds a block by HoldFor instead: it is given back when the owner is
/// gone, however it ended. Prompts of the client itself stand above the blocker and can always be touched. A request that goes out by
/// itself while a finger is down takes nothing from its touch. However soon the answer comes, a double click asks once.
class UIBlockerManager : public Component, public Singleton<UIBlockerManager> {
    COMPONENT(UIBlockerManager, Component)
public:
    static constexpr const char* ObjectName = "~UIBlocker";
    static constexpr int32_t PlainHandle = INT32_MIN;
    /// Panels above this one are not blocked.
    static constexpr int SortingOrder = 30000;

    static void Block();
    static int32_t BlockWithProgress(const String& message);
    static void Unblock(int32_t handle = PlainHandle);
    static void BlockForSeconds(float seconds);
    static void SetMessage(const String& message);
    static void SetLocation(UIBlocker::LocationType type);
    static bool IsBlocked();

    /// Blocks until `owner` is gone or ReleaseFor is called; several holds of one owner count once.
    static void HoldFor(const Living& owner);
    static void ReleaseFor(const Living& owner);

    /// After every scene load: the blocker belongs to the scene.
    void CheckAndCreateBlocker();

protected:
    void OnCreate() override;
    void OnUpdate() override;
    void OnQuit() override { quitting = true; }

private:
    int32_t Add(const String* message);
    void Remove(int32_t handle);
    void RefreshProgress();
    Routine Release(float seconds);
    void EndTouch(const UICollider* over);
    void Uncover();

    struct ProgressCtx {
        int32_t handle;
        String message;
    };
    Ref<UIBlocker> _blocker;
    String _msg;
    int32_t _counter = 0;
    List<ProgressCtx> _showProgressCtxStack;
    Holders holders;
    double clickedAt = -1;
    bool isEchoAwaited = false;  // nobody blocks any more, but the second half of a double click may still come
    UIBlocker::LocationType _blockerLocationType = UIBlocker::LocationType::Center;
    bool quitting = false;
};

}  // namespace game
