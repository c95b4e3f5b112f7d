/*
 * Reads the game's containers from JSON into records and checks the days written in them. The
 * constructor makes a record for each container, fills it from its file and then has the places
 * put into the arena's rows. The checks here reach records by a walk through records, lists and
 * dictionaries that hands a visitor the type, the record and the path to it. That path is one
 * string shared by the whole walk: whoever appends to it cuts it back afterwards. The "rows"
 * checker reads first and runs its three checks if reading found no fault.
 */
#include "tools/content/data/SourceRows.h"

#include <map>
#include <regex>

#include "data/ArenaRecords.h"
#include "data/GuildRecords.h"
#include "data/PlanRecords.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "engine/text/WrittenDay.h"
#include "tools/content/Command.h"
#include "tools/content/data/Story.h"

namespace content {

using namespace game;

// The kind is fixed for a call, so at most one of the four branches does something, and it is
// tested before `type.list` or `type.dict` is touched. A null record pointer is passed over.
static void EachRecordIn(const Type& type, const void* value, std::string& where, const RecordVisitor& visit) {
    const size_t size = where.size();
    if (type.kind == Kind::Record) EachRecord(*type.record, value, where, visit);
    if (type.kind == Kind::RecordPtr && type.ptr->get(value)) EachRecord(*type.record, type.ptr->get(value), where, visit);
    for (size_t i = 0; type.kind == Kind::List && i < type.list->size(value); ++i) {
        where.append("[").append(std::to_string(i)).append("]");
        EachRecordIn(*type.element, type.list->at(const_cast<void*>(value), i), where, visit);
        where.resize(size);
    }
    for (size_t i = 0; type.kind == Kind::Dict && i < type.dict->size(value); ++i) {
        // Keys that aren't strings are read as int32: key 101 adds ".101" to the path.
        const void* key = type.dict->keyAt(value, i);
        where.append(".").append(type.key->kind == Kind::String ? std::string(*static_cast<const String*>(key))
                                                                : std::to_string(*static_cast<const int32_t*>(key)));
        EachRecordIn(*type.element, type.dict->valueAt(const_cast<void*>(value), i), where, visit);
        where.resize(size);
    }
}
// The record comes before what lies in it. Members of base types are walked too, but the visitor
// isn't called again for the base part.
void EachRecord(const RecordType& type, const void* record, std::string& where, const RecordVisitor& visit) {
    visit(type, record, where);
    const size_t size = where.size();
    for (const RecordType* part = &type; part; part = part->base)
        for (const Member& member : part->members) {
            where.append(".").append(member.name);
            EachRecordIn(*member.type, member.In(record), where, visit);
            where.resize(size);
        }
}
void SourceRows::EachRecord(const RecordVisitor& visit) const {
    for (const auto& [name, record] : containers) {
        std::string where = name;
        content::EachRecord(*RecordType::Find(name), record.get(), where, visit);
    }
}

SourceRows::SourceRows(const std::string& from, std::vector<std::string>& faults) : source(from) {
    for (const String& name : BalanceManager::GetFileNames()) {
        const RecordType& type = *RecordType::Find(name);
        const Ptr<void> record = type.create();
        // Added before its file is read, because Get dereferences what it finds and needs a record
        // even if loading fails.
        containers.Add(name, record);
        String error;
        const Ptr<const Json> json = Json::Load(source + "/data/" + name + ".json", &error);
        if (!json) {
            faults.push_back(error);
            continue;
        }
        std::vector<JsonProblem> problems;
        ReadJson(*json, type, record.get(), &problems);
        for (const JsonProblem& problem : problems) faults.push_back("data/" + name + ".json: " + problem.where + ": " + problem.what);
    }
    PutPlaces(source, const_cast<ArenaBalanceData&>(Get<ArenaBalanceData>()), faults);
}

std::vector<std::string> LastDays(const SourceRows& rows) {
    constexpr DateTime First(2001, 1, 1), Never(2100, 1, 1);  // smaller numbers are spans, or days of each year
    std::map<std::string, int64_t> last;
    rows.EachRecord([&](const RecordType& type, const void* record, const std::string& where) {
        for (const Member& member : type.members) {
            const std::string_view name = member.name;
            // A 64-bit member counts as an end by its name: "endDate" does, "startDate" doesn't.
            if (member.type->kind != Kind::Int64 || (!name.starts_with("end") && name.find("End") == name.npos)) continue;
            const int64_t end = *static_cast<const int64_t*>(member.In(record));
            if (end < First.WallMs() || end >= Never.WallMs()) continue;
            // Without indexes and number keys, rows of one list share an entry:
            // "promoDatas[3].plan" and "promoDatas[12].plan" both become "promoDatas.plan".
            int64_t& known = last[std::regex_replace(where, std::regex(R"(\[\d+\]|\.\d+)"), "")];
            known = std::max(known, end);
        }
    });
    std::vector<std::string> told;
    // The end is the first moment that no longer belongs: midnight at the start of 20 November,
    // less a millisecond, is told as 19 November.
    for (const auto& [kind, end] : last)
        told.push_back(kind + ": the last day is " + Format("{0:d MMMM yyyy}", DateTime::FromWallMs(end - 1)));
    return told;
}

std::vector<std::string> CheckDays(const SourceRows& rows) {
    std::vector<std::string> faults;
    rows.EachRecord([&faults](const RecordType& type, const void* record, const std::string& where) {
        const Member* start = nullptr;
        // The first yearly day sets `start`, the second clears it, a third sets it again. So it is
        // null after an even number, and after an odd one names the last.
        for (const Member& member : type.members)
            if (member.type->kind == Kind::Int64 && WrittenDay::ComesEachYear(*static_cast<const int64_t*>(member.In(record))))
                start = start ? nullptr : &member;
        if (start) faults.push_back(where + ": " + start->name + " comes each year, and nothing that goes with it does");
    });
    const auto check = [&faults](const char* name, const auto& seasons, auto openPlan) {
        const auto comesBack = [openPlan](const auto* season) {
            return season->*openPlan && WrittenDay::ComesEachYear((season->*openPlan)->startDate);
        };
        const auto all = Present(seasons);
        // The seasons form a ring in the order of the list: of three, the last goes with index (2
        // + 1) % 3 = 0, so its end must be the first one's start.
        for (size_t i = 0; i < all.size(); ++i)
            if (comesBack(all[i]) != comesBack(all[0])) faults.push_back(std::string(name) + ": some come each year, and others don't");
            else if (comesBack(all[i]) && (all[i]->*openPlan)->endDate != (all[(i + 1) % all.size()]->*openPlan)->startDate)
                faults.push_back(std::string(name) + ": season " + std::to_string(all[i]->season) +
                                 " doesn't end when the next one begins");
    };
    check("ArenaBalanceData.worldBossDatas", rows.Get<ArenaBalanceData>().worldBossDatas, &WorldBossData::openPlan);
    check("GuildWarBalanceData.seasons", rows.Get<GuildWarBalanceData>().seasons, &GuildWarSeasonData::seasonOpenPlan);
    return faults;
}

static const Checker rows("rows", [](const std::string& source) {
    std::vector<std::string> faults;
    const SourceRows read(source, faults);
    // A container that couldn't be read is empty, and whatever points into it would be reported as
    // well.
    if (!faults.empty()) return faults;
    std::vector<std::string> ignored;  // the story has a checker of its own
    const Ptr<AdventureCoreData> story = ReadStory(source, ignored);
    for (const auto& found : {CheckReferences(read, story.get()), CheckNeeds(read), CheckDays(read)})
        faults.insert(faults.end(), found.begin(), found.end());
    return faults;
});

}  // namespace content
