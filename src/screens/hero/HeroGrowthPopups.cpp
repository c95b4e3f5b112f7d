/*
 * Shows how a hero has grown: by levels, stars or enchanting, and in the battle power that
 * follows. The level-up, star and enchant level-up sheets hand a hero before and after to
 * CountPower, which fills the shared labels and counts the number up. The enchant result popup
 * folds the outcomes into cards, deals and turns them in timed routines, and then opens the
 * enchant level-up sheet if the level rose. Growth is shown here and not applied: where a changed
 * hero is needed, a clone is changed.
 */
#include "screens/hero/HeroGrowthPopups.h"

#include <algorithm>
#include <cmath>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/RewardPictures.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "core/RandomGenerator.h"
#include "data/BalanceManager.h"
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIProgressBar.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "showcase/UIEffectUtil.h"
#include "text/Localizer.h"
#include "text/Words.h"
#include "ui/PopupLayer.h"
#include "ui/UIBlockerManager.h"
#include "ui/UILoader.h"
#include "ui/resource/OwnLook.h"

namespace game {

// The parts named in MAY_LACK are checked for null wherever they are used below, so one popup can
// do without what another shows. A part added there needs the same check.
MEMBERS(UIGrowthPopup, labelBattlePower, labelIncBattlePower, labelNext, infoGains, rootBattlePower, battlePowerIncDelay,
        battlePowerIncDuration, actorInfo)
MAY_LACK(UIGrowthPopup, labelBattlePower, labelIncBattlePower, labelNext, infoGains, rootBattlePower, actorInfo)
MEMBERS(UIActorLevelUpPopup, labelPrevLevel, labelCurLevel, labelIncExp)
MEMBERS(UIEvolutionDetailPopup, labelTitle, stars)
RECORD_IN(UIActorEnchantResultPopup, Card, root, back, front, glow, texPortrait, labelExp, labelActorCardAmount)
MEMBERS(UIActorEnchantResultPopup, cards, labelTitle, expBarLabel, expBar, gridLevel, rootDone)
MEMBERS(UIActorEnchantLevelUpPopup, labelPrevEnchantLevel, labelCurEnchantLevel, labelIncEnchantExp, labelEnchantedCount,
        labelUsedActorCardNum, labelUsedGold)
MEMBERS(UIBattlePowerChangeNotice, labelCurrent, labelDiff, labelAbout, rootAbout, sprUpArrow, sprDownArrow, incDelay, incDuration)
MEMBERS(UIActorGrowConfirmPopup, labelMsg, labelActorName, labelGrow, sprTicket, texPortrait)

namespace {

constexpr int32_t Great = 2;  // EnchantSuccessType
// Local position shared by Deal and TakeBack, so that cards return to where they came from.
constexpr Vec3 Pile{0, -480, 0};

// Share 0 gives `from` and share 1 gives `to`, as long as the difference is small enough for a
// float to hold exactly (up to 2^24). Rounding goes down, also for a loss: from 100 to 95 at half
// way is 100 + floor(-2.5) = 97.
int32_t Between(int32_t from, int32_t to, float share) { return from + int32_t(std::floor(float(to - from) * share)); }

/// The skills that a hero has just learned; else the next one, and what it waits for; else how far his levels go until he awakens.
String WhatOpens(const ActorSchema& before, const ActorSchema& after) {
    const RaceData* race = after.CachedRaceData();
    const SkillData* next = nullptr;
    List<String> learned = Empty;
    // Orders skills by their first unlock condition alone, x before y: (3, 20) comes before (4,
    // 1). It reads that condition unchecked, so the loop must have dropped skills without one.
    const auto waitsFor = [](const SkillData& skill) { return std::pair(skill.unlockConditions[0]->x, skill.unlockConditions[0]->y); };
    // Without race data the list is empty, nothing is learned or next, and the text about
    // awakening is the one left.
    for (const auto& row : race ? race->actorSkillList : decltype(race->actorSkillList)(Empty)) {
        const SkillData* skill = row ? RowOf::Skill(row->skillType) : nullptr;
        if (!skill || skill->unlockConditions.empty() || !skill->unlockConditions[0]) continue;
        if (!skill->IsUnlocked(0, after.grade, after.level)) {
            if (!next || waitsFor(*skill) < waitsFor(*next)) next = skill;
        } else if (!skill->IsUnlocked(0, before.grade, before.level)) {
            // Open now but locked for the hero before: this growth is what opened it. Skills that
            // were open already fall through both branches.
            learned.push_back(SkillDescTool::BuildSkillName(skill->type, after.race, false));
        }
    }
    // The order of these returns is the priority: one learned skill hides the next one, and a
    // locked skill hides the awakening text.
    if (!learned.empty()) return Localizer::LTFormat("ui.growth.learned", Joined(learned, " · "), int32_t(learned.size()));
    if (next)
        return Localizer::LTFormat("ui.growth.next", SkillDescTool::BuildSkillName(next->type, after.race, false),
                                   SkillDescTool::BuildSkillUnlockConstraint(next->skillId, after.race));
    const bool canWake = after.awkLevel < ActorRows().maxAwakeningLevel;
    // The text is empty when the last awakening is reached or the hero already stands at his
    // highest level.
    return canWake && after.level < after.MaxLevel() ? Localizer::LTFormat("ui.growth.awakening", after.MaxLevel()) : String(Empty);
}

}  // namespace

// ---- power that counts up ----

void UIGrowthPopup::Write(const Ref<UILabel>& label, const String& text) {
    if (label) label->SetText(text);
}

// Both heroes must be there, as they are read unchecked. This also writes labelNext, so a caller
// with a text of its own there has to write it afterwards.
void UIGrowthPopup::CountPower(const Ptr<ActorSchema>& before, const Ptr<ActorSchema>& after) {
    const int32_t from = HeroPower::Of(*before), to = HeroPower::Of(*after);
    Write(labelNext, WhatOpens(*before, *after));
    if (infoGains) {
        const auto gains = std::make_shared<UIActorAbilityCompareInfoSource>();
        gains->sourceActorSchema = after;
        gains->compareActorSchema = before;
        infoGains->SetSource(gains);
    }
    // The old number is written at once, because the count starts only after battlePowerIncDelay
    // and the label would show its former text until then.
    Write(labelBattlePower, Format("{0:N0}", from));
    Write(labelIncBattlePower, Format("+{0:N0}", to - from));
    // Hidden when the power stayed the same or fell, so that "+0" or "+-5" is never seen.
    if (labelIncBattlePower) labelIncBattlePower->Object().SetActive(to > from);
    GetWorld().GetTweens().Run(this, 0, 1,
                               {.seconds = battlePowerIncDuration,
                                .delay = battlePowerIncDelay,
                                .ease = Ease::InCirc,
                                .done =
                                    [this] {
        // The count is finished at this point; the jump marks the final number.
        if (!rootBattlePower) return;
        constexpr float Jump = 1.25f;
        UIEffectUtil::PushMotion(*rootBattlePower, Jump, 0.3f, Ease::OutBack);
    }},
                               [this, from, to](float share) { Write(labelBattlePower, Format("{0:N0}", Between(from, to, share))); });
}

void UIActorLevelUpPopup::Show(const Ptr<ActorSchema>& before, int32_t incExp, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorLevelUpPopup>("Ui/Popup/Hero/ActorLevelupPopup", std::move(callback));
    if (!popup) return;
    // The hero comes in as he was before the experience. The gain is worked out on a clone, so
    // that `before` keeps the old level and power for the comparison.
    const Ptr<ActorSchema> after = before->Clone();
    const auto grown = ActorRows().expTableData->CalcNewLevelAndExp(before->level, before->MaxLevel(), before->exp, incExp);
    after->level = grown.level;
    after->exp = grown.exp;
    Write(popup->labelPrevLevel, Format("{0}", before->level));
    Write(popup->labelCurLevel, Format("{0}", after->level));
    Write(popup->labelIncExp, Localizer::LTFormat("ui.hero.practice", incExp));
    if (popup->actorInfo) popup->actorInfo->SetSource(after);
    popup->CountPower(before, after);
    constexpr float Breath = 0.6f;
    // The voice waits a moment after the popup opens. The callback takes the race by value and
    // needs neither hero nor popup when it runs.
    popup->GetWorld().GetTweens().After(
        popup, Breath, [race = after->race] { ActorVoiceTable::Instance().PlayActorVoice(race, ActorVoiceType::ActorLevelUp); });
}

// ---- another star ----

void UIEvolutionDetailPopup::Show(int32_t oldGrade, int32_t oldEncLevel, const Ptr<ActorSchema>& hero, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIEvolutionDetailPopup>("Ui/Popup/Hero/EvolutionDetailPopup", std::move(callback));
    if (!popup) return;
    const char* title = oldGrade == 0 ? "code.uievolutiondetailpopup.1" : "code.uievolutiondetailpopup.2";
    Write(popup->labelTitle, Localizer::LTFormat(title, ActorDescTool::GetActorName(hero->race)));
    if (popup->actorInfo) popup->actorInfo->SetSource(hero);
    // Here the hero comes in already grown, the other way round from the level-up popup. The
    // earlier one is rebuilt from a clone with the old grade and enchant level; everything else is
    // taken as unchanged.
    const Ptr<ActorSchema> before = hero->Clone();
    before->grade = oldGrade;
    before->encLevel = oldEncLevel;
    popup->CountPower(before, hero);
    for (size_t i = 0; i < popup->stars.size(); ++i) {
        if (!popup->stars[i]) continue;
        popup->stars[i]->SetActive(int32_t(i) < hero->grade);
        // Stars gained now are let down, the older ones just stand there. From grade 2 to 3,
        // indexes 0 to 2 are lit and index 2 comes down; from 0 to 3 all three come down together.
        if (int32_t(i) >= oldGrade && int32_t(i) < hero->grade) popup->GetWorld().Start(*popup, popup->LetDown(popup->stars[i]));
    }
}
Routine UIEvolutionDetailPopup::LetDown(Ref<GameObject> lamp) {
    constexpr float String = 420, Seconds = 0.9f, Larger = 1.5f;
    // The resting place is 40 below where the layout put the star, and the star starts 420 above
    // that. It keeps its larger scale after landing.
    const Vec3 place = lamp->LocalPosition() - Vec3{0, 40, 0};
    lamp->SetLocalScale(Larger);
    lamp->SetLocalPosition(place + Vec3{0, String, 0});
    GetWorld().GetTweens().Move(*lamp, place, {.seconds = Seconds, .ease = Ease::OutBack});
    // Needs the namespace, because the constant Seconds hides the function of that name here. The
    // sound comes after 0.54 of the 0.9 seconds, while the star still moves.
    co_await engine::Seconds(Seconds * 0.6f);
    UISoundTable::PlaySound(UISoundType::ActorEvolutionStar);
}

// ---- the grain ----

List<UIActorEnchantResultPopup::ActorEnchantResultData> UIActorEnchantResultPopup::LayOut(const ActorSchema& hero, int32_t places,
                                                                                          const List<int32_t>& outcomes) {
    // Turns outcomes into at most `places` cards. Few outcomes get a card each; more are folded
    // together, with the extra experience of great ones gathered in great cards. No enchant row or
    // no places gives an empty list.
    List<ActorEnchantResultData> cards = Empty;
    const ActorEnchantData* row = ActorRows().GetEnchantData(hero.grade);
    if (!row || places < 1) return cards;
    const auto expOf = [&](int32_t type) {
        // The product is cut down to a whole number, and a type without a row gives 0.
        for (const auto& success : ActorRows().enchantSuccessData)
            if (success->successType == type) return int32_t(float(row->increaseExp) * success->expRate);
        return 0;
    };
    const int32_t normal = expOf(1), great = expOf(Great), count = int32_t(outcomes.size());
    if (count <= places) {
        for (const int32_t type : outcomes) cards.push_back({type, type == Great ? great : normal, row->reqCardNum});
        return cards;
    }
    int32_t sum = 0;
    for (const int32_t type : outcomes) sum += type == Great ? great : normal;
    const int32_t normalPerCard = count * normal / row->enchantTimes, greatPerCard = count * great / row->enchantTimes;
    // `over` is the experience beyond an all-normal run, and `more` is what one great card is
    // taken to carry of it. With normal 10, great 15, enchantTimes 10, ten places and 50 outcomes,
    // 7 of them great: normalPerCard is 50, greatPerCard 75, `more` 25 and `over` 35. That makes
    // one great card of 75, one of 10 + 50 = 60 for the rest, and eight of 50: 535, the same as
    // the sum.
    const int32_t more = std::max(1, normalPerCard / 2), over = sum - count * normal;
    const int32_t greatCards = std::min(places, over / more), rest = over % more;
    for (int32_t i = 0; i < greatCards; ++i) cards.push_back({Great, greatPerCard, 0});
    if (rest > 0 && int32_t(cards.size()) < places) cards.push_back({Great, rest + normalPerCard, 0});
    while (int32_t(cards.size()) < places) cards.push_back({1, normalPerCard, 0});
    // The hero cards used are spread evenly, and the last card takes what division leaves. With 55
    // used and enchantTimes 10, the first nine of ten cards get 5 and the last gets 55 - 45 = 10.
    int32_t left = count * row->reqCardNum;
    const int32_t each = left / row->enchantTimes;
    for (auto& card : cards) {
        card.actorCardNum = &card == &cards.back() ? left : each;
        left -= each;
    }
    return cards;
}

void UIActorEnchantResultPopup::Show(const Ptr<ActorSchema>& before, const Ptr<ActorSchema>& after, int32_t places,
                                     const List<int32_t>& outcomes, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorEnchantResultPopup>("Ui/Popup/Hero/ActorEnchantResultPopup", std::move(callback));
    if (!popup) return;
    popup->prevActor = before;
    // A clone, so that changes to the hero while the popup is open don't alter what it shows at
    // the end.
    popup->curActor = after->Clone();
    // `dealt` counts the cards laid on the table, `results` those that will be turned. With ten
    // places and three outcomes, seven cards stay face down until TakeBack collects them on
    // closing.
    popup->dealt = std::min(size_t(places), popup->cards.size());
    popup->results = LayOut(*before, int32_t(popup->dealt), outcomes);
    popup->Init(outcomes);
}

void UIActorEnchantResultPopup::Init(const List<int32_t>& outcomes) {
    enchantedCount = int32_t(outcomes.size());
    Write(labelTitle, Localizer::LTFormat("ui.hero.smoothed", enchantedCount));
    Well512Generator random;
    // LayOut puts great cards first when it folds outcomes, so they are shuffled to land anywhere.
    // For four results i runs 3, 2, 1 and swaps with an index from 0 to i; NextDouble has to stay
    // below 1 for that.
    for (size_t i = results.size(); i-- > 1;) std::swap(results[i], results[size_t(random.NextDouble() * double(i + 1))]);
    const Ptr<TextureAsset> face = PortraitTable::Instance().GetTexture(curActor->race, curActor->costume);
    for (size_t i = 0; i < cards.size(); ++i) {
        const Card& card = *cards[i];
        if (card.root) card.root->SetActive(false);
        if (card.front) card.front->SetActive(false);
        if (card.back) card.back->SetActive(true);
        if (card.glow) card.glow->SetActive(false);
        // Cards past the results get no portrait or numbers, as they are never turned. They still
        // had to be reset above, because Deal may lay them out.
        if (i >= results.size()) continue;
        if (card.texPortrait) card.texPortrait->SetPicture(face);
        Write(card.labelExp, Format("+{0:N0}", results[i].incExp));
        Write(card.labelActorCardAmount, Format("×{0}", results[i].actorCardNum));
    }
    if (gridLevel) {
        const int32_t levels = ActorRows().GetActorMaxEnchantLevel(prevActor->grade);
        const auto& marks = gridLevel->Object().Children();
        // Keeps the row as wide as it was with all marks shown. Eleven marks have ten gaps; for
        // five levels the cell doubles, and six marks (0 to 5) fill the same width. The width is
        // multiplied in place, so a second run on the same popup would stretch it again.
        gridLevel->cellWidth *= float(marks.size() - 1) / float(std::max(levels, 1));
        for (size_t i = 0; i < marks.size(); ++i) marks[i]->SetActive(int32_t(i) <= levels);
        gridLevel->RepositionLater();
    }
    // Draws the state before enchanting: with nothing gained the bar is set without a slide and no
    // mark jumps.
    ShowExp(0);
    if (rootDone) rootDone->SetActive(false);
    // Held until Turn has shown the last card and releases it.
    UIBlockerManager::HoldFor(*this);
    GetWorld().Start(*this, Turn());
}

float UIActorEnchantResultPopup::ShareOf(const ActorEnchantData& refining, int32_t level, int64_t exp) {
    // The last level is a full bar, whatever experience is left over. Returning here also keeps a
    // highest level of 0 from being divided by below.
    if (level >= refining.maxEnchantLevel) return 1;
    const float next = float(refining.expTable->CalcMaxExp(level));
    // Whole levels plus the part of the next one, over all levels: level 4 with 50 of 200 and a
    // highest level of 10 gives 4.25 / 10 = 0.425.
    return (float(level) + (next > 0 ? std::clamp(float(exp) / next, 0.0f, 1.0f) : 0)) / float(refining.maxEnchantLevel);
}

/// The whole road to the last level of this grade.
void UIActorEnchantResultPopup::ShowExp(int32_t gained) {
    // Starts again from prevActor on each call, so `gained` must be the total of all cards turned
    // so far and not the last card's share. The grade's enchant row has to exist.
    const ActorEnchantData& row = *ActorRows().GetEnchantData(prevActor->grade);
    const auto grown = row.expTable->CalcNewLevelAndExp(prevActor->encLevel, row.maxEnchantLevel, prevActor->encExp, gained);
    if (gridLevel) {  // what is reached shines, what was reached now jumps
        constexpr float Reached = 1, Ahead = 0.45f;
        const auto& marks = gridLevel->Object().Children();
        for (size_t i = 0; i < marks.size(); ++i) {
            UIWidget* mark = marks[i]->widget;
            if (!mark) continue;
            const float alpha = int32_t(i) <= grown.level ? Reached : Ahead;
            // Compares with the alpha from the call before, so it must come ahead of SetAlpha. A
            // mark that already shines does not jump again.
            if (gained > 0 && alpha > mark->Alpha()) UIEffectUtil::PushMotion(*marks[i], 1.5f, 0.3f, Ease::OutBack);
            mark->SetAlpha(alpha);
        }
    }
    if (expBar) {
        // Slides on from where the bar stands. At 0.25 seconds it is done before Turn shows the
        // next card after 0.3.
        const float from = expBar->Value(), to = ShareOf(row, grown.level, grown.exp);
        GetWorld().GetTweens().Run(this, from, to, {.seconds = gained > 0 ? 0.25f : 0, .ease = Ease::OutCubic},
                                   [this](float value) { expBar->Set(value); });
    }
    Write(expBarLabel,
          grown.level >= row.maxEnchantLevel ? String("MAX") : Format("{0:N0} / {1:N0}", grown.exp, row.expTable->CalcMaxExp(grown.level)));
}

/// From the pile below, one after the other, to the middle of the table.
Routine UIActorEnchantResultPopup::Deal() {
    constexpr float Flies = 0.3f, BetweenCards = 0.06f;
    const auto place = [this](size_t i) { return cards[i]->root ? cards[i]->root->LocalPosition() : Vec3(); };
    // Centres a short deal by half the distance between the last place and the last one used. With
    // five places at x from -200 to 200 and three cards, that is (200 - 0) / 2 = 100, so they lie
    // at -100, 0 and 100. It is worked out before the loop, which moves the cards.
    const Vec3 shift = dealt > 0 ? (place(cards.size() - 1) - place(dealt - 1)) * 0.5f : Vec3();
    for (size_t i = 0; i < dealt; ++i) {
        if (!cards[i]->root) continue;
        GameObject& card = *cards[i]->root;
        // The target must be read before the card is put on the pile, since its layout position is
        // stored nowhere else.
        const Vec3 to = card.LocalPosition() + shift;
        card.SetLocalPosition(Pile);
        card.SetActive(true);
        GetWorld().GetTweens().Move(card, to, {.seconds = Flies, .ease = Ease::OutCubic});
        UISoundTable::PlaySound(UISoundType::ActorEnchantMove);
        co_await Seconds(BetweenCards);
    }
    // The last card has just taken off, so wait for it to land before anything is turned.
    co_await Seconds(Flies);
}

void UIActorEnchantResultPopup::CheckWhenClose(UIPopupResult, Func<void(bool)> answer) {
    // With no unturned card on the table the popup may close at once. Otherwise the answer is held
    // back until TakeBack has cleared them.
    if (results.size() >= dealt) return answer(true);
    if (rootDone) rootDone->SetActive(false);
    GetWorld().Start(*this, TakeBack(std::move(answer)));
}
Routine UIActorEnchantResultPopup::TakeBack(Func<void(bool)> answer) {
    constexpr float Flies = 0.3f, BetweenCards = 0.06f;
    // Takes cards from the end and lowers `dealt` as it goes. With ten dealt and three results,
    // indexes 9 down to 3 leave, `dealt` ends at 3, and a later close check passes at once.
    while (dealt > results.size()) {
        if (const Ref<GameObject> card = cards[--dealt]->root) {
            GetWorld().GetTweens().Move(*card, Pile, {.seconds = Flies, .ease = Ease::InCubic});
            UISoundTable::PlaySound(UISoundType::ActorEnchantMove);
        }
        co_await Seconds(BetweenCards);
    }
    co_await Seconds(Flies);
    answer(true);
}

Routine UIActorEnchantResultPopup::Turn() {
    constexpr float BeforeFirst = 0.3f, BetweenCards = 0.3f, AfterLast = 0.5f;
    co_await Deal();
    co_await Seconds(BeforeFirst);
    int32_t gained = 0;
    for (size_t i = 0; i < results.size(); ++i) {
        // Started but not awaited: a turn takes 0.12 + 0.24 seconds and the next begins after 0.3,
        // so they overlap slightly.
        GetWorld().Start(*this, TurnOver(i));
        gained += results[i].incExp;
        ShowExp(gained);
        co_await Seconds(BetweenCards);
    }
    co_await Seconds(AfterLast);
    UISoundTable::PlaySound(UISoundType::ActorEnchantLight);
    // From here on the popup can be used again; the enchant level-up sheet opens on top only if
    // the level rose.
    UIBlockerManager::ReleaseFor(*this);
    if (rootDone) rootDone->SetActive(true);
    if (curActor->encLevel > prevActor->encLevel)  // whoever puts that sheet away has seen the cards below it, too
        UIActorEnchantLevelUpPopup::Show(prevActor, curActor, gained, enchantedCount, [cards = Ref(this)](UIPopupResult) {
            if (cards) cards->Close();
        });
}

Routine UIActorEnchantResultPopup::TurnOver(size_t index) {
    constexpr float HalfTurn = 0.12f, GreatSize = 1.12f;
    const Card& card = *cards[index];
    const bool isGreat = results[index].resultType == Great;
    UISoundTable::PlaySound(isGreat ? UISoundType::ActorEnchantSpecial : UISoundType::ActorEnchantNormal);
    if (!card.root) co_return;
    const float size = isGreat ? GreatSize : 1;
    // Squeezed to a sliver first, so that the swap from back to front below isn't seen. It opens
    // again from there, a great card a little larger.
    GetWorld().GetTweens().Scale(*card.root, {0.02f, 1, 1}, {.seconds = HalfTurn, .ease = Ease::InQuad});
    co_await Seconds(HalfTurn);
    if (card.back) card.back->SetActive(false);
    if (card.front) card.front->SetActive(true);
    if (card.glow) card.glow->SetActive(isGreat);
    GetWorld().GetTweens().Scale(*card.root, {size, size, 1}, {.seconds = HalfTurn * 2, .ease = Ease::OutBack});
}

void UIActorEnchantLevelUpPopup::Show(const Ptr<ActorSchema>& before, const Ptr<ActorSchema>& after, int32_t incExp, int32_t enchantedCount,
                                      UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorEnchantLevelUpPopup>("Ui/Popup/Hero/ActorEnchantLevelUpPopup", std::move(callback));
    if (!popup) return;
    UISoundTable::PlaySound(UISoundType::OpenEnchantPopup);
    Write(popup->labelPrevEnchantLevel, Format("+{0}", before->encLevel));
    Write(popup->labelCurEnchantLevel, Format("+{0}", after->encLevel));
    // Costs are per enchant and are multiplied by the number made: 2 cards each for 30 enchants
    // shows 60. The row is that of the old grade, which must have one.
    const ActorEnchantData& row = *ActorRows().GetEnchantData(before->grade);
    Write(popup->labelIncEnchantExp, Format("+{0:N0}", incExp));
    Write(popup->labelEnchantedCount, Localizer::LTFormat("code.uiactorenchantleveluppopup.1", enchantedCount));
    Write(popup->labelUsedActorCardNum, Format("{0:N0}", row.reqCardNum * enchantedCount));
    Write(popup->labelUsedGold,
          Format("{0:N0}", GameResourceDataUtil::GetTotalPointCost(row.costs, GameResourceType::Gold) * enchantedCount));
    if (popup->actorInfo) popup->actorInfo->SetSource(after);
    popup->CountPower(before, after);
    popup->SoundPower();
    if (after->encLevel < row.maxEnchantLevel) return;
    // Must follow CountPower, which has just written the next skill into this label. It is reached
    // only at the grade's last enchant level.
    Write(popup->labelNext, Localizer::LT("ui.growth.refined"));
    if (popup->labelCurEnchantLevel) UIEffectUtil::PushMotion(popup->labelCurEnchantLevel->Object(), 1.6f, 0.6f, Ease::OutBack);
}

/// While it counts up, and once it is there.
void UIActorEnchantLevelUpPopup::SoundPower() {
    constexpr float Breath = 0.22f;
    Tweens& tweens = GetWorld().GetTweens();
    // The times come from the same two fields as the count in CountPower, so the loop sounds just
    // as long as the number climbs.
    tweens.After(this, battlePowerIncDelay, [] { UISoundTable::PlaySound(UISoundType::ActorEnchantPoint, true); });
    tweens.After(this, battlePowerIncDelay + battlePowerIncDuration, [] { UISoundTable::StopLoop(UISoundType::ActorEnchantPoint); });
    tweens.After(this, battlePowerIncDelay + battlePowerIncDuration + Breath,
                 [] { UISoundTable::PlaySound(UISoundType::ActorEnchantLight); });
}
void UIActorEnchantLevelUpPopup::OnDisable() {
    // A popup put away in the middle of the count must not leave the loop sounding.
    UISoundTable::StopLoop(UISoundType::ActorEnchantPoint);
    UIGrowthPopup::OnDisable();
}

// ---- the notice ----

void UIBattlePowerChangeNotice::Show(int32_t before, int32_t after, const String& about) {
    static PerWorld<Ref<UIBattlePowerChangeNotice>> shown;
    // One notice per world: the older one goes first, so two never lie on top of each other. It
    // goes even if the new one can't be loaded.
    if (shown) shown->Object().Destroy();
    PopupLayer* layer = PopupLayer::Instance();
    const Ptr<const Template> prefab = layer ? UILoader::LoadPrefab("UI/Prefab/UIBattlePowerChangeNotice") : nullptr;
    if (!prefab) return;
    GameObject& object = prefab->Instantiate(layer->GetWorld(), &layer->Object());
    shown = object.Get<UIBattlePowerChangeNotice>();
    if (shown) shown->Init(before, after, about);
}
void UIBattlePowerChangeNotice::Init(int32_t before, int32_t after, const String& about) {
    if (labelAbout) labelAbout->SetText(about);
    if (rootAbout) rootAbout->SetActive(!about.empty());
    const int32_t change = after - before;
    if (sprUpArrow) sprUpArrow->Object().SetActive(change > 0);
    if (sprDownArrow) sprDownArrow->Object().SetActive(change < 0);
    // labelCurrent and labelDiff are used unchecked here, unlike the arrows and the text about the
    // cause, so the prefab must have them.
    labelCurrent->SetText(Format("{0:N0}", before));
    labelDiff->SetText(change == 0 ? String(Empty) : Format("{0:N0}", change));
    // The difference takes the colour of its arrow. With no change the up arrow is picked, which
    // doesn't show as the text is empty.
    if (const Ref<UISprite>& arrow = change < 0 ? sprDownArrow : sprUpArrow) labelDiff->SetColor(arrow->GetColor());
    Tweens& tweens = GetWorld().GetTweens();
    tweens.Run(this, 0, 1, {.seconds = incDuration, .delay = incDelay, .ease = Ease::InCirc},
               [this, before, after](float share) { labelCurrent->SetText(Format("{0:N0}", Between(before, after, share))); });
    UIPopupBase::onShowPopup().Add(this, [this](UIPopupBase&) { Object().Destroy(); });  // it would lie half across it
    UIPanel* panel = Object().Get<UIPanel>();
    constexpr float Fade = 0.5f, Reading = 2.5f;
    // Stays through the count and a little longer, and longer still if there is text to read. With
    // a delay of 0.5 and a count of 1 second it fades after 2 seconds, or after 4.5 with text.
    const float stays = incDelay + incDuration + Fade + (about.empty() ? 0 : Reading);
    // Destroying the object hangs on the end of the fade, so it happens even if there is no panel
    // to fade.
    tweens.Run(this, 1, 0, {.seconds = Fade, .delay = stays, .done = [this] { Object().Destroy(); }},
               [panel = Ref<UIPanel>(panel)](float alpha) {
        if (panel) panel->SetAlpha(alpha);
    });
}

void UIActorGrowConfirmPopup::Show(const String& msg, int32_t itemType, int32_t raceType, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIActorGrowConfirmPopup>("Ui/Popup/ActorGrowConfirmPopup", std::move(callback));
    if (!popup) return;
    const auto write = [](const Ref<UILabel>& label, const String& text) {
        if (label) label->SetText(text);
    };
    write(popup->labelMsg, msg);
    write(popup->labelActorName, ActorDescTool::GetActorName(raceType));
    // An unknown item still gets a popup: its picture is asked for with rarity 1, and the line
    // about the awakening level stays empty, as for items without ticket data.
    const ItemData* data = RowOf::Item(itemType);
    if (popup->sprTicket) popup->sprTicket->SetSprite(RewardPictures::OfItem(itemType, data ? data->minRarity : 1));
    if (popup->texPortrait) popup->texPortrait->SetPicture(OwnLook::Face(raceType));
    const int32_t level = data && data->actorGrowTicketData ? data->actorGrowTicketData->growAwkLevel : 0;
    write(popup->labelGrow, level > 0 ? Localizer::LTFormat("code.uiactorgrowconfirmpopup.1", level) : String(Empty));
}

}  // namespace game
