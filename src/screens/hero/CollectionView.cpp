#include "screens/hero/CollectionView.h"

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/SkillSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/modes/RankDataSchemaUtil.h"
#include "account/progress/MedalDescTool.h"
#include "account/team/Session.h"
#include "battle/show/intro/IntroTutorial.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/SkillRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/guild/UIGuildInfo.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "screens/parts/team/TeamWidgets.h"
#include "server/AskServer.h"
#include "server/requests/HeroRequests.h"
#include "showcase/PortraitModelView.h"
#include "showcase/UIModelViewer.h"
#include "sound/BackgroundSoundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessageTooltip.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(CollectionView, listActor, tabMode, actorFilterPopup, actorDetailPopup, switcherVisibleActorDetailPopup)
METHODS(CollectionView, OnSelectedActor, ShowScenes, MoveToIntroTutorial, OpenActorDetailPopup, CloseActorDetailPopup)
MEMBERS(CollectionViewContext, infoActor, modelViewer, listSkill)
MEMBERS(CollectionViewContextHeroCostume, wardrobe, switcherIsOwned)
METHODS(CollectionViewContextHeroCostume, OnTouch, OnDrag, ChangeOrientationPortrait, ShowWhere)
MEMBERS(UIActorBattlePowerRankingListElem, infoActor, infoGuild, labelTeamName, listMedal, labelFormatters, switchers)
METHODS(UIActorBattlePowerRankingListElem, ShowMedal)
MEMBERS(UIActorBattlePowerRankingList)
MEMBERS(CollectionViewContextHeroRanking, rankTab, listRanks, labelRankingTitle, labelPostBtn, switcherIsEmpty, switcherCanPost,
        switcherWaitForResponse, switcherHasPrevPage, switcherHasNextPage, switcherNoSelectedRank)
METHODS(CollectionViewContextHeroRanking, OnSelectedRank, OnRankTab, ShowPrevPage, ShowNextPage, PostBattlePower, ShowRankDetailPopup)
MEMBERS(UIActorRankingDetailPopup, labelTeamName, tabMenu, infoActor, infoGuild, listEquip, objNothing, switcherShowAbility,
        switcherHasGuild)
METHODS(UIActorRankingDetailPopup, ChangeContext, LookCloser)

static const Screen<CollectionView> screen({.title = "code.uitopbar.5", .music = SoundCategory::CollectionView});

static void Alert(const char* key) { UIAlert::Show(Localizer::LT(key)); }

// ---- the book ----

void CollectionView::ShowScenes() { ViewLoader::Instance().Push(game::ViewType::CutsceneCollectionView); }
void CollectionView::MoveToIntroTutorial() { IntroTutorial::OfferTale(); }

/// As good as he can become without waking. Pages may change him: he is never the company's own record.
static Ptr<ActorSchema> MakeSample(const RaceData& race, const ActorBalanceData& rules) {
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = race.type;
    if (const Ptr<ActorSchema> own = Session::Instance().Team().FindActorByRaceType(race.type)) hero->_id = own->_id;
    hero->grade = ActorBalanceData::GetActorMaxGrade();
    hero->encLevel = rules.GetActorMaxEnchantLevel(hero->grade);
    hero->level = hero->MaxLevel();
    for (const auto& entry : race.actorSkillList) {
        const SkillData* skill = RowOf::Skill(entry->skillType);
        const bool isOfAttribute =
            std::ranges::any_of(race.attrDatas, [&](const auto& attr) { return attr->refSkillType == entry->skillType; });
        if (skill && skill->maxLevel > 1 && !isOfAttribute) hero->skills.push_back(SkillSchemaUtil::CreateSkillSchema(skill->skillId, 1));
    }
    for (const auto& data : race.attrDatas) {
        const auto attr = std::make_shared<ActorAttrSchema>();
        attr->type = data->attrType;
        attr->level = data->defaultLevel;
        hero->attrs.push_back(attr);
    }
    return hero;
}

