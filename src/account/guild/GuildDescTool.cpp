/*
 * Turns numbers and records of guilds and guild wars into words and sprite names. The guild half
 * builds a text key from a type or rank number; the two methods for ranks check the range first
 * and answer an untranslated marker when it fails. The war half chooses by overload: an offence
 * fortress can be hidden and then shows question marks, a defence fortress shows its data
 * directly. Nothing is kept between calls.
 */
#include "account/guild/GuildDescTool.h"

#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/GuildWarRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/TextLayout.h"
#include "text/Words.h"

namespace game {
namespace {

// A null team is allowed and gets a fixed text. EscapeMarkup keeps characters of the name from
// acting as markup.
String TeamName(const TeamSchema* team) {
    return team ? Format("{0} #{1}", EscapeMarkup(team->name.View()), team->nameNo) : Localizer::LT("code.guildwardesctool.1");
}

}  // namespace

String GuildDescTool::BuildGuildMemberPrivilegeClassName(int32_t privilegeClass) {
    if (privilegeClass < 0 || privilegeClass > 3) return "INVALID_GUILD_MEMBER_PRIVILEGE_CLASS";
    // Class 0 takes text 5 and class 3 text 8, so these four must stay consecutive and in this
    // order.
    return LTOf("code.guilddesctool.{0}", 5 + privilegeClass);
}
String GuildDescTool::BuildGuildMemberPositionName(int32_t position) {
    if (position < 0 || position > int32_t(GuildMemberPosition::Commander1)) return "INVALID_GUILD_MEMBER_POSITION";
    // Position 0 takes text 18, position 1 text 17: a higher position has a lower key.
    return LTOf("code.guilddesctool.{0}", 18 - position);  // the texts begin with the highest
}
String GuildDescTool::BuildGuildSquareName(int32_t type) { return LTOf("GuildSquareName_{0}", type); }
String GuildDescTool::BuildGuildSquareDesc(int32_t type) { return LTOf("GuildSquareDesc_{0}", type); }
String GuildDescTool::BuildGuildSquarePlaceDesc(int32_t type) { return LTOf("GuildSquarePlaceDesc_{0}", type); }
String GuildDescTool::BuildGuidMarkName(int32_t type) { return LTOf("GuildMarkName_{0}", type); }
String GuildDescTool::BuildGuidMarkDesc(int32_t type) { return LTOf("GuildMarkDesc_{0}", type); }
String GuildDescTool::BuildGuidOrnamentName(int32_t type) { return LTOf("GuildOrnamentName_{0}", type); }
String GuildDescTool::BuildGuidOrnamentDesc(int32_t type) { return LTOf("GuildOrnamentDesc_{0}", type); }

String GuildWarDescTool::BuildTypeName(const GuildWarOffenseFortressSchema& fortress) {
    return fortress.IsHidden() ? String("?") : String(std::to_string(fortress.type));
}
String GuildWarDescTool::BuildTypeName(const GuildWarDefenseFortressSchema& fortress) { return std::to_string(fortress.type); }
String GuildWarDescTool::BuildFortressName(const GuildWarOffenseFortressSchema& fortress, const TeamSchema* team) {
    // Hidden is asked first, so a team passed along doesn't give the name away.
    return fortress.IsHidden() ? String("???") : TeamName(team);
}
String GuildWarDescTool::BuildFortressName(const GuildWarDefenseFortressSchema&, const TeamSchema* team) { return TeamName(team); }

String GuildWarDescTool::BuildIconName(int32_t season, int32_t type) {
    const GuildWarBalanceData* data = BalanceManager::GetGuildWarBalanceData();
    const GuildWarSeasonData* war = data ? data->FindSeason(season) : nullptr;
    const GuildFortressData* fortress = war ? war->FindFortress(type) : nullptr;
    // A missing step on the way gives an empty name. sprType is padded to three digits: 7 becomes
    // Defense_GuildFortress_007.
    return fortress ? Format("Defense_GuildFortress_{0:000}", fortress->sprType) : String(Empty);
}
String GuildWarDescTool::BuildIconName(int32_t season, const GuildWarOffenseFortressSchema& fortress) {
    // Without a team the sprite is fixed and the season isn't looked up, so the icon doesn't tell
    // the type.
    return fortress.teamId.empty() ? String("Defense_GuildFortress_001") : BuildIconName(season, fortress.type);
}

}  // namespace game
