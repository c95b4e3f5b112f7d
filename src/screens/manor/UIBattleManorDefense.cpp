/*
 * Runs the manor battle's panel: battle points, the mercenaries they buy and the rewards chosen
 * after waves. The game mode owns the numbers; the panel and its cards poll it in OnUpdate and
 * remember what they last showed, so labels are written only on a change. Opening the rewards
 * pauses a running battle, and the callback handed to the popup resumes it. One kind of card
 * serves both reward popups, the one for choosing and the one for looking back.
 */
#include "screens/manor/UIBattleManorDefense.h"

#include <cmath>

#include "account/hero/AbilityUtility.h"
#include "account/hero/SkillDescTool.h"
#include "battle/rules/manor/GameMode_ManorDefense.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/screen/UIBattleHeroList.h"
#include "data/tables/TextureTables.h"
#include "engine/object/World.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UIWidget.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIBattleMercenaryListElem, labelReqBattlePoint, labelCooltime, texIcon, switcherBySpawnable)
MEMBERS(UIBattleMercenaryList)
MEMBERS(UIBattleManorDefense, labelBattlePoint, labelUnusedWaveClearRewardCount, switcherByHasUnusedWaveClearRewards, mercenaryList,
        rootMercenaries, rootCalls, lifeLoseAlarm)
METHODS(UIBattleManorDefense, ToggleMercenaryList, OpenWaveClearRewardListPopup, OnSelectedMercenaryListElem)
MEMBERS(UIBattleWaveClearRewardListElem, labelFormatters, switchers, texIcon, switcherByIsSelected)
MEMBERS(UIBattleWaveClearRewardList)
MEMBERS(UIBattleSelectWaveClearRewardPopup, switcherBySelected, labelRemainCount, rewardList, scaleAniDuration)
METHODS(UIBattleSelectWaveClearRewardPopup, Select, OnSelectedListElem)
MEMBERS(UIBattleUsedWaveClearRewardPopup, rewardList, stateNone)

static GameMode_ManorDefense* Mode() { return Stage::CurrentMode().As<GameMode_ManorDefense>(); }

// ---- hired hands ----

void UIBattleMercenaryListElem::OnRefresh() {
    const MercenaryData* data = Source() ? Source()->CachedData() : nullptr;
    if (!data) return;
    Write(labelReqBattlePoint, Format("BP {0}", data->reqBattlePoint));
    if (texIcon) texIcon->SetPicture(PortraitTable::Instance().GetTexture(data->raceType, 0));
    // Forgets what was shown, so that the next OnUpdate writes everything for the new source. An
    // empty optional differs from both true and false, so colour and switch are set even when the
    // answer is false.
    _shownTime = -1;
    _shownAfford = _shownSpawnable = std::nullopt;
}

void UIBattleMercenaryListElem::OnUpdate() {
    constexpr Color Dear = Color::Rgb(0xFF8A78), Fine = Color::Rgb(0xFFFFFF);
    const MercenaryData* data = Source() ? Source()->CachedData() : nullptr;
    const GameMode_ManorDefense* mode = Mode();
    if (!data || !mode) return;
    // The time is compared in tenths but steps by whole seconds while more than one is left: 12.7
    // becomes 120 and reads 12, and stays so until 11.9 gives 110. In the last second 0.42 rounds
    // up to 5. Even 0.04 still gives 1, so reaching 0 counts as a change and clears the label.
    const float left = mode->GetMercenaryCoolTime(data->type);
    const int32_t shown = left > 1 ? int32_t(left) * 10 : int32_t(std::ceil(left * 10));  // its last moment isn't none
    if (std::exchange(_shownTime, shown) != shown)
        Write(labelCooltime, left <= 0 ? String("") : left > 1 ? Format("{0}", shown / 10) : Format("{0:N1}", left));
    // The price's colour follows the points alone, while the switch also waits for the cooldown. A
    // mercenary who costs 30 with 40 points at hand has a white price, yet isn't ready while time
    // is left.
    const bool canAfford = mode->BattlePoint() >= data->reqBattlePoint;
    if (std::exchange(_shownAfford, canAfford) != canAfford && labelReqBattlePoint) labelReqBattlePoint->SetColor(canAfford ? Fine : Dear);
    const bool isReady = canAfford && left <= 0;
    if (std::exchange(_shownSpawnable, isReady) != isReady) Switch(switcherBySpawnable, isReady);
}

