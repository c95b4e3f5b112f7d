/*
 * Folds repeated rewards and letters into one entry each. JoinLetters goes through the box, keeps
 * the first letter that fits and merges each further one into it: the days are added up, the rest
 * of the text comes from the later letter, and the rewards go through AddGifts. AddGifts tries
 * Joined on one known gift after another and appends what fits none.
 */
#include "sandbox/Letters.h"

#include <algorithm>

#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "engine/json/Json.h"
#include "engine/record/Copy.h"
#include "engine/text/Format.h"

namespace game {
namespace {

/// How much it gives, from and to; null: it is no sum and no pile.
std::pair<int32_t*, int32_t*> AmountOf(RewardGenData& gift) {
    if (gift.chance < 1000 || gift.constraint) return {};
    if (gift.point) return {&gift.point->min, &gift.point->max};
    if (gift.item && ItemTypeUtil::IsStackable(gift.item->itemType)) return {&gift.item->numMin, &gift.item->numMax};
    return {};
}

/// The gift with both amounts; null: they differ in more than that.
Ptr<RewardGenData> Joined(const RewardGenData& one, const RewardGenData& other) {
    if (one.type != other.type) return nullptr;
    const Ptr<RewardGenData> sum = engine::Clone(one), more = engine::Clone(other);
    const auto [from, to] = AmountOf(*sum);
    const auto [moreFrom, moreTo] = AmountOf(*more);
    if (!from || !moreFrom) return nullptr;
    // Gives both copies the same amounts, so that Same compares all the rest. With 5 to 10 and 2
    // to 3, both hold 5 to 10 here, and the sum becomes 7 to 13.
    const int32_t least = std::exchange(*moreFrom, *from), most = std::exchange(*moreTo, *to);
    if (!engine::Same(*sum, *more)) return nullptr;
    *from += least;
    *to += most;
    return sum;
}

int32_t DaysOf(const MailSchema& letter) {
    const Ptr<const Json> told = Json::Parse(letter.msg.View());
    // At least 1, so a letter whose text can't be parsed still counts as a day.
    return told ? std::max(1, (*told)["days"].Int()) : 1;
}

}  // namespace

void AddGifts(List<Ptr<RewardGenData>>& gifts, const List<Ptr<RewardGenData>>& more) {
    for (const Ptr<RewardGenData>& gift : more) {
        Ptr<RewardGenData> sum;
        for (Ptr<RewardGenData>& known : gifts)
            if ((sum = Joined(*known, *gift))) {
                known = sum;  // the row that it came from stays as it is
                break;
            }
        if (!sum) gifts.push_back(gift);
    }
}

void JoinLetters(List<Ptr<MailSchema>>& box, std::string_view title, int64_t since) {
    Ptr<MailSchema> one;
    std::erase_if(box, [&](const Ptr<MailSchema>& letter) {
        if (letter->title != title || Global::GetObjectIdTicks(letter->_id) < since) return false;
        if (!one) {
            one = letter;
            return false;
        }
        const int32_t days = DaysOf(*one) + DaysOf(*letter);
        const std::string_view latest = letter->msg.View();
        // Cuts off the old count: {"days":2,"a":1} followed by {"days":1,"a":3} becomes
        // {"days":3,"a":3}.
        const size_t begin = latest.starts_with(R"({"days":)") ? latest.find(',') + 1 : 1;
        one->msg = Format(R"({{"days":{0},{1})", days, latest.substr(begin));
        AddGifts(one->rewardGens, letter->rewardGens);
        return true;
    });
}

}  // namespace game
