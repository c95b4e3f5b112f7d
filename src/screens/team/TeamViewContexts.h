#pragma once

#include "screens/hero/UIActorCostumeInfo.h"
#include "screens/hero/UIActorRoleInfo.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/team/TeamView.h"

namespace game {

/// Everybody who could travel along, by what they do, and how the company's own stand among others of their kind.
class TeamViewContextHero : public TeamViewContext {
    COMPONENT(TeamViewContextHero, TeamViewContext)
public:
    void OnSelectedActorRole(UIActorRoleListElem& element);
    void OnSelectedActor(UIActorListElem& element);
    void ShowRanking();

protected:
    void ResetPrivateVariables() override {
        _cachedActorRanks = Empty;
        isAsking = false;
    }
    void OnEnter() override;
    void OnExit() override;

private:
    void ShowRank();
    void LearnRank();

    Ref<UIActorRoleList> listActorRole;
    Ref<UIActorList> listActor;
    Ref<UIActorInfo> infoSelectedActor;
    Ref<UILabel> labelActorRank;
    Ref<UIModelViewer> modelViewer;
    Ptr<UISwitcherByBool> switcherIsRanked;
    Dict<int32_t, int32_t> _cachedActorRanks;  // by race: each is asked for once in a visit
    Ptr<ActorSchema> chosen;
    bool isAsking = false;
};

/// The companion's wardrobe and its pets: tried on at once, worn when the player says so.
class TeamViewContextRozoAndPetBase : public TeamViewContext {
    COMPONENT(TeamViewContextRozoAndPetBase, TeamViewContext)
public:
    void OnSelectedCostume(UIActorCostumeListElem& element);
    void OnChangeCostume();
    /// Where it can be got.
    void OnBuyCostume();

protected:
    void OnEnter() override;

    virtual Ptr<ActorSchema> CreateInitialActorSchema() const { return nullptr; }
    virtual List<int32_t> Races() const { return Empty; }
    virtual int32_t& StartupCostumeType() = 0;  // with its race
    virtual void TryChangeCostume(const ActorSchema& wanted, Func<void(bool)> done) = 0;

private:
    void Refresh();

    Ref<UIActorCostumeList> listActorCostume;
    Ref<UIActorCostumeInfo> actorCostumeInfo;  // what it takes to have it
    Ref<UIModelViewer> modelViewer;
    Ref<UILabel> labelName, labelDesc;
    Ptr<UISwitcherByBool> switcherIsWorn, switcherIsOwned, switcherCanBeGot;
    Ptr<ActorSchema> tried;
};

class TeamViewContextRozo : public TeamViewContextRozoAndPetBase {
    COMPONENT(TeamViewContextRozo, TeamViewContextRozoAndPetBase)
protected:
    Ptr<ActorSchema> CreateInitialActorSchema() const override;
    List<int32_t> Races() const override;
    int32_t& StartupCostumeType() override { return Param()->startupRozoCostume; }
    void TryChangeCostume(const ActorSchema& wanted, Func<void(bool)> done) override;
};
class TeamViewContextPet : public TeamViewContextRozoAndPetBase {
    COMPONENT(TeamViewContextPet, TeamViewContextRozoAndPetBase)
protected:
    Ptr<ActorSchema> CreateInitialActorSchema() const override;
    List<int32_t> Races() const override;
    int32_t& StartupCostumeType() override { return Param()->startupPet; }
    void TryChangeCostume(const ActorSchema& wanted, Func<void(bool)> done) override;
};

}  // namespace game
