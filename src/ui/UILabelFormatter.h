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

/// Names of an enumeration, told by the text of its declaration: "(None, Date = 100, DayOfWeek)".
class EnumeratorNames {
public:
    EnumeratorNames(const char* type, std::string_view enumerators);
    const EnumType* Type() const { return &type; }

private:
    std::vector<std::string> texts;
    std::vector<EnumType::Name> names;
    EnumType type;
};

/// What a layout may ask a panel for by name: its values, `{"text": "{Date}"}`, and its conditions, `"when": "IfIsToday"`. It stands
/// below COMPONENT and makes LabelFormatterValueType, LabelFormatterConditionType and the two lists that MEMBERS names, labelFormatters
/// and switchers:
///
///     LAYOUT_ASKS((None, Date = 100, DayOfWeek), (Always, IfIsToday))
///
/// OnRefresh answers by AnswerLayout(valueOf, holds).
#define LAYOUT_ASKS(VALUES, CONDITIONS)                                                                    \
public:                                                                                                    \
    enum class LabelFormatterValueType : int32_t { ENGINE_STRIP VALUES };                                  \
    enum class LabelFormatterConditionType : int32_t { ENGINE_STRIP CONDITIONS };                          \
    friend const engine::EnumType* EnumNames(const LabelFormatterValueType*) {                             \
        static const game::EnumeratorNames names("LabelFormatterValueType", #VALUES);                      \
        return names.Type();                                                                               \
    }                                                                                                      \
    friend const engine::EnumType* EnumNames(const LabelFormatterConditionType*) {                         \
        static const game::EnumeratorNames names("LabelFormatterConditionType", #CONDITIONS);              \
        return names.Type();                                                                               \
    }                                                                                                      \
    using LabelFormatter = game::LabelFormatterBase<LabelFormatterValueType, LabelFormatterConditionType>; \
    using Switcher = game::SwitcherBase<LabelFormatterConditionType>;                                      \
                                                                                                           \
private:                                                                                                   \
    template <class ValueOf, class Holds>                                                                  \
    void AnswerLayout(const ValueOf& valueOf, const Holds& holds) const {                                  \
        ProcessLabelFormatters(labelFormatters, valueOf, holds);                                           \
        ProcessSwitchers(switchers, holds);                                                                \
    }                                                                                                      \
    engine::List<engine::Ptr<LabelFormatter>> labelFormatters;                                             \
    engine::List<engine::Ptr<Switcher>> switchers;

}  // namespace game
