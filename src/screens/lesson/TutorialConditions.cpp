// The nodes that ask and wait.

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/QuestManager.h"
#include "account/hero/ThingUse.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "engine/json/Json.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "screens/hero/HeroView.h"
#include "screens/lesson/TutorialActions.h"
#include "screens/parts/menu/Tutorials.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "ui/ViewLoader.h"

namespace game::Tutorial {

// Lessons name these values in "condType", and NamedOf matches them without regard to case. A new
// value also needs its case in IsConditionTrue, or it falls through to the false at the end.
RECORD_ENUM(CondType, CurView, CurTeamLevel, ClearTutorial, ActorLevelMax, CompleteAchievement, NotCompleteAchievement, HasActor,
            CheckBattleEntryPopupWorldPoint, IsInSquad, IsNotInSquad, ActorEnchantLevelMax, IsCompletedQuest, IsNotCompletedQuest,
            IsWaitCompletedQuest, AdventureBattleDefeat, ActorCount, HasGuild, AwkActorCount, IsEmptySquad, IsAllAlchemySlotsAreEmpty,
            IsWaiting, IsReadyQuest, IsThere, WouldGain)

namespace {

// These objects enter both kinds in the map of Action::Create while the program starts, so they
// have to stay at namespace scope.
const ActionOf<Condition> condition("Cond");
const ActionOf<WaitForEvent> waitForEvent("WaitForEvent");

/// "squad,race" or "area,order".
std::optional<std::pair<int32_t, int32_t>> TwoNumbers(const String& text) {
    // "3,7" gives (3, 7). "3, 7" gives nothing, because the blank stays in the second part and
    // NumberIn takes no blanks. A -1 on either side also counts as unreadable, and parts behind
    // the second are ignored.
    const List<String> parts = PartsOf(text.View(), ',');
    if (parts.size() < 2) return std::nullopt;
    const auto first = NumberIn(parts[0].View()), second = NumberIn(parts[1].View());
    if (!first || !second || *first == -1 || *second == -1) return std::nullopt;
    return std::pair(*first, *second);
}

/// "ActorRace_3", or whoever is chosen on the heroes' page.
Ptr<ActorSchema> ChosenHero(const TeamSchema& team, const String& text) {
    std::optional<int32_t> race;
    if (text == "HeroView.CurActor") {
        const auto* view = dynamic_cast<const HeroView*>(ViewLoader::Instance().CurrentView());
        // On a page that is no HeroView, or with nobody chosen there, race stays empty and the
        // answer is null, which the callers take as a no.
        const Ptr<ActorSchema> hero = view ? view->SelectedActorSchema() : nullptr;
        if (hero) race = hero->race;
    } else {
        constexpr std::string_view Prefix = "ActorRace_";
        std::string rest(text.View());
        // "ActorRace_3" becomes "3", so race 3. A bare "3" works as well, since there is nothing
        // to erase.
        for (size_t at; (at = rest.find(Prefix)) != rest.npos;) rest.erase(at, Prefix.size());
        race = NumberIn(rest);
    }
    return race ? team.FindActorByRaceType(*race) : nullptr;
}

// Goes through the slots until the race turns up. An unreadable text or a squad that isn't there
// gives false whatever is wanted, so IsNotInSquad is not simply the opposite of IsInSquad: both
// can be false at once.
bool IsInSquad(const TeamSchema& team, const String& text, bool wanted) {
    const auto numbers = TwoNumbers(text);
    const Ptr<SquadSchema> squad = numbers ? team.GetSquad(numbers->first) : nullptr;
    if (!squad) return false;
    for (const auto& slot : squad->slots) {
        // An empty slot comes as null, as an empty id or as NullObjectId. All three are passed
        // over, or FindActor would find nobody and the whole squad would count as out of date.
        if (!slot || slot->actorId.empty() || slot->actorId == Global::NullObjectId) continue;
        const Ptr<ActorSchema> hero = team.FindActor(slot->actorId);
        if (!hero) return false;  // the squad tells of somebody who has left
        if (hero->race == numbers->second) return wanted;
    }
    return !wanted;
}

// Nothing when the adventure isn't set up or no quest has that name. Compared with ==, an empty
// answer equals no state, so the callers get a no without a test of their own.
std::optional<QuestStateType> StateOfQuest(const String& name) {
    const Quest* quest =
        AdventureMainSystem::HasInstance() ? AdventureMainSystem::Instance().QuestManager().GetQuestByName(name.View()) : nullptr;
    return quest ? std::optional(quest->GetState()) : std::nullopt;
}

/// Behind the badge of that kind: whoever has been there already needn't be led to it.
bool IsWaiting(const String& badge) {
    // ParseName throws for an unknown name, but the constructor of Condition has tried the same
    // text with the same rules when the lesson was read.
    const List<NotifierType> types{NotifierType(ParseName(*EnumTypeOf<NotifierType>(), badge.View(), true))};
    const NullContext anything;
    const GotchaContext anyDraw;
    const ActorContext anybody;
    const ActorSkillContext anySkill;
    // The badge is asked about with each of the four contexts in turn, and the first count above 0
    // settles it.
    return std::ranges::any_of(std::initializer_list<const NotifierContextBase*>{&anything, &anyDraw, &anybody, &anySkill},
                               [&types](const auto* about) { return NotifierManager::Check(types, about) > 0; });
}

// The text is "race,type": "3,7" asks whether hero 3 would be better off with one of the team's
// items of type 7. Without that hero, or with an unreadable text, the answer is no.
bool WouldGain(const TeamSchema& team, const String& text) {
    const auto numbers = TwoNumbers(text);
    const Ptr<ActorSchema> hero = numbers ? team.FindActorByRaceType(numbers->first) : nullptr;
    return hero && std::ranges::any_of(team.items, [&](const Ptr<ItemSchema>& item) {
        return item->type == numbers->second && BetterThing::For(*hero, {item}).thing;
    });
}

}  // namespace

// Both fields must be there as texts, or the constructor throws. Badge names are tried here as
// well, so a misspelt one shows when the lessons are loaded and not in the middle of one.
Condition::Condition(const Json& json) : condType(NamedOf<CondType>(json, "condType")), condVar(TextOf(json, "condVar")) {
    if (condType == CondType::IsWaiting)
        ParseName(*EnumTypeOf<NotifierType>(), condVar.View(), true);  // throws for a badge that there is not
}

bool Condition::IsConditionTrue() const {
    const TeamSchema& team = Team();
    // Read once for all the cases that compare with a number. Each of them tests it first, so a
    // text that is no whole number answers no, even to NotCompleteAchievement.
    const std::optional<int32_t> number = NumberIn(condVar.View());
    switch (condType) {
        case CondType::CurView:
            return condVar == NameOf(ViewLoader::Instance().CurrentViewType());
        case CondType::CurTeamLevel:
            return number && team.level >= *number;
        case CondType::ClearTutorial: {
            // The name has to match exactly, case included. Unlike ParseName this doesn't throw:
            // an unknown lesson counts as one that isn't cleared.
            const auto& names = EnumTypeOf<TutorialId>()->names;
            const auto found =
                std::ranges::find(names, condVar.View(), [](const EnumType::Name& name) { return std::string_view(name.name); });
            return found != names.end() && team.IsClearedTutorial(found->value);
        }
        case CondType::ActorLevelMax: {
            const Ptr<ActorSchema> hero = ChosenHero(team, condVar);
            return hero && hero->level >= hero->MaxLevel();
        }
        case CondType::CompleteAchievement:
            return number && team.IsCompletedAchievement(*number);
        case CondType::NotCompleteAchievement:
            return number && !team.IsCompletedAchievement(*number);
        case CondType::HasActor:
            return number && team.FindActorByRaceType(*number);
        case CondType::CheckBattleEntryPopupWorldPoint:
            // The hook may be unfilled, and then the answer is no. It is tested before it is
            // called.
            return TwoNumbers(condVar) && Tutorials::lampOfEntry && Tutorials::lampOfEntry() == *TwoNumbers(condVar);
        case CondType::IsInSquad:
            return IsInSquad(team, condVar, true);
        case CondType::IsNotInSquad:
            return IsInSquad(team, condVar, false);
        case CondType::ActorEnchantLevelMax: {
            const Ptr<ActorSchema> hero = ChosenHero(team, condVar);
            // A hero of the highest grade answers no, however far he is enchanted. Below that,
            // encLevel has to reach the maxEnchantLevel in the row of his present grade.
            if (!hero || hero->grade >= ActorBalanceData::GetActorMaxGrade()) return false;
            const ActorEnchantData* data = ActorRows().GetEnchantData(hero->grade);
            return data && hero->encLevel >= data->maxEnchantLevel;
        }
        case CondType::IsCompletedQuest:
            return StateOfQuest(condVar) == QuestStateType::Completed;
        case CondType::IsNotCompletedQuest:
            // The first test is needed: an empty state differs from Completed, so a quest that
            // can't be found would otherwise count as one still to be done.
            return StateOfQuest(condVar) && StateOfQuest(condVar) != QuestStateType::Completed;
        case CondType::IsWaitCompletedQuest:
            return StateOfQuest(condVar) == QuestStateType::WaitComplete;
        case CondType::IsReadyQuest:
            return StateOfQuest(condVar) == QuestStateType::Ready;
        case CondType::AdventureBattleDefeat: {
            bool* defeat = Tutorials::defeatToExplain ? Tutorials::defeatToExplain() : nullptr;
            // Asking uses the defeat up: the flag is put back to false, and a second question gets
            // a no. Whoever only wants to look ahead has to save the flag and restore it, as
            // TryStartDelayed does.
            return defeat && std::exchange(*defeat, false);
        }
        case CondType::ActorCount:
            return number && int32_t(team.actors.size()) >= *number;
        case CondType::HasGuild:
            return !team.guildId.empty() && team.guildId != Global::NullObjectId;
        case CondType::AwkActorCount:
            return number && std::ranges::count_if(team.actors, [](const auto& hero) { return hero && hero->awkLevel > 0; }) >= *number;
        case CondType::IsEmptySquad:
            // "0,2" is true when squads 0 and 2 have nobody in them, and a squad that doesn't
            // exist counts as empty. An empty text is false, since PartsOf gives one empty part
            // for it, which is no number.
            return std::ranges::all_of(PartsOf(condVar.View(), ','), [&team](const String& part) {
                const std::optional<int32_t> index = NumberIn(part.View());
                const Ptr<SquadSchema> squad = index ? team.GetSquad(*index) : nullptr;
                return index && (!squad || squad->GetActorNum() == 0);
            });
        case CondType::IsAllAlchemySlotsAreEmpty:
            return team.alchemies.empty();
        case CondType::IsWaiting:
            return IsWaiting(condVar);
        case CondType::IsThere:
            return IsThere(condVar);
        case CondType::WouldGain:
            return WouldGain(team, condVar);
    }
    return false;
}

// ---- waiting ----

WaitForEvent::WaitForEvent(const Json& json) : reqEventType(NamedOf<ReqEventType>(json, "reqEventType")), reqEventVar(Empty) {
    // The key must be written even where nothing is asked for. A null then stands for the empty
    // text, so a forgotten key can't pass for a deliberate one.
    if (!json.Has("reqEventVar")) throw std::runtime_error("reqEventVar is missing");
    if (!json["reqEventVar"].IsNull()) reqEventVar = TextOf(json, "reqEventVar");
}
void WaitForEvent::OnInit() {
    waitForEvent = true;
    Event<ReqEventType, const String&>& events = TutorialManager::Instance().eventListener;
    // A run that was cut off before its event leaves heard set. Dropping that first keeps the node
    // at one subscription.
    events.Remove(heard);
    heard = events.Add(this, [this](ReqEventType type, const String& value) { OnEvent(type, value); });
}
// Takes note and no more. InvokeEvent updates the lesson right after it has told the listeners, so
// OnUpdate finishes the node and unsubscribes outside the round of calls.
void WaitForEvent::OnEvent(ReqEventType eventType, const String& eventVar) {
    if (eventType != reqEventType) return;
    const bool isPopup = eventType == ReqEventType::ShowPopup || eventType == ReqEventType::ClosePopup;
    // An empty reqEventVar lets through whichever popup opens or closes. For the other events it
    // matches an empty value and nothing else.
    if (reqEventVar == eventVar || (isPopup && reqEventVar.empty())) waitForEvent = false;
}
void WaitForEvent::OnUpdate() {
    if (waitForEvent) return;
    // The subscription goes as soon as the wait is over. The manager reads an empty eventListener
    // as a sign that no step is waiting for an event.
    TutorialManager::Instance().eventListener.Remove(std::exchange(heard, {}));
    Finish(true);
}

namespace {

// Adds up the frame times of its updates. A paused lesson isn't updated, so the pause doesn't
// count towards the duration.
class WaitForSeconds : public Action {
public:
    explicit WaitForSeconds(const Json& json) : duration(RealOf(json, "duration")) {}

protected:
    void OnInit() override {
        elapsedTime = 0;
        alreadyStarted = false;
    }
    void OnUpdate() override {
        // The first update adds nothing, because its delta belongs to the time before the wait
        // began. With a duration of 1 and frames of 0.5 the sums are 0, 0.5 and 1, and the third
        // update finishes. A duration of 0 finishes at the first.
        if (std::exchange(alreadyStarted, true)) elapsedTime += TutorialManager::Instance().GetWorld().Clock().delta;
        if (duration <= elapsedTime) Finish(true);
    }

private:
    float duration, elapsedTime = 0;
    bool alreadyStarted = false;
};
const ActionOf<WaitForSeconds> waitForSeconds("WaitForSeconds");

}  // namespace
}  // namespace game::Tutorial