// With nobody to hire the list stays as it is and the player is told why.
void UIBattleManorDefense::ToggleMercenaryList() {
    if (!mercenaryList || mercenaryList->Sources().empty()) return UIAlert::Refuse("code.uibattlemanordefense.1");
    if (rootMercenaries) rootMercenaries->SetActive(!rootMercenaries->IsActive());
}
// The mercenary is spawned at the leader's position, so without a leader the player is told how to
// lead instead. A card without data does nothing.
void UIBattleManorDefense::OnSelectedMercenaryListElem(UIBattleMercenaryListElem& elem) {
    const IActor* leader = Stage::PlayerActor();
    const MercenaryData* data = elem.Source() ? elem.Source()->CachedData() : nullptr;
    if (!leader) UIBattleHeroListElemTrait::TellHowToLead();  // they come to whoever is led
    else if (data && Mode()) Mode()->SpawnManorDefenseMercenary(*data, elem.Source()->upgradeCnt, leader->Position());
}

// ---- the panel ----

void UIBattleManorDefense::Init(const BattleSubUi&) {
    GameMode_ManorDefense* mode = Mode();
    const ManorBattle* battle = ManorBattle::Current();
    if (!mode || !battle) return;
    // Init may run again on the same panel. Dropping its earlier handler first keeps each message
    // from being shown twice.
    mode->Said.RemoveAllOf(this);
    mode->Said.Add(this, [](const String& text) { UIAlert::Show(text, false); });
    // The list is filled again only when the number of hands differs from what it holds, so a
    // repeated Init with as many hands keeps the cards as they are.
    if (mercenaryList && mercenaryList->Sources().size() != battle->hands.size()) mercenaryList->SetSourceList(battle->hands).Renew();
    if (rootMercenaries && battle->hands.empty()) rootMercenaries->SetActive(false);
}

void UIBattleManorDefense::OnUpdate() {
    const GameMode_ManorDefense* mode = Mode();
    if (!mode) return;
    const bool rests = PlayerController::Instance().ControlState() == ControlState::Paused;  // the menu's buttons stand there then
    if (rootCalls && rootCalls->ActiveSelf() == rests) rootCalls->SetActive(!rests);
    // The remembered values start at -1, so the first update writes a label even when the mode
    // reports 0.
    if (std::exchange(_lastBattlePoint, mode->BattlePoint()) != mode->BattlePoint())
        Write(labelBattlePoint, Format("BP {0}", mode->BattlePoint()));
    const int rewards = mode->SelectableWaveClearRewardCount();
    if (std::exchange(_lastRewards, rewards) != rewards) {
        Switch(switcherByHasUnusedWaveClearRewards, rewards > 0);
        Write(labelUnusedWaveClearRewardCount, Format("{0}", rewards));
    }
    // Only a fall counts: from 7 to 5 is a loss, from 5 to 7 isn't, and the first update compares
    // -1 with the life and stays quiet. The new life is stored before the alarm is looked at, so a
    // loss while the alarm still shows is taken as seen and doesn't start it again.
    const bool hasLost = std::exchange(_lastLife, mode->Life()) > mode->Life();
    if (!hasLost || !lifeLoseAlarm || lifeLoseAlarm->Object().ActiveSelf()) return;
    // The alarm fades in for 0.5 seconds, stays for 1 and fades out from 1.5 to 2.0. It is
    // switched off only at the end, and until then its active state is what keeps a second pair of
    // fades from starting over the first.
    constexpr float Rises = 0.5f, Stays = 1;
    lifeLoseAlarm->Object().SetActive(true);
    Tweens& tweens = GetWorld().GetTweens();
    const auto fade = [this](float alpha) { lifeLoseAlarm->SetAlpha(alpha); };
    tweens.Run(this, 0, 1, {.seconds = Rises}, fade);
    tweens.Run(this, 1, 0, {.seconds = Rises, .delay = Rises + Stays, .done = [this] { lifeLoseAlarm->Object().SetActive(false); }}, fade);
}

