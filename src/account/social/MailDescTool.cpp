/*
 * Finds the title, message and sender to show for a mail. ReadSystemMail takes a title that starts
 * with "$" as the kind of mail and the message as JSON with the values for its texts, and makes a
 * Letter of both. BuildTitle and BuildMessage each read the mail anew and take their half; when
 * there is no Letter, they use the mail's own texts in the current language. The sender is worked
 * out apart from this.
 */
#include "account/social/MailDescTool.h"

#include "account/economy/ShopDescTool.h"
#include "account/modes/ChessDescTool.h"
#include "account/team/Session.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/json/Json.h"
#include "engine/text/TextLayout.h"
#include "text/Localizer.h"

namespace game {
namespace {

struct Letter {
    String title = Empty, message = Empty;
};

// The kind is part of the text keys: "MiniGameReward" leads to "MailTitle_MiniGameReward" and
// "MailMessage_MiniGameReward". The values fill the places in the text by position, so their order
// has to suit the texts in each language.
Letter FromTexts(const char* kind, std::initializer_list<FormatValue> title, std::initializer_list<FormatValue> message) {
    const auto filled = [kind](const char* part, std::initializer_list<FormatValue> values) {
        std::string text;
        FormatTo(text, Localizer::LT(Format("Mail{0}_{1}", part, kind), false).View(), {values.begin(), values.size()});
        return String(text);
    };
    return {filled("Title", title), filled("Message", message)};
}

Letter OfCashShop(const Json& data) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const String productId(data["productId"].Text());
    const CashShopProductData* product = items ? items->FindCashShopProductData(productId.View()) : nullptr;
    // An empty Letter is still a Letter: the mail then shows no words, rather than its raw tag and
    // JSON. OfCoupon does the same for a coupon it can't find.
    if (!product) return {};
    // Counted from 0 in the data and from 1 for the reader: index 2 becomes step 3 in the title.
    const int32_t step = data["rewardIdx"].Int();
    const bool isGrown = data["isGrowReward"].Bool();
    const auto words = [](const String& key) { return Localizer::LT(key, false); };
    Letter letter{words(product->dispName), words(product->dispDesc2)};
    if (isGrown) letter.title += Format(Localizer::LT("code.maildesctool.2"), step + 1);
    // The daily text comes first: a reward marked as both daily and growing names its step in the
    // title, but its message tells the day.
    if (data["isDailyReward"].Bool()) letter.message = Format(words(product->dispDesc3), data["day"].Int());
    else if (isGrown) letter.message = Format(words(product->dispDesc3), CashShopDescTool::BuildGrowRewardCondDesc(productId, step));
    return letter;
}

Letter OfCoupon(const Json& data) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const CouponData* coupon = items ? items->FindCouponData(data["type"].Text()) : nullptr;
    return coupon ? Letter{Localizer::LT(coupon->title, false), Localizer::LT(coupon->msg, false)} : Letter();
}

