/*
 * Fills the hero screen's main page with his numbers, skills, tags, costume name, growth advice
 * and picture, and leads from there to other screens. Selecting a hero refreshes the whole page,
 * while an account change redoes the numbers and the advice. Two pieces of state matter:
 * useIllustration, which decides between picture and figure, and the advice, which ShowAdvice
 * works out and FollowAdvice later acts on. Destinations get their starting values through the
 * view's parameter, which must be set before the tab is opened.
 */
#include "screens/hero/HeroViewContextBasic.h"

#include "account/hero/ActorDescTool.h"
#include "account/hero/IllustTransformHelper.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/ItemRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/hero/CollectionViewParam.h"
#include "screens/parts/hero/UIActorRaceTagInfo.h"
#include "screens/parts/hero/UISkillInfo.h"
#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/menu/Ways.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/progress/UIActorChallengeAchievementPopup.h"
#include "showcase/PortraitModelView.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(HeroViewContextBasic, infoActor, listSkill, listAttrTag, texIllust, labelActorCostumeName, labelAdvice, rootAdvice,
        switcherHelpsNow)
METHODS(HeroViewContextBasic, ToggleActorIllustration, ChangeOrientationPortrait, GoToCollectionViewRanking, OnChallengeClicked,
        FollowAdvice, OnClickedActorRaceTagListElem)

void HeroViewContextBasic::OnStartup() { ShowIllustration(false); }
void HeroViewContextBasic::OnEnter() {
    HeroViewContext::OnEnter();
    // -1 means that no challenge popup is due. Another value is a race whose popup was still noted
    // when the page was left, and it opens again.
    if (Param()->selectedChallengeActorRace != -1) OpenChallenges(Param()->selectedChallengeActorRace);
}
void HeroViewContextBasic::OnExit() { ShowIllustration(false); }
// Drops the pictures that ShowIllustration fetched from the table.
void HeroViewContextBasic::OnCleanup() { IllustTable::Instance().UnloadAll(); }

void HeroViewContextBasic::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    if (infoActor) {
        infoActor->SetSource(hero, UIActorInfoParam::Own());
        if (auto* waits = infoActor->Object().GetInChildren<UIActorContextNotifier>(true)) {  // on his deeds
            const auto about = std::make_shared<ActorContext>();
            about->actor = hero;
            waits->SetContext(about);
        }
    }
    if (listSkill) listSkill->SetSourceListFromActorSchema(hero);
    if (listAttrTag) listAttrTag->SetSourceList(UIActorRaceTagInfoSource::Of(hero->CachedRaceData()->tag)).Renew();
    if (labelActorCostumeName) labelActorCostumeName->SetText(ActorDescTool::GetCostumeName(hero->race, hero->costume));
    ShowAdvice();
    // Keeps the present mode and, if the picture is on, loads the one of the new hero and costume.
    ShowIllustration(useIllustration);
}

void HeroViewContextBasic::ShowAdvice() {
    const Ptr<ActorSchema> hero = Hero();
    // Without a hero the stored advice is reset, so nothing of the previous hero's is followed.
    advice = hero ? GrowthAdvice::For({hero}, Team(), Now()) : GrowthAdvice();
    if (rootAdvice) rootAdvice->SetActive(advice.way != GrowthAdvice::Way::None);
    Switch(switcherHelpsNow, advice.HelpsNow());
    for (const auto& label : labelAdvice) Write(label, advice.Words());
}
void HeroViewContextBasic::FollowAdvice() {
    // Advice that belongs to the forge leaves for that screen, and the startup values below stay
    // untouched.
    if (const auto forge = ForgeViewParamUtil::ToFollow(advice)) return ViewLoader::Instance().Push(ViewType::ForgeView, forge);
    if (advice.thing) Param()->gear["Equip"] = {.startupUnequippedItemId = advice.thing->_id};
    Param()->startupSkill = advice.skill;
    // A side of 0 or more names an attribute type to open.
    if (advice.side >= 0) Param()->startupActorAttrType = advice.side;  // else the one at which he was last
    View()->OpenTab(advice.Tab());
}

void HeroViewContextBasic::ToggleActorIllustration() {
    ShowIllustration(!useIllustration);
    // ShowIllustration has already flipped the flag, so this reads the new mode: with the picture
    // now on, the figure is switched off.
    View()->ActiveBackgroundCharacter(!useIllustration);
}
void HeroViewContextBasic::ShowIllustration(bool shown) {
    useIllustration = shown;
    if (!texIllust) return;
    texIllust->Object().SetActive(shown);
    // Hiding ends here, before a texture is loaded.
    const Ptr<ActorSchema> hero = shown ? Hero() : nullptr;
    if (!hero) return;
    texIllust->SetPicture(IllustTable::Instance().GetTexture(hero->race, hero->costume));
    if (auto* place = texIllust->Object().Get<IllustTransformHelper>()) place->Refresh(hero->race);
}

void HeroViewContextBasic::OnTouchPlace() {
    // A touch counts only while the picture is shown.
    if (const Ptr<ActorSchema> hero = useIllustration ? Hero() : nullptr)
        ActorVoiceTable::Instance().PlayActorVoice(hero->race, ActorVoiceType::SelectActorDefault);
}

void HeroViewContextBasic::ChangeOrientationPortrait() {
    const auto param = std::make_shared<PortraitModelViewParam>();
    param->actorSchema = Hero();
    if (param->actorSchema) ViewLoader::Instance().Push(ViewType::PortraitModelView, param);
}

void HeroViewContextBasic::OnChallengeClicked() {
    if (const Ptr<ActorSchema> hero = Hero()) OpenChallenges(hero->race);
}
void HeroViewContextBasic::OpenChallenges(int32_t race) {
    Param()->selectedChallengeActorRace = race;
    UIActorChallengeAchievementPopup::Show(race, [self = Ref<HeroViewContextBasic>(this)](UIPopupResult) {
        // Closing the popup clears the note. While the page is leaving, the race stays in the
        // parameter, so that OnEnter can bring the popup back.
        if (self && !IsLeaving()) self->Param()->selectedChallengeActorRace = -1;
    });
}

void HeroViewContextBasic::OnClickedActorRaceTagListElem(UIActorRaceTagListElem& element) {
    if (const Ptr<ActorSchema> hero = Hero()) UIActorStrongWeakPopup::Show(element.Source()->tag, hero->race, nullptr);
}

void HeroViewContextBasic::GoToCollectionViewRanking() {
    const Ptr<ActorSchema> hero = Hero();
    if (!hero) return;
    // Checked before the parameter is built, so a closed collection screen gives a message and
    // nothing is pushed.
    if (!ViewLoader::Instance().CanShow(ViewType::CollectionView)) return SayNotOpenYet();
    const auto param = std::make_shared<CollectionViewParam>();
    param->startupMode = "HeroRanking";
    param->startupActorRaceType = hero->race;
    ViewLoader::Instance().Push(ViewType::CollectionView, param);
}

}  // namespace game
