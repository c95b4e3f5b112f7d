#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace engine {
class UILabel;
class UITween;
}  // namespace engine

namespace game {

struct CampViewParam;
struct HelperSpeechData;
struct HelperSpeechGroupData;
struct StorySoFar;
struct UISwitcherByBool;

/// What the companion says by himself in the camp: chatter, and hints that lead to a page of the guide.
///
/// The groups of lines take turns, with one line drawn from each; whose turn it is survives a visit elsewhere. He is silent while something
/// else has the player's attention, and then begins to wait anew.
class HelperSpeechManager : public Component {
    COMPONENT(HelperSpeechManager, Component)
public:
    /// The parameter remembers whose turn it is, and stays until Cleanup.
    void Startup(CampViewParam& param);
    void Cleanup();
    /// Said first of all, and once: a tap on it leads there.
    void Invite(const String& words, Func<void()> way);
    /// In place of all chatter, until it is touched or the camp is left.
    void Welcome(const StorySoFar& story);
    void ClickHelperSpeechBalloon();

protected:
    void OnUpdate() override;
    void OnDisable() override { Pause(); }

private:
    Routine Talk();
    void Pause();
    void StandByCompanion();
    /// The label that suits it shows the next thing to say. Null: there is none.
    UILabel* Choose();

    Ref<GameObject> npcSpeechRoot, welcomeRoot;
    Ref<UILabel> labelRozoGuideSpeech, labelRozoBasicSpeech, labelWelcome, labelSoFar;
    Ptr<UISwitcherByBool> switcherIsGuideSpeech;
    Ref<UITween> tweenScale;

    CampViewParam* _param = nullptr;  // null: not in the camp, or nothing to say
    List<Ptr<HelperSpeechGroupData>> _helperSpeechGroups;
    Ptr<HelperSpeechData> _currentSpeechData;  // null: the invitation is what he says
    String _invitation;
    Func<void()> _invitedTo;
    bool _welcomes = false;
    RoutineHandle _talking;
};

}  // namespace game
