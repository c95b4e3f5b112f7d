#pragma once

#include "core/Game.h"
#include "core/ViewParam.h"
#include "engine/object/Component.h"
#include "ui/ViewType.h"

namespace game {

enum class UnlockId : int32_t;

/// Every way from the base screens (camp, road, yard) to another screen. Templates bind buttons to it, wherever they stand.
class UIQuickWays : public Component {
    COMPONENT(UIQuickWays, Component)
public:
    // ---- base screens ----
    void ClickAdventure();
    void ClickCamp();
    void ClickGuild();
    void ClickRaidLobby();

    // ---- heroes and things ----
    void ClickGrowth();
    void ClickEquip();  // what heroes wear
    void ClickBag();
    void ClickSmith();  // to strengthen what somebody wears, which everybody can
    void ClickEquipForge();
    void ClickRuneForge();
    void ClickElStoneForge();
    void ClickPetForge();
    void ClickCollection();
    void ClickEquipCollection();
    void ClickRuneCollection();
    void ClickElStoneCollection();
    void ClickPetCollection();

    // ---- what is on ----
    void ClickAchievement();
    void ClickAttendance();
    void ClickUnifiedEventReward();
    void ClickAdmobShopPopup();
    void ClickFriend();
    void ClickTeam();

    // ---- battles ----
    void ClickExpedition();
    void ClickNormalMission();
    void ClickAdventMission();
    void ClickEventMission();
    void ClickManorDefense();
    void ClickFlagPvpNormal();
    void ClickFlagPvpGrand();
    void ClickSurvivalPvp();
    void ClickTournament();
    void ClickWorldBoss();
    void ClickRaidOffice();
    void ClickRaid();
    void ClickChessMain();
    void ClickChessMgr();
    void ClickChessShop();

    // ---- market and inn ----
    void ClickGotcha();
    void ClickPetShop();
    void ClickShop();
    void ClickMarket();
    void ClickWanderer();
    void ClickPackage();
    void ClickSpecialShop();
    void ClickCommercialLaw();
    void ClickActorScout();
    void ClickSpecialQuest();
    void ClickStoryQuest();
    void ClickAlchemyAndCook();
    void ClickCook();

    // ---- house ----
    void ClickGuildMgr();
    void ClickGuildSquareMgr();
    void ClickGuildRanking();
    void ClickGuildRankReward();
    void ClickGuildMemberWeeklyAchievement();
    void ClickGuildAchievement();
    void ClickGuildWar();
    void ClickGuildWarMgr();
    void ClickGuildWarFortress();

    /// Why a button that calls this method, or opens this screen, leads nowhere. Null: it leads somewhere.
    static String WhyClosed(std::string_view way);
    /// "You're already here." Null for whoever isn't.
    static String WhyStay(std::string_view way);
    /// False while everything that belongs to a content waits for its screens.
    static bool LeadsSomewhere(UnlockId content);
    /// Whether a button waits for this content.
    static bool IsAwaited(UnlockId content);
    /// What the company finds open after this rise: doors that it could look for.
    static List<int32_t> DoorsOpenedBetween(int32_t level, int32_t newLevel);

private:
    static bool IsElsewhere(std::string_view way);
};

}  // namespace game