/// Nothing for mails that somebody has written.
std::optional<Letter> ReadSystemMail(const MailSchema& mail) {
    // A kind that no branch below knows ends in the same nullopt, and the mail shows its own
    // texts.
    if (!mail.title.starts_with('$')) return std::nullopt;
    const std::string kind = mail.title.substr(1);
    const Ptr<const Json> read = Json::Parse(mail.msg.View());
    const Json none{};
    // Refers into what was parsed, so read has to live as long as data and the lambdas that use
    // it. If parsing gave nothing, an empty Json stands in, and the mail still gets the words of
    // its kind.
    const Json& data = read ? *read : none;
    const auto number = [&data](const char* name) { return FormatValue(data[name].Int()); };
    const String rank = FormatValue(data["rank"].Int()).Text("N0");
    const auto ofDays = [&data](Letter letter) {  // the gifts of several may lie in one
        // One day, or none given, leaves the title as it is; from two on it is set into a text
        // that also tells the number.
        if (const int32_t days = data["days"].Int(); days > 1) letter.title = Localizer::LTFormat("ui.mail.days", letter.title, days);
        return letter;
    };

    // The day and month come from the reward's time on the server, not from when the mail is read.
    // The title takes just the date, the message the rank as well.
    if (kind == "FlagPvpReward" || kind == "GreatStageReward" || kind == "WorldBossReward") {
        const DateTime date = TimeUtil::GetServerDateTime(data["rewardTime"].Int64());
        return ofDays(FromTexts(kind.c_str(), {date.Month(), date.DayOfMonth()}, {date.Month(), date.DayOfMonth(), rank}));
    }
    if (kind == "GuildWarGuildReward" || kind == "GuildWarMemberReward" || kind == "GuildWarOccupyReward")
        return ofDays(FromTexts(kind.c_str(), {number("season"), number("day"), rank}, {number("season"), number("day"), rank}));
    if (kind == "TournamentReward") {
        // Rounds count from 0, evenings from 1.
        const int32_t evening = data["round"].Int() + 1;
        // Each evening halves the field, and the last is the one that leaves a single team: with 8
        // entries, 8 >> 3 is 1, so round 2 is the final, while 8 >> 2 is 2 and round 1 isn't. The
        // shift binds tighter than the comparison.
        const bool isWinner = data["isWinner"].Bool(), isLast = StageRows().tournamentData->maxEntryNum >> evening == 1;
        // The final has its own texts for winner and loser. On earlier evenings the loser gets the
        // one named like the kind itself.
        return FromTexts(isLast     ? isWinner ? "TournamentWon" : "TournamentSecond"
                         : isWinner ? "TournamentEveningWon"
                                    : "TournamentReward",
                         {}, {FormatValue(evening)});
    }
    if (kind == "DeedsReward" || kind == "MiniGameGift" || kind == "GuildPutOut" || kind == "GuildClosed")
        return FromTexts(kind.c_str(), {}, {});
    if (kind == "EventReward")  // its title is the event's name
        return Letter{Localizer::LT(String(data["event"].Text()), false), Localizer::LT("MailMessage_EventReward", false)};
    if (kind == "MiniGameReward") return FromTexts("MiniGameReward", {}, {rank});
    if (kind == "SurvivalPvpBattleReward") {
        Letter letter = FromTexts("SurvivalPvpBattleReward", {}, {});
        letter.message = Localizer::LocalString(letter.message);
        return letter;
    }
    // The name comes with the data and not from the game's texts, so it is escaped before it goes
    // into the title.
    if (kind == "FriendshipReward")
        return FromTexts("FriendshipReward", {EscapeMarkup(data["name"].Text())}, {number("month"), number("date")});
    if (kind == "ChessSeasonReward") {
        const String tier = ChessDescTool::BuildLeagueTierName(data["leagueTier"].Int(), data["lp"].Int(), data["rank"].Int());
        return FromTexts("ChessSeasonReward", {tier, rank}, {tier, rank});
    }
    if (kind == "CashShopReward") return OfCashShop(data);
    if (kind == "CouponReward") return OfCoupon(data);
    return std::nullopt;
}

String LanguageCode() { return SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Localizer::CurLanguage()); }

}  // namespace

String MailDescTool::BuildTitle(const MailSchema& mail) {
    const std::optional<Letter> letter = ReadSystemMail(mail);
    return letter ? letter->title : mail.GetTitle(LanguageCode().View());
}

String MailDescTool::BuildSender(const MailSchema& mail) {
    if (mail.sender.empty()) return Localizer::LT("code.uimailinfo.6");
    // Only a key after the "$" is looked up; any other sender is shown as written, with its markup
    // escaped.
    return mail.sender.starts_with('$') ? Localizer::LT(mail.sender.substr(1)) : EscapeMarkup(mail.sender.View());
}
String MailDescTool::BuildMessage(const MailSchema& mail) {
    // Returns before the rewards are looked at, so the note about the event bonus goes only under
    // mails that use their own text.
    if (const std::optional<Letter> letter = ReadSystemMail(mail)) return letter->message;
    String text = mail.GetMsg(LanguageCode().View());
    // Stops at the first reward with the bonus, so the note stands there once, however many
    // rewards have it.
    for (const Ptr<RewardGenData>& reward : mail.GetGainableRewardGens(Team()))
        if (GameResourceTag(reward->tag) == GameResourceTag::EventBonusApplied)
            return text + "\n\n[58B3FFFF]" + Localizer::LT("code.maildesctool.1") + "[-]";
    return text;
}

}  // namespace game
