#pragma once

#include "data/GuildWarRecords.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

/// One attack on a fort: by whom, how long ago, and what it was worth.
struct UIGuildWarOffenseRecordListElemSource {
    Ptr<TeamSchema> _team;  // null: nobody knows any more
    Ptr<GuildWarOffenseRecordSchema> _record;

    String TeamName() const;
    int64_t ElapsedTime() const;

    /// The newest first.
    static List<Ptr<UIGuildWarOffenseRecordListElemSource>> Create(const List<Ptr<GuildWarOffenseRecordSchema>>& records,
                                                                   const List<Ptr<TeamSchema>>& teams);
};
class UIGuildWarOffenseRecordListElem : public UIInfo<UIGuildWarOffenseRecordListElemSource> {
    COMPONENT(UIGuildWarOffenseRecordListElem, UIInfo<UIGuildWarOffenseRecordListElemSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelHp, labelElapsedTime;
};
class UIGuildWarOffenseRecordList : public UIList<UIGuildWarOffenseRecordListElem, UIGuildWarOffenseRecordListElemSource> {
    COMPONENT(UIGuildWarOffenseRecordList, UIList<UIGuildWarOffenseRecordListElem, UIGuildWarOffenseRecordListElemSource>)
};

/// What a fort can take before it falls. One that nobody guards takes little.
int32_t GuildWarFortressMaxHp(int32_t season, int32_t type, const String& teamId);

}  // namespace game
