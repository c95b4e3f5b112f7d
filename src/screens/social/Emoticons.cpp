/*
 * Lets the player choose an emoticon, an emblem or a medal, sends the choice and shows it in a
 * bubble. The popup fills a list for each category, and a pick goes through Say either to the
 * caller's callback or to Emoticons::Send, which uses the given way or else the service of the
 * player's own hero. The cooldown is kept for each type of view, under the name from ContentsName,
 * and the wish to ignore emoticons lies in the team's saved data. UIEmotionBubble needs only what
 * was said and runs its own tweens.
 */
#include "screens/social/Emoticons.h"

#include "account/social/BattleEmoticonManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/LiveSigns.h"
#include "arena/net/NetworkService.h"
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
#include "text/TimeFormatter.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIEmoticonSelectionPopup, tabCategory, listItem, listMedal, switcherByCategory, switcherByHasItem, switcherByIgnoreEmoticon, slide,
        cooldownRoot, labelCooldown)
METHODS(UIEmoticonSelectionPopup, OnSelectCategory, OnSelectEmblem, OnSelectMedal, ToggleIgnoreEmoticon)
MEMBERS(UIEmotionBubble, root, sprIcon, infoMedal)

// ---- the choice ----

void UIEmoticonSelectionPopup::Show(SelectCallback selectCallback) {
    // While the choice is already the last popup, another call does nothing and its callback is
    // not kept.
    if (dynamic_cast<UIEmoticonSelectionPopup*>(GetLastPopup())) return;
    auto* popup = UIPopupBase::Show<UIEmoticonSelectionPopup>("Arena/EmoticonSelectionPopup");
    if (!popup) return;
    popup->_selectCallback = std::move(selectCallback);
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    const String last = saved ? saved->LastEmoticonSelectionPopupCategoryName() : String(Empty);
    Switch(popup->switcherByIgnoreEmoticon, Emoticons::Ignores());
    // Opens the category that was used last; without saved data or a saved name it is Emoticon.
    if (popup->tabCategory) popup->tabCategory->Init(last.empty() ? String("Emoticon") : last);
}

void UIEmoticonSelectionPopup::OnSelectCategory(const String& category) {
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetLastEmoticonSelectionPopupCategoryName(category);
    Switch(switcherByCategory, category);
    // Medals are plain numbers with a list of their own, so this branch returns early. The other
    // categories gather items for listItem.
    if (category == "Medal") {
        List<int32_t> medals = MedalRows().GetAvailableMedals(Now(), Team().medals);
        MedalUtil::Sort(medals);
        Switch(switcherByHasItem, !medals.empty());
        if (listMedal) listMedal->SetSourceList(medals).Renew();
        return;
    }
    List<Ptr<ItemSchema>> items = Empty;
    // Bookmarks hold types of items, and those of which the team has no item are left out.
    if (category == "Bookmark") {
        for (const int32_t type : BattleEmoticonManager::EmoticonAndEmblemBookmarkList())
            if (const auto item = Team().FindItemByItemType(type)) items.push_back(item);
    } else {
        // Emblem picks the emblems, and any other name that gets here picks the emoticons.
        for (const auto& item : Team().items)
            if (category == "Emblem" ? ItemTypeUtil::IsEmblem(item->type) : ItemTypeUtil::IsEmoticon(item->type)) items.push_back(item);
    }
    Switch(switcherByHasItem, !items.empty());
    if (listItem) listItem->SetSourceList(items).Renew();
}

void UIEmoticonSelectionPopup::OnSelectEmblem(UIItemListElem& elem) {
    // Emblems are sent as Emoticon too, with the item's type as the value; only medals have a type
    // of their own.
    if (elem.Source()) Say(SelectElement::Type::Emoticon, elem.Source()->type);
}
void UIEmoticonSelectionPopup::OnSelectMedal(UIMedalListElem& elem) { Say(SelectElement::Type::Medal, elem.Source()); }

