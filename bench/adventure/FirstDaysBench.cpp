#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <set>
#include <vector>

#include "account/hero/ActorGrowth.h"
#include "account/hero/GrowthAdvice.h"
#include "account/inn/InnDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/GameOptionManager.h"
#include "account/team/SquadSchemaUtil.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/ground/Ground.h"
#include "battle/rules/stage/BattleViewParam.h"
#include "battle/show/report/ReportViewParam.h"
#include "core/SaveSettings.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/GameType.h"
#include "data/InnRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/WorldBossRecords.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Battles.h"
#include "screens/adventure/quests/UIQuestChaseSource.h"
#include "screens/boss/WorldBossUtil.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/hero/AwakeningPopups.h"
#include "screens/parts/menu/NextStep.h"
#include "screens/social/ConfirmMailSequence.h"
#include "tests/adventure/RoadWalker.h"

using namespace game;

namespace {

/// A new company that walks the road by itself, so many minutes each evening, with nothing but what it earns.
class FirstDays : public RoadWalker {
public:
    FirstDays() {
        fights = true;
        Battles::shortest = 0;  // these fight an evening in seconds
        BeginOnTheRoad();
        breath = std::chrono::microseconds(200);
        patience = 3;
        app.drawnOf = 20;
        Ground::load = [](const String& mesh) { return ReadFile("build/content/navmesh/" + mesh + ".navmesh"); };
        TutorialManager::SetSuppressStartTutorial(false);
        app.beforeFrame = [usual = app.beforeFrame](float seconds) {
            usual(seconds);
            SkipLesson();
            constexpr std::chrono::milliseconds Answer(2);  // others may use this machine, too
            if (GameClient::Instance().HasAnyRequest()) std::this_thread::sleep_for(Answer);
        };
        GameOptionManager::Instance().SetAutoBattleMode(AutoBattleModeType::FullAuto);
    }
    ~FirstDays() override { Ground::load = nullptr; }
    void TestBody() override {}

    void Evening(int day, double minutes) {
        lamps = won = lost = 0;
        today = day;
        outings.clear();
        seconds = day > 1 ? Homecoming : 0;
        hasCollected = day > 1;
        bool wasInReport = false;
        const auto isInTheMiddle = [&] { return !IsIn(ViewType::AdventureView) && seconds < (minutes + 10) * 60; };
        for (int glance = 0; (seconds < minutes * 60 && !HasNoOil()) || isInTheMiddle(); seconds += Passes()) {
            Step(++glance);
            constexpr int Scene = 200;  // in which it waits for hands
            if (glance % Scene == 0 && IsIn(ViewType::BattleView)) PressOnly("Skip");
            ComeFromCamp();
            if (IsIn(ViewType::ReportView) && !std::exchange(wasInReport, true)) {
                const bool isWon = Note();
                lamps += isWon;
                losses = isWon ? 0 : losses + 1;
            }
            if (wasInReport && IsIn(ViewType::AdventureView)) {
                wasInReport = false;
                Grow();
                Awaken();
                if (day == 1) WriteCompany();  // it grows by a third in one evening
                seconds += Looks;
                rested = 0;
                if (losses > 0) Practise();
            } else if (IsTooWeak()) {
                Do("key escape\n sleep 1");
                Practise();
            } else if (IsIn(ViewType::AdventureView) && !MainQuest()) {
                if (!SetOut()) Practise();  // all lamps burn
                Awaken();
            }
        }
        if (won + lost == 0 || !IsIn(ViewType::AdventureView)) std::printf("stuck: %s\n", Texts().c_str());
        Tell(day, seconds / 60);
    }
    /// Its servers and its device, for somebody who plays on by hand.
    void KeepIn(const std::string& folder) {
        Do("sleep 3");
        GameClient::Instance().Disconnect();
        sandbox->Rest();
        SaveSettings();  // else they change while they are copied
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder + "/home");
        for (const char* part : {"state", "data"})
            std::filesystem::copy(home / part, std::filesystem::path(folder) / (part == std::string("data") ? "home/data" : part),
                                  std::filesystem::copy_options::recursive);
    }
    void Sleep() {
        TimeUtil::SyncTick(evening += PlanSchemaUtil::OneDay);
        GameClient::Instance().Disconnect();
        Do("wait \"Step onto the road\" 9000\n tap \"Step onto the road\"");
        FramesUntil([] { return IsIn(ViewType::AdventureView) || IsIn(ViewType::CampView); });
        Frames(100);
        TakeGifts();
        Collect();
    }

