/*
 * Finds or invents records by walking the type descriptions of their members, so that no record
 * type needs code of its own. Search goes depth first through the team and then through the loaded
 * rows, and stops at the first Ptr that fits. Fill goes over the same descriptions to write
 * values, choosing them by a member's kind and by words in its name. A counter kept per world
 * numbers the records made up, and from that number come the differences between them.
 */
#include "screens/gallery/Samples.h"

#include <set>
#include <string>

#include "account/team/Session.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/ChessRecords.h"
#include "data/EventRecords.h"
#include "data/GotchaRecords.h"
#include "data/InnRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/LetterCase.h"
#include "text/Localizer.h"

namespace game {
namespace {

/// The place of the first Ptr to a record of that type, whatever holds it.
class Search {
public:
    explicit Search(const RecordType& wanted) : wanted(wanted) {}

    // Null gives nullptr, so callers may pass rows that aren't loaded. An address already in seen
    // isn't entered again, which ends the walk where records point back at each other.
    const void* In(const void* record, const RecordType& type) {
        if (!record || !seen.insert(record).second) return nullptr;
        // Members of the type itself come before those of its bases.
        for (const RecordType* level = &type; level; level = level->base)
            for (const Member& member : level->members)
                if (const void* found = InValue(member.In(record), *member.type)) return found;
        return nullptr;
    }

private:
    const void* InValue(const void* value, const Type& type) {
        if (type.kind == Kind::Record) return In(value, *type.record);
        if (type.kind == Kind::RecordPtr) {
            const void* record = type.ptr->get(value);
            // Returns the address of the Ptr, not of the record, because Samples::Of casts it back
            // to a Ptr and copies it. The type compared is the one the Ptr is declared with. A
            // null Ptr never counts as found.
            return record && type.record == &wanted ? value : In(record, *type.record);
        }
        if (type.kind != Kind::List || !type.element->record) return nullptr;
        for (size_t i = 0; i < type.list->size(value); ++i)
            if (const void* found = InValue(type.list->at(const_cast<void*>(value), i), *type.element)) return found;
        return nullptr;
    }

    const RecordType& wanted;
    std::set<const void*> seen;
};

/// What a member holds by a word in its name; the first that fits counts.
struct Amount {
    const char* word;
    int32_t first, step;  // of the next records made up
};
// Order matters, as the first word found in the name wins: "totalrank" has to stand before "rank",
// or a total rank would start at 3 instead of 240.
constexpr Amount amounts[] = {{"race", 1, 1},  {"level", 38, -2},       {"grade", 5, 0},   {"totalrank", 240, 0}, {"rank", 3, 1},
                              {"tier", 4, 0},  {"type", 1, 0},          {"mark", 3, 2},    {"lose", 4, 1},        {"win", 12, -1},
                              {"cnt", 7, -1},  {"num", 5, 0},           {"state", 1, 0},   {"season", 2, 0},      {"day", 3, 0},
                              {"round", 2, 0}, {"score", 48210, -1730}, {"lp", 1840, -35}, {"bp", 1680, -45}};
constexpr const char* names[][2] = {{"Tin Umbrellas", "양철 우산"},
                                    {"Borrowed Fiddles", "빌려 온 깽깽이"},
                                    {"Seven Spoons", "일곱 숟가락"},
                                    {"Late Lanterns", "늦은 등불"},
                                    {"The Dry Socks", "마른 양말"}};
constexpr const char* titles[] = {"ui.gallery.notice", "wardrobe-1_ImageBanner_Title2", "AchievementSetName_DailyAchieve_2"};

// Counts nested records too: if record 4 has one list of plain entries, these become 5, 6 and 7.
PerWorld<int> madeUp;

}  // namespace

const void* Samples::Find(const RecordType& wanted) {
    Search search(wanted);
    const void* found = search.In(&Team(), TeamSchema::Type);
    // Looks through the rows in the order given; once something is found, the remaining ones are
    // skipped.
    const auto look = [&]<class... Rows>(const Rows*... rows) { ((found = found ? found : search.In(rows, Rows::Type)), ...); };
    look(BalanceManager::GetItemBalanceData(), BalanceManager::GetInnBalanceData(), BalanceManager::GetRozoSupportBalanceData(),
         BalanceManager::GetChessBalanceData(), BalanceManager::GetGotchaBalanceData(), BalanceManager::GetJumpingEventBalanceData(),
         BalanceManager::GetPromoBalanceData());
    return found;
}

// The remainder lets any number pick a name, and the comparison serves as the column: 0 for
// English, 1 for Korean.
String Samples::CompanyName(size_t which) { return names[which % std::size(names)][Localizer::CurLanguage() == SystemLanguageId::Korean]; }

// The record has to be of exactly this type, since members are located through it. Members that no
// case below handles keep the value they were constructed with.
void Samples::Fill(void* record, const RecordType& type, int depth) {
    const int which = (*madeUp)++;
    for (const RecordType* level = &type; level; level = level->base)
        for (const Member& member : level->members) {
            // Lowered, because the words it is compared with are all in small letters.
            const std::string name = Lower(member.name);
            const auto has = [&](const char* word) { return name.find(word) != name.npos; };
            void* value = member.In(record);
            switch (member.type->kind) {
                case Kind::Int32:
                    *static_cast<int32_t*>(value) = 1;
                    // Without a fitting word the 1 set above stays. Record 3 gets level 38 - 3 * 2
                    // = 32; a "cnt" of record 9 would be 7 - 9 = -2 and is raised to 1. The row
                    // repeats after ten records.
                    for (const Amount& amount : amounts)
                        if (has(amount.word)) {
                            *static_cast<int32_t*>(value) = std::max(1, amount.first + which % 10 * amount.step);
                            break;
                        }
                    break;
                // Every Int64 is taken for a time: ahead of now if the name speaks of an end or
                // expiry, else in the past. Record 4 lies 5 * 3'600'000 away.
                case Kind::Int64:
                    *static_cast<int64_t*>(value) = Now() + (has("end") || has("expire") ? 1 : -1) * (which % 10 + 1) * 3'600'000LL;
                    break;
                case Kind::Float:
                    *static_cast<float*>(value) = 0.6f;
                    break;
                case Kind::String:
                    // The team's own id goes first, so that such a record counts as the player's.
                    if (has("teamid") || name == "m") *static_cast<String*>(value) = Team()._id;
                    else if (name.ends_with("name") && !has("server")) *static_cast<String*>(value) = CompanyName(size_t(which));
                    else if (has("title")) *static_cast<String*>(value) = Localizer::LT(titles[size_t(which) % std::size(titles)]);
                    else if (has("msg") || has("desc")) *static_cast<String*>(value) = Localizer::LT("Error_Network");
                    break;
                case Kind::List:
                    // Lists of plain values stay as they are. The depth limit ends types that list
                    // themselves: one such list gives 1 + 3 + 9 + 27 records, and the last 27 keep
                    // theirs unfilled.
                    if (!member.type->element->record || depth > 2) break;
                    member.type->list->resize(value, 3);
                    for (size_t i = 0; i < 3; ++i) {
                        void* entry = member.type->list->at(value, i);
                        // An entry that is a Ptr first needs a record to point to, and that record
                        // is filled; other entries are filled in place.
                        if (member.type->element->kind == Kind::RecordPtr) entry = member.type->element->ptr->make(entry);
                        Fill(entry, *member.type->element->record, depth + 1);
                    }
                    break;
                default:
                    break;
            }
        }
}

}  // namespace game
