/*
 * Fills the rows of a ranking and of its rewards, and draws how a place has changed over time.
 * Both kinds of row hand AnswerLayout two functions, one giving a value and one telling whether a
 * condition holds, and so leave it to the layout what appears. The reward list finds the player's
 * row beforehand and gives only that one a parameter, from which the row knows that it is his. The
 * graph shares nothing with them and works on the objects it is handed.
 */
#include "screens/rank/UIRankInfo.h"

#include <cmath>
#include <limits>

#include "account/team/Session.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/resource/UIRewardGenInfo.h"

namespace game {

MEMBERS(UIRankDataInfo, labelFormatters, switchers)
MEMBERS(UIRankDataListElem)
MEMBERS(UIRankDataList)
MEMBERS(UIRankRewardInfo, rewardGenList, labelFormatters, switchers)
MEMBERS(UIRankRewardListElem)
MEMBERS(UIRankRewardList)

void UIRankDataInfo::OnRefresh() {
    const auto row = Source();
    if (!row) return;
    // Whatever isn't answered here, None included, ends in an empty text.
    const auto valueOf = [&](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::None:
                break;
            case LabelFormatterValueType::Name:
                return row->cachedName;
            case LabelFormatterValueType::Score:
                return row->s;
            case LabelFormatterValueType::Rank:
                return row->cachedRank;
        }
        return String();
    };
    const bool isMine = row->m == Team()._id;
    const auto holds = [&](LabelFormatterConditionType condition) {
        using enum LabelFormatterConditionType;
        return condition == Always || (condition == IsMyRank && isMine) || (condition == IsNotMyRank && !isMine);
    };
    AnswerLayout(valueOf, holds);
}

// Places go before percentages, if both ends are set; an end of -1 is open. From 4 to 10 names
// both ends, 4 to 4 only the one place, and 4 to -1 only the start.
String UIRankRewardInfo::BuildRange(const RankRewardData& row) {
    // Percentages are kept as fractions, so 1 is the whole ranking.
    constexpr float Everybody = 1;
    if (row.from != 0 && row.to != 0)
        return row.to == row.from ? Localizer::LTFormat("code.uirankrewardinfo.1", row.from)
               : row.to == -1     ? Localizer::LTFormat("code.uirankrewardinfo.2", row.from)
                                  : Localizer::LTFormat("code.uirankrewardinfo.3", row.from, row.to);
    // Starting at 0, only the end is named, and an open end counts as 1.
    if (row.fromPercent == 0) return Localizer::LTFormat("code.uirankrewardinfo.4", row.toPercent == -1 ? Everybody : row.toPercent);
    // An end at or beyond the whole says nothing more than an open one, so only the start is
    // named: 0.1 to 1 reads like 0.1 to -1, while 0.1 to 0.5 names both.
    return row.toPercent == -1 || row.toPercent >= Everybody
               ? Localizer::LTFormat("code.uirankrewardinfo.5", row.fromPercent)
               : Localizer::LTFormat("code.uirankrewardinfo.6", row.fromPercent, row.toPercent);
}

void UIRankRewardList::ShowFor(const List<Ptr<RankRewardData>>& rows, int32_t rank, int32_t total) {
    const RankRewardData* own = rank > 0 ? RankRewardData::Find(rows, rank, total) : nullptr;
    const auto player = std::make_shared<UIRankRewardInfoParam>();
    player->rank = rank;
    player->total = total;
    // Rows are compared by address, so only the one that was found is marked even if others hold
    // the same place. The rest are given null, which also clears a row that was marked before. It
    // has to be set before the list is renewed below.
    postProcessor = [player, own](UIRankRewardListElem& row) { row.SetParamOnly(row.Source().get() == own ? player : nullptr); };
    SetSourceList(rows).Renew();
    if (own) Focus([own](UIRankRewardListElem& row) { return row.Source().get() == own; });
}

