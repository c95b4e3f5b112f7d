/*
 * When enabled, looks up the interface colour named by colorType and paints the label on the same
 * object with it.
 */
#include "ui/UILabelColor.h"

#include <cstdlib>

#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

RECORD_ENUM_NAMED(UILabelColor::Type, "Type", None, Title_1, Title_2, Title_3, Text_1, Text_2, Text_3, Text_Lock, Btn_1_On, Btn_1_Off,
                  Btn_2_On, Btn_2_Off, Btn_3_On, Btn_3_Off, Bubble_Name, Bubble_Talk, Etc_1, Etc_2, Battle)
MEMBERS(UILabelColor, colorType)

void UILabelColor::OnEnable() {
    UILabel* label = colorType == Type::None ? nullptr : Object().Get<UILabel>();
    const char* name = EnumNames(&colorType)->NameOf(int32_t(colorType));
    if (!label || !name) return;
    // Title_1 asks for "UI_Title_1"; an answer of "FF8000" is read as 0xFF8000, an unreadable one
    // as 0.
    Color color = Color::Rgb(uint32_t(std::strtoul(Localizer::ColorHex("UI_" + std::string(name)).c_str(), nullptr, 16)));
    // The label keeps its own transparency.
    color.a = label->Alpha();
    label->SetColor(color);
}

}  // namespace game
