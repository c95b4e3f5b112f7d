#include "ui/resource/PriceLook.h"

#include "data/tables/ColorTable.h"
#include "engine/object/GameObject.h"
#include "engine/ui/UIButton.h"
#include "engine/ui/UISprite.h"

namespace game {

void PaleButtonAround(const GameObject& price, bool lacks, bool& isPaled) {
    const UIButton* button = price.GetInParent<UIButton>();
    for (const GameObject* at = &price; lacks && button && at != &button->Object(); at = at->Parent())
        lacks = at->ActiveSelf();  // where "Free" stands in its place it asks for nothing
    UISprite* face = button ? button->Object().Get<UISprite>() : nullptr;
    if (face && face->Sprite() == (lacks ? "button-primary" : "button-paper") && lacks != isPaled) {
        face->SetSprite(lacks ? "button-paper" : "button-primary");
        isPaled = lacks;
    }
}

/// The table's red is for paper and buttons. On the night's ground, where letters are bright, it would drown.
Color UnpaidColor(Color own) {
    const bool isBright = own.r + own.g + own.b > 1.8f;
    return isBright ? Color{1, 0.55f, 0.47f, own.a} : ColorTable::GetColor(ColorType::ItemNotEnoughQuantity);
}

}  // namespace game
