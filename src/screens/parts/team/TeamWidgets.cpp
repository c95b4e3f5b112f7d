/*
 * Fills small widgets from their sources: a medal, a country and one line of a team's record.
 * Sprites and textures are tested before use, so a layout can do without them. A medal has two
 * looks, an icon or a coin with a portrait, and FaceOf decides between them.
 */
#include "screens/parts/team/TeamWidgets.h"

#include <algorithm>

#include "account/modes/ArenaDescTool.h"
#include "account/progress/MedalDescTool.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/tables/IconTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAsyncTexture.h"

namespace game {

MEMBERS(UIMedalInfo, sprIcon, sprCoin, texPortrait, labelName)
MAY_LACK(UIMedalInfo, labelName)
MEMBERS(UIMedalListElem)
MEMBERS(UIMedalList)
MEMBERS(UICountryInfo, texFlag, labelName)
MAY_LACK(UICountryInfo, labelName)
MEMBERS(UICountryListElem)
MEMBERS(UICountryList)
MEMBERS(UITeamRecordListElem, labelName, labelValue, sprSign)
MEMBERS(UITeamRecordList)

static void Say(const Ref<UILabel>& label, const String& text) { Write(label, text); }

/// Who is on it: the hero who has won it, or the great boss of that season. 0: nobody.
static int32_t FaceOf(int32_t medal) {
    // What the subtype means depends on the category: a hero's race for a hero ranking, the number
    // of a season for a world boss.
    const int32_t about = MedalUtil::GetSubType(medal);
    if (MedalUtil::GetCategory(medal) == int32_t(MedalCategoryType::ActorRank)) return about;
    if (MedalUtil::GetCategory(medal) != int32_t(MedalCategoryType::WorldBoss)) return 0;
    const WorldBossData* season = ArenaRows().FindWorldBossData(about);
    // The first difficulty stands for the season's boss; an unknown season has no face.
    return season && !season->difficulties.empty() ? ArenaDescTool::GetBossRaceType(*season->difficulties[0]) : 0;
}

void UIMedalInfo::OnRefresh() {
    constexpr uint32_t Metals[] = {0xFFC24D, 0xC3CBE0, 0xD08A50, 0x8B93B8};  // gold, silver, bronze, tin
    const int32_t type = Source();
    if (sprIcon) sprIcon->SetSprite(MedalIconTable::Instance().GetSpriteName(type));
    // Grades count from 1, the table from 0. The clamp keeps the index inside it: grade 1 takes
    // gold, grade 7 is treated as 4 and takes tin.
    if (sprCoin) sprCoin->SetColor(Color::Rgb(Metals[std::clamp(MedalUtil::GetGrade(type), 1, 4) - 1]));
    Say(labelName, MedalDescTool::GetMedalName(type));
    const int32_t race = FaceOf(type);
    const bool isSomebodys = race != 0;
    // Icon and coin exclude each other. Without a portrait in the layout the icon stays, even for
    // a medal that has a face.
    if (sprIcon) sprIcon->Object().SetActive(!isSomebodys || !texPortrait);
    if (sprCoin) sprCoin->Object().SetActive(isSomebodys && texPortrait);
    if (!texPortrait) return;
    texPortrait->Object().SetActive(isSomebodys);
    if (isSomebodys) texPortrait->SetPicture(PortraitTable::Instance().GetTexture(race, 0));
}

String UICountryInfo::NameOf(const CountryData& country) {
    // For the code FR the key is CountryName_FR; without such a text the record's own name is
    // used.
    const String own = "CountryName_" + country.code;
    return Localizer::Contains(own) ? Localizer::LT(own) : country.name;
}
void UICountryInfo::OnRefresh() {
    if (!Source()) return;
    Say(labelName, NameOf(*Source()));
    if (!texFlag) return;
    const bool hasFlag = !CountryFlagTable::Instance().GetTexturePath(Source()->code).empty();
    texFlag->Object().SetActive(hasFlag);
    if (hasFlag) Object().GetOrAdd<UIAsyncTexture>().LoadCountryFlag(refreshOrder, {texFlag}, Source()->code);
}

void UITeamRecordListElem::OnRefresh() {
    if (!Source()) return;
    Say(labelName, Source()->name);
    Say(labelValue, Source()->value);
    if (sprSign) sprSign->SetSprite(Source()->sign);
}

}  // namespace game
