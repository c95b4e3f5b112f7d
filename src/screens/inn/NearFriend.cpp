// The guest at the inn whose heart is nearly full, for whoever looks for something to do.

#include "account/hero/ActorDescTool.h"
#include "account/inn/InnDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "screens/inn/InnInteractionView.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

// Asks the notifier with a table of just this one race, so the count above 0 speaks for this guest
// alone.
bool HasTime(int32_t race) {
    InnFreeInteractionContext table;
    table.raceTypes = {race};
    return NotifierManager::Check({NotifierType::InnFreeInteraction}, &table) > 0;
}

NextStep ToFriend() {
    constexpr int32_t Near = 60, Full = 100;  // percent
    const InnBalanceData* rules = BalanceManager::GetInnBalanceData();
    if (!rules || !Team().inn || !UnlockDescTool::IsUnlocked(int32_t(UnlockId::Inn))) return {};
    const InnRelationData* nearest = nullptr;
    // One below Near, so that a rate of exactly 60 still gets in.
    int32_t most = Near - 1;
    for (const auto& guest : rules->relationDatas) {
        const Ptr<InnRelationSchema> known = Team().inn->FindRelation(guest->race);
        const int32_t rate = known ? InnDeals::GetClosenessRate(guest->race, known->closeness) : 0;
        // A higher rate wins, and of equals the first. Below 100 the guest must also have time; at
        // 100 that isn't asked. With 70, 85 without time and 80, the guest at 80 is chosen.
        if (rate <= most || (rate < Full && !HasTime(guest->race))) continue;
        nearest = guest.get();
        most = rate;
    }
    // From here the relation is known to exist: a guest without one has rate 0 and can't be
    // chosen. The action keeps the race by value, as it runs later.
    if (!nearest) return {};
    return {ActorDescTool::GetActorName(nearest->race),
            Localizer::LTFormat("ui.next.guest", Team().inn->FindRelation(nearest->race)->closeness, nearest->targetCloseness),
            nearest->race, [race = nearest->race] {
        const auto table = std::make_shared<InnInteractionViewParam>();
        table->race = race;
        ViewLoader::Instance().Push(ViewType::InnInteractionView, table);
    }};
}

// Registers ToFriend when the program starts, by being constructed; nothing here calls it by name.
const NextStep::Offers offers(NextStep::Kind::Friend, ToFriend);

}  // namespace
}  // namespace game
