/*
 * Turns three messages of the arena server (a death, a bonus for a kill, a captured lamp) into
 * notices that are shown one at a time. The Tell overloads decide whether a message is news and
 * fill a Notice, which Show puts at the end of the queue. OnUpdate takes the front one as soon as
 * the last has faded, and Begin writes it into the widgets. The shared clock is the age of the
 * notice on the screen: it starts at 0 in Begin and goes back to -1 when the panel is hidden.
 */
#include "arena/battle/UIArenaNotification.h"

#include <algorithm>

#include "account/hero/AbilityUtility.h"
#include "account/hero/ActorDescTool.h"
#include "account/hero/SkillDescTool.h"
#include "account/team/Session.h"
#include "arena/battle/ActorNotices.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/battle/LiveGround.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/stage/Stage.h"
#include "data/LayoutRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

RECORD_ENUM_NAMED(UIArenaNotification::Kind, "UIArenaNotification.Kind", Kill, Fall, Bonus, OurCapture, TheirCapture, Trunk)
MEMBERS(UIArenaNotification, panel, labelKillerName, labelTargetName, labelKillBuffs, rootKillerPort, rootTargetPort, texKillerPort,
        texTargetPort, lighters, switcherByKind, switcherByIsOurs)
RECORD_IN(UIArenaNotification, Lighter, root, texPort, labelName)

namespace {

IActor* Find(int32_t netId) { return ActorManager::HasInstance() ? ActorManager::Instance().FindActorByNetId(netId) : nullptr; }
/// Whoever serves somebody strikes for him.
IActor* Responsible(IActor* actor) {
    // Null goes through unharmed, so the result of Find can be handed in without a check between.
    IActor* master = actor ? SummonSlave::MasterOf(*actor) : nullptr;
    return master ? master : actor;
}
String NameOf(const IActor& actor) {
    // A name that is empty or starts with "$", such as the "$boss" that Tell compares with, is no
    // name for the player, so he reads the race's name instead. A real name is escaped, or the
    // label would take signs in it for markup.
    const bool isMarked = actor.ActorName.empty() || actor.ActorName.starts_with("$");
    return isMarked ? ActorDescTool::GetActorName(actor.Parameter().RaceType()) : String(EscapeMarkup(actor.ActorName.View()));
}

/// One line for each thing that a death gives.
String RewardLines(const IActor& target, bool isPvE, bool isOurs) {
    std::string lines;
    // The line break goes before each line but the first, so the text has no empty line at its
    // end.
    const auto add = [&lines](const String& line) { lines += (lines.empty() ? "" : "\n") + std::string(line.View()); };
    const ArenaSystem* system = ArenaSystem::Of(target);
    if (!system) return Empty;
    for (const auto& reward : system->KillRewards) {
        for (const auto& buff : reward->buffs) {
            constexpr int32_t Everybody = 1;
            String gain = Format(AbilityUtility::IsNonPercentAbility(buff->type) ? "{0} {1}" : "{0} {1}%",
                                 SkillDescTool::BuildAbilityName(ActorAbilityType(buff->type)), buff->val);
            if (isPvE && buff->applyTarget == Everybody) gain = Localizer::LTFormat("code.uiarenanotificationraid.3", gain);
            add(Format("{0} {1}", gain, Localizer::LT("code.uiarenakillnotificationdominioncontextkilltreasurebox.1")));
        }
        // In PvE the loop runs over an empty list: only the buffs are told there.
        for (const auto& score : isPvE ? List<Ptr<ScoreRewardData>>(Empty) : reward->scores) {
            const int32_t percent = score->val / 10;  // of thousandths
            // Picks one of eight texts, 1 to 8. A val of 50 is 5 percent: for our side with type
            // EnemyTeam that gives 1 + 0 + 2 + 0 = 3. A val of 5 is cut to 0 percent: for their
            // side with another type that gives 1 + 4 + 0 + 1 = 6.
            const int32_t key = 1 + (isOurs ? 0 : 4) + (score->type == int32_t(Arena_ScoreRewardType::EnemyTeam) ? 2 : 0) + (percent <= 0);
            if (score->type >= 0 && score->type <= 1) add(Localizer::LTFormat(Format("code.uikillmonster.{0}", key), percent));
        }
    }
    return lines;
}

}  // namespace

void UIArenaNotification::Init(const BattleSubUi&) {
    NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    // The flag is set only once the service is found, so an Init that came too early can be
    // repeated, while one after a success doesn't register the handlers twice.
    if (!arena || std::exchange(listens, true)) return;
    arena->GetResponse<ArenaNet::OnActorDie>().Register(this, [this](const auto& told) { Tell(told); });
    arena->GetResponse<ArenaNet::OnGainKillBonusScore>().Register(this, [this](const auto& told) { Tell(told); });
    arena->GetResponse<ArenaNet::OnChangeCaptureState>().Register(this, [this](const auto& told) { Tell(told); });
}

