#include "tools/content/data/SourceRows.h"

#include "data/ArenaRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "engine/json/Json.h"
#include "engine/record/RecordJson.h"
#include "engine/text/Format.h"
#include "tools/content/Command.h"
#include "tools/content/data/Story.h"

namespace content {

using namespace game;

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
        const void* key = type.dict->keyAt(value, i);
        where.append(".").append(type.key->kind == Kind::String ? std::string(*static_cast<const String*>(key))
                                                                : std::to_string(*static_cast<const int32_t*>(key)));
        EachRecordIn(*type.element, type.dict->valueAt(const_cast<void*>(value), i), where, visit);
        where.resize(size);
    }
}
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

std::string LastFestival(const SourceRows& rows) {
    constexpr int64_t LongestSeason = 200 * PlanSchemaUtil::OneDay;  // what runs longer is always there
    int64_t last = 0;
    rows.EachRecord([&last](const RecordType& type, const void* record, const std::string&) {
        if (&type != &PlanSchema::Type) return;
        const auto& plan = *static_cast<const PlanSchema*>(record);
        if (plan.startDate > 0 && plan.endDate > last && plan.endDate - plan.startDate < LongestSeason) last = plan.endDate;
    });
    return "The last festival ends on " + Format("{0:yyyy-MM-dd}", DateTime::FromWallMs(last)) + ".";
}

static const Checker rows("rows", [](const std::string& source) {
    std::vector<std::string> faults;
    const SourceRows read(source, faults);
    if (!faults.empty()) return faults;
    std::vector<std::string> ignored;  // the story has a checker of its own
    const Ptr<AdventureCoreData> story = ReadStory(source, ignored);
    for (const auto& found : {CheckReferences(read, story.get()), CheckNeeds(read)})
        faults.insert(faults.end(), found.begin(), found.end());
    return faults;
});

}  // namespace content
