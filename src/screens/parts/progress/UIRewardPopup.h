#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "engine/base/Hook.h"
#include "ui/UIPopupBase.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

class UIModelViewer;
enum class UISoundType : int32_t;

/// What the player has just got: the best of it large, the rest in a row.
class UIRewardPopup : public UIPopupBase {
    COMPONENT(UIRewardPopup, UIPopupBase)
public:
    static UIRewardPopup* Show(const String& title, const GameResources& rewards, UIPopupCallback callback) {
        return Show(title, rewards, Empty, std::move(callback));
    }
    static UIRewardPopup* Show(const String& title, const GameResources& rewards, const String& message, UIPopupCallback callback);
    /// Where there is more of it.
    void ShowLocations(UIGameResourceInfo& info);
    void ShowLocationsOfBest();

private:
    void Init(const String& title, const GameResources& rewards, const String& message);

    Ref<UILabel> labelTitle, labelMessage;
    Ref<UIGameResourceInfo> infoBest;
    Ref<UIGameResourceList> gameResourceList, fewResources;  // all there is, or up to four in the middle
    Ref<UIModelViewer> bestHero;                             // stands there himself, if he is the best of it
    Ref<GameObject> bestThing;
};

/// The usual way to show what came: first the rewards, then what was drawn among them, then each new hero, then the company's new level.
/// What has opened and what was achieved follow by themselves once nothing lies over the screen.
struct UIRewardPopupUtil {
    /// `complete` hears when the last popup has closed, also when a change of the screen has closed it: then nothing more is shown.
    /// `reason` says what it is for, where nobody has just asked for it.
    static void ShowRewardPopupsInSequence(const GameResources& rewards, const List<GameResources>& gotchaRewardsList,
                                           const List<GameResources>& chessActorGotchaRewardsList, Func<void()> complete,
                                           const String& reason = Empty);
    static void ShowRewardPopupsInSequence(const GameResources& rewards, Func<void()> complete) {
        ShowRewardPopupsInSequence(rewards, {}, {}, std::move(complete));
    }
    /// "Amber +10, Yard Sword".
    static String InALine(const GameResources& rewards);
    /// For small gifts that are taken one after the other: what came is named in passing (`text`, where nothing came at once), then only
    /// who has joined and the new level. What was drawn is shown as always.
    static void ShowInPassing(const String& text, const GameResources& rewards, const List<GameResources>& gotchaRewardsList,
                              const List<GameResources>& chessActorGotchaRewardsList, Func<void()> complete);

    /// Music makes way for the sound, and comes back whatever happens to the popup.
    static void PlayRewardSound(World& world, UISoundType type);

    using Draws = List<GameResources>;  // one list for each draw
    /// Opens the boxes one by one (UIGotchaRewardPopup). Until somebody does, what they held is shown like all else.
    using ShowDraws = Hook<void(const GameResources& rewards, const Draws& draws, Func<void()> done)>;
    static inline ShowDraws showGotchas{"UIRewardPopupUtil::showGotchas", "draws"};
    static inline ShowDraws showChessActorGotchas{"UIRewardPopupUtil::showChessActorGotchas", "chess draws"};
    /// Greets the heroes of AccountEvents::HeroRewarded, and `done` hears at once when there are none (UIActorRewardPopup::ShowAll). Until
    /// somebody does, a hero is shown like all else.
    static inline Hook<void(Func<void()> done)> showHeroes{"UIRewardPopupUtil::showHeroes", "new heroes"};
    /// When another popup has closed, unless it went with its screen.
    static void ShowHeroesNext();
    /// The company's new level, and `done` hears at once when it has none (UITeamLevelUpPopup::ShowReached).
    static inline Hook<void(Func<void()> done)> showTeamLevel{"UIRewardPopupUtil::showTeamLevel", "the company's level"};
};

}  // namespace game