void UIEmoticonSelectionPopup::Say(SelectElement::Type type, int32_t value) {
    // Checked before Yes(), so during the cooldown the popup stays and the reason is told.
    if (BattleEmoticonManager::GetSendCooldownMs(Emoticons::ContentsName()) > 0) return UIAlert::Refuse("code.uiemoticonselectionpopup.2");
    // With a callback the choice is only handed over. The bookmark and the start of the cooldown
    // are written in Emoticons::Send, which isn't called here in that case.
    if (_selectCallback) _selectCallback({type, value});
    else Emoticons::Send({type, value});
    Yes();
}
void UIEmoticonSelectionPopup::OnUpdate() {
    if (slide) slide->BeginSlide(true);  // once it stands: what stands still while it begins is put back
    const int32_t left = BattleEmoticonManager::GetSendCooldownSeconds(Emoticons::ContentsName());
    // Runs in every frame, but the label is written only when the number of whole seconds has
    // changed.
    if (std::exchange(_labelCooldownSec, left) == left) return;
    // Qualified because the popup's own Show hides the free function of that name.
    game::Show(cooldownRoot, left > 0);
    Write(labelCooldown, Localizer::LTFormat("code.uiemoticonselectionpopup.3", TimeFormatter::GetSpecifiedTimeString(left * 1000, -1)));
}
void UIEmoticonSelectionPopup::ToggleIgnoreEmoticon() { Switch(switcherByIgnoreEmoticon, Emoticons::ToggleIgnore()); }

// ---- saying it ----

String Emoticons::ContentsName() { return Format("{0}", ViewLoader::Instance().CurrentViewType()); }

// False when the player has no hero out there or no service belongs to it. Send then saves neither
// a bookmark nor a tick, so the next try isn't held back.
static bool ShowOverOwnHero(const Emoticons::Said& said) {
    const IActor* own = LiveSigns::OwnHero();
    NetworkService* service = own ? ArenaLink::ServiceOf(*own) : nullptr;
    if (!service) return false;
    if (said.type == Emoticons::Said::Type::Medal) service->GetCommand<ArenaNet::ShowMedal>().Request(*own, said.value);
    else service->GetCommand<ArenaNet::ShowEmoticon>().Request(*own, said.value);
    return true;
}
bool Emoticons::Send(const Said& said, const UIEmoticonSelectionPopup::SelectCallback& way) {
    // Kept in a local, so that the check and the saved tick name the same view even if `way`
    // changes it.
    const String here = ContentsName();
    if (BattleEmoticonManager::GetSendCooldownMs(here) > 0) return false;
    if (way) way(said);
    else if (!ShowOverOwnHero(said)) return false;
    BattleEmoticonManager::SaveEmoticonAndEmblemBookmark(said.value);
    BattleEmoticonManager::SaveTickByContentsName(here);
    return true;
}

bool Emoticons::Ignores() {
    // Without saved data nothing is ignored.
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    return saved && saved->IgnoreEmoticon();
}
bool Emoticons::ToggleIgnore() {
    const bool ignores = !Ignores();
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetIgnoreEmoticon(ignores);
    UIAlert::Tell(ignores ? "code.uibattlequickemoticon.2" : "code.uibattlequickemoticon.3");
    return ignores;
}

// ---- seeing it ----

void UIEmotionBubble::Say(const Emoticons::Said& said) {
    // The bubble lasts 2.5 seconds in all: it grows for 0.2, stays for 2 and shrinks for 0.3, the
    // shrinking being delayed by the first two together, 2.2.
    constexpr float Comes = 0.2f, Stays = 2, Goes = 0.3f;
    if (!root) return;
    const bool isMedal = said.type == Emoticons::Said::Type::Medal;
    // Icon and medal share one bubble, so each is switched off when the other is meant; otherwise
    // the last one would still be seen beside it.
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
    // When something new is said within those 2.5 seconds, the old shrinking tween must not close
    // the new bubble.
    tweens.CancelAllOf(&bubble);
    bubble.SetActive(true);
    bubble.SetLocalScale(0.2f);
    tweens.Scale(bubble, {1, 1, 1}, {.seconds = Comes, .ease = Ease::OutBack});
    tweens.Scale(bubble, {0, 0, 1}, {.seconds = Goes, .delay = Comes + Stays, .ease = Ease::InQuad, .done = [this] { Over(); }});
}
void UIEmotionBubble::Hide() {
    if (!root) return;
    GetWorld().GetTweens().CancelAllOf(root.Get());
    // The tween from Say that would have ended the bubble is cancelled, so this one has to call
    // Over itself.
    GetWorld().GetTweens().Scale(*root, {0, 0, 1}, {.seconds = 0.2f, .done = [this] { Over(); }});
}
void UIEmotionBubble::Over() {
    game::Show(root, false);
    // Comes after the hiding, so that whoever reacts to it finds the bubble already gone.
    OnOver();
}

}  // namespace game
