/*
 * Finds texts that are missing, doubled or untrue, by building words from the rows with the game's
 * own description tools. Words loads all texts and rows into Localizer and BalanceManager, which
 * are global, and the checks read them from there, so they work only while a Words object lives.
 * CheckProgram looks for keys in the source code, and CheckRows goes through the rows and calls
 * the checks of packages, draws and skills. They gather faults in one set, so that what many
 * places lack is told once, and the checker at the end joins it to the faults found while loading.
 */
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <set>

#include "account/economy/CashShopProductSchemaUtil.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/item/ItemDescTool.h"
#include "account/progress/AchievementDescTool.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"
#include "tools/content/Command.h"
#include "tools/content/text/NamesOfRows.h"

using namespace engine;

namespace content {
namespace {

namespace fs = std::filesystem;
using game::Localizer;

/// Texts and rows as the game sees them, for as long as they are checked.
class Words {
public:
    Words(const std::string& source, std::vector<std::string>& faults) {
        Localizer::Clear();
        JsonWriter table;
        table.BeginList();
        for (const auto& file : fs::directory_iterator(source + "/text")) {
            const Ptr<const Json> texts = Json::Load(file.path().string());
            if (!texts) continue;  // `make` names what is wrong with it
            for (const Json& text : (*texts)["texts"]) {
                // A fault only if exactly one side is empty; a key with no words in either
                // language passes here.
                if (text["en"].Text().empty() != text["ko"].Text().empty())
                    faults.push_back(file.path().string() + ": " + std::string(text["key"].Text()) + " has only one language");
                if (!keys.emplace(text["key"].Text()).second)
                    faults.push_back(file.path().string() + ": " + std::string(text["key"].Text()) +
                                     " stands in two places, and the last one is read");
                // Only the English words go into the table, so the checks below read English.
                table.BeginObject().Name("key").Text(text["key"].Text()).Name("value").Text(text["en"].Text()).EndObject();
            }
        }
        Localizer::AddTable(table.EndList().Result());

        Dict<String, Ptr<void>> rows;
        // Each file's name is also the name of its record type. A file that can't be loaded still
        // adds a newly created record, so the rows hold one for every name.
        for (const String& name : game::BalanceManager::GetFileNames()) {
            const Ptr<const Json> json = Json::Load(source + "/data/" + name + ".json");
            const Ptr<void> record = RecordType::Find(name)->create();
            if (json) ReadJson(*json, *RecordType::Find(name), record.get());
            rows.Add(name, record);
        }
        String wrong;
        if (!game::BalanceManager::RegisterBalanceDatas(rows, wrong)) faults.push_back(source + "/data: " + wrong + " can't be used");
    }
    // Both stores are global, so they are cleared for whatever runs next.
    ~Words() {
        game::BalanceManager::Reset();
        Localizer::Clear();
    }
    std::set<std::string> keys;
};

/// What classes say of their made screens: the words are their own keys.
void CheckMadeScreens(const std::string& code, const std::string& file, std::set<std::string>& faults) {
    const auto check = [&](const Json& words) {
        const std::string text(words.Text());
        if (!text.empty() && !Localizer::Contains(text)) faults.insert(file + ": there is no text \"" + text + "\" for a made screen");
    };
    constexpr std::string_view Begin = "R\"(", End = ")\"";
    // The newline in front finds MADE only where it begins a line, not in a #define or in the
    // middle of a line.
    for (size_t at = code.find("\nMADE("); at != code.npos; at = code.find("\nMADE(", at + 1)) {
        // Without an opening R"( begin is npos, and a search from there finds no end either, so
        // the test of end covers both.
        const size_t begin = code.find(Begin, at), end = code.find(End, begin);
        const Ptr<const Json> made =
            end == code.npos ? nullptr : Json::Parse(code.substr(begin + Begin.size(), end - begin - Begin.size()));
        if (!made) continue;
        check((*made)["title"]);
        check((*made)["says"]);
        for (const Json& member : *made) check(member["text"]);
    }
}

/// Keys that stand in the program, and the moneys that it knows, where its sources lie beside the content.
void CheckProgram(const std::string& source, std::set<std::string>& faults) {
    // For the source "game/content" this is "game/src". A slash at the end of the source would
    // make it "game/content/src", and where there is no such folder the whole check is skipped.
    const fs::path program = fs::path(source).parent_path() / "src";
    if (!fs::exists(program)) return;
    for (const auto& [name, type] : EnumTypeOf<game::GameResourceType>()->names)
        if (game::GameResourceDataUtil::IsPointType(type) && game::GameResourceDescTool::BuildDesc(game::GameResourceType(type)).empty())
            faults.insert("there is no text GameResourceDesc_" + std::to_string(type) + ": nobody learns what it is for");
    constexpr std::string_view calls[] = {"Localizer::LT(\"", "Localizer::Localize(\"", "Localizer::LTFormat(\""};
    for (const auto& file : fs::recursive_directory_iterator(program)) {
        if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
        std::ifstream in(file.path());
        const std::string code{std::istreambuf_iterator<char>(in), {}};
        const auto check = [&](size_t begin) {
            const size_t end = code.find('"', begin);
            const std::string key = code.substr(begin, end - begin);
            // What ends like this is only the beginning of a key.
            if (key.empty() || key.find('{') != key.npos || key.back() == '_' || key.back() == '.') return;
            if (!Localizer::Contains(key)) faults.insert(file.path().string() + ": there is no text " + key);
        };
        // Each call ends with the opening quote, so adding its size lands on the key's first
        // letter.
        for (const std::string_view call : calls)
            for (size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1)) check(at + call.size());
        // However a key gets there: titles of screens, and words of which one is chosen.
        for (const std::string_view start : {"\"code.", "\"ui."})
            for (size_t at = code.find(start); at != code.npos; at = code.find(start, at + 1)) {
                // On the first line of a file rfind gives npos, and adding 1 turns that into 0,
                // the start of the text.
                const size_t line = code.rfind('\n', at) + 1;
                if (std::string_view(code).substr(line, at - line).find("//") == code.npos) check(at + 1);  // comments give examples
            }
        CheckMadeScreens(code, file.path().string(), faults);
    }
}

/// A buyer looks for what he has paid where its words say.
void CheckArrivals(std::set<std::string>& faults) {
    using Util = game::CashShopProductSchemaUtil;
    for (const auto& product : game::ItemRows().cashShopProductDatas) {
        const bool isForPurse = Util::GoesIntoPurse(product->productId.View());
        if (product->dispDesc2 == (isForPurse ? "Package_ByLetter" : "Package_IntoPurse"))
            faults.insert("the package " + std::string(product->productId) + " says that it comes " +
                          (isForPurse ? "by letter, and goes into the purse" : "into the purse, and is a letter"));
    }
}

/// What a draw can give, as its words name it ("30 Amber", "Flask of polish ×3", "Carved"), and how often, in percent.
std::map<std::string, double> ChancesOf(const game::GotchaData& draw) {
    std::map<std::string, double> chances;
    double all = 0;
    const auto eachGroup = [&draw](const auto& take) {
        for (const auto& pack : draw.table->groupPacks)
            for (const auto& group : pack->groups) take(*group);
    };
    // The sum of all groups must be known before any single chance, hence two passes over the same
    // groups.
    eachGroup([&all](const auto& group) { all += group.chance; });
    eachGroup([&](const auto& group) {
        double units = 0;
        for (const auto& unit : group.units) units += unit->chance;
        for (const auto& unit : group.units) {
            // Weights become percent in two steps, a group among all groups and a unit within its
            // group: a group of 30 beside one of 70, with units of 1 and 3, gives its second unit
            // 100 * 30 / 100 * 3 / 4 = 22.5. Both sums are doubles, so the divisions keep their
            // fractions. Chances of the same name add up, as several units can give it.
            const double chance = 100 * group.chance / all * unit->chance / units;
            if (unit->point) {
                const String name = game::GameResourceDescTool::BuildName(game::GameResourceType(unit->type));
                chances[std::string(engine::Format("{0:N0} {1}", unit->point->min, name))] += chance;
            } else if (unit->item && unit->item->itemRarityChances.size() == 1) {
                chances[std::string(game::ItemDescTool::BuildItemRarityName(unit->item->itemRarityChances[0]->x))] += chance;
            } else if (unit->item) {
                const String name = game::ItemDescTool::BuildItemName(unit->item->itemType);
                chances[std::string(unit->item->numMin > 1 ? engine::Format("{0} ×{1}", name, unit->item->numMin) : name)] += chance;
            }
        }
    });
    return chances;
}

/// Whoever reads "Flask of polish (25%)" before he pays has to get it as often. "2 of one pigment" names no single thing.
void CheckChances(std::set<std::string>& faults) {
    for (const auto& draw : game::GotchaRows().gotchas) {
        const std::string key = "GotchaDesc_" + std::to_string(draw->gotchaId);
        if (!Localizer::Contains(key) || !draw->table) continue;
        const std::map<std::string, double> chances = ChancesOf(*draw);
        std::string words(Localizer::LT(key));
        words = words.substr(0, words.find("The tenth"));  // it comes out of a better deck
        // A name runs from the start, from a mark and a space or from an "or", up to its percent
        // in brackets. Marks end a name, except a comma before digits: "Carved (25%), 1,000 Amber
        // (5.5%)" gives "Carved" with 25 and "1,000 Amber" with 5.5.
        const std::regex told(R"((?:^|[:,.] |or |Or )([^:,.()]*(?:,\d+[^:,.()]*)?) \(([\d.]+)%\))");
        for (std::sregex_iterator one(words.begin(), words.end(), told), end; one != end; ++one) {
            std::string name = (*one)[1];
            // In ", or Carved" the comma already starts the name, so the "or " is still in it and
            // is cut off.
            if (name.starts_with("Or ") || name.starts_with("or ")) name = name.substr(3);
            const auto known = chances.find(name);
            // A name that the draw can't give counts as 0 percent, so promising it is a fault,
            // too. The margin of 0.01 below allows for words rounded to two places, such as 33.33
            // for a third.
            const double really = known != chances.end() ? known->second : 0;
            if (name.find(" of one ") == name.npos && std::abs(really - std::stod((*one)[2])) > 0.01)
                faults.insert(key + " says " + name + " (" + std::string((*one)[2]) + "%), and the rows " +
                              std::string(engine::Format("{0:0.##}%", really)));
        }
    }
}

/// A hero's page says by itself when a skill comes. A thing's only shows what the skill does, so those words must tell it, too.
void CheckMoments(std::set<std::string>& faults) {
    using enum game::SkillConstraint_ConditionType;
    // Compares the words of one skill with those of its condition; without the skill or either
    // text there is nothing to compare.
    const auto check = [&faults](int32_t type) {
        const std::string key = "SkillAbil_" + std::to_string(type), when = "SkillAutoUseCond_" + std::to_string(type);
        const game::SkillData* skill = game::RowOf::Skill(type);
        if (!skill || !Localizer::Contains(key) || !Localizer::Contains(when)) return;
        const auto& moments = skill->autoUseConstraints;
        // all_of is true for an empty list, so a skill without conditions passes here as well.
        if (std::ranges::all_of(moments, [](const auto& moment) { return moment->cond == Started; })) return;  // it always works
        const auto small = [](std::string text) {
            std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
            return text;
        };
        const std::string words = small(std::string(Localizer::LT(key)));
        const std::string moment = small(std::string(Localizer::LT(when)));
        // Where a skill waits for another one, it is enough that the words name that other, by its
        // tag or by its plain name. The tag is spelt in small letters because the words have been
        // lowered.
        const bool namesSkill = std::ranges::any_of(moments, [&words, &small](const auto& waits) {
            if (waits->cond != SkillHit && waits->cond != SkillUsed && waits->cond != SkillDone) return false;
            // Only the low 24 bits are taken as the awaited skill's type: 0x01000005 gives 5.
            const int32_t awaited = waits->condCompareValue & 0xFFFFFF;
            return words.find("<#skillname_" + std::to_string(awaited) + ">") != words.npos ||
                   words.find(small(std::string(game::SkillDescTool::BuildSkillName(awaited, false)))) != words.npos;
        });
        // Otherwise the words must hold an autouse tag or the condition up to its first comma: of
        // "when struck, once a turn" only "when struck" is looked for. Without a comma it is the
        // whole condition.
        if (!namesSkill && words.find("<autouse[") == words.npos && words.find(moment.substr(0, moment.find(','))) == words.npos)
            faults.insert(key + " doesn't say when it comes: \"" + moment + "\"");
    };
    const auto& things = *game::BalanceManager::GetItemBalanceData();
    for (const auto& [type, item] : things.itemDataMap) {
        if (const auto* rune = things.FindRuneBonusData(item->runeBonusType); rune && rune->runeOp) check(rune->runeOp->skillType);
        if (const auto* charm = things.FindTalismanBonusData(item->talismanBonusType); charm && charm->talismanOp)
            check(charm->talismanOp->skillType);
        if (const auto* own = things.FindExclusiveBonusData(item->exclusiveBonusType); own && own->exclusiveOp)
            check(own->exclusiveOp->skillType);
    }
}

/// What the rows of the game are called: builders give the key itself where there are no words.
void CheckRows(std::set<std::string>& faults) {
    const auto check = [&faults](const String& words) {
        const size_t underline = words.rfind('_');
        // An underline and no space mark a key that came back for want of words: "ItemName_12" is
        // a fault, "Flask of polish" isn't.
        const bool isKey = underline != words.npos && words.find(' ') == words.npos;
        if (isKey || words.empty()) faults.insert("there is no text " + (words.empty() ? std::string("(empty)") : std::string(words)));
        else if (words.find("NULL") != words.npos) faults.insert("a text names what isn't there: " + words);
    };
    for (const auto& [type, race] : game::ActorRows().raceDataMap) check(game::ActorDescTool::GetActorName(type));
    for (const int32_t hero : game::ActorRows().CachedHeroRaceType()) {
        check(game::ActorDescTool::BuildActorDesc(hero));
        check(game::ActorDescTool::BuildActorNickname(hero));
    }
    for (const auto& [type, item] : game::ItemRows().itemDataMap) {
        check(game::ItemDescTool::BuildItemName(type));
        check(game::ItemDescTool::BuildItemDesc(type));
    }
    CheckArrivals(faults);
    std::map<int32_t, game::SkillOwner> owners;  // what a hero's words tell of his other skills, they tell on his own page
    // emplace keeps the first race that has the skill. A skill of no race isn't in the map, and
    // its words are built below with a null owner.
    for (const auto& [race, row] : game::ActorRows().raceDataMap)
        for (const auto& known : row->actorSkillList) owners.emplace(known->skillType, race);
    CheckChances(faults);
    CheckMoments(faults);
    for (const auto& [type, skill] : game::SkillRows().skillDataMap) {
        check(game::SkillDescTool::BuildSkillName(type, false));
        const auto owner = owners.find(type);
        // A skill without this text is no fault; only where the text exists is the description
        // built and checked.
        if (Localizer::Contains("SkillAbil_" + std::to_string(type)))
            check(game::SkillDescTool::BuildSkillAbilDesc(owner != owners.end() ? &owner->second : nullptr, type, 1));
    }
    for (const auto* achievement : game::AchievementRows().GetCachedSortedAchievementDatas()) {
        check(game::AchievementDescTool::BuildName(achievement->aid));
        check(game::AchievementDescTool::BuildDesc(achievement->aid));
    }
}

const Checker texts("texts", [](const std::string& source) {
    std::vector<std::string> faults;
    // Must stand before the checks and live until they are done: its constructor loads what they
    // read, and its destructor clears it again.
    const Words words(source, faults);
    std::set<std::string> missing;
    CheckProgram(source, missing);
    CheckRows(missing);
    CheckNamesOfRows(source, words.keys, missing);
    faults.insert(faults.end(), missing.begin(), missing.end());
    return faults;
});

}  // namespace
}  // namespace content
