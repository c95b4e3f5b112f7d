#pragma once

#include "ui/UIInfo.h"

namespace game {

struct UnlockData;

/// Which content a panel speaks of.
struct UIUnlockInfoSource {
    int32_t id = 0;
    const UnlockData* CachedUnlockData() const;  // null when the data has no such content
};

/// Shows whether a content is open, and says why it isn't.
class UIUnlockInfo : public UIInfo<UIUnlockInfoSource> {
    COMPONENT(UIUnlockInfo, UIInfo<UIUnlockInfoSource>)
public:
    enum class LabelFormatterConditionType : int32_t { Always, IfIsLocked, IfIsUnlocked };
    enum class LabelFormatterValueType : int32_t { None };
    using LabelFormatter = LabelFormatterBase<LabelFormatterValueType, LabelFormatterConditionType>;
    using Switcher = SwitcherBase<LabelFormatterConditionType>;

    void ShowLockedAlert();

protected:
    void OnRefresh() override;

private:
    List<Ptr<LabelFormatter>> labelFormatters;
    List<Ptr<Switcher>> switchers;
};
const EnumType* EnumNames(const UIUnlockInfo::LabelFormatterConditionType*);
const EnumType* EnumNames(const UIUnlockInfo::LabelFormatterValueType*);

}  // namespace game
