#pragma once

#include "core/Game.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"

namespace engine {
class UILabel;
}

namespace game {

/// Fills one label from a format: its own text, or the one that a key names in the player's language. Colour tags like [$ItemLevel]
/// take their colour from the table of colours.
struct UIInfoLabelFormatter {
    String fmt;  // holds the text of `key` once it was formatted
    Ref<UILabel> label;
    String key = Empty;

    void Format(std::span<const FormatValue> args);

    static const RecordType Type;
};

/// One of a panel's formatters: runs while its condition holds, with the values that the panel gives for its keys.
template <class ValueT, class CondT>
struct LabelFormatterBase : UIInfoLabelFormatter {
    CondT condition{};
    List<ValueT> args;
    static const RecordType Type;
};
RECORD_TEMPLATE((class ValueT, class CondT), LabelFormatterBase, (ValueT, CondT), &UIInfoLabelFormatter::Type, condition, args)

/// Shows objects while a condition holds, and others while it doesn't.
template <class CondT>
struct SwitcherBase {
    CondT condition{};
    List<Ref<GameObject>> targets;
    List<bool> actives;  // one for each target: the answer at which it is shown
    static const RecordType Type;
};
RECORD_TEMPLATE((class CondT), SwitcherBase, (CondT), nullptr, condition, targets, actives)

}  // namespace game
