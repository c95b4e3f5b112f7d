#pragma once

#include "data/RewardRecords.h"
#include "engine/object/Routine.h"
#include "engine/ui/UIPanel.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UIGrid;
class UILabel;
class UIProgressBar;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UIActorAbilityCompareInfo;
class UIActorInfo;

/// The moment after a hero has grown: his power counts up from what it was.
class UIGrowthPopup : public UIPopupBase {
    COMPONENT(UIGrowthPopup, UIPopupBase)
protected:
    /// With what he can take and give now, and what comes next.
    void CountPower(const Ptr<ActorSchema>& before, const Ptr<ActorSchema>& after);
    static void Write(const Ref<UILabel>& label, const String& text);

    Ref<UILabel> labelBattlePower, labelIncBattlePower, labelNext;
    Ref<UIActorAbilityCompareInfo> infoGains;
    Ref<GameObject> rootBattlePower;
    float battlePowerIncDelay = 0.3f, battlePowerIncDuration = 1;
    Ref<UIActorInfo> actorInfo;
};

class UIActorLevelUpPopup : public UIGrowthPopup {
    COMPONENT(UIActorLevelUpPopup, UIGrowthPopup)
public:
    /// The hero as he was before he gained `incExp`.
    static void Show(const Ptr<ActorSchema>& prevActor, int32_t incExp, UIPopupCallback callback);

private:
    Ref<UILabel> labelPrevLevel, labelCurLevel, labelIncExp;
};

/// One more lamp, let down on its string beside the others.
class UIEvolutionDetailPopup : public UIGrowthPopup {
    COMPONENT(UIEvolutionDetailPopup, UIGrowthPopup)
public:
    static void Show(int32_t oldGrade, int32_t oldEncLevel, const Ptr<ActorSchema>& hero, UIPopupCallback callback);

private:
    engine::Routine LetDown(Ref<GameObject> lamp);

    Ref<UILabel> labelTitle;
    List<Ref<GameObject>> stars;  // one for each grade
};

/// The cards that refine a hero, turned one by one. A great one glows.
class UIActorEnchantResultPopup : public UIGrowthPopup {
    COMPONENT(UIActorEnchantResultPopup, UIGrowthPopup)
public:
    struct ActorEnchantResultData {
        int32_t resultType = 0;  // EnchantSuccessType
        int32_t incExp = 0, actorCardNum = 0;
    };
    /// What each card on the table stands for. More enchantments than cards are laid together, the great ones first.
    static List<ActorEnchantResultData> LayOut(const ActorSchema& hero, int32_t totalEncCardNum, const List<int32_t>& enchantResults);

    static void Show(const Ptr<ActorSchema>& prevActor, const Ptr<ActorSchema>& curActor, int32_t totalEncCardNum,
                     const List<int32_t>& enchantResults, UIPopupCallback callback);
    /// Cards that were never turned first go back to the pile.
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    /// How full the scale of refining is: each level has the same room on it, as its marks stand.
    static float ShareOf(const ActorEnchantData& refining, int32_t level, int64_t exp);

    /// A card of the template.
    struct Card {
        Ref<GameObject> root, back, front, glow;
        Ref<UITexture> texPortrait;
        Ref<UILabel> labelExp, labelActorCardAmount;
        static const RecordType Type;
    };

private:
    void Init(const List<int32_t>& enchantResults);
    engine::Routine Deal();
    engine::Routine Turn();
    engine::Routine TurnOver(size_t index);
    engine::Routine TakeBack(Func<void(bool)> answer);
    void ShowExp(int32_t gained);

    List<Ptr<Card>> cards;
    Ref<UILabel> labelTitle, expBarLabel;
    Ref<UIProgressBar> expBar;
    Ref<UIGrid> gridLevel;  // a label for each level of refining, from 0 on
    Ref<GameObject> rootDone;

    Ptr<ActorSchema> prevActor, curActor;
    List<ActorEnchantResultData> results = Empty;
    size_t dealt = 0;  // cards on the table, of which the first are turned
    int32_t enchantedCount = 0;
};

class UIActorEnchantLevelUpPopup : public UIGrowthPopup {
    COMPONENT(UIActorEnchantLevelUpPopup, UIGrowthPopup)
public:
    /// `incExp` came of `enchantedCount` refinements.
    static void Show(const Ptr<ActorSchema>& prevActor, const Ptr<ActorSchema>& curActor, int32_t incExp, int32_t enchantedCount,
                     UIPopupCallback callback);

protected:
    void OnDisable() override;

private:
    void SoundPower();

    Ref<UILabel> labelPrevEnchantLevel, labelCurEnchantLevel, labelIncEnchantExp, labelEnchantedCount, labelUsedActorCardNum, labelUsedGold;
};

/// A short notice over everything: how much stronger a hero has become, or weaker. One at a time.
class UIBattlePowerChangeNotice : public Component {
    COMPONENT(UIBattlePowerChangeNotice, Component)
public:
    /// `about`: what has changed, or why. It stays long enough to be read.
    static void Show(int32_t before, int32_t after, const String& about = Empty);

private:
    void Init(int32_t before, int32_t after, const String& about);

    Ref<UILabel> labelCurrent, labelDiff, labelAbout;
    Ref<GameObject> rootAbout;
    Ref<UISprite> sprUpArrow, sprDownArrow;
    float incDelay = 0.3f, incDuration = 1;
};

/// Before a ticket makes a hero grow.
class UIActorGrowConfirmPopup : public UIPopupBase {
    COMPONENT(UIActorGrowConfirmPopup, UIPopupBase)
public:
    static void Show(const String& msg, int32_t itemType, int32_t raceType, UIPopupCallback callback);

private:
    Ref<UILabel> labelMsg, labelActorName, labelGrow;
    Ref<UISprite> sprTicket;
    Ref<UITexture> texPortrait;
};

}  // namespace game
