/*
 * Runs the two popups of matchmaking: one shows how long the search has lasted, the other counts
 * down the time left to agree to a proposed game. Both take their state from the lobby service and
 * register handlers there in Init, which OnDestroy removes again. A proposal closes the waiting
 * popup through its handler, while the hook filled below opens the deciding one. Both read
 * MatchMakingGameType as the sign of a running search, or clear it.
 */
#include "screens/room/UIArenaMatchingPopups.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/ArenaDescTool.h"
#include "account/modes/ArenaRule.h"
#include "account/team/GameOptionManager.h"
#include "arena/net/ArenaProtocolConverter.h"
#include "arena/net/NetworkService.h"
#include "arena/room/MatchingCommands.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UIProgressBar.h"
#include "screens/raid/ArenaUtil.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIArenaMatchingWaitingPopup, labelDesc, labelElapsedTime)
METHODS(UIArenaMatchingWaitingPopup, Stop)
MEMBERS(UIArenaMatchingNotifyPopup, labelDesc, labelAcceptCount, labelRemainTime, btnAccept, btnReject, barRemainTime)
METHODS(UIArenaMatchingNotifyPopup, Accept, Reject)

namespace {

NS_Lobby* Yard() { return NetworkServiceManager::Find<NS_Lobby>(); }

// Without a rule for this game type, the name is looked up for race type 0.
String BossOf(int32_t gameType) {
    const auto rule = ArenaRows().GetRule(gameType, -1, -1);
    return ActorDescTool::GetActorName(rule ? rule->GetBossRaceType() : 0);
}

const Fills filled([] {
    ArenaNet::OnMatchingCreate::ask = [](NetworkService&) {
        UIArenaMatchingNotifyPopup::Show();
        ArenaUtil::VibrateForAnswer();
    };
});

}  // namespace

// ---- waiting ----

void UIArenaMatchingWaitingPopup::Show() {
    if (_instance && !_instance->IsDying()) _instance->Close();
    // Cleared because Show may give no popup; only Init sets it again.
    _instance = nullptr;
    if (auto* popup = UIPopupBase::Show<UIArenaMatchingWaitingPopup>("ui/popup/ArenaMatchingWaitingPopup")) popup->Init();
}

void UIArenaMatchingWaitingPopup::Init() {
    _instance = this;
    since = Now();
    if (NS_Lobby* yard = Yard()) {
        // A copy, since the lobby's own value goes back to 0 while this popup still needs the type
        // for its text and colour.
        _gameType = yard->MatchMakingGameType;
        yard->DisconnectedEvent.Add(this, [this](NetworkService&) { Close(); });
        yard->GetCommand<ArenaNet::StopMatchMaking>().Register(this, [this] { Close(); });
        yard->GetResponse<ArenaNet::OnMatchingCreate>().Register(this, [this](const auto&) { Close(); });
        yard->GetResponse<ArenaNet::OnMatchingCancel>().Register(this, [this](const auto&) { Close(); });
    }
    Write(labelDesc,
          GameType::IsDominion(_gameType)
              ? Localizer::LT("code.uiarenamatchingwaitingpopup.1")
              : Localizer::LTFormat("code.uiarenamatchingwaitingpopup.2",
                                    GameType::IsRaid(_gameType) ? BossOf(_gameType) : ArenaDescTool::GetCategoryName(_gameType)));
}

/// In ranked games one sees when others than players may come.
void UIArenaMatchingWaitingPopup::OnUpdate() {
    // Rounded up to whole seconds: 61001 ms gives 62, shown as 01:02. The clamp keeps a clock that
    // lies before the start at 00:00.
    const int64_t elapsed = std::max<int64_t>(0, Now() - since), seconds = (elapsed + 999) / 1000;
    // The exchange stands last, so a second counts as shown only once there is a label and a start
    // time. Everything below runs once per new second, not per frame.
    if (since == 0 || !labelElapsedTime || std::exchange(shown, seconds) == seconds) return;
    labelElapsedTime->SetText(Format("{0:00}:{1:00}", seconds / 60, seconds % 60));
    const auto& rules = ArenaRows().dominionCommonData;
    // Compared with milliseconds. With 30000, a frame at 29010 ms writes 00:30 in white, and red
    // comes with 00:31. Without the data it is 0 and the text stays white.
    const int32_t patience = rules ? rules->useBotMatchingTime : 0;
    if (GameType::IsDominion(_gameType))
        labelElapsedTime->SetColor(patience < 1 || elapsed < patience ? Color{1, 1, 1, 1} : Color{1, 0, 0, 1});
}

void UIArenaMatchingWaitingPopup::Stop() {
    NS_Lobby* yard = Yard();
    if (!yard || yard->MatchMakingGameType == 0) return Close();  // nobody looks any more
    // Doesn't close here: the handler registered in Init for this command does.
    yard->GetCommand<ArenaNet::StopMatchMaking>().Request();
}