    std::string missed;  // that an evening should have had

private:
    static constexpr float Frame = 0.05f;
    static constexpr double Homecoming = 300, Looks = 25;  // seconds for gifts, and for what a fight has brought: hands aren't so quick

    /// It gives what belongs to it all the same.
    static void SkipLesson() {
        const TutorialData* lesson = TutorialManager::HasInstance() ? TutorialManager::Instance().CurTutorial() : nullptr;
        if (!lesson || ViewLoader::Instance().IsLoading()) return;
        if (lesson->skippable) TutorialManager::Instance().SkipCurTutorial();
        else TutorialManager::Instance().ClearCurTutorialAndDelayedTutorial();
    }

    /// Servers answer at once, however busy this machine is.
    static float Passes() { return GameClient::Instance().HasAnyRequest() ? Frame / 50 : Frame; }
    static int32_t Oil() { return Team().GetCurEnergy(Now()); }
    static bool HasNoOil() {
        constexpr int32_t Battle = 5;
        return IsIn(ViewType::AdventureView) && Oil() < Battle;
    }
    /// The lamp tells how strong one should be. Whoever isn't practises first, but not for ever.
    bool IsTooWeak() {
        const auto* lamp = IsIn(ViewType::AdventureView) ? App().GetWorld().Find<UIAdventureEntryPopup>() : nullptr;
        if (!lamp || !lamp->Object().IsActive()) return false;
        const int32_t asked = lamp->Stage().suggestedBattlePower;
        constexpr int Rests = 2;
        constexpr float Unled = 1.1f;  // nobody listens to what is called out: that takes a little more than advised
        return rested < Rests && float(Team().CalcSquadBattlePower(0)) < float(asked) * Unled;
    }
    struct Fight {
        int day;
        int32_t advised, own;  // 0: nobody advises anything there
        bool isWon;
        bool IsEven() const { return float(advised) >= 0.8f * float(own) && float(advised) <= 1.2f * float(own); }
    };
    /// What is advised there, and what those have who have fought.
    static Fight FightOf(const ReportViewParam& report) {
        const BattleViewParam* battle = report.battle.get();
        Fight fight{0, 0, 0, report.isWin};
        if (!battle) return fight;
        if (battle->contentsType == BattleContentsType::WorldBoss) {
            const ArenaBalanceData& rows = ArenaRows();
            const WorldBossData* boss = rows.GetLastWorldBossData(Now());
            const int32_t candles = Session::Instance().TeamSaveData()->GetLastWorldBossDegree(boss->season);
            fight.advised = rows.CalcSuggestedBattlePower(GameType::Make(GameCategoryType::WorldBoss, boss->season, candles), -1, false);
            fight.own = WorldBossUtil::PowerAlone(*boss);
        } else if (battle->stageData && battle->contentsType != BattleContentsType::SurvivalPvp) {
            const MissionData* mission = RowOf::Mission(battle->missionType);
            fight.advised = mission ? mission->GetBattlePower(mission->GetDegreeByStageId(battle->stageData->stageId)) : 0;
            if (fight.advised <= 0) fight.advised = SuggestedTeamBattlePowerCalculator::Calc(battle->squadIdx, *battle->stageData);
            fight.own = Team().CalcSquadBattlePower(battle->squadIdx);
        }
        return fight;
    }
    /// `leads`: the camp has named it.
    bool Note(const char* where = nullptr, bool leads = false) {
        Fight fight = FightOf(*ViewLoader::Instance().GetViewParam<ReportViewParam>(ViewType::ReportView));
        fight.day = today;
        ++(fight.isWon ? won : lost);
        if (fight.advised > 0 && leads) fought.push_back(fight);
        if (!fight.isWon && (leads ? fight.advised > 0 : !where)) lastDefeat = today;
        if (std::getenv("TRACE")) {
            const std::string quest = MainQuest() ? std::string(MainQuest()->Data().name.View()) : "the end";
            std::printf("  %s, power %d of %d, %s\n", where ? where : quest.c_str(), fight.own, fight.advised,
                        fight.isWon ? "won" : "lost");
            std::fflush(stdout);
        }
        return fight.isWon;
    }
    /// To where the camp's way out leads, and into the fight there, if it is one. False: he has been everywhere today.
    bool SetOut() {
        constexpr int Often = 3, Patience = 12000;  // frames
        UIPopupBase::CloseAllPopup();
        Do("sleep 1");
        const NextStep step = NextStep::Find();
        if (!step.go || ++outings[step.kind] > Often) return false;
        beyondStory.insert(step.kind);
        const std::string where = std::string(step.title.View()) + ", " + std::string(step.place.View());
        step.Follow();
        Do("sleep 2");
        bool hasFought = false, isWon = false;
        int idle = 0, reads = 0, shut = 0;
        for (int frame = 1; frame < Patience; ++frame, seconds += Passes()) {
            Step(frame);
            if (IsIn(ViewType::ReportView) && !std::exchange(hasFought, true)) isWon = Note(where.c_str(), true);
            constexpr int Reading = 200;
            if (IsIn(ViewType::ReportView) && ++reads > Reading) break;
            if (IsIn(ViewType::ReportView) || IsIn(ViewType::BattleView) || ViewLoader::Instance().IsLoading() ||
                GameClient::Instance().HasAnyRequest())
                continue;
            if (hasFought && isWon && IsIn(ViewType::SurvivalPvpView)) hasFought = false, reads = 0;  // the next door, until one stays shut
            if (hasFought || (favour && favour->GetState() == QuestStateType::Completed)) break;
            constexpr int Walk = 6000, Glance = 40;  // an errand leads to several places
            if (IsIn(ViewType::AdventureView)) {
                const Ptr<UIQuestChaseSource> chased = QuestChaseManager::Instance().Source();
                Quest* asked = chased ? chased->TargetQuest() : nullptr;  // the last one stays there until the next is taken on
                if (!favour && asked && asked->GetState() != QuestStateType::Completed) favour = asked;
                if (++idle > Walk) break;
            }
            if (frame % Glance != 0) continue;
            constexpr int Tries = 3;  // a battle may be about to begin
            shut = TakesPart() || IsIn(ViewType::AdventureView) ? 0 : shut + 1;
            if (shut >= Tries) break;
        }
        if (!hasFought && std::getenv("TRACE")) std::printf("  %s: no fight. %s\n", where.c_str(), Texts().c_str()), std::fflush(stdout);
        favour = nullptr;
        seconds += Looks;
        GoBackToRoad();
        Grow();
        return true;
    }
    /// The next button on the way into a fight, on whatever page he has been led to.
    bool TakesPart() {
        if (IsIn(ViewType::AdventureView)) return PressOnly("I'll see to it");
        if (IsIn(ViewType::SquadView)) return PressOnly("Fill all") || PressOnly("Ready");
        for (const char* button :
             {"Solo", "Go", "NextSquad", "Choose", "Ready", "FaceHim", "Open", "Knock", "GoIn", "Begin", "FirstSquads"})
            if (Touch(button)) return true;
        return false;
    }
    /// Some fights end there, or its way out has led on to a page: nothing there leads back by itself, and an evening would go by.
    void ComeFromCamp() {
        constexpr int Patience = 200;  // frames
        const bool isElsewhere = !IsIn(ViewType::AdventureView) && !IsIn(ViewType::BattleView) && !IsIn(ViewType::ReportView);
        strayed = isElsewhere && !ViewLoader::Instance().IsLoading() && !GameClient::Instance().HasAnyRequest() ? strayed + 1 : 0;
        if (strayed == 0 || (!IsIn(ViewType::CampView) && strayed < Patience)) return;
        if (std::getenv("TRACE")) std::printf("  in the camp: %s\n", Texts().c_str());
        GoBackToRoad();
    }
    void GoBackToRoad() {
        UIPopupBase::CloseAllPopup();
        if (IsIn(ViewType::AdventureView)) return;
        if (ViewLoader::Instance().HasViewInStack(ViewType::AdventureView))
            ViewLoader::Instance().BackTo(ViewType::AdventureView, Unasked());
        else ViewLoader::Instance().Push(ViewType::AdventureView);
        if (!FramesUntil([] { return IsIn(ViewType::AdventureView); })) std::printf("stuck: %s\n", Texts().c_str());
        Do("sleep 2");
    }
    /// Whoever is beaten takes what waits for him, and goes back to an earlier lamp for a while.
    void Practise() {
        losses = 0;
        ++rested;
        if (!std::exchange(hasCollected, true)) Collect();
        std::vector<int32_t> lit;
        for (const auto& point : Team().adventure->points)
            if (point->GetRank(0) > 0 && point->pointUid < 1000) lit.push_back(point->pointUid);
        std::ranges::sort(lit);
        size_t back = 3;  // where he surely wins
        for (int i = 0; i < 5 && !lit.empty() && !HasNoOil(); ++i) {
            const int32_t last = lit[lit.size() - std::min(lit.size(), back)];
            const std::string trouble = Do("lamp " + std::to_string(last) + "\n sleep 1");
            constexpr int Patience = 8000;
            bool isOver = false;
            for (int frame = 0; frame < Patience && !(isOver && IsIn(ViewType::AdventureView)); ++frame) {
                Step(frame);
                ComeFromCamp();
                if (!IsIn(ViewType::ReportView) || std::exchange(isOver, true)) continue;
                if (!Note("practice")) back += 3;
            }
            if (!isOver) std::printf("no practice at %d (%s): %s\n", last, trouble.c_str(), Texts().c_str());
            seconds += 60 + Looks;
        }
        Grow();
    }
    void Grow() {
        WriteAdvised();
        const std::string trouble = Do("grow");
        if (!trouble.empty()) std::printf("%s: %s\n", trouble.c_str(), Texts().c_str());
    }
    /// Whoever is ready to wake does so in a battle of his own.
    void Awaken() {
        for (const Ptr<ActorSchema>& hero : Team().actors) {
            if (!IsIn(ViewType::AdventureView) || ActorGrowth::GetAwakeningStage(*hero) == 0 || wakers[hero->race] == Team().level)
                continue;
            wakers[hero->race] = Team().level;  // who isn't strong enough tries again when the company has grown
            Do("key escape\n sleep 1");
            UIAwakeningEntryPopup::Show(hero, nullptr);
            Do("sleep 1");
            auto* entry = App().GetWorld().Find<UIAwakeningEntryPopup>();
            if (!entry) continue;
            entry->StartBattle();
            constexpr int Patience = 8000;
            bool hasBegun = false;
            for (int frame = 1; frame < Patience && !(hasBegun && IsIn(ViewType::AdventureView)); ++frame) {
                Step(frame);
                ComeFromCamp();
                hasBegun = hasBegun || IsIn(ViewType::BattleView);
            }
            seconds += 60 + Looks;
            if (std::getenv("TRACE")) std::printf("  hero %d %s\n", hero->race, hero->awkLevel > 0 ? "is awake" : "sleeps on");
            return Grow();
        }
    }
    bool PressOnly(const std::string& words) { return Texts().find("[" + words + "]") != std::string::npos && Touch("\"" + words + "\""); }
    /// By its name, whatever stands on it.
    bool Touch(const std::string& button) {
        const double before = std::exchange(patience, 0.3);  // something may lie over it
        const std::string trouble = Do("tap " + button + "\n sleep 1.5");
        patience = before;
        if (!trouble.empty() && std::getenv("TRACE")) std::printf("  %s\n", trouble.c_str());
        return trouble.empty();
    }
    bool IsWaiting() {
        if (!GameClient::Instance().HasAnyRequest() && !ViewLoader::Instance().IsLoading()) return false;
        Do("sleep 0.3");
        return true;
    }
    bool Answer() {
        for (const char* button : {"Back to the table", "Take this hero", "This one", "Into the bag", "Turn over", "Put away", "Welcome",
                                   "Not now", "Take it", "Take"})
            if (PressOnly(button)) return true;
        return false;
    }
    /// The day's gift, what waits on the festival's pages, and tickets.
    void TakeGifts() {
        if (!ComesHome()) return;
        Do("sleep 2");
        Touch("DailyGift");
        constexpr int Touches = 150;
        std::set<std::pair<int, int32_t>> seen;
        bool isLastRound = false;
        for (int touch = 0; touch < Touches; ++touch) {
            if (IsWaiting() || Answer()) continue;
            if (!IsIn(ViewType::CampView)) {  // the card lies on Orrela's table
                UIPopupBase::CloseAllPopup();
                Do("sleep 1");
                continue;
            }
            const int64_t now = Now();
            const UnifiedEvents events = UnifiedEventKind::Running(now);
            const auto next = std::ranges::find_if(events, [&](const auto& event) {
                return event->CanGetReward(now) && seen.insert({int(event->eventType), event->subType}).second;
            });
            if (next == events.end() && std::exchange(isLastRound, true)) break;
            if (next == events.end()) {  // something may have lain over a gift
                seen.clear();
                continue;
            }
            UIPopupBase::CloseAllPopup();
            Do("sleep 1");  // it fades
            UIUnifiedEventPopup::Show(*next, nullptr);
            Do("sleep 1");
        }
        UIPopupBase::CloseAllPopup();
        const std::string trouble = Do("sleep 1\n tap Bag\n sleep 2\n tap \"To use\"\n sleep 1\n tap \"Tickets\"\n sleep 1");
        if (!trouble.empty()) std::printf("%s: %s\n", trouble.c_str(), Texts().c_str());
        for (int touch = 0; touch < Touches; ++touch) {
            if (IsWaiting()) continue;  // for what comes of a ticket
            if (Texts().find("[Tickets left") != std::string::npos) Do("tap 356 240\n sleep 0.5");
            if (Answer() || PressOnly("Use")) continue;
            if (Texts().find("[To use]") != std::string::npos) break;
            Do("sleep 1");
        }
        UIPopupBase::CloseAllPopup();
        Do("grow\n key escape\n sleep 2");
        UIPopupBase::CloseAllPopup();
        Do("tap Squad\n sleep 2\n tap \"Fill all\"\n sleep 1\n tap \"Ready\"\n sleep 2");
    }
    /// What waits in the lists of things done, and Orrela's free cards.
    void Collect() {
        UIPopupBase::CloseAllPopup();
        Do("open AchievementView\n sleep 1");
        for (const char* page : {"Today", "Growing", "On the road"}) {  // the button is there for two gifts and more
            Press(page);
            if (Touch("TakeAll") || Touch("Take")) Do("key escape\n sleep 0.5");
        }
        UIPopupBase::CloseAllPopup();
        for (const auto& letter : Team().mails)
            if (letter->sender.starts_with('$')) letters += " letter from " + std::string(Localizer::LT(letter->sender.substr(1)).View());
        bool hasRead = Team().mails.empty();
        if (!hasRead) ConfirmMailSequence::Run(Team().mails, {[&hasRead](bool) { hasRead = true; }});
        FramesUntil([&] { return hasRead; });
        UIPopupBase::CloseAllPopup();
        Do("open ShopView\n sleep 2");
        for (int card = 0; card < 2 && Touch("TurnFreeCard"); ++card) TurnCards();
        constexpr int32_t TenCards = 1000;  // in Amber
        if (Team().crystal >= TenCards && PressOnly("Ten")) TurnCards();
        if (IsIn(ViewType::GotchaPickView)) TurnCards();  // of a gift
        GoBackToRoad();
        Grow();
    }
    void TurnCards() {
        constexpr int Touches = 40;
        for (int touch = 0; touch < Touches && !PressOnly("Into the bag"); ++touch)
            if (std::ranges::none_of(std::initializer_list<const char*>{"Draw, free", "Draw", "Trade", "Back to the table", "Turn over"},
                                     [this](const char* button) { return PressOnly(button); }))
                Do("sleep 1");
    }
    bool Press(const std::string& words) {
        return Texts().find(words) != std::string::npos && Do("tap \"" + words + "\"\n sleep 1.5").empty();
    }
    void Step(int glance) {
        const int64_t now = Now();
        App().Frame(Frame);
        // Stuns and blessings of great bosses' fights go by the servers' time.
        if (IsIn(ViewType::BattleView)) TimeUtil::SyncTick(std::max(now + int64_t(Frame * 1000), Now()));
        if (GameClient::Instance().HasAnyRequest() || ViewLoader::Instance().IsLoading()) std::this_thread::sleep_for(breath);
        if (IsIn(ViewType::ReportView) || glance % 4 == 0) GoOn();
    }
    void Tell(int day, double minutes) {
        const TeamSchema& team = Team();
        std::string opened = std::exchange(letters, {}), levels;
        for (const auto& slot : team.GetSquad(0)->slots)
            if (const auto hero = slot ? team.FindActor(slot->actorId) : nullptr)
                levels += " " + std::to_string(hero->level) + "*" + std::to_string(hero->grade) + "+" + std::to_string(hero->encLevel) +
                          "/" + std::to_string(hero->GetAllPresetEquips().size());
        for (const auto& name : EnumNames(static_cast<UnlockId*>(nullptr))->names)
            if (name.value && UnlockDescTool::IsUnlocked(name.value) && open.insert(name.value).second)
                opened += " " + std::string(name.name);
        for (const auto& hero : team.actors)
            if (heroes.insert(hero->race).second) opened += " hero " + std::to_string(hero->race);
        const int64_t now = Now();
        for (const auto& event : UnifiedEventKind::Running(now))
            if (events.insert({int(event->eventType), event->subType}).second)
                opened += " event " + std::to_string(int(event->eventType)) + "." + std::to_string(event->subType);
        const auto meetPet = [&](const Ptr<ItemSchema>& item) {
            if (ItemTypeUtil::IsPet(item->type) && UnlockDescTool::IsUnlocked(int32_t(UnlockId::Pet)) && pets.insert(item->type).second)
                opened += " pet " + std::to_string(item->type);
        };
        for (const Ptr<ItemSchema>& item : team.items) meetPet(item);
        for (const auto& hero : team.actors)
            for (const Ptr<ItemSchema>& worn : hero->GetAllPresetEquips()) meetPet(worn);
        for (const int32_t costume : team.costumes)
            if (costumes.insert(costume).second) opened += " costume " + std::to_string(costume);
        const auto meet = [&](const char* what, int32_t who) {
            if (met.insert(what + std::to_string(who)).second) opened += std::string(" ") + what + " " + std::to_string(who);
        };
        for (const auto& guest : InnRows().relationDatas)
            if (InnDeals::WouldCome(*guest, team)) meet("guest", guest->race);
        constexpr int32_t FirstChapter = 1000;
        for (const auto& pack : SpecialQuestRows().questPacks)
            if (pack->questPackType > FirstChapter && pack->IsAllConditionsSatisfied(team)) meet("chapter", pack->questPackType);
        bool isFull = true;
        for (const auto& slot : team.GetSquad(0)->slots)
            if (const auto hero = slot ? team.FindActor(slot->actorId) : nullptr) {
                isFull = isFull && hero->level >= hero->MaxLevel();
                if (hero->awkLevel > 0) meet("awake hero", hero->race);
            }
        full = isFull ? full + 1 : 0;
        const Quest* quest = MainQuest();
        if (std::getenv("TRACE")) {
            std::printf("  %d pins, heartwood", team.gold);
            for (const int32_t wood : {25001, 25002, 25003, 25004}) std::printf(" %d", team.CountItemByItemType(wood));
            std::printf("\n");
        }
        const NextStep next = quest ? NextStep() : NextStep::Find();
        if (next.go) beyondStory.insert(next.kind);
        const auto miss = [&](bool isMissed, const char* what) {
            if (isMissed) missed += " day " + std::to_string(day) + " has " + what + ";";
        };
        constexpr int Month = 30, Wait = 4;  // evenings
        constexpr int Ways = 6;              // once the last lamp burns
        miss(opened.empty() && day <= Month, "nothing new");
        standing = lamps > 0 ? 0 : standing + 1;
        miss(standing > 2 && quest, "no lamp, nor had the two before");
        miss(full > Wait, "heroes who have waited too long for their awakening");
        miss(won == 0 || lost > won, "more defeats than victories");
        const auto late = [&](const Fight& fight) { return fight.day > Month / 2; };  // to which the camp has led
        constexpr int Week = 7;
        miss(day > Month / 2 + Week && day <= Month && lastDefeat <= day - Week, "no defeat in a week");
        miss(day == Month && 3 * std::ranges::count_if(fought, [&](const Fight& fight) { return late(fight) && fight.IsEven(); }) <
                                 std::ranges::count_if(fought, late),
             "seen too few fights that ask for what the company has");
        miss(day == Month && std::ssize(beyondStory) < Ways, "seen the camp name fewer kinds of things to do than six");
        std::printf("day %d: %.0f min, %s, level %d, power %d, heroes' levels, stars and things%s, lamps %d, won %d, lost %d, oil %d;%s\n",
                    day, minutes, quest ? std::string(quest->Data().name.View()).c_str() : "the end", team.level,
                    team.CalcSquadBattlePower(0), levels.c_str(), lamps, won, lost, Oil(), opened.c_str());
        if (next.go)
            std::printf("  the camp names %s: %s\n", std::string(next.title.View()).c_str(), std::string(next.place.View()).c_str());
        std::fflush(stdout);
        WriteCompany();
    }
    /// For whoever measures a battle (PlayByHand).
    static void WriteCompany() {
        if (const char* folder = std::getenv("COMPANIES")) Write(Team(), folder, std::to_string(Team().CalcSquadBattlePower(0)));
    }
    /// What each hero's page advises, each kind once a week: who could follow it now, and who he would be then (FollowAdvice). He goes
    /// alone: among four it would take a thousand battles to tell. Only where no lamp is for one alone, three others come along.
    void WriteAdvised() {
        const char* folder = std::getenv("ADVISED");
        if (!folder) return;
        constexpr int Week = 7;
        constexpr int32_t Beginner = 1000;  // power
        for (const Ptr<ActorSchema>& hero : Team().actors) {
            const GrowthAdvice advice = GrowthAdvice::For({hero}, Team(), Now());
            if (!advice.hero || !advised.insert({today / Week, hero->race, advice.way}).second) continue;
            TeamSchema going = Team();
            const auto squad = std::make_shared<SquadSchema>();
            squad->slots = {std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = hero->_id, .isControlActor = true})};
            going.squads = {squad};
            if (going.CalcSquadBattlePower(0) < Beginner)
                for (const Ptr<SquadSlotSchema>& other : Team().GetSquad(0)->slots)
                    if (other && other->actorId != hero->_id && squad->slots.size() < 4)
                        squad->slots.push_back(std::make_shared<SquadSlotSchema>(SquadSlotSchema{.actorId = other->actorId}));
            const std::string name = std::to_string(int(advice.way)) + "-" + std::to_string(hero->race) + "-" +
                                     std::to_string(going.CalcSquadBattlePower(0)) + "-" + std::to_string(advice.gain);
            Write(going, folder, name);
            std::ranges::replace(going.actors, hero, advice.after);
            Write(going, folder + std::string("/after"), name);
        }
        WriteSupported(folder);
    }
    /// Whoever goes without a supporter is told to take one along.
    void WriteSupported(const std::string& folder) {
        constexpr int32_t Supporter = 0;  // no way of growing
        const SquadSchema& squad = *Team().GetSquad(0);
        const Ptr<ActorSchema> supporter = SquadSchemaUtil::FindMissingSupporter(squad, Team());
        if (!supporter || !supported.insert(today).second) return;
        TeamSchema going = Team();
        going.squads = {Clone(squad)};
        const std::string name = std::to_string(Supporter) + "-" + std::to_string(supporter->race) + "-" +
                                 std::to_string(going.CalcSquadBattlePower(0)) + "-" + std::to_string(today);
        Write(going, folder, name);
        going.squads[0]->FindSquadSlotByActorId(SquadSchemaUtil::FindLeastMissed(squad, Team())->_id)->actorId = supporter->_id;
        Write(going, folder + "/after", name);
    }
    /// With what everybody wears.
    static void Write(const TeamSchema& company, const std::filesystem::path& folder, const std::string& name) {
        const Ptr<TeamSchema> whole = Clone(company);
        for (const auto& hero : company.actors)
            for (const Ptr<ItemSchema>& worn : hero->GetAllPresetEquips()) whole->items.push_back(worn);
        std::filesystem::create_directories(folder);
        std::ofstream(folder / (name + ".json")) << ToJson(*whole);
    }

    int64_t evening = Now();  // begins at the same hour each day
    double seconds = 0;       // of this evening
    bool hasCollected = false;
    int lamps = 0, standing = 0, full = 0, won = 0, lost = 0, losses = 0, rested = 0, strayed = 0;
    std::set<std::tuple<int, int32_t, GrowthAdvice::Way>> advised;  // week, race
    std::set<int> supported;                                        // days
    std::set<int32_t> open, heroes, pets, costumes;
    std::set<std::pair<int, int32_t>> events;
    std::set<std::string> met;  // guests, stories
    std::set<NextStep::Kind> beyondStory;
    int today = 0, lastDefeat = 0;          // on the road's story or where the camp leads and says how hard it is
    std::map<NextStep::Kind, int> outings;  // of today
    std::vector<Fight> fought;
    std::string letters;                // from friends, this evening
    std::map<int32_t, int32_t> wakers;  // by race: the company's level at the last try
};

