#include "screens/camp/UITaleOffer.h"

#include "account/adventure/FirstSteps.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/show/intro/IntroTutorial.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UITaleOffer, offer, waitsForFirstLamps)
METHODS(UITaleOffer, Hear)

void UITaleOffer::OnEnable() { GetWorld().Start(*this, Follow()); }

Routine UITaleOffer::Follow() {
    constexpr int64_t FirstLamps = 2;
    for (;;) {
        const TeamSaveData* seen = Session::Instance().TeamSaveData();
        Show(offer, seen && !seen->HasHeardTale() && (!waitsForFirstLamps || FirstSteps::CountLamps(Team()) >= FirstLamps));
        co_await Seconds(1);
    }
}

// It is a battle with other people: asked first, as the notebook does, of whoever only wanted to know what the book is.
void UITaleOffer::Hear() { IntroTutorial::OfferTale(); }

}  // namespace game
