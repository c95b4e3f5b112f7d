// What is written over people in yards: what their companies are called, and what those wait for who have opened a raid.

#include <algorithm>
#include <cmath>

#include "account/hero/ActorDescTool.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/PuppetSystem.h"
#include "arena/room/LobbyCommands.h"
#include "battle/rules/actor/ActorManager.h"
#include "data/GameType.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/raid/ArenaManager.h"
#include "screens/raid/UIArenaGameList.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"
#include "ui/UIMessagePopup.h"
#include "ui/UISpawnPool.h"

namespace game {
namespace {

constexpr float AboveHead = 0.24f;

/// A sign over somebody, until he goes.
GameObject* Hang(const char* prefab, GameObject& below, IActor& actor) {
    GameObject* sign = UISpawnPool::Spawn(UILoader::LoadPrefab(prefab));
    // Null means no sign could be spawned; both callers test for it before they touch the sign.
    if (!sign) return nullptr;
    UIFollowTarget& follow = UIFollowTarget::Attach(*sign, below, 0, AboveHead);
    constexpr float HalfASign = 0.085f;  // of the picture: rather none than half of one
    // Sideways the follower's limits are 0.085 and 0.915 of the picture, while the full height
    // stays allowed.
    follow.viewportMin = {HalfASign, 0};
    follow.viewportMax = {1 - HalfASign, 1};
    follow.target = &actor.Object();
    // The reference is tested at each call, because the sign may still be asked for a height once
    // the actor is gone; it is then 0.
    follow.getHeightDelegate = [who = Ref<IActor>(&actor)] { return who ? who->Height() : 0.0f; };
    // Ties the sign's life to the actor's: whoever calls Hang needn't take it down. The sign is
    // held as a reference and tested, since it may have gone before the actor does.
    actor.Events().Destroyed.Add(&follow, [sign = Ref<GameObject>(sign)](IActor&) {
        if (sign) UISpawnPool::Despawn(sign.Get());
    });
    return sign;
}

}  // namespace

class UIYardName : public Component {
    COMPONENT(UIYardName, Component)
public:
    void Init(const String& name) {
        if (labelName) labelName->SetPlainText(name);
    }