/// Day by day, how far a new company comes that plays so many MINUTES (40) each evening for so many DAYS (30). TRACE=1 tells of
/// each battle. Each evening brings something new and more victories than defeats, none of three is without a lamp, no hero waits long
/// for his awakening. Once the last lamp burns the company goes where the camp's way out leads: to at least six kinds of things, of whose
/// fights a third asks for about what it has, and which it doesn't always win. KEEP=FOLDER keeps servers and device each week and at the
/// end, for somebody who plays the next day by hand: `sandbox --state FOLDER/7/state --ahead 168`, since its days have gone by, and `client
/// --home FOLDER/7/home`. COMPANIES=FOLDER keeps whom it has after each evening, and on the first one after each lamp, and what they wear,
/// for PlayByHand; ADVISED=FOLDER who follows which advice, for FollowAdvice.
void LiveFirstDays(benchmark::State& state) {
    const auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
    for (auto _ : state) {
        FirstDays company;
        const int days = number("DAYS", 30);
        constexpr int Week = 7;
        for (int day = 1; day <= days; ++day) {
            if (day > 1) company.Sleep();
            company.Evening(day, number("MINUTES", 40));
            const char* folder = std::getenv("KEEP");
            if (folder && (day % Week == 0 || day == days)) company.KeepIn(folder + ("/" + std::to_string(day)));
        }
        if (!company.missed.empty()) state.SkipWithError(company.missed.c_str());
    }
}
BENCHMARK(LiveFirstDays)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
