#pragma once

#include "data/TeamRecords.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// One of the places for the best, with a name below it.
struct PodiumPlace {
    Ref<GameObject> root;
    Ref<UILabel> labelRank, labelName;
    static const RecordType Type;

    /// Whom the company shows to others stands there. Without a company nobody does.
    void Stand(int32_t i, int32_t rank, const String& said, const Ptr<TeamSchema>& team) const;
};

/// Beside a view: now and then one of the heroes on its stage bows, and whoever is touched.
class Podium : public Component {
    COMPONENT(Podium, Component)
public:
    void Bow(size_t place);
    /// Those behind the first stand there in their turn: which page lies `by` pages after this one. After the last comes the first.
    static int32_t TurnPage(int32_t page, int32_t by, size_t places, size_t companies);

protected:
    void OnUpdate() override;

private:
    float _autoAnimInterval = 6.5f;
    size_t _curAutoAnimActorIdx = 0;
};

}  // namespace game