void UIArenaMatchingWaitingPopup::OnDestroy() {
    // The manager may be gone already when the world is torn down. Otherwise the handlers must go,
    // as they hold a bare pointer to this popup.
    NS_Lobby* yard = NetworkServiceManager::HasInstance() ? Yard() : nullptr;
    if (!yard) return;
    yard->DisconnectedEvent.RemoveAllOf(this);
    yard->GetCommand<ArenaNet::StopMatchMaking>().Unregister(this);
    yard->GetResponse<ArenaNet::OnMatchingCreate>().Unregister(this);
    yard->GetResponse<ArenaNet::OnMatchingCancel>().Unregister(this);
}

// ---- deciding ----

UIArenaMatchingNotifyPopup* UIArenaMatchingNotifyPopup::Show() {
    if (_instance && !_instance->IsDying()) _instance->Close();
    auto* popup = UIPopupBase::Show<UIArenaMatchingNotifyPopup>("ui/popup/ArenaMatchingNotifyPopup");
    if (popup) popup->Init();
    return popup;
}

void UIArenaMatchingNotifyPopup::Init() {
    _instance = this;
    Switch(btnAccept, true);
    Switch(btnReject, true);
    NS_Lobby* yard = Yard();
    // Leaves duration at -1, so OnUpdate counts nothing down.
    if (!yard || !yard->MatchingInfo) return;
    yard->DisconnectedEvent.Add(this, [this](NetworkService&) { Close(); });
    yard->GetResponse<ArenaNet::OnMatchingAccept>().Register(this, [this](const auto&) {
        ++_acceptCount;
        ShowAccepted();
    });
    yard->GetResponse<ArenaNet::OnMatchingCancel>().Register(this, [this](const auto&) { Close(); });
    const Arena_MatchingInfo& match = *yard->MatchingInfo;
    Write(labelDesc, GameType::IsRaid(match.type)       ? BossOf(match.type)
                     : GameType::IsDominion(match.type) ? Localizer::LT("code.uiarenamatchingnotifypopup.2")
                                                        : String("???"));
    // Set before ShowAccepted, which writes it as the total, such as 0/4.
    entryCount = int32_t(match.entries.size());
    ShowAccepted();
    duration = float(std::max<int64_t>(0, match.expireTime));  // below 0 nothing would end it
}
void UIArenaMatchingNotifyPopup::ShowAccepted() { Write(labelAcceptCount, Format("{0}/{1}", _acceptCount, entryCount)); }

void UIArenaMatchingNotifyPopup::OnUpdate() {
    if (duration < 0) return;
    if (elapsed >= duration) {
        // Set before closing, so that a further update can't answer a second time. Silence until
        // the end counts as a refusal; a player who has answered only gets the popup closed.
        duration = -1;
        return _selected ? Close() : Reject();
    }
    elapsed += GetWorld().Clock().delta;
    // A duration of 0 has already returned above, so this never divides by it. With 10 seconds and
    // 2.5 gone, the bar stands at 0.75 and the label says 7.
    if (barRemainTime) barRemainTime->Set(1 - elapsed / duration);
    Write(labelRemainTime, Format("{0}", int32_t(std::max(0.0f, duration - elapsed))));
}

void UIArenaMatchingNotifyPopup::Accept() {
    // Noted before the server replies, so that a countdown ending meanwhile doesn't send a
    // rejection after the consent.
    _selected = true;
    if (NS_Lobby* yard = Yard())
        yard->GetCommand<ArenaNet::AcceptMatching>().Request([self = Ref<UIArenaMatchingNotifyPopup>(this)](Arena::ResultCode) {
            // The reply may come after the popup has gone.
            if (!self) return;
            Switch(self->btnAccept, false);
            Switch(self->btnReject, false);
        });
}
void UIArenaMatchingNotifyPopup::Reject() {
    _selected = true;
    if (NS_Lobby* yard = Yard()) yard->GetCommand<ArenaNet::RejectMatching>().Request();
    Close();
}

/// Whoever hasn't agreed may look for another one.
void UIArenaMatchingNotifyPopup::OnDestroy() {
    NS_Lobby* yard = NetworkServiceManager::HasInstance() ? Yard() : nullptr;
    if (!yard) return;
    // Happens however the popup ends. Stop in the waiting popup takes 0 to mean that no search is
    // running.
    yard->MatchMakingGameType = 0;
    yard->DisconnectedEvent.RemoveAllOf(this);
    yard->GetResponse<ArenaNet::OnMatchingAccept>().Unregister(this);
    yard->GetResponse<ArenaNet::OnMatchingCancel>().Unregister(this);
}

}  // namespace game
