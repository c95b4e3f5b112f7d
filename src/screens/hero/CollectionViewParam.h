#pragma once

#include "core/ViewParam.h"

namespace game {

struct ActorFilterContext;

/// Which page of the company's book is open, and about whom.
struct CollectionViewParam : ViewParam {
    String startupMode = "HeroStory";  // a page's name
    int32_t startupActorRaceType = -1;
    int32_t startupSelectedCostumeType = -1;  // of the costumes' page
    Ptr<ActorFilterContext> startupActorFilterContext;
};

}  // namespace game
