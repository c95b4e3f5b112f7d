#pragma once

#include "engine/base/Dict.h"
#include "screens/hero/UIActorRoleInfo.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "server/requests/FriendRequests.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

class UITeamInfo;

struct RequestGetFriendTeamInfoUtil {
    using Answer = Ptr<GameRequest::GetFriendTeamInfo::ResponseData>;
    static void Request(const String& friendTeamId, Func<void(bool success, const Answer& answer)> callback);
};
struct RequestGetFriendActorInfoUtil {
    using Answer = Ptr<GameRequest::GetFriendActorInfo::ResponseData>;
    /// He comes with what he wears.
    static void Request(const String& friendTeamId, int32_t raceType, Func<void(bool success, const Answer& answer)> callback);
};

/// Another company: who travels with it, and one of them on the stage. The heroes' records come one by one, as they are looked at.
class UIFriendTeamInfoPopup : public UIPopupBase {
    COMPONENT(UIFriendTeamInfoPopup, UIPopupBase)
public:
    static UIFriendTeamInfoPopup* Show(const Ptr<TeamSchema>& team, const List<String>& actorIds, const List<int32_t>& raceTypes,
                                       int32_t repActorRaceType, UIPopupCallback callback);
    void OnSelectedActorRole(UIActorRoleListElem& element);
    void OnSelectedActor(UIActorListElem& element);
    void ShowRankDetailPopup();

private:
    void Init(const Ptr<TeamSchema>& team, const List<String>& actorIds, const List<int32_t>& raceTypes, int32_t repActorRaceType);
    void GatherHeroes();
    void InitActorRoleList(int32_t selectRoleType);
    bool HasActor(int32_t raceType) const { return _cachedActorIdsByRaceType.Contains(raceType); }
    Ptr<UIActorInfoParam> Theirs() const;
    Ptr<ActorSchema> Placeholder(int32_t raceType) const;
    void Look(int32_t raceType);

    Ref<UITeamInfo> infoTeam;
    Ref<UIActorInfo> infoActor;
    Ref<UIModelViewer> modelViewer;
    Ref<UILabel> labelActorRank, labelChallengeAchievementProgress;
    Ref<UIActorRoleList> listActorRole;
    Ref<UIActorList> listActor;
    Ptr<UISwitcherByBool> switcherByActordetailPopup, switcherShowsGear;

    struct Seen {
        int32_t rank = 0, challengeProgress = 0;
    };
    Ptr<TeamSchema> _team;
    Ptr<ActorSchema> _selectedActor;
    Dict<int32_t, List<Ptr<ActorSchema>>> _cachedActorsByRoleType;  // owned, and those it lacks
    Dict<int32_t, String> _cachedActorIdsByRaceType;                // owned
    Dict<int32_t, Seen> _seen;                                      // by race: asked for once
    int32_t wanted = 0;                                             // the race that was chosen last
};

}  // namespace game
