#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
struct EnumType;
}

namespace game {

/// Gives the label beside it one of the interface's own colours, as the table has it now.
class UILabelColor : public Component {
    COMPONENT(UILabelColor, Component)
public:
    /// Each is the colour "UI_" and its name. None leaves the label as it is.
    enum class Type : int32_t {
        None = 0,
        Title_1 = 100,
        Title_2,
        Title_3,
        Text_1 = 200,
        Text_2,
        Text_3,
        Text_Lock,
        Btn_1_On = 300,
        Btn_1_Off,
        Btn_2_On,
        Btn_2_Off,
        Btn_3_On,
        Btn_3_Off,
        Bubble_Name = 350,
        Bubble_Talk,
        Etc_1 = 400,
        Etc_2,
        Battle
    };

protected:
    void OnEnable() override;

private:
    Type colorType = Type::None;  // in a template "type" is the class
};
const EnumType* EnumNames(const UILabelColor::Type*);

}  // namespace game