void CollectionView::OnStartup() {
    const ActorBalanceData* rules = BalanceManager::GetActorBalanceData();
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const int32_t race : rules ? rules->CachedHeroRaceType() : List<int32_t>(Empty)) {
        const RaceData* data = rules->FindRaceData(race);
        if (data && !(data->contentsFilter & int32_t(RaceContentsFilter::NoCollection))) heroes.push_back(MakeSample(*data, *rules));
    }
    Switch(switcherVisibleActorDetailPopup, false);
    if (listActor) {
        listActor->SetSourceList(heroes);
        SetupFilter();
        listActor->Renew();
        const int32_t race = std::exchange(Param()->startupActorRaceType, -1);
        SelectHero([race](UIActorListElem& element) { return element.Source()->race == race; });
    }
    const String mode = std::exchange(Param()->startupMode, Empty);
    if (tabMode) tabMode->Init(mode.empty() ? String("HeroStory") : mode);
}

void CollectionView::SetupFilter() {
    const auto filter = std::make_shared<ActorFilterContext>();
    filter->raceContentsFilter =
        int32_t(RaceContentsFilter::AllBattle) | int32_t(RaceContentsFilter::NoCollection) | int32_t(RaceContentsFilter::NoAvailable);
    filter->isCollectionView = filter->isAscending = true;
    UIActorFilterPopup::Apply(*filter, *listActor);
    if (!actorFilterPopup) return;
    actorFilterPopup->Set(filter, [this, filter](bool canRenew) {
        UIActorFilterPopup::Apply(*filter, *listActor);
        if (!canRenew) return;
        const Ptr<ActorSchema> before = SelectedActorSchema();
        listActor->Renew();
        SelectHero([&](UIActorListElem& element) { return element.Source() == before; });
    });
}

/// The first of all where he isn't among them.
void CollectionView::SelectHero(const Func<bool(UIActorListElem&)>& wanted) {
    listActor->SelectAndFocus(wanted);
    if (!SelectedActorSchema()) listActor->SelectIndex(0);
}

void CollectionView::OnCleanup() {
    if (tabMode) Param()->startupMode = tabMode->Source();
    const Ptr<ActorSchema> hero = SelectedActorSchema();
    Param()->startupActorRaceType = hero ? hero->race : -1;
    if (listActor) {
        listActor->customFilter = nullptr;
        listActor->customSorter = nullptr;
        listActor->Clear();
    }
}

void CollectionView::OnContextEntered(ViewContext& context) {
    CloseActorDetailPopup();
    auto* page = dynamic_cast<CollectionViewContext*>(&context);
    if (const Ptr<ActorSchema> hero = SelectedActorSchema(); page && hero) page->OnSelectedActor(hero);
}
void CollectionView::OnSelectedActor(UIActorListElem& element) {
    if (auto* page = GetCurrentViewContext<CollectionViewContext>()) page->OnSelectedActor(element.Source());
    if (BackgroundSoundManager::HasInstance()) BackgroundSoundManager::Instance().OnActorSelectedByCollectionView(element.Source()->race);
}

void CollectionView::RefreshSelectedActorRelatedInfos() {
    if (listActor) listActor->RefreshSelectedElems();
}

void CollectionView::OpenActorDetailPopup() {
    const Ptr<ActorSchema> hero = SelectedActorSchema();
    if (!actorDetailPopup || !hero) return;
    Switch(switcherVisibleActorDetailPopup, true);
    actorDetailPopup->OnHideBtnPressed = [this] { CloseActorDetailPopup(); };
    actorDetailPopup->InitTabMode("All");
    actorDetailPopup->Refresh(hero);
}
void CollectionView::CloseActorDetailPopup() { Switch(switcherVisibleActorDetailPopup, false); }

void CollectionViewContext::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    if (infoActor) infoActor->SetSource(hero, UIActorInfoParam::Own());
    if (modelViewer) modelViewer->SetActorRaceType(hero->race, hero->costume).Refresh();
    if (listSkill) listSkill->SetSourceListFromActorSchema(hero);
}

// ---- costumes ----

void CollectionViewContextHeroCostume::OnStartup() {
    if (wardrobe) wardrobe->ChosenEvent.Add(this, [this] { TryOn(); });
}
void CollectionViewContextHeroCostume::OnCleanup() {
    if (!wardrobe) return;
    if (View() && wardrobe->Chosen()) Param()->startupSelectedCostumeType = wardrobe->Chosen()->costumeType;
    wardrobe->ChosenEvent.RemoveAllOf(this);
    wardrobe->Clear();
}

