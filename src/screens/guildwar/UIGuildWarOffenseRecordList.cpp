/*
 * Builds the rows that list the attacks on a fort, and works out how much a fort can take. Create
 * joins each attack record with its team by id and sorts the result; an element's OnRefresh then
 * writes name, score and age from its source. The age is measured against the clock at each
 * refresh, so it isn't stored anywhere. GuildWarFortressMaxHp stands apart from the list and reads
 * only the balance rows.
 */
#include "screens/guildwar/UIGuildWarOffenseRecordList.h"

#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIGuildWarOffenseRecordListElem, labelName, labelHp, labelElapsedTime)
MEMBERS(UIGuildWarOffenseRecordList)

String UIGuildWarOffenseRecordListElemSource::TeamName() const {
    return _team ? Format("{0}#{1}", _team->name, _team->nameNo) : String("??");
}
int64_t UIGuildWarOffenseRecordListElemSource::ElapsedTime() const { return Now() - _record->time; }

List<Ptr<UIGuildWarOffenseRecordListElemSource>> UIGuildWarOffenseRecordListElemSource::Create(
    const List<Ptr<GuildWarOffenseRecordSchema>>& records, const List<Ptr<TeamSchema>>& teams) {
    List<Ptr<UIGuildWarOffenseRecordListElemSource>> sources = Empty;
    // Null records are dropped here, so the sort below and OnRefresh may read _record without a
    // check.
    for (const auto& record : records)
        if (record)
            sources.push_back(std::make_shared<UIGuildWarOffenseRecordListElemSource>(
                UIGuildWarOffenseRecordListElemSource{FindRecord(teams, &TeamSchema::_id, record->teamId), record}));
    Sort(sources, [](const auto& a, const auto& b) { return a->_record->time > b->_record->time; });
    return sources;
}

void UIGuildWarOffenseRecordListElem::OnRefresh() {
    if (!Source()) return;
    if (labelName) labelName->SetPlainText(Source()->TeamName());
    Write(labelHp, Format("{0:N0}", Source()->_record->score));
    const auto [hours, minutes] = TimeUtil::TickToHourAndMin(Source()->ElapsedTime());
    // From one hour on the minutes are left out; below that only the minutes are told.
    Write(labelElapsedTime, hours >= 1 ? Localizer::LTFormat("code.uiguildwaroffenserecordlistelem.1", hours)
                                       : Localizer::LTFormat("code.uiguildwaroffenserecordlistelem.2", minutes));
}

int32_t GuildWarFortressMaxHp(int32_t season, int32_t type, const String& teamId) {
    const GuildWarBalanceData& rules = GuildWarRows();
    // An unguarded fort is settled first, so season and type don't matter for it; otherwise an
    // unknown season or type gives 0.
    if (teamId.empty()) return rules.emptyFortressHp;
    const GuildWarSeasonData* war = rules.FindSeason(season);
    const GuildFortressData* fortress = war ? war->FindFortress(type) : nullptr;
    return fortress ? fortress->hp : 0;
}

}  // namespace game