    // Switches the label's object and not the sign itself, so a hidden name keeps its place over
    // the actor and can be measured again in the next frame. Asking for the present state first
    // spares a call to SetActive in each frame where nothing changes.
    void SetShown(bool on) {
        if (labelName && labelName->Object().IsActive() != on) labelName->Object().SetActive(on);
    }

private:
    Ref<UILabel> labelName;
};
MEMBERS(UIYardName, labelName)

class UIArenaPuppetBalloon : public Component {
    COMPONENT(UIArenaPuppetBalloon, Component)
public:
    void Init(const ArenaNet::OpenRoom& shown) {
        // Kept as a copy, because Join needs the room's address long after the caller's reference
        // has ended.
        room = shown;
        if (labelHost) labelHost->SetPlainText(room.creatorName);
        // The list's source is made only to learn the boss from the room; it is dropped at once.
        const int32_t boss = UIArenaGameListSource::Create(room)->boss;
        Write(labelName, ActorDescTool::GetActorName(boss));
        Write(labelStep, Localizer::LTFormat("code.uiarenagamelistelem.12", GameType::GetDifficulty(room.type)));
        if (texBoss) texBoss->SetPicture(PortraitTable::Instance().GetTexture(boss, 0));
    }
    void Join() {
        // The host's name goes into a formatted text here, so its markup is escaped; the label in
        // Init takes it as plain text instead. The answer comes later, so the callback carries its
        // own copy of the room and doesn't need this balloon to be still there.
        UIMessagePopup::Show(Empty, Localizer::LTFormat("ui.yard.join", EscapeMarkup(room.creatorName.View())), Empty,
                             UIMessagePopup::OwnNo, [room = room](UIPopupResult result) {
                                 if (result == UIPopupResult::Yes)
                                     ArenaManager::Join({room.type, room.id, room.ip, room.port, room.creatorId}, false);
                             });
    }

private:
    ArenaNet::OpenRoom room;
    Ref<UILabel> labelHost, labelName, labelStep;
    Ref<UITexture> texBoss;
};
MEMBERS(UIArenaPuppetBalloon, labelHost, labelName, labelStep, texBoss)
METHODS(UIArenaPuppetBalloon, Join)

/// Hangs them below itself, for everybody who is there.
class UIYardNames : public Component {
    COMPONENT(UIYardNames, Component)
public:
    static inline PerWorld<Ref<UIYardNames>> instance;
    void Keep(GameObject& plate) { plates.emplace_back(&plate); }

protected:
    void OnEnable() override {
        instance = this;
        ActorManager::Instance().ActorAdded.Add(this, [this](IActor& actor) {
            // Names are for other people's heroes: whatever isn't a hero, carries the camp's tag
            // or is owned according to ArenaLink gets none.
            if (actor.ActorType != ActorType::Hero || actor.HasTag(CampActor) || ArenaLink::IsOwned(actor)) return;
            GameObject* sign = Hang("ui/prefab/YardName", Object(), actor);
            if (!sign) return;
            sign->Get<UIYardName>()->Init(actor.ActorName);
            names.push_back({&actor, sign->Get<UIYardName>()});
        });
    }
    /// Of two that would lie over each other one reads the nearer one's, and none behind an invitation.
    void OnLateUpdate() override {
        constexpr float Wide = 190, High = 24, PlateHigh = 110;
        // Clearing comes first, since the sorting and measuring below follow these references
        // without testing them.
        std::erase_if(names, [](const Name& name) { return !name.who || !name.sign; });
        std::erase_if(plates, [](const auto& plate) { return !plate || !plate->IsActive(); });
        // The greatest z comes first and counts as the nearest. The loop relies on this order: a
        // name is measured only against those before it.
        std::ranges::sort(names, std::greater(), [](const Name& name) { return name.who->Position().z; });
        for (size_t i = 0; i < names.size(); ++i) {
            const Vec3 place = names[i].sign->Object().LocalPosition();
            // A hidden name covers nobody. With three at the same height and x of 0, 150 and 300,
            // the second gives way to the first (150 < 190), but the third is shown, being 300
            // away from the only one still visible.
            const auto covers = [&](const Name& nearer) {
                const Vec3 away = nearer.sign->Object().LocalPosition() - place;
                return nearer.isShown && std::abs(away.x) < Wide && std::abs(away.y) < High;
            };
            // The range is lopsided because an invitation reaches upwards from its position: a
            // name 100 above it is hidden, one 30 below it is shown.
            const auto lies = [&](const Ref<GameObject>& plate) {
                const Vec3 above = place - plate->LocalPosition();
                return std::abs(above.x) < Wide && above.y > -High && above.y < PlateHigh;
            };
            // Only the first i names are asked, and their isShown has already been settled in this
            // frame. Going through them in another order would mix in answers from the frame
            // before.
            names[i].isShown = std::none_of(names.begin(), names.begin() + int64_t(i), covers) && std::ranges::none_of(plates, lies);
            names[i].sign->SetShown(names[i].isShown);
        }
    }
    void OnDisable() override {
        // The manager may be gone before this component is, so it is asked for only if it exists.
        // The signs themselves stay; the handler that Hang has added takes them down with their
        // actors.
        if (ActorManager::HasInstance()) ActorManager::Instance().ActorAdded.RemoveAllOf(this);
        names.clear();
    }

private:
    struct Name {
        Ref<IActor> who;
        Ref<UIYardName> sign;
        // Remembered here so that the names further back can ask for it in the same pass.
        bool isShown = true;
    };
    std::vector<Name> names;
    std::vector<Ref<GameObject>> plates;  // of those who wait for company
};
MEMBERS(UIYardNames)

[[maybe_unused]] static const bool filled = (PuppetSystem::showBalloon =
                                                 [](IActor& actor, const ArenaNet::OpenRoom& room) {
                                                     // Looked up at each call, not when the function is
                                                     // stored: that happens while the program starts,
                                                     // before there is any component to find. Without
                                                     // one, nobody gets a balloon.
                                                     UIYardNames* names = UIYardNames::instance.Get();
                                                     GameObject* sign =
                                                         names ? Hang("UI/Prefab/Arena/Plaza/UIArenaPuppetBalloon", names->Object(), actor)
                                                               : nullptr;
                                                     if (!sign) return;
                                                     sign->Get<UIArenaPuppetBalloon>()->Init(room);
                                                     // From the next late update on, names behind this
                                                     // balloon are hidden.
                                                     names->Keep(*sign);
                                                 },
                                             true);

}  // namespace game