void CollectionViewContextHeroCostume::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    CollectionViewContext::OnSelectedActor(hero);
    if (wardrobe) wardrobe->Show(hero, std::exchange(Param()->startupSelectedCostumeType, -1));
}
void CollectionViewContextHeroCostume::TryOn() {
    Switch(switcherIsOwned, !wardrobe->Chosen()->isLocked);
    if (modelViewer) modelViewer->SetActorRaceType(wardrobe->Chosen()->raceType, wardrobe->Chosen()->costumeType).Refresh();
}

void CollectionViewContextHeroCostume::ShowWhere() {
    if (wardrobe) wardrobe->ShowWhere();
}

void CollectionViewContextHeroCostume::OnTouch(bool isDown) {
    if (!isDown && isTap && modelViewer) modelViewer->ChangeCharacterState("victory1");
    isTap = isDown;
}
void CollectionViewContextHeroCostume::OnDrag(Vec2 delta) {
    constexpr float TurnsByUnit = 0.6f;  // degrees
    isTap = false;
    if (modelViewer) modelViewer->RotateModel(-delta.x * TurnsByUnit, false);
}
void CollectionViewContextHeroCostume::ChangeOrientationPortrait() {
    const auto param = std::make_shared<PortraitModelViewParam>();
    param->actorSchema = wardrobe ? wardrobe->TriedOn() : nullptr;
    if (param->actorSchema) ViewLoader::Instance().Push(game::ViewType::PortraitModelView, param);
}

// ---- the ranking ----

void UIActorBattlePowerRankingListElem::OnRefresh() {
    if (!Source()) return;
    const UIActorBattlePowerRankingInfoSource& row = *Source();
    if (infoActor) infoActor->SetSource(row.actor);
    const Ptr<GuildSchema> house = row.team ? row.team->guild : nullptr;
    if (infoGuild && house) infoGuild->SetSource(house);
    if (labelTeamName) labelTeamName->SetPlainText(row.team ? row.team->name : String(Empty));
    if (listMedal) {
        List<int32_t> medals = Empty;
        if (row.team && row.actor)
            medals = BalanceManager::GetMedalBalanceData()->GetAvailableMedals(TimeUtil::GetCurrentServerTick(), row.team->medals);
        std::erase_if(medals, [&row](int32_t medal) {  // those of the company's other heroes say nothing about this one
            return MedalUtil::GetCategory(medal) == int32_t(MedalCategoryType::ActorRank) &&
                   MedalUtil::GetSubType(medal) != row.actor->race;
        });
        MedalUtil::Sort(medals);
        listMedal->SetSourceList(medals).Renew();
    }
    const bool isOwn = row.team && row.team->_id == Session::Instance().Team()._id;
    AnswerLayout(
        [&row](LabelFormatterValueType value) -> FormatValue {
            switch (value) {
                case LabelFormatterValueType::Rank:
                    return row.rank;
                case LabelFormatterValueType::BattlePower:
                    return row.battlePower;
                case LabelFormatterValueType::ChallengeAchievementProgress:
                    return row.challengeAchievementProgress;
                case LabelFormatterValueType::None:
                    break;
            }
            return String();
        },
        [&](LabelFormatterConditionType condition) {
            if (condition == LabelFormatterConditionType::HasGuild) return house != nullptr;
            return condition == LabelFormatterConditionType::Always ||
                   (row.team && isOwn == (condition == LabelFormatterConditionType::IsMyTeam));
        });
}
void UIActorBattlePowerRankingListElem::ShowMedal(UIMedalListElem& medal) {
    const auto place = std::make_shared<UITooltipParam>();
    place->showPosPivot = Pivot::Top;
    place->tooltipPivot = Pivot::Bottom;
    UIMessageTooltip::Show(medal.Object(), MedalDescTool::GetMedalName(medal.Source()), MedalDescTool::GetMedalDesc(medal.Source()), place);
}

void CollectionViewContextHeroRanking::OnEnter() {
    isTop = true;
    if (rankTab) rankTab->Init("Top");
    ShowWhenPostable();
}

