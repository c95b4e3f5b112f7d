/*
 * Holds the balance rows that define draws, and the lookups over them. GotchaBalanceData keeps the
 * lists of draws, boosts, special groups and bonus groups, and answers most questions by draw id
 * through an index built from those lists on demand. The lookups return raw pointers to rows that
 * the lists own, so a result is good only as long as its row stays. A draw carries its costs and
 * its reward tables; a table leads through group packs and groups to the reward units.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Cached.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// Defined in GotchaRules.cpp alone, so users of this header do not depend on how the index is laid
// out.
struct GotchaIndex;
struct GameResourceData;
struct GotchaBoostData;
struct GotchaData;
struct GotchaItemPickUnitSchema;
struct GotchaUnitGroup;
struct GotchaUnitGroupPackData;
struct GotchaUnitTableData;
struct PlanSchema;
struct RewardGenData;
struct SpecialGotchaBonusData;
struct SpecialGotchaBonusGroupData;
struct SpecialGotchaGroupData;
struct Tuple2;

struct GotchaBalanceData : BalanceData {
    // Entries must not be null and ids must not repeat: the index reads each row unchecked and
    // throws on a second one for the same draw.
    List<Ptr<GotchaData>> gotchas = Empty;
    // One row per draw at most, even if the periods would not overlap.
    List<Ptr<GotchaBoostData>> gotchaBoosts = Empty;
    // A draw may belong to one group only, since the index maps its id to a single group.
    List<Ptr<SpecialGotchaGroupData>> specialGotchaGroups = Empty;
    List<Ptr<SpecialGotchaBonusGroupData>> specialGotchaBonusGroups = Empty;
    // Added to a boost's endDate when the caller asks for it, so it is in the same unit as the
    // dates.
    int64_t boostExtendDuration = 0;
    int32_t maxMultipleGotchaCnt = 0;

    static const RecordType Type;

    const GotchaData* FindGotchaData(int32_t gotchaId) const;
    /// Draws that belong together; null for a set without any.
    const List<const GotchaData*>* FindGotchaSetByName(int32_t setName) const;
    /// The draw that is paid with this item.
    const GotchaData* FindEventGotchaByCostItemType(int32_t itemType) const;
    // The start counts as inside the period, the end does not. Null when the draw has no boost or
    // the time is outside.
    const GotchaBoostData* FindGotchaBoostDataByGotchaIdInTime(int32_t gotchaId, int64_t timestamp, bool applyExtendDuration) const;
    const SpecialGotchaGroupData* FindSpecialGotchaGroupData(int32_t groupId) const;
    const SpecialGotchaGroupData* FindSpecialGotchaGroupByGotchaId(int32_t gotchaId) const;
    const SpecialGotchaBonusGroupData* FindSpecialGotchaBonusGroupByGotchaId(int32_t gotchaId) const;
    /// Throws, and adds nothing, for a draw whose id is taken or that has an empty table.
    void AddGotchaData(Ptr<GotchaData> data);

private:
    // Throws if the lists contradict each other, so a lookup that goes through it can throw too.
    const GotchaIndex& Index() const;
    // Reflects the lists as they were when it was built. AddGotchaData drops it after a change;
    // other changes to the lists have to come before the first lookup.
    Cached<GotchaIndex> index;
};

struct GotchaCoinChargeData {
    List<Ptr<GameResourceData>> costs;

    static const RecordType Type;
};

struct PetCoinChargeData {
    List<Ptr<GameResourceData>> costs;
    int32_t chargeAmount = 0;

    static const RecordType Type;
};

struct GotchaData {
    int32_t showType = 0;
    int32_t gotchaId = 0;
    // 0 means that the draw belongs to no set.
    int32_t gotchaSetId = 0;
    int32_t rank = 0;
    int64_t unlockDuration = 0;
    Ptr<GotchaUnitTableData> table;
    // May be null; if it is there, AddGotchaData demands that it is filled.
    Ptr<GotchaUnitTableData> guaranteeTable;
    List<Ptr<GameResourceData>> costs;
    Ptr<Tuple2> countRange;
    List<int32_t> guaranteeChances;
    bool isOnlyFreePick = false;
    int32_t freePickNum = 0;
    int64_t freePickInterval = 0;
    Ptr<PlanSchema> freePickCntResetPlan;
    int64_t startPickableTime = 0;
    int64_t endPickableTime = 0;
    String eventTitle;
    String eventDesc;
    String eventDesc2;
    bool canSelectHeroCandidates = false;
    List<int32_t> selectableHeroCandidates;
    bool shouldShowChanceInfo = false;
    bool canItemPick = false;
    List<int32_t> itemPickableRarities;
    int32_t itemPickNum = 0;
    int32_t itemPickChancePerItem = 0;
    String eventPopupBannerUrl;

    static const RecordType Type;
};

struct GotchaBoostData {
    int32_t boostId = 0;
    int64_t startDate = 0;
    int64_t endDate = 0;
    // Its gotchaId decides which draw is boosted. A boost without this record is never found by
    // draw.
    Ptr<GotchaData> gotchaData;
    String desc;

    static const RecordType Type;
};

struct SpecialGotchaGroupData {
    int32_t groupId = 0;
    List<int32_t> gotchaIds;
    String imageUrl;

    static const RecordType Type;
};

struct SpecialGotchaBonusGroupData {
    int32_t gotchaId = 0;
    List<Ptr<SpecialGotchaBonusData>> bonusDatas;

    static const RecordType Type;
};

struct GotchaUnitTableData {
    List<Ptr<GotchaUnitGroupPackData>> groupPacks = Empty;
    Dict<int32_t, int32_t> groupChances = Empty;
    float distributionFactor = 1.01f;

    static const RecordType Type;
};

struct SpecialGotchaBonusData {
    int32_t count = 0;
    int32_t chance = 0;
    int32_t gotchaId = 0;
    String modelPrefabName;

    static const RecordType Type;
};

struct GotchaItemPickSchema {
    String _id = NilId;
    String teamId = NilId;
    int32_t gotchaId = 0;
    List<Ptr<GotchaItemPickUnitSchema>> units = Empty;

    static const RecordType Type;
};

struct GotchaUnitGroupPackData {
    int32_t maxCount = -1;
    List<Ptr<GotchaUnitGroup>> groups;
    int32_t rarityGroup = 0;

    static const RecordType Type;
};

struct GotchaItemPickUnitSchema {
    int32_t rarity = 0;
    int32_t itemType = 0;
    int32_t hero = 0;

    // One value other than 0 is enough to make the pick count as filled: hero 5 with itemType 0
    // and rarity 0 is not empty.
    bool IsEmpty() const { return itemType == 0 && hero == 0 && rarity == 0; }
    void SetEmpty() { itemType = hero = rarity = 0; }

    static const RecordType Type;
};

struct GotchaUnitGroup {
    int32_t chance = 0;
    List<Ptr<RewardGenData>> units;

    static const RecordType Type;
};

}  // namespace game
