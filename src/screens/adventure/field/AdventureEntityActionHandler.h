#pragma once

#include "account/adventure/AdventureMainSystem.h"
#include "engine/object/Component.h"
#include "engine/object/Tween.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {

struct BattleViewParam;
class UIScreenFade;

/// Does on the field what the story's people do: they talk, offer, fight, open the way to the next field.
///
/// Each action answers once, when it is over, and only then the next one begins. Whatever goes wrong (a text is missing, a window is
/// replaced, the field is left) answers, too: nobody waits for ever.
class AdventureEntityActionHandler : public Component, public IEntityActionHandler {
    COMPONENT(AdventureEntityActionHandler, Component)
public:
    /// Null before the sign-in.
    static AdventureEntityActionHandler* GetInstance() { return instance.Get(); }
    static void CreateHandler(AdventureMainSystem& mainSystem);
    static void DestroyHandler();

    bool OnBeginEntityBehavior(Entity& entity, const EntityBehaviorData& behavior) override;
    void OnEndEntityBehavior(Entity& entity, const EntityBehaviorData& behavior, bool stopped) override;
    void OnEntityAction(const EntityActionHandlerContext& context, const IEntityActionHandlerCallback& callback) override;

    /// The field opens: nothing of before covers or turns it.
    void OnFieldEntered();
    int32_t AcquiredCameraTargetEntityId() const { return _acquiredCameraTargetEntityId; }
    static bool IsInTeleportCameraWalk() { return instance && instance->_inTeleportCameraWalk; }
    /// A scene of the story as a screen of its own. The field hears of it when it is seen again, and then completes that quest; 0: none.
    static Ptr<BattleViewParam> PrepareCutScene(const String& sceneName, const String& cutsceneName, int32_t completesQuest,
                                                bool withAreaTeleport);
    static void ShowTeleportPopup(int32_t targetAreaId, UIPopupCallback callback);

private:
    /// Tells the rules once how an action went. An answer that nobody gives is Stop.
    class Answer;
    using Context = EntityActionHandlerContext;
    using Reply = std::shared_ptr<Answer>;
    using Perform = void (AdventureEntityActionHandler::*)(const Context& context, const Reply& reply);
    static Perform PerformerOf(EntityActionType type);

    // SpeechActions.cpp
    void ShowBalloons(const Context& context, const Reply& reply);
    void Speak(const Context& context, const Reply& reply);
    void ChangeAnimation(const Context& context, const Reply& reply);
    void Dissolve(const Context& context, const Reply& reply);
    void FadeOut(const Context& context, const Reply& reply);
    void FadeIn(const Context& context, const Reply& reply);
    void Narrate(const Context& context, const Reply& reply);
    void ShowCutscene(const Context& context, const Reply& reply);
    void PlaySound(const Context& context, const Reply& reply);
    void FireSound(const Context& context, const Reply& reply);

    // CameraActions.cpp
    void LookAt(const Context& context, const Reply& reply);
    void AcquireCamera(const Context& context, const Reply& reply);
    void ReleaseCamera(const Context& context, const Reply& reply);
    void ShakeCamera(const Context& context, const Reply& reply);
    void SetupCustomCamera(const Context& context, const Reply& reply);
    void ReleaseCustomCamera(const Context& context, const Reply& reply);
    void Teleport(const Context& context, const Reply& reply);
    void MoveParty(const EntityLocationData& location, Func<void()> done);
    void WalkCamera(Vec3 from, Vec3 to, Func<void()> done);
    struct CameraPose {
        Vec3 position;
        Quat rotation;
        float fieldOfView = 0;
    };
    void EndCameraMove();
    void MoveCustomCamera(const CameraPose& to, const EntityActionData& how, Func<void()> done);
    void GiveCameraBack();

    // QuestActions.cpp
    void Wait(const Context& context, const Reply& reply);
    void ChangeFlags(const Context& context, const Reply& reply);
    void ChangeMembers(const Context& context, const Reply& reply);
    void AcceptQuest(const Context& context, const Reply& reply);
    void CompleteQuest(const Context& context, const Reply& reply);
    void FinishObjectiveTarget(const Context& context, const Reply& reply);
    void ShowEntryPopup(const Context& context, const Reply& reply);
    void ShowAcceptancePopup(const Context& context, const Reply& reply);

    /// What a behaviour has opened and a declined offer leaves open.
    void Tidy(const EntityBehaviorData& behavior);

    static inline PerWorld<Ref<AdventureEntityActionHandler>> instance;
    static inline PerWorld<AdventureMainSystem*> _mainSystem;
    Ref<UIScreenFade> _screenFade;
    List<ViewStackUpdater> _viewStackUpdaters = Empty;  // the way into another field, for the cutscene that follows
    bool _inTeleportCameraWalk = false, _customCamActive = false;
    int32_t _acquiredCameraTargetEntityId = 0;
    CameraPose _ownCamera;  // before it was taken over
    TweenHandle _cameraMove;
    Func<void()> _cameraMoved;                                       // of the move that runs
    const EntityBehaviorData *_faded = nullptr, *_turned = nullptr;  // who did
};

class AdventureEntityActionHandler::Answer {
public:
    explicit Answer(IEntityActionHandlerCallback callback) : callback(std::move(callback)) {}
    ~Answer() { Tell(IEntityActionHandlerResult::Stop); }
    Answer(const Answer&) = delete;
    void Ok() { Tell(IEntityActionHandlerResult::Ok); }
    void Stop() { Tell(IEntityActionHandlerResult::Stop); }

private:
    void Tell(IEntityActionHandlerResult result) {
        const auto told = std::exchange(callback, nullptr);
        if (told && instance && !life.expired()) told(result);  // whoever still waits when his story is put away waits for nothing
    }
    IEntityActionHandlerCallback callback;
    std::weak_ptr<const void> life = AdventureMainSystem::Instance().Life();
};

}  // namespace game