void CollectionViewContextHeroRanking::OnSelectedActor(const Ptr<ActorSchema>& hero) {
    CollectionViewContext::OnSelectedActor(hero);
    top = near = {};
    Ask(-1);
}

void CollectionViewContextHeroRanking::OnRankTab(const String& tab) {
    isTop = tab == "Top";
    if (labelRankingTitle)
        labelRankingTitle->SetText(
            Localizer::LT(isTop ? "code.collectionviewcontextheroranking.1" : "code.collectionviewcontextheroranking.2"));
    if (Current().known.Find(Current().page)) Show();
    else if (View() && View()->SelectedActorSchema()) Ask(Current().page);
}

void CollectionViewContextHeroRanking::Turn(int32_t offset) {
    Pages& pages = Current();
    const int32_t page = pages.page + offset;
    if (pages.page < 0 || page < pages.first || page > pages.last) return Alert("code.collectionviewcontextheroranking.5");
    if (!pages.known.Find(page)) return Ask(page);
    pages.page = page;
    Show();
}

/// The page that is seen changes with the answer: when none comes, the old one stays.
void CollectionViewContextHeroRanking::Ask(int32_t page) {
    const Ptr<ActorSchema> hero = View()->SelectedActorSchema();
    if (!hero) return;
    Switch(switcherWaitForResponse, true);
    const auto isAwaited = [this, question = ++asked] {
        if (question != asked) return false;
        Switch(switcherWaitForResponse, false);
        return true;
    };
    AskServer<GameRequest::GetActorBattlePowerRankingPaged>(
        this, {hero->race, isTop, page},
        [this, isAwaited, wasTop = isTop](const auto& answer) {
            if (!isAwaited()) return;
            RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(answer.pageRanks, answer.pageTopRank, answer.page2ndRank);
            Rows rows = Empty;
            for (const auto& place : answer.pageRanks) {
                const auto row = std::make_shared<UIActorBattlePowerRankingInfoSource>();
                row->rank = place->cachedRank;
                row->battlePower = int32_t(place->s);
                for (const auto& team : answer.teams)
                    if (team->_id == place->m) row->team = team;
                if (row->team) row->team->guild = FindRecord(answer.guilds, &GuildSchema::_id, row->team->guildId.View());
                for (const auto& rank : answer.actorRanks)
                    if (rank->teamId == place->m) {
                        row->actor = rank->ToActorSchema();
                        row->challengeAchievementProgress = rank->challengeProgress;
                    }
                rows.push_back(row);
            }
            Pages& pages = wasTop ? top : near;
            if (answer.maxPageIndex < pages.last) pages.known.clear();
            pages.first = answer.minPageIndex;
            pages.last = answer.maxPageIndex;
            pages.page = answer.page;
            pages.known[answer.page] = rows;
            Show();
        },
        [this, isAwaited] {
            if (isAwaited() && Current().page >= 0) Show();
        });
}

void CollectionViewContextHeroRanking::Show() {
    const Pages& pages = Current();
    const Rows* rows = pages.known.Find(pages.page);
    Switch(switcherHasPrevPage, pages.page > pages.first);
    Switch(switcherHasNextPage, pages.page < pages.last);
    Switch(switcherIsEmpty, !rows || rows->empty());
    Switch(switcherNoSelectedRank, true);
    if (!listRanks) return;
    listRanks->SetSourceList(rows ? *rows : Rows(Empty)).Renew();
    listRanks->SelectIndex(0);
    if (!isTop)
        listRanks->SelectAndFocus(
            [own = Session::Instance().Team()._id](auto& element) { return element.Source()->team && element.Source()->team->_id == own; });
}

/// He stands beside the list as his company has dressed him.
void CollectionViewContextHeroRanking::OnSelectedRank(UIActorBattlePowerRankingListElem& element) {
    const Ptr<ActorSchema> hero = element.Source()->actor;
    Switch(switcherNoSelectedRank, !hero);
    if (hero && modelViewer) modelViewer->SetActorRaceType(hero->race, hero->costume).Refresh();
}