void UIArenaNotification::Tell(const ::Arena::Protocol::DieNotifyMsg& told) {
    const IActor *target = Find(told.id()), *killer = Responsible(Find(told.killer()));
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    // The death of a summoned creature is no news, though a kill by one counts for its master.
    // Without a killer there is nobody whose side could be told.
    if (!target || !killer || !arena || SummonSlave::MasterOf(*target)) return;
    const GameModeType mode = Stage::CurrentMode().Type;
    const ArenaSystem* system = ArenaSystem::Of(*target);
    const bool isPvE = GameModeUtility::IsArenaPvEMode(mode), isHero = target->ActorType == ActorType::Hero;
    const bool isOurs = int32_t(killer->TeamFlag) == arena->MyTeamFlag();
    bool isNews = false;
    // In PvE bosses, whatever carries a reward and, against a world boss, the heroes of the
    // player's own team are news. In Dominion it is heroes, the victims of the hero he controls
    // and creatures with a team buff. In other modes isNews stays false.
    if (isPvE)
        isNews = target->ActorName == "$boss" || target->ActorName == "$fakeboss" || (system && !system->KillRewards.empty()) ||
                 (mode == GameModeType::WorldBoss && isHero && target->Parameter().TeamId() == Team()._id);
    else if (mode == GameModeType::Dominion)
        isNews = !target->IsTreasureBox() && (killer->IsControlled() || isHero || (system && system->HasTeamBuffReward()));
    if (!isNews) return;
    // The order of these three steps matters, as later ones overrule earlier ones. A hero felled
    // by our side in Dominion starts as Fall and becomes Kill; in PvE he stays Fall. A treasure
    // box ends as Trunk in either case.
    Notice notice{isHero || !isOurs ? Kind::Fall : Kind::Kill, isOurs};
    if (isOurs && !isPvE) notice.kind = Kind::Kill;
    if (target->IsTreasureBox()) notice.kind = Kind::Trunk;
    notice.target = notice.kind == Kind::Trunk ? Localizer::LT("code.uiarenanotificationraid.1") : NameOf(*target);
    notice.targetFace = target->Parameter().RaceType();
    // Any other killer leaves the name empty and the race at 0, which hides his portrait in Begin.
    if (killer->ActorType == ActorType::Hero) {
        notice.killer = NameOf(*killer);
        notice.killerFace = killer->Parameter().RaceType();
    }
    if (!isHero) notice.text = RewardLines(*target, isPvE, isOurs);
    Show(std::move(notice));
}

void UIArenaNotification::Tell(const ::Arena::Protocol::GainKillBonusScoreNotifyMsg& told) {
    const IActor* killer = Responsible(Find(told.killer()));
    Notice notice{Kind::Bonus};
    // The victim comes from the message and not from an actor, so the notice works even when that
    // creature is already gone.
    notice.target = ActorDescTool::GetActorName(told.racetype());
    notice.targetFace = told.racetype();
    if (killer && killer->ActorType == ActorType::Hero) {
        notice.killer = NameOf(*killer);
        notice.killerFace = killer->Parameter().RaceType();
    }
    notice.text = Localizer::LTFormat("code.uiarenanotificationraid.5", told.score());
    Show(std::move(notice));
}

void UIArenaNotification::Tell(const ::Arena::Protocol::ChangeCaptureStateNotifyMsg& told) {
    const NS_Arena* arena = NetworkServiceManager::Find<NS_Arena>();
    // Flag 0 means that the lamp is nobody's again, which isn't announced.
    if (told.teamflag() == 0 || !arena || Stage::CurrentMode().Type != GameModeType::Dominion) return;
    const bool isOurs = told.teamflag() == arena->MyTeamFlag();
    Notice notice{isOurs ? Kind::OurCapture : Kind::TheirCapture, isOurs};
    for (const int32_t id : told.actors())
        if (const IActor* hero = Find(id)) notice.lighters.push_back({NameOf(*hero), hero->Parameter().RaceType()});
    Show(std::move(notice));
}

void UIArenaNotification::OnUpdate() {
    constexpr float Stays = 2, Fades = 0.5f;
    if (age >= 0) {
        age += GetWorld().Clock().unscaledDelta;
        // Fully seen for 2 seconds, then fading: at 2.25 the alpha is 0.5, and at 2.5 the panel
        // goes.
        if (panel) panel->SetAlpha(std::clamp(1 - (age - Stays) / Fades, 0.0f, 1.0f));
        if (age < Stays + Fades) return;
        age = -1;
        if (panel) panel->Object().SetActive(false);
    }
    if (waiting.empty()) return;
    // Begin reads the notice by reference, so it may leave the queue only afterwards.
    Begin(waiting.front());
    waiting.pop_front();
}

void UIArenaNotification::Begin(const Notice& notice) {
    age = 0;
    Switch(switcherByKind, Format("{0}", notice.kind));
    Switch(switcherByIsOurs, notice.isOurs);
    Write(labelKillerName, notice.killer);
    Write(labelTargetName, notice.target);
    for (const auto& label : labelKillBuffs) Write(label, notice.text);
    const auto face = [](const Ref<GameObject>& root, const Ref<UITexture>& picture, int32_t race) {
        const Ptr<TextureAsset> portrait = race != 0 ? PortraitTable::Instance().GetTexture(race) : nullptr;
        game::Show(root, portrait != nullptr);
        if (picture && portrait) picture->SetPicture(portrait);
    };
    face(rootKillerPort, texKillerPort, notice.killerFace);
    face(rootTargetPort, texTargetPort, notice.targetFace);
    // A place without a hero gets race 0, which hides its root. Heroes beyond the last place
    // aren't shown.
    for (size_t i = 0; i < lighters.size(); ++i) {
        const Face* who = i < notice.lighters.size() ? &notice.lighters[i] : nullptr;
        face(lighters[i]->root, lighters[i]->texPort, who ? who->race : 0);
        if (who) Write(lighters[i]->labelName, who->name);
    }
    if (!panel) return;
    panel->Object().SetActive(true);
    panel->SetAlpha(1);
    GetWorld().GetTweens().Run(this, 0.6f, 1, {.seconds = 0.25f, .ease = Ease::OutBack, .clock = TweenClock::Unscaled},
                               [this](float scale) { panel->Object().SetLocalScale(scale); });
}

}  // namespace game
