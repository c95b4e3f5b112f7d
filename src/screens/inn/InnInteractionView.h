#pragma once

#include "engine/object/Routine.h"
#include "screens/inn/UIInnInteractionInfo.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

class Character;
class UIEffectSpawner;
class UIInnRelationInfo;
class UINpcSpeech;
class UIProgressBarFiller;
class ViewActorCameraController;
struct GameResourceData;
enum class TimeEventOnTimeResult : int32_t;

struct InnInteractionViewParam : ViewParam {
    int32_t race = 0;
    bool startupShowInnRelationPopup = false;    // they have just got to know each other
    bool moveToInnInteractionEventView = false;  // their friendship has reached a new step: its scene is about to begin
};

/// At the table with a guest: what he says, how close one has come, and on the table all that one can do for him.
class InnInteractionView : public ViewBaseEx<InnInteractionViewParam> {
    COMPONENT(InnInteractionView, ViewBaseEx<InnInteractionViewParam>)
public:
    /// How well somebody takes what was done, from 1 to 5. `closeness` is a share of what it takes, `change` what has come of it.
    static int32_t GetFavor(float closeness, int32_t change);
    /// The scene of a friendship's new step. `order` grows with it; with the last one the hero comes along, and `rewards` has him. `done`
    /// hears at once: the player watches by himself.
    static void PlayEvent(int32_t race, int32_t order, const List<Ptr<GameResourceData>>& rewards, const Func<void()>& done);

    void OnSelectedInnInteraction(UIInnInteractionListElem& elem);
    void OnScoutInnActor();
    void OnDestroyInnRelation();
    void OnMoveToCollection();
    void OnRefreshDialogue() { Greet(); }
    void OnTouch(bool isDown);
    void OnDrag(Vec2 delta);
    void OnZoom(float delta);

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    const InnRelationData& Guest() const;
    Ptr<InnRelationSchema> Relation() const;
    /// False: he has left meanwhile, and the player is told and led back.
    bool IsStillHere();
    float Rate() const;

    void SetupViewBackground();
    void SetTimeEventSystem();
    TimeEventOnTimeResult BeginAgain();
    void SetTimes(UIInnInteractionListElem& elem, int index, const InnRelationSchema& guest);
    void Refresh();
    void Greet();
    String AnswerTo(int32_t deed, int32_t change) const;
    void Answer(int32_t deed, int32_t change);
    void React(bool isGlad);
    bool IsShellTouched() const;
    void AnswerForShell();
    void PlayClosenessBarAnim();
    void PlayClosenessEffectAnim(int32_t change);

    int32_t _shellTaps = 0;
    Ref<UIInnRelationInfo> infoInnRelation;
    Ref<UIInnInteractionList> listInnInteractions;
    Ref<UINpcSpeech> labelDialogue;
    Ref<UIProgressBarFiller> closenessBarFiller, closenessIntervalBarFiller;
    Ref<UIEffectSpawner> effectSpawner;
    Ref<GameObject> increaseEffectRoot;
    List<Ref<GameObject>> decreaseEffectRoots;
    List<Ref<UISprite>> spriteScoutCost = Empty;  // what he costs: on the amber button, and on the plain one
    List<Ref<UILabel>> labelStar1Cost = Empty;
    Ref<UILabel> labelNextFare;              // how that gets less
    Ptr<UISwitcherByBool> switcherIsFriend;  // he costs nothing any more

    Ptr<InnRelationSchema> _relation;  // as it was last: it ends when he comes along
    Ref<Character> _actor;
    Ref<ViewActorCameraController> _camera;
};

struct InnInteractionEventViewParam : ViewParam {
    int32_t race = 0;
    int32_t eventOrder = 0;  // the step of their friendship, from 1
    List<Ptr<GameResourceData>> rewards;
};

/// A friendship has reached a new step: the guest has something to say. After the last one he comes along.
class InnInteractionEventView : public ViewBaseEx<InnInteractionEventViewParam> {
    COMPONENT(InnInteractionEventView, ViewBaseEx<InnInteractionEventViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> callback) override;

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    engine::Routine Play();
    void SetupViewBackground();

    bool _isOpendRewardPopup = false;
    Ref<ViewActorCameraController> _camera;
};

}  // namespace game
