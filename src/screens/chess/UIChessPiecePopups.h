#pragma once

#include "data/ChessRecords.h"
#include "screens/chess/UIChessActorInfo.h"
#include "screens/hero/HeroScenes.h"
#include "ui/UIPopupBase.h"

namespace game {

/// What a piece has gained by its new level.
class UIChessActorLevelUpResultPopup : public UIPopupBase {
    COMPONENT(UIChessActorLevelUpResultPopup, UIPopupBase)
public:
    static void Show(int32_t raceType, int32_t prevLevel, int32_t curLevel, UIPopupCallback callback);

    struct AbilLabelConfig {
        ChessAbilityType abilType{};
        Ref<UILabel> labelDesc, labelPrevVal, labelCurVal;
        static const RecordType Type;
    };

private:
    List<Ptr<AbilLabelConfig>> abilLabelConfigs;
    Ref<UILabel> labelPrevLevel, labelCurLevel;
    Ref<UIChessActorInfo> infoActor;
    Ref<GameObject> wingEffectRoot;
};

/// Which element is strong against which.
class UIChessActorStrongWeakPopup : public UIPopupBase {
    COMPONENT(UIChessActorStrongWeakPopup, UIPopupBase)
public:
    static void Show();
};

/// Lets somebody choose from all pieces that there are. The first place is for none.
class UIChessGameActorListPopup : public UIPopupBase {
    COMPONENT(UIChessGameActorListPopup, UIPopupBase)
public:
    static UIChessGameActorListPopup* Show(UIPopupCallback callback);
    void OnSelectedGameActorListElem(UIChessGameActorListElem& elem);
    /// Null when it was closed without a choice.
    const Ptr<ChessGameActor>& SelectedGameActor() const { return _selectedGameActor; }

private:
    Ref<UIChessGameActorList> listActor;
    Ptr<ChessGameActor> _selectedGameActor;
};

/// A piece joins: it comes out into the light by itself, lets itself be turned, and stays until a touch. Of several, one after the other.
class UIChessActorCardHighlightPopup : public UIHeroScenePopup {
    COMPONENT(UIChessActorCardHighlightPopup, UIHeroScenePopup)
public:
    static void Show(const GameResourceData& reward, Func<void()> callback);
    void OnDrag(Vec2 delta);
    void OnTouch() { isSeen = true; }

private:
    Routine Run() override;
    Ref<UIChessActorInfo> chessActorInfo;
    Ref<UIPanel> panelInfo;
    Ref<GameObject> rootHint;
    Ref<Character> piece;
    bool isSeen = false;

    struct Guest {
        Ptr<ActorSchema> hero;
        Func<void()> callback;
    };
    static inline PerWorld<Ref<UIChessActorCardHighlightPopup>> showing;
    std::vector<Guest> _waiting;
};

}  // namespace game
