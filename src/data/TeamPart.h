#pragma once

#include "data/TeamParts.h"
#include "engine/record/Type.h"

namespace game {

/// What a feature keeps with the company, in a record of its own. It needs no line elsewhere: servers store it under its name and send it
/// with the company, and it is copied and compared with it.
///
///     struct LanternLogSchema { String title = Empty; List<int32_t> lamps = Empty; static const RecordType Type; };
///     extern const TeamPart<LanternLogSchema> lanternLog;               // in the header
///
///     RECORD(LanternLogSchema, title, lamps)                            // in the .cpp
///     const TeamPart<LanternLogSchema> lanternLog("lanternLog");
///
///     Write(labelTitle, lanternLog.See(Team()).title);                  // anywhere
///
/// The name is stored and stays. Companies begin without any part: rows can't give them one.
template <class T>
class TeamPart {
public:
    explicit TeamPart(const char* name) { TeamParts::Declare({name, 0, &type, engine::Carried::JsonOnly}); }
    TeamPart(const TeamPart&) = delete;

    /// To look only: a new record while the company has none.
    const T& See(const TeamParts& team) const {
        static const T none;
        const Ptr<void>* place = team.Find(T::Type);
        return place && *place ? *static_cast<const T*>(place->get()) : none;
    }
    /// Begins with a new record.
    T& Change(TeamParts& team) const {
        Ptr<void>& place = team.Slot(T::Type);
        if (!place) place = std::make_shared<T>();
        return *static_cast<T*>(place.get());
    }

private:
    static constexpr engine::PtrOps ops = {
        [](const void* team) -> void* {
        const Ptr<void>* place = static_cast<const TeamParts*>(team)->Find(T::Type);
        return place ? place->get() : nullptr;
    },
        [](void* team) -> void* { return (static_cast<TeamParts*>(team)->Slot(T::Type) = std::make_shared<T>()).get(); },
        [](void* team) { static_cast<TeamParts*>(team)->Slot(T::Type) = nullptr; },
    };
    static constexpr engine::Type MakeType() {
        engine::Type made{engine::Kind::RecordPtr, sizeof(TeamParts)};
        made.record = &T::Type;
        made.ptr = &ops;
        return made;
    }
    static constexpr engine::Type type = MakeType();
};

}  // namespace game
