/*
 * Lays the things drawn from a shop product on the table as cards and steps the popup through its
 * states as they land and turn. Show leads each draw into Init, which sets title, product,
 * listener and cards anew, so one popup can serve draw after draw. The cards report back twice:
 * when they are spread and when the last one has turned. Buying once more and closing both wait
 * for that last turn.
 */
#include "screens/economy/UIGotchaCardRewardPopup.h"

#include "account/economy/GotchaDescTool.h"
#include "account/economy/ShopDescTool.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "screens/economy/ShopSequences.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIGotchaCardRewardPopup, effectGotcha, infoGameResource, labelTitle, switcherState, switcherHasNext)
METHODS(UIGotchaCardRewardPopup, AutoPickBtn, PickOneMoreBtn)

void UIGotchaCardRewardPopup::Show(int32_t shopType, const Ptr<GameResourceData>& product, const List<GameResources>& drawnLists,
                                   int32_t selectedRaceType, UIPopupCallback callback) {
    // When this popup is already on top, the new draw is laid out in it and the passed callback is
    // dropped; the one from the first opening isn't replaced.
    auto* popup = dynamic_cast<UIGotchaCardRewardPopup*>(UIPopupBase::GetLastPopup());
    if (!popup) popup = UIPopupBase::Show<UIGotchaCardRewardPopup>("Ui/Popup/Gotcha/GotchaCardRewardPopup", std::move(callback));
    if (popup) popup->Init(shopType, product, drawnLists, selectedRaceType);
}

void UIGotchaCardRewardPopup::Init(int32_t shopType, const Ptr<GameResourceData>& product, const List<GameResources>& drawnLists,
                                   int32_t selectedRaceType) {
    _shopType = shopType;
    _selectedRaceType = selectedRaceType;
    _originalGameResourceData = product;
    const String choice = ShopDescTool::BuildChoiceName(shopType, product->tag);
    if (labelTitle) labelTitle->SetText(choice.empty() ? GotchaDescTool::BuildName(GotchaID(product->gotchaId)) : choice);
    if (infoGameResource) {
        const auto param = std::make_shared<UIGameResourceInfoParam>();
        param->shopType = shopType;
        param->shopProductId = product->tag;
        infoGameResource->SetSourceOnly(product, param).Refresh();
    }
    const Ptr<GameResourceData> next = NextOne();
    Switch(switcherHasNext, next && next->stock > 0);
    const auto show = [this](const char* state) { Switch(switcherState, state); };
    show("Start");
    if (!effectGotcha) return show("AllCardTurnComplete");
    // Init runs again for each further draw in the same popup; without the clearing, listeners of
    // earlier draws would remain.
    effectGotcha->OnAllCardsTurnComplete.Clear();
    effectGotcha->OnAllCardsTurnComplete.Add(this, [show] { show("AllCardTurnComplete"); });
    UIEffectGotcha::Draw draw{.gotchaId = product->gotchaId};
    // The boxes are joined in their order: one of 3 things and one of 5 become a single spread of
    // 8 cards.
    for (const GameResources& one : drawnLists) draw.rewards.insert(draw.rewards.end(), one.begin(), one.end());
    effectGotcha->Lay(draw, [self = Ref<UIGotchaCardRewardPopup>(this), show] {
        if (self) show("AllCardSpreaded");
    });
    UISoundTable::PlaySound(UISoundType::GotchaMileageAnim);
    effectGotcha->PlayAnim();
}

void UIGotchaCardRewardPopup::AutoPickBtn() {
    if (effectGotcha) effectGotcha->AutoPick(false);
}

Ptr<GameResourceData> UIGotchaCardRewardPopup::NextOne() const {
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(_shopType);
    return shop ? shop->GetProductByProductId(_originalGameResourceData->tag) : nullptr;
}
void UIGotchaCardRewardPopup::PickOneMoreBtn() {
    if (effectGotcha && !effectGotcha->IsAllCardsTurnComplete()) return;
    if (const Ptr<GameResourceData> product = NextOne())
        BuyShopProductSequence::Run(Team().FindShopByShopType(_shopType), product, {}, nullptr, _selectedRaceType);
}

void UIGotchaCardRewardPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // Closing with cards still face down turns them and answers false, so it takes another close
    // once all are turned. Without effectGotcha there is nothing to wait for.
    const bool isSeen = !effectGotcha || effectGotcha->IsAllCardsTurnComplete();
    if (isSeen && effectGotcha) effectGotcha->Clear();
    if (!isSeen) AutoPickBtn();  // first he sees what he has drawn
    answer(isSeen);
}

}  // namespace game
