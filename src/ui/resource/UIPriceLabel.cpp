/*
 * Watches a label that holds a plain sum and recolours it, and the button around it, when the
 * player can't pay. Account changes only mark the component as stale; the work is done in
 * OnLateUpdate, which also notices a new text or another money picture. It then reads the sum and
 * the kind of money back from the widgets and asks whether that cost can be paid.
 */
#include "ui/resource/UIPriceLabel.h"

#include <charconv>

#include "account/economy/AccountChanges.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/GameResourceDescTool.h"
#include "ui/resource/PriceLook.h"

namespace game {

MEMBERS(UIPriceLabel)

namespace {

/// "12,000"; 0 for what is no number, as "Free".
int32_t Number(const String& text) {
    std::string digits = StripMarkup(text.View());
    std::erase(digits, ',');
    int32_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    // The whole text must be a number: "12,000" becomes 12000, while a trailing word or a value
    // too large for 32 bits gives 0.
    return error == std::errc() && end == digits.data() + digits.size() ? number : 0;
}

/// The first picture of money beside a label.
std::string_view MoneyBeside(const GameObject& label) {
    // The label needs a parent, whose children are searched in order. The result is only a view,
    // so OnLateUpdate copies it into `money`.
    for (const auto& neighbour : label.Parent()->Children())
        if (const UISprite* sprite = neighbour->Get<UISprite>())
            if (GameResourceDescTool::TypeOfPointSpr(sprite->Sprite()) != GameResourceType::None) return sprite->Sprite();
    return {};
}

}  // namespace

void UIPriceLabel::OnEnable() {
    isStale = true;
    AccountChanges::Instance().Told.Add(this, [this](uint32_t) { isStale = true; });
    OnLateUpdate();
}
void UIPriceLabel::OnDisable() {
    if (AccountChanges::HasInstance()) AccountChanges::Instance().Told.RemoveAllOf(this);
}

void UIPriceLabel::OnLateUpdate() {
    UILabel* label = Object().Get<UILabel>();
    if (!label) return;
    const std::string_view shown = MoneyBeside(Object());
    if (!isStale && label->Text() == sum && shown == money) return;
    sum = label->Text();
    money = shown;
    isStale = false;
    const bool lacks = Lacks();
    // Goes on only when the state flips, so the colour saved below is the label's own and not the
    // unpaid one.
    if (lacks == payable.has_value()) return;
    PaleButtonAround(Object(), lacks, isPaled);
    if (lacks) payable = label->GetColor();
    label->SetColor(lacks ? UnpaidColor(*payable) : *payable);
    if (!lacks) payable.reset();
}

bool UIPriceLabel::Lacks() const {
    const int32_t price = Number(sum);
    const GameResourceType type = GameResourceDescTool::TypeOfPointSpr(money);
    // A text that is no number gives 0 and so counts as payable, as does a sum without a known
    // money picture.
    return price > 0 && type != GameResourceType::None &&
           !GameResourceDataUtil::CanPayCost(GameResourceDataUtil::MakePointCost(type, price), Team(), Now());
}

}  // namespace game
