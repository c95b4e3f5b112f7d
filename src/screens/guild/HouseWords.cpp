/*
 * Cleans and judges the texts a house shows, by limits that depend on the kind of text. Callers
 * pass the result of Cleaned to Judge, which doesn't trim again, and report a server refusal
 * through Refused so that Judge recognises the same text next time.
 */
#include "screens/guild/HouseWords.h"

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "arena/chat/Chat.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/team/TeamSequences.h"
#include "text/TextValidator.h"

namespace game {

static Tuple2 RangeOf(HouseWords::Kind kind) {
    switch (kind) {
        case HouseWords::Name:
            return ChangeTeamNameSequence::LengthRange();  // houses are named like companies
        case HouseWords::WantedName: {
            const TeamBalanceData& rules = TeamRows();
            return {rules.minTeamNameLengthWide, rules.maxTeamNameLengthNarrow};
        }
        case HouseWords::Description:
            // At least 1, so an empty description fails even if the configured minimum is 0.
            return {std::max(1, GuildApi::GetMinDescLength()), GuildApi::GetMaxDescLength()};
        case HouseWords::Notice:
            break;
    }
    return {GuildApi::GetMinNoticeLength(), GuildApi::GetMaxNoticeLength()};
}

int32_t HouseWords::MaxLength() const { return RangeOf(kind).y; }
// Only a notice may keep line breaks; Cleaned and Judge both ask here, so they agree.
std::string_view HouseWords::Breaks() const { return kind == Notice ? GuildViewUtil::LineBreaks : std::string_view(); }
String HouseWords::Cleaned(const String& text) const { return GuildViewUtil::TrimAndRemoveControlChars(text, Breaks()); }

HouseWords::Verdict HouseWords::Judge(const String& cleaned) const {
    const Tuple2 range = RangeOf(kind);
    // Counts UTF-16 units: a character outside the basic plane takes 2 of the allowed length.
    const auto length = int32_t(cleaned.Length16());
    if (length < range.x || length > range.y || SDK::Chat::IsBannedWord(cleaned)) return Invalid;
    const TextValidator::Characters breaks(Breaks().begin(), Breaks().end());
    if (!TextValidator::Instance().IsValidString(cleaned, breaks)) return Undrawable;
    return refused.Contains(cleaned) ? RefusedBefore : Fine;
}

}  // namespace game
