#pragma once

#include "account/adventure/Entity.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace game {

class QuestGroup;
class UIPopupBase;
class ViewBase;

/// Plays one pack of quests by itself: walks, listens, agrees, fights and comes back, until all is done. Whatever it can't do ends it, and
/// the player is told why. Which pack and which group of quests it is about, SpecialQuestManager knows.
class UISpecialQuestAutoRunManager : public Component {
    COMPONENT(UISpecialQuestAutoRunManager, Component)
public:
    static UISpecialQuestAutoRunManager* Instance();  // null: nothing plays itself
    static void StartAutoRun();
    /// Of the pack's quests the first that isn't done and leads somewhere, else the first that isn't done. 0: all are.
    static int32_t FindNextQuestGroup(int32_t packType);
    void Stop();
    /// The button beside it.
    void StopByPlayer();
    /// Somebody else needs the player now.
    void StopByEvent();

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    static QuestGroup* CurrentQuestGroup();
    static int32_t UpdateQuestGroup();
    void StopAndTell(int reason);
    void ShowSign(ViewType page);
    void OnAfterStartupView(ViewBase& view);
    void OnShowPopup(UIPopupBase& popup);
    void OnPendingEntityBehavior(Entity::PendingBehaviorInfo& pending);
    void AnswerEntryPopup();
    void FillSquad();
    Routine WatchReport();

    int64_t prevSpeechClickTick = 0;
    int32_t squadIdx = 0;  // who went into the last battle
    Ref<GameObject> sign;  // says that a pack plays itself
};

/// What is seen of it: a lantern, and a button that ends it.
class UISpecialQuestAutoRun : public Component {
    COMPONENT(UISpecialQuestAutoRun, Component)
public:
    void Stop();
};

/// From the inn to a pack's quests.
struct SpecialQuestWay {
    /// To the next place of the pack; into a hero's chapter, which goes on there by itself. False: its quests lead nowhere.
    static bool Lead(int32_t packType);
    /// The same for a hero's chapter that may not have been taken on yet.
    static void Tell(int32_t packType);
    /// The same, and then it plays itself.
    static bool Run(int32_t packType);
};

}  // namespace game
