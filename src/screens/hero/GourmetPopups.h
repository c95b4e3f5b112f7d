#pragma once

#include "data/HeroRecords.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

// What meals make of a hero.

/// What has come of one meal, in passing. `amount` of the ability, and how much fuller he is.
struct UIFoodEatAlert {
    static void Show(int32_t abilityType, int32_t amount, int32_t satiety);
};

/// He has eaten all that he can of one kind: what the others must reach first.
class UIGourmetLevelUpConditionPopup : public UIPopupBase {
    COMPONENT(UIGourmetLevelUpConditionPopup, UIPopupBase)
public:
    struct TargetAmountLabelConfig {
        Ref<UILabel> label;
        Ref<GameObject> done, missing;
        static const RecordType Type;
    };
    static void Show(const ActorSchema& hero);

private:
    List<Ptr<TargetAmountLabelConfig>> configs;
};

/// He knows good food now, and can grow further by it.
class UIGourmetLevelUpPopup : public UIPopupBase {
    COMPONENT(UIGourmetLevelUpPopup, UIPopupBase)
public:
    struct AbilLabelConfig {
        Ref<UILabel> labelDesc, labelPrevAmount, labelCurAmount;
        static const RecordType Type;
    };
    static void Show(int32_t race, int32_t prevLevel, int32_t curLevel);

private:
    Ref<UILabel> labelLevel;
    List<Ptr<AbilLabelConfig>> abilLabelConfigs;
};

}  // namespace game
