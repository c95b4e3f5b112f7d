/*
 * Describes schedules as data: a plan has a date window, a way of repeating, time ranges,
 * conditions and an action that may carry mail, a push text or a promotion. PlanSchemaUtil reads
 * the window, repeatType and timeRanges to tell which range applies at a server tick; it does not
 * look at state or conds.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Enums.h"

namespace game {

enum class PlanConditionType : int32_t { TeamLevel, TeamCreatedDate, NotJoinedAnyPlans, TeamIds };
const EnumType* EnumNames(const PlanConditionType*);

enum class PlanRepeatType : int32_t { None, Daily, Weekly, Monthly, Hourly };
const EnumType* EnumNames(const PlanRepeatType*);

enum class PlanStateType : int32_t { Close, Open, Test };
const EnumType* EnumNames(const PlanStateType*);

struct LocalizedMsgSchema;
struct PlanActionData;
struct PlanConditionSchema;
struct PlanPushActionData;
struct PlanTimeRangeSchema;
struct PromoActionData;
struct PubMailSchema;
struct RewardGenData;

struct PlanSchema {
    String _id;
    String type;
    String name;
    String desc;
    bool isUniqueType = true;
    // 1 is PlanStateType::Open, so a new plan is open unless it is told otherwise.
    int32_t state = 1;
    int64_t startDate = 0;
    int64_t endDate = 0;
    int32_t repeatType = 0;
    // Must be in ascending order of start, because the searches in PlanSchemaUtil rely on it.
    List<Ptr<PlanTimeRangeSchema>> timeRanges = Empty;
    int64_t waitTime = 0;
    List<Ptr<PlanConditionSchema>> conds = Empty;
    String actionName;
    Ptr<PlanActionData> actionData;

    static const RecordType Type;
};

// Must stay an aggregate that can be a constant: PlanSchemaUtil builds it as {start, end} and
// keeps a constexpr one.
struct PlanTimeRangeSchema {
    int64_t start = 0;
    // The range is over at this moment; its last tick is the one before.
    int64_t end = 0;

    static const RecordType Type;
};

struct PlanConditionSchema {
    int32_t type = 0;
    int32_t teamLevelMin = 0;
    int32_t teamLevelMax = 0;
    int64_t teamCreatedTimeMin = 0;
    int64_t teamCreatedTimeMax = 0;
    List<String> planIds;
    List<String> teamIds;

    static const RecordType Type;
};

struct PlanActionData {
    Ptr<PubMailSchema> pubMailSchema;
    Ptr<PlanPushActionData> pushData;
    Ptr<PromoActionData> promoData;

    static const RecordType Type;
};

struct PubMailSchema {
    String sender = Empty;
    String title = Empty;
    String msg = Empty;
    int64_t relativeExpire = 0;
    List<Ptr<RewardGenData>> rewardGens = Empty;

    static const RecordType Type;
};

struct PlanPushActionData {
    String title;
    String text;
    List<Ptr<LocalizedMsgSchema>> locals;

    static const RecordType Type;
};

struct PromoActionData {
    String imageUrl;
    String action;
    String param;

    static const RecordType Type;
};

}  // namespace game
