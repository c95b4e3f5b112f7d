/*
 * Shows a new chat line for a few seconds over the current view. Tell decides whether the line may
 * appear, gets the toast of this world or makes one, and has Say write and measure it. OnUpdate
 * counts down, fades towards the wanted opacity and destroys the toast. The toast, the opacity and
 * one missed line are held per world, outside the object, so they can be used while no toast
 * exists.
 */
#include "screens/chat/UIChatNotification.h"

#include <algorithm>

#include "account/social/ChatDescTool.h"
#include "account/social/IChatNotificationAcceptable.h"
#include "arena/chat/Chat.h"
#include "arena/chat/Letters.h"
#include "battle/show/speech/CutsceneEventManager.h"
#include "core/GlobalSaveData.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"
#include "screens/chat/ChatUtil.h"
#include "ui/UILoader.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIChatNotification, labelTeam, labelText, bg, room, rootLine, panel, alphaSmoothTime)
MAY_LACK(UIChatNotification, room, rootLine)

namespace {
PerWorld<Ref<UIChatNotification>> toast;
struct Alpha {
    float wanted = 1;
};
PerWorld<Alpha> alpha;
PerWorld<Ptr<const ChatMessage>> missed;

/// Each scene brings its own cameras: the toast goes with its scene.
UIChatNotification* Toast() {
    // A toast still on the screen is used again for the next line; one that is being destroyed is
    // not.
    if (toast && !toast->IsDying()) return toast.Get();
    const UICamera* camera = World::Here().Service<UISystem>().CameraOf(LayerPopup);
    const bool isInBattle = ViewLoader::Instance().CurrentViewType() == ViewType::BattleView;
    GameObject* object =
        camera ? UILoader::Instantiate(isInBattle ? "Ui/Prefab/UIChatNotificationInBattle" : "Ui/Prefab/UIChatNotification") : nullptr;
    if (!object) return nullptr;
    object->SetParent(&camera->Object(), true);
    toast = object->Get<UIChatNotification>();
    return toast.Get();
}

/// A screen says itself whether a line may lie over it: none comes along to one that wants none.
bool HasRoom() {
    const auto* view = dynamic_cast<const IChatNotificationAcceptable*>(ViewLoader::Instance().CurrentView());
    return view && view->CanShowChatNotifictaion() && !CutsceneEventManager::IsPlaying() && !UIPopupBase::GetLastPopup();
}
}  // namespace

// Only notes the wish. A toast on the screen glides there in OnUpdate, and Say gives it to a new
// line at once.
void UIChatNotification::SetAlpha(float wanted) { alpha->wanted = wanted; }

String UIChatNotification::ConvertChatMessageForce(const String& msg) {
    // 25 units stay whole, 26 are cut to the first 25. Trailing spaces, dots and commas go before
    // the "..." is added; if nothing else is left, npos + 1 is 0 and the dots stand alone.
    if (msg.Length16() <= size_t(MAX_DISPLAY_LENGTH)) return msg;
    std::string begin(Letters::First16(msg, MAX_DISPLAY_LENGTH).View());
    begin.erase(begin.find_last_not_of(" .,") + 1);
    return String(begin + "...");
}

void UIChatNotification::Tell(const ChatMessage& msg) {
    if (!ChatUtil::IsValidChatMsgForConsumer(ChatMsgConsumerType::ChatNotification, msg)) return;
    // The camp has a line of its own for what others say.
    const bool isTalk = msg.room->roomType != ChatRoomType::System;
    const bool isInCamp = ViewLoader::Instance().CurrentViewType() == ViewType::CampView;
    // System lines pass in the camp and with notifications switched off; talk does not.
    if (isTalk && (isInCamp || !GlobalSaveData::Instance().EnableChatNotification())) return;
    // Each line that gets this far replaces the missed one. A Custom line without room is kept as
    // a copy, any other clears it.
    const bool hasRoom = HasRoom();
    *missed = !hasRoom && msg.room->roomType == ChatRoomType::Custom ? std::make_shared<const ChatMessage>(msg) : nullptr;
    UIChatNotification* shown = hasRoom ? Toast() : nullptr;
    if (shown) shown->Say(msg);
}
void UIChatNotification::TellMissed() {
    if (!*missed || UIPopupBase::GetLastPopup()) return;
    // Taken out before Tell, which writes missed itself and may put the line back if there is
    // still no room. If the player is now in another Custom room, it is dropped.
    const Ptr<const ChatMessage> last = std::exchange(*missed, nullptr);
    const Ptr<ChatRoom> here = last ? SDK::Chat::GetFirstJoinedRoom(ChatRoomType::Custom) : nullptr;
    if (here && here->roomId == last->room->roomId) Tell(*last);
}

void UIChatNotification::Say(const ChatMessage& msg) {
    const bool isTold = msg.room->roomType == ChatRoomType::System || msg.HasExtra("notification");
    const bool hasSender = !isTold || msg.HasExtra("user-style");
    labelTeam->Object().SetActive(hasSender);
    if (hasSender) labelTeam->SetText(ChatDescTool::BuildChatTeamName(msg));
    labelText->SetText(
        ChatDescTool::BuildChatMessage(msg, [&](const String& text) { return isTold ? text : ConvertChatMessageForce(text); }));
    constexpr float Gap = 14, Edge = 16;
    // Sizes are read after the texts are set. With the name at 10 and 60 wide, the words begin at
    // 10 + 60 + 14 = 84. If they are 100 wide and bg starts at 0, its width is 84 + 100 + 16 =
    // 200, and rootLine moves to -100, which centres the whole.
    const Vec3 name = labelTeam->Object().LocalPosition();
    const Vec3 words{hasSender ? name.x + labelTeam->PrintedSize().x + Gap : name.x, name.y, name.z};
    labelText->Object().SetLocalPosition(words);
    const float from = bg->Object().LocalPosition().x, width = words.x + labelText->PrintedSize().x + Edge - from;
    bg->SetWidth(int(width));
    if (room) room->SetWidth(int(width));
    if (rootLine) rootLine->SetLocalPosition({-from - width / 2, 0, 0});
    left = 5;
    panel->SetAlpha(alpha->wanted);
}

void UIChatNotification::OnUpdate() {
    const float passed = GetWorld().Clock().unscaledDelta;
    left -= passed;
    // While a view is loading, HasRoom isn't asked, so the toast isn't removed for want of a
    // finished view. Its time runs on all the same.
    if (left <= 0 || (!ViewLoader::Instance().IsLoading() && !HasRoom())) return Object().Destroy();
    const float now = panel->Alpha(), wanted = alpha->wanted;
    // Goes a part of the remaining way each frame: from 1 towards 0.4, a frame of 0.02 s with a
    // smooth time of 0.1 gives 0.88. The cap at 1 keeps a long frame from overshooting, and the
    // last hundredth is jumped.
    if (now != wanted)
        panel->SetAlpha(std::abs(now - wanted) < 0.01f ? wanted : now + (wanted - now) * std::min(1.0f, passed / alphaSmoothTime));
}

}  // namespace game
