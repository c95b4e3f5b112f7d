#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"
#include "engine/object/GameObject.h"

namespace engine {
struct EnumType;
struct RecordType;
}  // namespace engine

namespace game {

// Records that a screen's template fills: which objects are shown for which value. All hiding comes before any showing, so an object
// that several entries name is shown when one of them matches.

struct UISwitcherByBoolConfig {
    enum class OpType : int32_t { OnTrue, OnFalse };
    OpType op = OpType::OnTrue;
    Ref<GameObject> target;
    static const RecordType Type;
};
struct UISwitcherByBool {
    List<Ptr<UISwitcherByBoolConfig>> configs;
    void Switch(bool value) const;
    static const RecordType Type;
};

struct UISwitcherByIntConfig {
    enum class OpType : int32_t { OnEqual, OnNotEqual, OnGreater, OnGreaterEqual, OnLess, OnLessEqual };
    OpType op = OpType::OnEqual;
    int32_t value = 0;
    Ref<GameObject> target;
    static const RecordType Type;
};
struct UISwitcherByInt {
    List<Ptr<UISwitcherByIntConfig>> configs;
    void Switch(int32_t value) const;
    static const RecordType Type;
};

struct UISwitcherByStringConfig {
    enum class OpType : int32_t { OnEqual, OnNotEqual };
    OpType op = OpType::OnEqual;
    String value;
    Ref<GameObject> target;
    static const RecordType Type;
};
struct UISwitcherByString {
    List<Ptr<UISwitcherByStringConfig>> configs;
    void Switch(const String& value) const;
    static const RecordType Type;
};

const EnumType* EnumNames(const UISwitcherByBoolConfig::OpType*);
const EnumType* EnumNames(const UISwitcherByIntConfig::OpType*);
const EnumType* EnumNames(const UISwitcherByStringConfig::OpType*);

}  // namespace game