void UIRankRewardInfo::OnRefresh() {
    const auto row = Source();
    if (!row) return;
    // Null in every row but the player's: Rank then reads 0 and IfInRank doesn't hold.
    const auto* player = GetParamAs<UIRankRewardInfoParam>();
    if (rewardGenList) rewardGenList->SetSourceList(row->rewardGens).Renew();
    const auto valueOf = [&](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::None:
                break;
            case LabelFormatterValueType::RankRewardRange:
                return BuildRange(*row);
            case LabelFormatterValueType::Rank:
                return player ? player->rank : 0;
        }
        return String();
    };
    const auto holds = [&](LabelFormatterConditionType condition) {
        switch (condition) {
            case LabelFormatterConditionType::Always:
                return true;
            case LabelFormatterConditionType::IfInRank:
                return player && row->IsInRank(player->rank, player->total);
            case LabelFormatterConditionType::IfHasRewards:
                return !row->rewardGens.empty();
        }
        return false;
    };
    AnswerLayout(valueOf, holds);
}

void UIRankGraphUtil::Refresh(const List<Ref<GameObject>>& trendRankPoints, const List<Ref<GameObject>>& trendRankLines,
                              int32_t maxTrendRankPoints, float trendRankGraphRadius, const Func<int32_t(int32_t)>& rankAt,
                              const Func<void(int32_t, int32_t)>& refreshEntry) {
    // Everything is hidden first, so points and lines of an earlier drawing don't remain where
    // there is a gap now.
    for (const auto* objects : {&trendRankPoints, &trendRankLines})
        for (const Ref<GameObject>& object : *objects) Show(object, false);
    // The range has to be known before any point can be placed, hence two passes over the same
    // places. The best is the smallest number; 0 is left out of both.
    int32_t best = std::numeric_limits<int32_t>::max(), worst = 0;
    for (int32_t i = 0; i < maxTrendRankPoints; ++i)
        if (const int32_t rank = rankAt(i); rank > 0) best = std::min(best, rank), worst = std::max(worst, rank);

    // The sum is taken in 64 bits, as two large places could overflow 32; the difference can't,
    // since neither is negative.
    const float half = float(worst - best) * 0.5f, middle = float(int64_t(worst) + best) * 0.5f;
    GameObject* before = nullptr;  // the point to the left; null where there was no place
    for (int32_t i = 0; i < maxTrendRankPoints; ++i) {
        const int32_t rank = rankAt(i);
        // Called before anything is skipped, so that an index without a place is reported too,
        // with rank 0 or less.
        refreshEntry(i, rank);
        GameObject* point = rank > 0 ? trendRankPoints.ValueAt(i).Get() : nullptr;
        if (point) {
            const Vec3 place = point->LocalPosition();
            point->SetActive(true);
            // Scaled to the radius and turned over, so the best is at the top: for 3, 7 and 11,
            // half is 4 and middle 7, which gives +radius, 0 and -radius. If all places are equal,
            // half is 0 and the points lie at 0 instead of dividing by it.
            point->SetLocalPosition({place.x, half == 0 ? 0 : -(float(rank) - middle) / half * trendRankGraphRadius, place.z});
        }
        // Line i - 1 joins the points i - 1 and i, and appears only if both are there. It is drawn
        // after its right point has been moved, since it is measured from the final positions.
        if (GameObject* line = point && before ? trendRankLines.ValueAt(i - 1).Get() : nullptr) {
            const Vec3 from = before->LocalPosition(), way = point->LocalPosition() - from, place = line->LocalPosition();
            line->SetActive(true);
            line->SetLocalPosition({place.x, from.y, place.z});
            // The factor turns radians into degrees. A way of 40 across and 30 up gives about 36.9
            // degrees and, below, a width of 50.
            line->SetLocalRotation(AxisAngle({0, 0, 1}, std::atan2(way.y, way.x) * 57.29578f));
            if (auto* sprite = line->GetInChildren<UISprite>(true)) sprite->SetWidth(int(std::lround(std::hypot(way.x, way.y))));
        }
        // Null after a gap as well, so no line is drawn across it.
        before = point;
    }
}

}  // namespace game
