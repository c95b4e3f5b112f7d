#pragma once

#include "account/economy/GameRequestUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "engine/base/ForEach.h"

namespace game {

struct CashShopProductSchema;
struct MailSchema;
struct MissionSchema;
struct MissionSetSchema;
struct ShopSchema;
struct WorldPointSchema;

/// What a request changes beside what its answer tells: both sides know it from the same rows.
///
/// A function of the account makes it and does the rest of the change itself, as MissionSchemaUtil::Charge does. The stand-in server calls
/// that function to agree, the client once the server has agreed: so both come to one account.
struct Deal {
    AnalyticsActionType cause = AnalyticsActionType::None;
    GameResources costs = Empty;                     // and rewards that take no luck
    List<AchievementUpdater> counts = Empty;         // costs and rewards count by themselves
    List<String> actorIds = Empty, itemIds = Empty;  // who share the experience
    bool showsHeroes = false;                        // the client shows who joins, and cards for those who came again
};

/// What an answer tells of the account, by the names that answers use. Made from any answer.
struct AnswerParts {
    GameResources rewards, bonusRewards;
    List<GameResources> gotchaRewardsList, gotchaRewards, chessActorGotchaRewardsList;  // what was drawn among the rewards
    Ptr<GameResourceApplyParam> applyParam;
    Ptr<MissionSchema> mission;
    Ptr<MissionSetSchema> missionSet;
    Ptr<WorldPointSchema> point;
    Ptr<ShopSchema> newShop;
    Ptr<CashShopProductSchema> cashShopProduct;
    List<Ptr<MailSchema>> newMails;

    template <class Answer>
        requires(!std::is_same_v<Answer, AnswerParts>)
    AnswerParts(const Answer& answer){
#define TAKE(member) \
    if constexpr (requires { member = answer.member; }) member = answer.member;
        ENGINE_FOR_EACH(TAKE, rewards, bonusRewards, gotchaRewardsList, gotchaRewards, chessActorGotchaRewardsList, applyParam, mission,
                        missionSet, point, newShop, cashShopProduct, newMails)
#undef TAKE
    }

    /// In the order in which both sides apply it.
    GameResources Resources(const Deal& deal) const;
};

/// Brings the account to where the answer says it is: pays, gives, counts, and takes over the records. All of it or, when it can't be
/// followed, nothing. Screens use the one in server/ApplyAnswer.h.
GameResourceApplyResult ApplyAnswer(TeamSchema& team, const AnswerParts& answer, const Deal& deal, int64_t now);

}  // namespace game
