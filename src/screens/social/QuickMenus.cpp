/*
 * Runs the two fold-out menus of a battle, one for prepared words and one for pictures. Their
 * common base slides the menu in or out each frame as the state of the fight demands, and keeps at
 * most one of them unfolded. A click on a slot passes its checks first, then the words go to a
 * chat room and the pictures through Emoticons::Send. Each slot of words rests by itself on the
 * world's clock, while the picture slots show one rest that they share.
 */
#include "screens/social/QuickMenus.h"

#include <algorithm>

#include "account/social/BattleEmoticonManager.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "arena/chat/Chat.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/ModeLook.h"
#include "battle/show/screen/PlayerController.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "screens/chat/ChatUtil.h"
#include "text/TextValidator.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UISlide.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIBattleQuickMenu, activeSlide, foldSlide, switcherIsInYard)
MAY_LACK(UIBattleQuickMenu, activeSlide, foldSlide, switcherIsInYard)
METHODS(UIBattleQuickMenu, ToggleFold)
MEMBERS(UIBattleQuickChat, switcherIsAmongSide)
MEMBERS(UIBattleQuickChatSlot, idx, delay, gauge, label)
METHODS(UIBattleQuickChatSlot, OnClick)
MEMBERS(UIBattleQuickEmoticon, slotList, switcherByIgnoreEmoticon)
METHODS(UIBattleQuickEmoticon, ShowEmoticonSelectionPopup, ToggleIgnoreEmoticon)
MEMBERS(UIBattleQuickEmoticonSlot, sprIcon, gauge, switcherHasItem)
METHODS(UIBattleQuickEmoticonSlot, OnClick)

// ---- both ----

/// In a battle whose menu has no second button it moves up into that place.
void UIBattleQuickMenu::Init(const BattleSubUi&) {
    constexpr float SecondButton = 94;
    const bool hasSecond = std::ranges::any_of(ModeLook::Current().menuButtonTypes, [](BattleMenuButtonType type) {
        using enum BattleMenuButtonType;
        return type == Camera || type == FullAuto || type == Record;
    });
    Object().SetLocalPosition({0, hasSecond ? 0 : SecondButton, 0});
    const GameModeType mode = Stage::CurrentMode().Type;
    const bool isInYard = mode == GameModeType::Plaza || mode == GameModeType::GuildSquare;
    Switch(switcherIsInYard, isInYard);
    // In yards this stays false, and UpdateSlide then keeps the menu in view whether or not a hero
    // is standing.
    isForFighters = !isInYard;
}
void UIBattleQuickMenu::OnStart() {
    // Begins in view but folded, which gives UpdateSlide and SetToggleFold a state to compare
    // with.
    if (activeSlide) activeSlide->BeginSlideForce(true);
    if (foldSlide) foldSlide->BeginSlideForce(false);
}
void UIBattleQuickMenu::ToggleFold() {
    if (foldSlide) SetToggleFold(!foldSlide->SlideIn());
}
// The menu unfolded last in this world. It may have been folded since; folding it again does
// nothing.
static const PerWorld<Ref<UIBattleQuickMenu>> unfolded;
/// One at a time: they open over the same place.
void UIBattleQuickMenu::SetToggleFold(bool slideIn) {
    if (!foldSlide || foldSlide->SlideIn() == slideIn) return;
    foldSlide->BeginSlide(slideIn);
    // Folding ends here, so the call on the other menu below neither goes on to a third nor
    // changes `unfolded`.
    if (!slideIn) return;
    if (UIBattleQuickMenu* other = unfolded.Get(); other && other != this) other->SetToggleFold(false);
    unfolded = Ref(this);
}

void UIBattleQuickMenu::UpdateSlide() {
    if (!activeSlide) return;
    // Also while they fight by themselves: then he has his hands free.
    const auto fights = [] {
        const ActorGroup* own = IStage::PlayerGroup();
        const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
        // Without an arena a living hero is enough. With one, the game must also be in Play, so
        // the menu is away before the start and after the end even if heroes live.
        return own && own->LiveActorCount() > 0 && (!arena || arena->GameState() == Arena::GameState::Play);
    };
    const bool isThere = !isForFighters || !PlayerController::HasInstance() || fights();
    // Runs each frame, so a slide is begun only when the wanted state differs.
    if (activeSlide->SlideIn() != isThere) activeSlide->BeginSlide(isThere);
}

/// 1 while all of a rest is still to come.
static void ShowRest(const Ref<UISprite>& gauge, double left, double all) {
    // With all = 3 and left = 2 the gauge is two thirds full. A rest long over gives a negative
    // value, clamped to 0, and an `all` of 0 never reaches the division.
    if (gauge) gauge->SetFillAmount(all > 0 ? float(std::clamp(left / all, 0.0, 1.0)) : 0.0f);
}

// ---- words ----

void UIBattleQuickChat::Init(const BattleSubUi& about) {
    UIBattleQuickMenu::Init(about);
    Switch(switcherIsAmongSide, Stage::CurrentMode().Type == GameModeType::Dominion);
}

static String WordsAt(int32_t idx) {
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    return ChatUtil::FixChatInputText(saved ? saved->GetQuickChatMsg(idx, true) : TeamSaveData::GetDefaultQuickChatMsg(idx));
}