void CollectionViewContextHeroRanking::ShowRankDetailPopup() {
    const Ptr<UIActorBattlePowerRankingInfoSource> row = listRanks ? listRanks->Source() : nullptr;
    if (!row || !row->team || !row->actor) return;
    if (row->team->hideActorRankDetail) return Alert("Error_Actor_NotOpenedActorRankDetail");
    AskServer<GameRequest::GetActorRankDetailInfo>({row->team->_id, row->actor->race}, [row](const auto& answer) {
        if (!answer.actor) return;
        for (const auto& item : answer.equips)
            if (item && item->CachedItemData())
                ActorSchemaUtil::SetEquipItemToActor(*answer.actor, ItemSchemaUtil::GetEquippedSlotType(*item, 0, true), item, nullptr, 0);
        UIActorRankingDetailPopup::Show(*row->team, row->rank, answer.actor, nullptr);
    });
}

void UIActorRankingDetailPopup::Show(const TeamSchema& team, int32_t rank, const Ptr<ActorSchema>& actor, UIPopupCallback callback) {
    auto* popup =
        UIPopupBase::Show<UIActorRankingDetailPopup>("Ui/Popup/ActorRankingDetailPopup/ActorRankingDetailPopup", std::move(callback));
    if (!popup) return;
    // A company's name is nobody's markup.
    popup->labelTeamName->SetPlainText(rank < 1 ? Localizer::LTFormat("code.uiactorrankingdetailpopup.2", team.name)
                                                : Localizer::LTFormat("code.uiactorrankingdetailpopup.1", rank, team.name));
    Switch(popup->switcherHasGuild, team.guild != nullptr);
    if (popup->infoGuild && team.guild) popup->infoGuild->SetSource(team.guild);
    popup->infoActor->SetSource(actor, UIActorInfoParam::Own());
    popup->tabMenu->Init("Equip");
}
void UIActorRankingDetailPopup::ChangeContext(const String& name) {
    Switch(switcherShowAbility, name == "Ability");
    List<Ptr<ItemSchema>> worn = Empty;
    for (const auto& item : std::as_const(*infoActor->Source()).GetPresetEquips(0))
        if (item && ItemTypeUtil::IsRune(item->type) == (name == "Rune")) worn.push_back(item);
    listEquip->SetSourceList(worn).Renew();
    game::Show(objNothing, worn.empty());
}
void UIActorRankingDetailPopup::LookCloser(UIItemListElem& element) {
    const auto about = std::make_shared<UIItemInfoParam>();
    about->targetActorSchema = infoActor->Source();
    UIItemSheetPopup::Show(element.Source(), about);
}

void CollectionViewContextHeroRanking::ShowWhenPostable() {
    const int64_t left = Session::Instance().Team().lastActorRankPostTime +
                         BalanceManager::GetActorBalanceData()->actorBattlePowerRankingPostDelay - TimeUtil::GetCurrentServerTick();
    Switch(switcherCanPost, left <= 0);
    Write(labelPostBtn, String(Empty));
    if (left <= 0) return;
    TimeEventSystem::Attach(Object())
        .SetTimeout("PostTimeout", TimeEventPriority::High, left)
        .SetOnUpdate([this](int64_t remaining) {
            Write(labelPostBtn,
                  Localizer::LTFormat("code.uiactorbattlepowerrankingpopup.3", TimeFormatter::GetSpecifiedTimeString(remaining, 2)));
        })
        .SetOnTime([this](int64_t) {
            ShowWhenPostable();
            return TimeEventOnTimeResult::StopRunning;
        });
}
void CollectionViewContextHeroRanking::OnExit() { TimeEventSystem::Attach(Object()).Clear(); }

void CollectionViewContextHeroRanking::PostBattlePower() {
    const Ptr<ActorSchema> hero = View()->SelectedActorSchema();
    if (!hero || hero->_id == NilId) return Alert("code.collectionviewcontextheroranking.3");
    AskServer<GameRequest::PostActorBattlePowerOnRanking>({hero->race}, [self = Ref<CollectionViewContextHeroRanking>(this)](const auto&) {
        Session::Instance().Team().lastActorRankPostTime = TimeUtil::GetCurrentServerTick();
        Alert("code.collectionviewcontextheroranking.4");
        if (!self) return;
        self->ShowWhenPostable();
        self->top = self->near = {};
        if (self->rankTab && self->isTop) self->rankTab->SetSourceOnly("Near");
        else self->Ask(-1);
    });
}

}  // namespace game
