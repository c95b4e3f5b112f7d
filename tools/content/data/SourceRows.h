#pragma once

#include <string>
#include <vector>

#include "data/BalanceManager.h"
#include "engine/base/Func.h"
#include "engine/record/Type.h"

namespace game {
struct AdventureCoreData;
struct ArenaBalanceData;
}  // namespace game

namespace content {

/// Visits a record and all that lie in it, with the way there.
using RecordVisitor = engine::Func<void(const engine::RecordType& type, const void* record, const std::string& where)>;
void EachRecord(const engine::RecordType& type, const void* record, std::string& where, const RecordVisitor& visit);

/// The game's containers as their authors write them: data/NAME.json.
class SourceRows {
public:
    /// Reads all. What can't be read or understood is named in `faults`; a container that can't be read is empty.
    SourceRows(const std::string& source, std::vector<std::string>& faults);

    const engine::Dict<engine::String, engine::Ptr<void>>& Containers() const { return containers; }
    void EachRecord(const RecordVisitor& visit) const;
    const std::string& Source() const { return source; }
    template <class T>
    const T& Get() const {
        return *static_cast<const T*>(containers.Find(T::Type.name)->get());
    }

private:
    std::string source;
    engine::Dict<engine::String, engine::Ptr<void>> containers;
};

/// Where things lie in games that several play is said once, in the table of places: the rows get it by scene, way to play and name.
void PutPlaces(const std::string& source, game::ArenaBalanceData& rows, std::vector<std::string>& faults);

/// The rows of a list without its empty places, which stand for what nobody needs.
template <class Row>
std::vector<const Row*> Present(const engine::List<engine::Ptr<Row>>& list) {
    std::vector<const Row*> rows;
    for (const engine::Ptr<Row>& row : list)
        if (row) rows.push_back(row.get());
    return rows;
}

/// Everything in rows that points at something which isn't there: "ItemBalanceData.itemDataMap.101.setBonusTypes: there is no set bonus 7".
/// The story is searched too, and its quests are what names of quests mean; it may be null.
std::vector<std::string> CheckReferences(const SourceRows& rows, const game::AdventureCoreData* story);

/// Nearly all comes back each year, or stays. The last day of each kind of thing that doesn't:
/// "PromoBalanceData.promoDatas.plan: the last day is 19 November 2027".
std::vector<std::string> LastDays(const SourceRows& rows);
/// Days that come each year stand two by two, and a year's seasons make a whole one.
std::vector<std::string> CheckDays(const SourceRows& rows);

/// What the game's rules take for granted about whole tables, and doesn't hold.
std::vector<std::string> CheckNeeds(const SourceRows& rows);

}  // namespace content
