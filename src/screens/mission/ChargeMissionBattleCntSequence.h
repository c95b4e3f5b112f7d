#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

struct MissionData;
struct MissionSchema;

/// Buys tries for a mission. Whoever starts it has asked already.
class ChargeMissionBattleCntSequence : public RequestSequence {
public:
    static void Run(const Ptr<MissionSchema>& mission, ResultCallback callback);
    explicit ChargeMissionBattleCntSequence(const Ptr<MissionSchema>& mission);

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    Ptr<MissionSchema> mission;
    const MissionData* data;
};

}  // namespace game
