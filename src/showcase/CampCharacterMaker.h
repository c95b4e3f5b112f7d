#pragma once

#include "battle/rules/actor/Character.h"

namespace game {

struct ActorSchema;

/// Where a hero is shown. Some side-kicks come along only to some places.
enum class CampActorCreateType : int32_t { Default, CostumeProductPopup };

/// How a hero is put on show.
struct CampActorCreateParam {
    Ptr<ActorSchema> schema;
    int32_t tag = 0;                       // ActorTag bits
    bool isModelViewer = false;            // its effects are drawn for a viewer inside a screen
    bool playTacticsStateOnStart = false;  // begins in its tactics pose, a moment after it is there
    TeamFlagType teamFlag = TeamFlagType::None;
    CampActorCreateType createType = CampActorCreateType::Default;
    int32_t equipPresetIdx = 0;
    bool useNullActionSystem = false;  // its animations are silent and without effects

    static CampActorCreateParam CreateCampParam(Ptr<ActorSchema> schema) { return {std::move(schema), CampActor}; }
    static CampActorCreateParam CreateModelViewerParam(int32_t raceType, int32_t costumeType);
};

/// Heroes on show: in the camp, in viewers inside screens, behind them. They breathe and answer a touch, and fight nobody.
struct CampCharacterMaker {
    /// Null when the race has no model.
    static Character* Create(const CampActorCreateParam& param);
    /// Makes an object that has a figure into such a hero.
    static Character& Attach(GameObject& object, const CampActorCreateParam& param);
};

/// The record with which a hero was put on show, and its first pose.
class CampModel : public ActorSystem {
public:
    void Init(IActor& actor) override;
    void Apply(const CampActorCreateParam& param);
    const CampActorCreateParam& CreateParam() const { return _param; }

private:
    IActor* _body = nullptr;
    CampActorCreateParam _param;
    float _hiddenFor = -1;
};

/// A small one that goes where its hero goes and does what he does.
class CampModelSideKick : public ActorSystem {
public:
    void Init(IActor& actor) override;
    void SetMaster(Character& master, CampActorCreateType createType);
    Character* Master() const { return _master.Get(); }
    /// Where heroes stand shoulder to shoulder there is no room for those of `master`.
    static void ShowOf(const Character* master, bool on);

private:
    void Follow();

    IActor* _body = nullptr;
    Ref<Character> _master;
    CampActorCreateType _createType = CampActorCreateType::Default;
};

}  // namespace game
