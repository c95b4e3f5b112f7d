#include "screens/social/Emoticons.h"

#include "account/social/BattleEmoticonManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/MedalUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIEmoticonSelectionPopup, tabCategory, listItem, listMedal, switcherByCategory, switcherByHasItem, switcherByIgnoreEmoticon)
METHODS(UIEmoticonSelectionPopup, OnSelectCategory, OnSelectEmblem, OnSelectMedal, ToggleIgnoreEmoticon)
MEMBERS(UIBattleQuickEmoticon)
METHODS(UIBattleQuickEmoticon, ShowEmoticonSelectionPopup)
MEMBERS(UIEmotionBubble, root, sprIcon, infoMedal)

// ---- the choice ----

void UIEmoticonSelectionPopup::Show(SelectCallback selectCallback) {
    if (dynamic_cast<UIEmoticonSelectionPopup*>(GetLastPopup())) return;
    auto* popup = UIPopupBase::Show<UIEmoticonSelectionPopup>("Arena/EmoticonSelectionPopup");
    if (!popup) return;
    popup->_selectCallback = std::move(selectCallback);
    popup->_contentsName = Format("{0}", ViewLoader::Instance().CurrentViewType());
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    const String last = saved ? saved->LastEmoticonSelectionPopupCategoryName() : String(Empty);
    Switch(popup->switcherByIgnoreEmoticon, saved && saved->IgnoreEmoticon());
    if (popup->tabCategory) popup->tabCategory->Init(last.empty() ? String("Emoticon") : last);
}

void UIEmoticonSelectionPopup::OnSelectCategory(const String& category) {
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetLastEmoticonSelectionPopupCategoryName(category);
    if (switcherByCategory) switcherByCategory->Switch(category);
    if (category == "Medal") {
        List<int32_t> medals = BalanceManager::GetMedalBalanceData()->GetAvailableMedals(TimeUtil::GetCurrentServerTick(), Team().medals);
        MedalUtil::Sort(medals);
        Switch(switcherByHasItem, !medals.empty());
        if (listMedal) listMedal->SetSourceList(medals).Renew();
        return;
    }
    List<Ptr<ItemSchema>> items = Empty;
    if (category == "Bookmark") {
        for (const int32_t type : BattleEmoticonManager::EmoticonAndEmblemBookmarkList())
            if (const auto item = Team().FindItemByItemType(type)) items.push_back(item);
    } else {
        for (const auto& item : Team().items)
            if (category == "Emblem" ? ItemTypeUtil::IsEmblem(item->type) : ItemTypeUtil::IsEmoticon(item->type)) items.push_back(item);
    }
    Switch(switcherByHasItem, !items.empty());
    if (listItem) listItem->SetSourceList(items).Renew();
}

void UIEmoticonSelectionPopup::OnSelectEmblem(UIItemListElem& elem) {
    if (elem.Source()) Say(SelectElement::Type::Emoticon, elem.Source()->type);
}
void UIEmoticonSelectionPopup::OnSelectMedal(UIMedalListElem& elem) { Say(SelectElement::Type::Medal, elem.Source()); }

void UIEmoticonSelectionPopup::Say(SelectElement::Type type, int32_t value) {
    if (BattleEmoticonManager::GetSendCooldownMs(_contentsName) > 0) return UIAlert::Show(Localizer::LT("code.uiemoticonselectionpopup.2"));
    BattleEmoticonManager::SaveEmoticonAndEmblemBookmark(value);
    BattleEmoticonManager::SaveTickByContentsName(_contentsName);
    if (_selectCallback) _selectCallback({type, value});
    Yes();
}

// ---- on a screen ----

void UIBattleQuickEmoticon::ShowEmoticonSelectionPopup() {
    UIEmoticonSelectionPopup::Show([self = Ref<UIBattleQuickEmoticon>(this)](const auto& said) {
        if (self && self->send) self->send(said);
    });
}
void UIEmoticonSelectionPopup::ToggleIgnoreEmoticon() {
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    if (!saved) return;
    const bool ignores = !saved->IgnoreEmoticon();
    saved->SetIgnoreEmoticon(ignores);
    Switch(switcherByIgnoreEmoticon, ignores);
    UIAlert::Show(Localizer::LT(ignores ? "code.uibattlequickemoticon.2" : "code.uibattlequickemoticon.3"));
}

void UIEmotionBubble::Say(const UIEmoticonSelectionPopup::SelectElement& said) {
    constexpr float Comes = 0.25f, Stays = 2.4f, Goes = 0.2f;
    if (!root) return;
    const bool isMedal = said.type == UIEmoticonSelectionPopup::SelectElement::Type::Medal;
    if (infoMedal) {
        infoMedal->Object().SetActive(isMedal);
        if (isMedal) infoMedal->SetSource(said.value);
    }
    if (sprIcon) {
        sprIcon->Object().SetActive(!isMedal);
        if (!isMedal) sprIcon->SetSprite(ItemIconTable::Instance().GetSpriteName(said.value));
    }
    GameObject& bubble = *root;
    Tweens& tweens = GetWorld().GetTweens();
    tweens.CancelAllOf(&bubble);
    bubble.SetActive(true);
    bubble.SetLocalScale(0.2f);
    tweens.Scale(bubble, {1, 1, 1}, {.seconds = Comes, .ease = Ease::OutBack});
    tweens.Scale(bubble, {0, 0, 1}, {.seconds = Goes, .delay = Stays, .ease = Ease::InQuad, .done = [this] { game::Show(root, false); }});
}

}  // namespace game