// ---- gifts ----

/// Chosen and looked through while the battle rests, and it goes on when the last one is taken.
void UIBattleManorDefense::OpenWaveClearRewardListPopup() {
    if (!Mode()) return;
    PlayerController& player = PlayerController::Instance();
    // Only a battle that was running is paused, and the callback remembers that. If it rested
    // already, closing the popup leaves it at rest.
    const bool pauses = player.ControlState() == ControlState::Playing;
    if (pauses) player.SetControlState(ControlState::Paused);
    const auto goOn = [pauses](UIPopupResult) {
        // The controller may be gone by the time the popup closes, so it is looked for again
        // rather than kept from above.
        if (pauses && PlayerController::HasInstance()) PlayerController::Instance().SetControlState(ControlState::Playing);
    };
    if (Mode()->UnusedWaveClearRewards().empty()) UIBattleUsedWaveClearRewardPopup::Show(goOn);
    else UIBattleSelectWaveClearRewardPopup::Show(goOn);
}

/// What a gift is good for: its picture, and the word for it.
struct GiftKind {
    const char *picture, *key;
};
static GiftKind KindOf(const WaveClearRewardData& gift) {
    using enum AbilityUtility::Group;
    // The buff type is read only for a buff. Battle points and life go in as None and come out as
    // Special, as does a buff whose ability belongs to no group.
    const bool isBuff = WaveClearRewardType(gift.type) == WaveClearRewardType::Buff;
    switch (isBuff ? AbilityUtility::GroupOf(ActorAbilityType(gift.buffType)) : None) {
        case Attack:
            return {"Attack", "code.uibattlewaveclearrewardlistelem.3"};
        case Defence:
            return {"Defense", "code.uibattlewaveclearrewardlistelem.4"};
        case Balance:
            return {"Balance", "code.uibattlewaveclearrewardlistelem.5"};
        case None:
            break;
    }
    return {"Special", "code.uibattlewaveclearrewardlistelem.6"};
}

/// A manor that is whole gains nothing by it, so whoever chooses reads how much is left.
static String LifeOf(const Ptr<WaveClearRewardData>& gift) {
    // The life left is told only while the gift is still on offer. Among those already taken, the
    // same card shows the plain name.
    const GameMode_ManorDefense* mode = Mode();
    const bool isOffered = mode && mode->UnusedWaveClearRewards().Contains(gift);
    return isOffered ? Localizer::LTFormat("ui.manor.giftoflife", mode->Life(), mode->MaxLife())
                     : Localizer::LT("code.uibattlewaveclearrewardlistelem.2");
}

void UIBattleWaveClearRewardListElem::OnRefresh() {
    if (!Source()) return;
    // Renewing the list refreshes its cards, so a mark left from an earlier choice must be taken
    // off here.
    switcherByIsSelected.Switch(false);
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); }, [](LabelFormatterConditionType) { return true; });
    if (texIcon) texIcon->SetPicture(Format("Texture/UI/Battle/Tex_WaveClearReward_Icon_Buff_{0}", KindOf(*Source()).picture));
}

// Reads the source without a test; OnRefresh has returned before this when there is none.
FormatValue UIBattleWaveClearRewardListElem::ValueOf(LabelFormatterValueType value) const {
    const WaveClearRewardData& gift = *Source();
    const auto type = WaveClearRewardType(gift.type);
    const bool isBuff = type == WaveClearRewardType::Buff;
    switch (value) {
        case LabelFormatterValueType::Type:
            return isBuff                                     ? SkillDescTool::BuildAbilityName(ActorAbilityType(gift.buffType))
                   : type == WaveClearRewardType::BattlePoint ? Localizer::LT("code.uibattlewaveclearrewardlistelem.1")
                                                              : LifeOf(Source());
        case LabelFormatterValueType::Value:
            // A buff of 15 reads "+15%", or "+15" when its ability isn't counted in percent.
            // Battle points and life are plain amounts.
            if (isBuff) return Format(AbilityUtility::IsNonPercentAbility(gift.buffType) ? "+{0}" : "+{0}%", gift.buffVal);
            return Format("+{0}", type == WaveClearRewardType::BattlePoint ? gift.bp : gift.life);
        case LabelFormatterValueType::Category:
            return Localizer::LT(KindOf(gift).key);
        case LabelFormatterValueType::None:
            break;
    }
    return String("");
}

