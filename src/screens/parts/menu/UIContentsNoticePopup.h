#pragma once

#include "engine/base/Hook.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// Reminds of something to collect, on the way into the main screens: not too often, and no more today once the player has waved it away.
class UIContentsNoticePopup : public UIPopupBase {
    COMPONENT(UIContentsNoticePopup, UIPopupBase)
public:
    enum class ContentsType : int32_t { Alchemy = 1 };

    /// `callback` hears when the popup has closed, or at once when there is nothing to say.
    static void CheckAndShow(ContentsType type, Func<void()> callback);
    static bool CheckContents(ContentsType type);
    /// Leads to a content; set by its screen. Without one the player hears that there is no way.
    static inline Hook<void(ContentsType type)> openContents{"UIContentsNoticePopup::openContents", "alchemy"};

    void MoveContents();

private:
    Ref<UILabel> labelMsg;
    ContentsType _type = ContentsType::Alchemy;
};
const EnumType* EnumNames(const UIContentsNoticePopup::ContentsType*);

/// Explains repeated battles before they begin. The caller decides by the answer.
class UIContinuousBattleNoticePopup : public UIPopupBase {
    COMPONENT(UIContinuousBattleNoticePopup, UIPopupBase)
public:
    static void ShowCommonPopup(UIPopupCallback callback);
    static void ShowAdventurePopup(UIPopupCallback callback);
};

/// Asks for a few words in the store, twice at most.
class UIWriteToStoreReviewPopup : public UIPopupBase {
    COMPONENT(UIWriteToStoreReviewPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);
    void OnClickWriteReviewButton();
    void OnClickNextTimeButton();
    void OnClickNotWriteButton();

private:
    static constexpr int32_t NeverAgain = 2;
    int32_t cachedSuggestToWriteReview = 0;
};

}  // namespace game
