/*
 * Shows a single enemy fort with its hit points, past attacks and the player's squad, and starts
 * the attack on it. Show stores the data, then Init draws it. StartOffense goes on only if WhyNot
 * finds no objection, and leaves the request to StartGuildWarBattleUtil. If that brings no battle,
 * EndWithoutBattle reports the end to the server, has the rewards shown, closes the popup and lets
 * its opener refresh.
 */
#include "screens/guildwar/UIGuildWarOffenseEntryPopup.h"

#include "account/guild/GuildDescTool.h"
#include "account/team/Session.h"
#include "account/team/SquadSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "platform/FirebaseHelper.h"
#include "screens/guildwar/StartGuildWarBattleUtil.h"
#include "screens/guildwar/UIGuildWarOffenseRecordList.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/parts/team/UISquadInfo.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/GuildWarRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIGuildWarOffenseEntryPopup, sprFortress, labelType, labelHp, labelTeamName, labelAttackCount, barHp, squadInfo, records,
        switcherByHasRecords, switcherByOccupied, switcherHasSquad, switcherByCanBattle, switcherIsBegun)
METHODS(UIGuildWarOffenseEntryPopup, MoveToSquadView, StartOffense)

void UIGuildWarOffenseEntryPopup::Show(const Ptr<GuildWarEntryStateSchema>& entryState, int32_t season,
                                       const Ptr<GuildWarOffenseFortressSchema>& fortress, const Ptr<TeamSchema>& team,
                                       const List<Ptr<TeamSchema>>& teams, Func<void()> onRefresh, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIGuildWarOffenseEntryPopup>("Ui/Popup/GuildWar/GuildWarOffenseEntryPopup", std::move(callback));
    if (!popup) return;
    popup->_season = season;
    popup->_entryState = entryState;
    popup->_fortress = fortress;
    popup->_onRefresh = std::move(onRefresh);
    // Must come after the fields are set, because Init reads season, entry state and fort from
    // them. Entry state and fort are used without a test, so callers have to pass both.
    popup->Init(team.get(), teams);
}

void UIGuildWarOffenseEntryPopup::Init(const TeamSchema* team, const List<Ptr<TeamSchema>>& teams) {
    const GuildWarOffenseFortressSchema& fort = *_fortress;
    const int32_t most = GuildWarFortressMaxHp(_season, fort.type, fort.teamId);
    Write(labelAttackCount, Localizer::LTFormat("code.uiguildwaroffenseentrypopup.1", int32_t(fort.records.size())));
    Write(labelHp, fort.IsHidden() ? String("???") : Format("{0:N0}/{1:N0}", fort.hp, most));
    Write(labelType, Format("No.{0}", GuildWarDescTool::BuildTypeName(fort)));
    Write(labelTeamName, GuildWarDescTool::BuildFortressName(fort, team));
    if (sprFortress) sprFortress->SetSprite(GuildWarDescTool::BuildIconName(_season, fort));
    // A maximum of 0 gives an empty bar instead of a division by zero; 300 of 1200 gives 0.25.
    if (barHp) barHp->Set(most > 0 ? float(fort.hp) / float(most) : 0);
    if (records) records->SetSourceList(UIGuildWarOffenseRecordListElemSource::Create(fort.records, teams)).Renew();
    Switch(switcherByHasRecords, !fort.records.empty());
    Switch(switcherByOccupied, fort.hp < 1);
    Switch(switcherIsBegun, _entryState->IsInCombat(fort.guildId, fort.type));
    // These are the conditions of WhyNot except for the squad, which has its own switcher. A rule
    // changed in one place has to be changed in the other, or the popup offers what StartOffense
    // refuses.
    Switch(switcherByCanBattle, fort.hp > 0 && _entryState->HasRemainedBattleCount(_season, fort.guildId, fort.type) &&
                                    !_entryState->IsTried(fort.guildId, fort.type));
    RefreshSquadInfo();
}

void UIGuildWarOffenseEntryPopup::RefreshSquadInfo() {
    const Ptr<SquadSchema> squad = Team().GetSquad(SquadSchema::GuildWarBattleSquadIdx);
    Switch(switcherHasSquad, squad && !SquadSchemaUtil::IsEmptySquad(*squad));
    // Static because the squad info gets its address, which must stay valid after this method
    // returns. It is built on first use and shared from then on, so the constraint is fetched from
    // the rows only once.
    static const StageData stage = [] {  // only for what it asks of a squad
        StageData made;
        made.squadConstraint = GuildWarRows().squadConstraint;
        return made;
    }();
    if (squadInfo) squadInfo->SetSource(std::make_shared<UISquadInfoSource>(SquadSchema::GuildWarBattleSquadIdx, squad, &stage));
}

void UIGuildWarOffenseEntryPopup::MoveToSquadView() {
    ViewLoader::Instance().Push(ViewType::SquadView, SquadViewParamCreator::CreateForGuildWar());
}

// Gives the text key of the first objection, or null if the attack may begin. The order decides
// what the player hears: with no battles left and the fort already fallen, it is the missing
// battles.
const char* UIGuildWarOffenseEntryPopup::WhyNot() const {
    const Ptr<SquadSchema> squad = Team().GetSquad(SquadSchema::GuildWarBattleSquadIdx);
    if (!_entryState->HasRemainedBattleCount(_season, _fortress->guildId, _fortress->type)) return "code.uiguildwaroffenseentrypopup.2";
    if (_fortress->hp < 1) return "code.uiguildwaroffenseentrypopup.3";
    if (_entryState->IsTried(_fortress->guildId, _fortress->type)) return "code.uiguildwaroffenseentrypopup.6";
    return squad && !SquadSchemaUtil::IsEmptySquad(*squad) ? nullptr : "code.uiguildwaroffenseentrypopup.4";
}
void UIGuildWarOffenseEntryPopup::StartOffense() {
    if (const char* whyNot = WhyNot()) return UIAlert::Refuse(whyNot);
    StartGuildWarBattleUtil::StartOffense(_fortress->guildId, _fortress->type,
                                          [self = Ref<UIGuildWarOffenseEntryPopup>(this)](int32_t battleSeed) {
        // The popup may have been closed before the server answered; then the end of the attack
        // isn't reported from here.
        if (self) self->EndWithoutBattle(battleSeed);
    });
}

/// Nobody was at home.
void UIGuildWarOffenseEntryPopup::EndWithoutBattle(int32_t battleSeed) {
    // No room was fought over, so the clear times are empty. The seed is the one that came with
    // the answer to the start.
    AskServer<GameRequest::EndGuildWarOffense>({.areaClearTimes = Empty, .battleSeed = battleSeed},
                                               [self = Ref<UIGuildWarOffenseEntryPopup>(this)](const auto& answer) {
        FirebaseHelper::PlayGuildWar(answer.guildRank);
        // Applied whether or not the popup still exists, since the result concerns the account;
        // only what `done` does depends on the popup.
        ApplyAnswer(answer, {AnalyticsActionType::EndGuildWarOffense});
        const auto done = [self] {
            if (!self) return;
            // Copied out before Close, because the popup and its fields may not outlast it. The
            // refresh runs last, when the popup has been closed.
            const Func<void()> refresh = self->_onRefresh;
            self->Close();
            UIAlert::Tell("code.uiguildwaroffenseentrypopup.5");
            if (refresh) refresh();
        };
        UIRewardPopupUtil::ShowRewardPopupsInSequence(answer.rewards, {}, {}, done, Localizer::LT("ui.war.empty"));
    });
}

}  // namespace game
