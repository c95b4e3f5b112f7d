#pragma once

#include "engine/base/List.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"
#include "engine/object/Template.h"

namespace game {

/// Moves, fades and decorates parts of the road's screens, as its play sets say.
///
/// One play counts at a time: a newer one, or StopFx, ends what an older one still moves. That one's callback hears all the same, when its
/// time is over.
class AdventureUIAnimator : public Component {
    COMPONENT(AdventureUIAnimator, Component)
public:
    enum class FxMethod : int32_t { None, Custom, MoveX, MoveY, Alpha, PlaySequence };

    struct FxVarying {
        FxMethod method = FxMethod::None;
        List<Ref<GameObject>> targets;
        bool enabled = true;
        float value1 = 0, value2 = 0;  // units aside, or shares of what can be seen
        Ease tween = Ease::Linear;
        Ptr<Curve> curve;  // from the one value to the other; none: straight
        float startTime = 0, duration = 0;
        AssetRef<Template> fxSequence;
        List<Vec3> baseValues;  // of the targets, when the play began
        static const RecordType Type;
    };
    struct FxPlaySet {
        String name;
        List<Ptr<FxVarying>> varyings;
        static const RecordType Type;
    };
    using Varyings = List<Ptr<FxVarying>>;
    using PlaySets = List<Ptr<FxPlaySet>>;

    void PlayFx(const Varyings& varyings, Func<void()> callback = nullptr);
    void StopFx();
    const PlaySets& Sets() const { return playFxSets; }

    // Null: there is none.
    static Ptr<FxPlaySet> PlaySets_Find(const PlaySets& playSets, const String& name);
    static Ptr<FxVarying> PlaySets_FindMethod(const PlaySets& playSets, const List<FxMethod>& findingMethods);
    static Ptr<FxVarying> Varyings_FindMethod(const Varyings& varyings, const List<FxMethod>& findingMethods);

protected:
    void OnDisable() override { RemoveSequences(); }

private:
    struct Play {
        int session = 0, pending = 0;
        Func<void()> callback;
        void Complete() {
            if (--pending == 0 && callback) callback();
        }
    };
    void Prepare(FxVarying& varying);
    void Start(const Ptr<FxVarying>& varying, const std::shared_ptr<Play>& play);
    void Vary(const Ptr<FxVarying>& varying, const std::shared_ptr<Play>& play);
    void PlaySequence(const FxVarying& varying, const std::shared_ptr<Play>& play);
    void RemoveSequences();

    PlaySets playFxSets;
    std::vector<Ref<GameObject>> _playingFxSequences;
    int _session = 0;
};
const EnumType* EnumNames(const AdventureUIAnimator::FxMethod*);

}  // namespace game