UIBattleSelectWaveClearRewardPopup* UIBattleSelectWaveClearRewardPopup::Show(UIPopupCallback callback) {
    auto* popup =
        UIPopupBase::Show<UIBattleSelectWaveClearRewardPopup>("Ui/Popup/Battle/BattleSelectWaveClearRewardPopup", std::move(callback));
    if (popup) popup->Invalidate();
    return popup;
}

// Sets the popup up for one wave. It runs when the popup opens and again after each gift taken
// while others are left, so it also clears the earlier selection.
void UIBattleSelectWaveClearRewardPopup::Invalidate() {
    const GameMode_ManorDefense* mode = Mode();
    if (!mode || !rewardList) return;
    switcherBySelected.Switch(false);
    Write(labelRemainCount, Localizer::LTFormat("code.uibattleselectwaveclearrewardpopup.1", mode->SelectableWaveClearRewardCount()));
    List<Ptr<WaveClearRewardData>> choices = Empty;
    // Only gifts of the first waiting wave are offered. With gifts of waves 2, 2, 2, 3, 3, 3 the
    // first three become cards. When none are left the loop doesn't run, so front() isn't called
    // on an empty list.
    for (const auto& gift : mode->UnusedWaveClearRewards())
        if (gift->wave == mode->UnusedWaveClearRewards().front()->wave) choices.push_back(gift);
    rewardList->SetSourceList(choices).Renew();
    // Each card starts with no width and opens 0.12 seconds after the one before. With a duration
    // of 0.5, a third card starts at 0.24 and is done at 0.74. The clock is unscaled because the
    // battle rests meanwhile.
    float delay = 0;
    for (UIBattleWaveClearRewardListElem* card : rewardList->ContElems()) {  // each is turned to the player
        constexpr float Apart = 0.12f;
        card->Object().SetLocalScale({0, 1, 1});
        GetWorld().GetTweens().Scale(card->Object(), {1, 1, 1},
                                     {.seconds = scaleAniDuration, .delay = delay, .ease = Ease::OutBack, .clock = TweenClock::Unscaled});
        delay += Apart;
    }
}

void UIBattleSelectWaveClearRewardPopup::OnSelectedListElem(UIBattleWaveClearRewardListElem& elem) {
    // Goes through all the cards, so that choosing another one takes the mark off the last.
    for (UIBattleWaveClearRewardListElem* card : rewardList->ContElems()) card->ShowSelected(card == &elem);
    switcherBySelected.Switch(true);
}

void UIBattleSelectWaveClearRewardPopup::Select() {
    const Ptr<WaveClearRewardData> gift = rewardList ? rewardList->Source() : nullptr;
    if (!gift || !Mode()) return UIAlert::Refuse("code.uibattleselectwaveclearrewardpopup.2");
    // The mode has the last word. If it refuses, the popup stays open with the same cards and
    // selection.
    if (!Mode()->UseWaveClearReward(*gift)) return UIAlert::Refuse("code.uibattleselectwaveclearrewardpopup.3");
    // What the mode still holds after the gift is used decides: nothing closes the popup, anything
    // else brings the next cards.
    if (Mode()->UnusedWaveClearRewards().empty()) Ok();
    else Invalidate();
}

void UIBattleUsedWaveClearRewardPopup::Show(UIPopupCallback callback) {
    auto* popup =
        UIPopupBase::Show<UIBattleUsedWaveClearRewardPopup>("Ui/Popup/Battle/BattleUsedWaveClearRewardPopup", std::move(callback));
    if (!popup || !Mode()) return;
    if (popup->rewardList) popup->rewardList->SetSourceList(Mode()->UsedWaveClearRewards()).Renew();
    // Named in full because this class has a Show of its own, which would hide the free function.
    game::Show(popup->stateNone, Mode()->UsedWaveClearRewards().empty());
}

}  // namespace game
