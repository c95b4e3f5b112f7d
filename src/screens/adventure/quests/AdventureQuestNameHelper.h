#pragma once

#include <optional>

#include "account/adventure/Quest.h"
#include "engine/base/Dict.h"

namespace game {

class AdventureMainSystem;
struct WorldPointData;
struct WorldPointRelation;

/// What quests are called, wherever players read of them: "Workshop Yard, Night 3".
///
/// Nights and interludes are numbered within their field as the map shows them, once for each story that begins.
class AdventureQuestNameHelper {
public:
    /// Needs a running story.
    static AdventureQuestNameHelper& Instance();
    AdventureQuestNameHelper();

    /// Where a quest of the main road or a side area stands on it.
    struct MainQuestPointInfo {
        game::Quest* quest = nullptr;
        int32_t pointUid = -1;   // -1: it has no point on the map, and counts as an interlude
        bool isSubPoint = true;  // an interlude, not a night
        bool isAreaLastOrder = false;
        int32_t areaId = 0;
        int32_t openOrder = -1;
        int32_t dataOrder = -1;  // among the points of its kind in its area, from 0
        int32_t questOrder = 0;  // among the quests of its kind in its area, from 0
    };
    // Null: none.
    const MainQuestPointInfo* GetBattlePointInfoByPointUid(int32_t pointUid) const;
    const MainQuestPointInfo* GetBattlePointInfoByQuestId(int32_t questId) const;
    const WorldPointRelation* GetFirstWorldPointRelationOfType(std::span<const WorldPointRelation> relations, bool isSubPoint) const;
    /// Of the quest, else of the next one behind it that has any.
    const WorldPointRelation* GetFirstWorldPointRelation(const Quest& quest) const;
    const WorldPointRelation* GetFirstMainWorldPointRelation(const Quest& quest) const;
    const WorldPointData* GetFirstWorldPointData(const Quest& quest) const;

    // ---- where quests lead ----
    /// 0: to several areas; -1: nobody knows.
    int32_t GetQuestAreaId(const Quest& quest) const;
    /// Where something can be done for it now.
    List<int32_t> GetQuestLiveAreaIds(const Quest& quest) const;
    /// The area of whoever gave it (-1: nobody); `contexts` gets what is left to do in its current step.
    int32_t GetSubQuestInProgressObjectives(const Quest& quest, std::vector<QuestObjectiveTargetContext>& contexts) const;
    /// The nearest to the party.
    std::optional<QuestObjectiveTargetContext> GetSubQuestInProgressTargetContext(const Quest& quest) const;
    const QuestStepData* GetSubQuestInProgressStepData(const Quest& quest) const;

    // ---- any quest ----
    String GetCommonQuestHead(const Quest& quest) const;
    String GetCommonQuestDesc(const Quest& quest) const;
    String GetCommonQuestBattleEntryPopupTitle(const Quest& quest) const;
    String GetCommonQuestMapPointTitle(const Quest& quest) const;
    String GetCommonQuestMapElementTitle(const Quest& quest) const;

    // ---- the main road and side areas ----
    String GetMainQuestHeadLong(const Quest& quest) const;
    String GetMainQuestHeadShort(const Quest& quest) const;
    String GetMainQuestHeadAndDescShort(const Quest& quest) const;
    String GetMainQuestNumberAndDescShort(const Quest& quest, bool withBattleCount) const;
    String GetMainQuestDesc(const Quest& quest) const;
    String GetMainQuestLabelInCondition(const Quest& quest) const { return GetCommonQuestHead(quest); }
    String GetMainQuestLabelInConditionColor(const Quest& quest) const;

    // ---- side quests ----
    String GetSubQuestHeadShort(const Quest& quest) const;
    String GetSubQuestHeadLong(const Quest& quest) const;
    String GetSubQuestHeadAndDescLong(const Quest& quest) const;
    String GetSubQuestLabelInCondition(const Quest& quest) const { return GetSubQuestHeadAndDescLong(quest); }
    String GetSubQuestLabelInConditionColor(const Quest& quest) const;
    /// What is to be done now.
    String GetSubQuestDesc(const Quest& quest) const;

    // ---- special quests; a null quest is the one that is being played ----
    String GetSpecialQuestHead(const QuestGroup* group, const Quest* quest) const;
    String GetSpecialQuestDesc(const QuestGroup& group) const;
    // Keys of texts.
    static String GetSpecialQuestLocalKeyStart(const Quest& quest) { return KeyOf(quest, "Start"); }
    static String GetSpecialQuestLocalKeyCode(const Quest& quest, const String& code) { return KeyOf(quest, code); }
    static String GetSpecialQuestLocalKeyEnd(const Quest& quest) { return KeyOf(quest, "End"); }
    static String GetSpecialQuestLocalKeyDesc(const Quest& quest) { return KeyOf(quest, "Desc"); }

    static String GetRaidHead(int32_t raidType);
    static String GetRaidDesc(int32_t raidType);

private:
    void IndexPoints();
    void NumberQuests(const QuestGroup& group);
    template <class F>
    const WorldPointRelation* FirstFrom(const Quest& quest, F&& choose) const;
    static String KeyOf(const Quest& quest, const String& what);

    AdventureMainSystem& story;
    Dict<int32_t, MainQuestPointInfo> _mainQuestPointsByUid, _mainQuestPointsByQuestId;
    mutable Dict<int32_t, int32_t> _questAreaIdByQuestId;
};

}  // namespace game
