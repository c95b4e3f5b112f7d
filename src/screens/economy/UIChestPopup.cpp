/*
 * Plays the opening of a chest model, then lays out what was in it, and shows one such popup after
 * another when several boxes came among the rewards. OpenChest blocks input and starts two timers;
 * the second calls ShowRewards, which lifts the block and fills the list. The list form of Show
 * pairs boxes with lists in order and goes on from each popup's closing callback until a box or a
 * list is lacking, and then calls the caller's callback.
 */
#include "screens/economy/UIChestPopup.h"

#include "account/economy/GotchaDescTool.h"
#include "data/RewardRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/progress/UIRewardPopup.h"
#include "showcase/UIModelViewer.h"
#include "ui/UIBlockerManager.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIChestPopup, modelViewer, gameResourceList, rootGlow, switcherIsChestOpening, openAniDelay, rewardApperanceDelay)
MEMBERS(UIGotchaRewardPopup, labelTitle)

namespace {

constexpr int32_t GildedTrunk = 20002;
constexpr float ChestSide = -24;  // degrees

const Fills opens([] {
    UIRewardPopupUtil::showGotchas = [](const GameResources& rewards, const List<GameResources>& draws, Func<void()> done) {
        UIGotchaRewardPopup::Show(rewards, draws, done);
    };
});

}  // namespace

void UIChestPopup::OpenChest(const GameResources& rewards) {
    // While this is set, CheckWhenClose gives no answer, so the popup stays open until ShowRewards
    // clears it.
    isChestOpening = true;
    UIBlockerManager::HoldFor(*this);  // a quick finger would use the next ticket unseen
    if (switcherIsChestOpening) switcherIsChestOpening->Switch(true);
    if (gameResourceList) gameResourceList->Clear();
    if (rootGlow) rootGlow->SetActive(false);
    if (modelViewer) {
        modelViewer->SetActorRaceType(GildedTrunk, 0).RefreshInternal();
        modelViewer->RotateModel(ChestSide, true);
        modelViewer->ChangeCharacterState("Action2");
    }
    Tweens& tweens = GetWorld().GetTweens();
    tweens.After(this, openAniDelay, [this] {
        if (rootGlow) rootGlow->SetActive(true);
        if (modelViewer) modelViewer->ChangeCharacterState("Action4");
        UISoundTable::PlaySound(UISoundType::GotchaReward);
    });
    // Both timers count from the same moment. With the default delays the glow comes after 0.8
    // seconds and the rewards after 0.8 + 0.35 = 1.15. The rewards are copied into the timer,
    // since the caller's list may be gone by then.
    tweens.After(this, openAniDelay + rewardApperanceDelay, [this, rewards] { ShowRewards(rewards); });
}

void UIChestPopup::ShowRewards(const GameResources& rewards) {
    // The flag and the block go first, so the popup can be closed even when there is no list to
    // fill.
    isChestOpening = false;
    UIBlockerManager::ReleaseFor(*this);
    if (switcherIsChestOpening) switcherIsChestOpening->Switch(false);
    if (!gameResourceList) return;
    gameResourceList->SetSourceList(rewards).Renew();
    for (UIGameResourceListElem* elem : gameResourceList->ContElems()) {
        if (!elem) continue;
        elem->Object().SetLocalScale(0.4f);
        GetWorld().GetTweens().Scale(elem->Object(), {1, 1, 1}, {.seconds = 0.3f, .ease = Ease::OutBack});
    }
}

void UIGotchaRewardPopup::Show(const GameResources& rewards, const List<GameResources>& gotchaRewardsList, Func<void()> callback) {
    for (size_t i = 0; i < rewards.size() && !gotchaRewardsList.empty(); ++i) {
        if (!rewards[i] || rewards[i]->type != int32_t(GameResourceType::Gotcha)) continue;
        // Only what follows this box is passed on. Of an item, box A and box B with the lists a
        // and b, A opens with a, and the next call gets B alone with b. Copies are needed because
        // the callback runs long after this call has returned.
        const GameResources others(rewards.begin() + int64_t(i) + 1, rewards.end());
        const List<GameResources> lists(gotchaRewardsList.begin() + 1, gotchaRewardsList.end());
        return Show(rewards[i]->gotchaId, gotchaRewardsList[0], [others, lists, callback](UIPopupResult) {
            if (ViewLoader::Instance().IsLoading()) callback();  // it went with its screen
            else Show(others, lists, callback);
        });
    }
    callback();
}

void UIGotchaRewardPopup::Show(int32_t gotchaId, const GameResources& gotchaRewards, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIGotchaRewardPopup>("Ui/Popup/GotchaRewardPopup", std::move(callback));
    if (!popup) return;
    if (popup->labelTitle) popup->labelTitle->SetText(GotchaDescTool::BuildName(GotchaID(gotchaId)));
    popup->OpenChest(gotchaRewards);
}

}  // namespace game
