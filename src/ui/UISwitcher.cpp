/*
 * Shows and hides objects by a value. Each config pairs a target with a condition, and Switch
 * tests the value against all configs of its list. The kinds for bool, int and string differ only
 * in the test they hand to SwitchAll, which does the switching.
 */
#include "ui/UISwitcher.h"

#include "engine/object/Members.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM_NAMED(UISwitcherByBoolConfig::OpType, "OpType", OnTrue, OnFalse)
RECORD_ENUM_NAMED(UISwitcherByIntConfig::OpType, "OpType", OnEqual, OnNotEqual, OnGreater, OnGreaterEqual, OnLess, OnLessEqual)
RECORD_ENUM_NAMED(UISwitcherByStringConfig::OpType, "OpType", OnEqual, OnNotEqual)
RECORD(UISwitcherByBoolConfig, op, target)
RECORD(UISwitcherByBool, configs)
RECORD(UISwitcherByIntConfig, op, value, target)
RECORD(UISwitcherByInt, configs)
RECORD(UISwitcherByStringConfig, op, value, target)
RECORD(UISwitcherByString, configs)

namespace {

// Goes through the configs twice: first it switches off the targets that don't match, then it
// switches on those that do. A target named in several configs is therefore on if one of them
// matches, whatever their order. With OnEqual 1 and OnEqual 2 on one target, the value 1 switches
// it off by the second and on again by the first, even if it was on before.
template <class Configs, class Matches>
void SwitchAll(const Configs& configs, Matches&& matches) {
    for (const bool show : {false, true})
        for (const auto& config : configs)
            if (config && config->target && matches(*config) == show) config->target->SetActive(show);
}

// The value stands left of the operator: OnGreater with 3 holds for 4, not for 3. Conditions may
// overlap: at 5 both OnGreater 0 and OnGreaterEqual 5 hold, and both targets show.
bool Matches(const UISwitcherByIntConfig& c, int32_t v) {
    switch (c.op) {
        case UISwitcherByIntConfig::OpType::OnEqual:
            return v == c.value;
        case UISwitcherByIntConfig::OpType::OnNotEqual:
            return v != c.value;
        case UISwitcherByIntConfig::OpType::OnGreater:
            return v > c.value;
        case UISwitcherByIntConfig::OpType::OnGreaterEqual:
            return v >= c.value;
        case UISwitcherByIntConfig::OpType::OnLess:
            return v < c.value;
        case UISwitcherByIntConfig::OpType::OnLessEqual:
            return v <= c.value;
    }
    // Reached only by an op outside the enum; such a config matches nothing, so its target is
    // switched off.
    return false;
}

}  // namespace

void UISwitcherByBool::Switch(bool value) const {
    SwitchAll(configs, [value](const UISwitcherByBoolConfig& c) {
        return c.op == (value ? UISwitcherByBoolConfig::OpType::OnTrue : UISwitcherByBoolConfig::OpType::OnFalse);
    });
}

void UISwitcherByInt::Switch(int32_t value) const {
    SwitchAll(configs, [value](const UISwitcherByIntConfig& c) { return Matches(c, value); });
}

void UISwitcherByString::Switch(const String& value) const {
    SwitchAll(configs, [&value](const UISwitcherByStringConfig& c) {
        // A null string and an empty one count as different here, so a config can tell "no value"
        // from an empty value.
        const bool same = c.value == value && c.value.IsNull() == value.IsNull();
        // OnNotEqual is the exact opposite of OnEqual: with "Full" in the config, "Simple" shows
        // the target, and so does null.
        return c.op == UISwitcherByStringConfig::OpType::OnEqual ? same : c.op == UISwitcherByStringConfig::OpType::OnNotEqual && !same;
    });
}

}  // namespace game