void UIBattleQuickChatSlot::OnEnable() {
    // Read again at each enabling, so that words changed meanwhile appear. A click reads them anew
    // too and doesn't rely on the label.
    if (label) label->SetPlainText(WordsAt(idx));
}
// _lastTime starts at -1e9, so before the first click the rest counts as long over and the gauge
// is empty.
void UIBattleQuickChatSlot::OnUpdate() { ShowRest(gauge, _lastTime + delay - GetWorld().Clock().time, delay); }

void UIBattleQuickChatSlot::OnClick() {
    if (GetWorld().Clock().time - _lastTime < delay) return;
    const String words = WordsAt(idx);
    if (!TextValidator::Instance().IsValidString(words)) return UIAlert::Refuse("code.uichatcontextmsg.19");
    // The answer may come when the slot is gone, hence the Ref. The words are captured, so those
    // that passed the check are the ones said.
    ChatUtil::CheckChatBlockState([self = Ref<UIBattleQuickChatSlot>(this), words](bool isBlocked) {
        if (isBlocked) ChatUtil::ShowChatBlockInfoPopup();
        else if (self) self->Say(words);
    });
}
void UIBattleQuickChatSlot::Say(const String& words) {
    if (GetWorld().Clock().time - _lastTime < delay) return;  // touched again before the server had answered
    // In the guild's square the words go to the guild's room, anywhere else to the custom room.
    const bool isAtHome = ViewLoader::Instance().CurrentViewType() == ViewType::GuildSquareView;
    const ChatRoomType type = isAtHome ? ChatRoomType::Guild : ChatRoomType::Custom;
    const Ptr<ChatRoom> room = SDK::Chat::GetFirstOnlineRoom(type);
    if (!room) UIAlert::Refuse("code.uibattlequickchatslot.2");
    else if (!SDK::Chat::SendMessageToRoom(type, room->roomId, words)) UIAlert::Refuse("code.uibattlequickchatslot.1");
    // The rest also begins when there was no room or the sending failed.
    _lastTime = GetWorld().Clock().time;
}

// ---- pictures ----

void UIBattleQuickEmoticonSlot::SetItem(int32_t type) {
    item = type;
    // For 0 the sprite keeps its last picture; the switcher alone tells that the slot is empty.
    Switch(switcherHasItem, type != 0);
    if (sprIcon && type != 0) sprIcon->SetSprite(ItemIconTable::Instance().GetSpriteName(type));
}
void UIBattleQuickEmoticonSlot::OnClick() {
    // The slot leaves checks and sending to its menu. An empty one passes 0, which ShowEmoticon
    // refuses.
    if (auto* menu = Object().GetInParent<UIBattleQuickEmoticon>()) menu->ShowEmoticon(item);
}
void UIBattleQuickEmoticonSlot::OnUpdate() {
    // The time left is in milliseconds, so the seconds of the whole rest are multiplied by 1000.
    // It is asked for by contents name and not by item, so the slots' gauges run alike.
    ShowRest(gauge, double(BattleEmoticonManager::GetSendCooldownMs(Emoticons::ContentsName())),
             1000 * BattleEmoticonManager::CooldownSeconds);
}

void UIBattleQuickEmoticon::OnStart() {
    UIBattleQuickMenu::OnStart();
    ResetRecentEmoticonSlots();
}
void UIBattleQuickEmoticon::OnUpdate() {
    UIBattleQuickMenu::OnUpdate();
    Switch(switcherByIgnoreEmoticon, Emoticons::Ignores());  // the popup may have changed it
}
/// The last ones that the player still has. Medals need the popup.
void UIBattleQuickEmoticon::ResetRecentEmoticonSlots() {
    auto slot = slotList.begin();
    // Entries that don't fit are passed over without using up a slot. With four slots and two
    // fitting entries, the first two slots are filled in list order and the last two are set to 0.
    for (const int32_t type : BattleEmoticonManager::EmoticonAndEmblemBookmarkList()) {
        if (slot == slotList.end()) return;
        const bool isPicture = ItemTypeUtil::IsEmblem(type) || ItemTypeUtil::IsEmoticon(type);
        if (isPicture && Team().FindItemByItemType(type)) (*slot++)->SetItem(type);
    }
    while (slot != slotList.end()) (*slot++)->SetItem(0);
}

void UIBattleQuickEmoticon::ShowEmoticon(int32_t type) {
    // Possession is checked again here, as the item may have gone since the slots were filled.
    if (type == 0 || !Team().FindItemByItemType(type)) return UIAlert::Refuse("code.uibattlequickemoticon.1");
    // When nothing was sent the slots stay as they are and the menu stays open.
    if (!Emoticons::Send({.value = type}, send)) return;
    ResetRecentEmoticonSlots();
    SetToggleFold(false);
}
void UIBattleQuickEmoticon::ShowEmoticonSelectionPopup() {
    // The popup can outlast the menu, hence the Ref. What it hands over may be a medal, while
    // ShowEmoticon sends with the default type, an emoticon.
    UIEmoticonSelectionPopup::Show([self = Ref<UIBattleQuickEmoticon>(this)](const auto& said) {
        if (!self || !Emoticons::Send(said, self->send)) return;
        self->ResetRecentEmoticonSlots();
        self->SetToggleFold(false);
    });
}
void UIBattleQuickEmoticon::ToggleIgnoreEmoticon() { Emoticons::ToggleIgnore(); }

}  // namespace game
