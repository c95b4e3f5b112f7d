/*
 * Declares the list of a boss's difficulties, its row, and the small record that a row draws from.
 * The list reacts to selection by switching a mark in the row.
 */
#pragma once

#include "data/ArenaRecords.h"
#include "data/WorldBossRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"
#include "ui/UISwitcher.h"

namespace game {

/// One of the ways in which a season's boss can be had.
struct UIWorldBossDifficultyListElemSource {
    // Type and MaxStep read through this pointer without a check, so it must be set before either
    // is called.
    Ptr<WorldBossDifficultyData> _data;
    int32_t Type() const { return _data->type; }
    int32_t MaxStep() const { return int32_t(_data->steps.size()); }
};
class UIWorldBossDifficultyListElem : public UIInfo<UIWorldBossDifficultyListElemSource> {
    COMPONENT(UIWorldBossDifficultyListElem, UIInfo<UIWorldBossDifficultyListElemSource>)
    LAYOUT_ASKS((None, Difficulty), (Always))
public:
    // Public because the list, not the row, switches it.
    Ptr<UISwitcherByBool> switcherBySelected;

protected:
    void OnRefresh() override;

private:
    Ptr<UISwitcherByString> switcherByDifficulty;
};
class UIWorldBossDifficultyList : public UIList<UIWorldBossDifficultyListElem, UIWorldBossDifficultyListElemSource> {
    COMPONENT(UIWorldBossDifficultyList, UIList<UIWorldBossDifficultyListElem, UIWorldBossDifficultyListElemSource>)
protected:
    void OnSelected(UIWorldBossDifficultyListElem& elem) override;
    void OnUnselected(UIWorldBossDifficultyListElem& elem) override;
};

}  // namespace game
