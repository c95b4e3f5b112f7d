// What is written over people in yards: what their companies are called, on paper over those who wait for company in a raid.

#include <algorithm>
#include <cmath>
#include <tuple>

#include "account/hero/ActorDescTool.h"
#include "account/team/Session.h"
#include "arena/battle/ArenaLink.h"
#include "arena/battle/ArenaSystem.h"
#include "arena/battle/PuppetSystem.h"
#include "arena/room/LobbyCommands.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/show/hud/HudRoot.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "data/GameType.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISystem.h"
#include "screens/raid/ArenaUtil.h"
#include "screens/room/ArenaManager.h"
#include "screens/yard/UIArenaGameList.h"
#include "text/Localizer.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"
#include "ui/UIMessagePopup.h"
#include "ui/UISpawnPool.h"

namespace game {
namespace {

constexpr float AboveHead = 0.24f;

/// A sign over somebody, until he goes, or until he is nearer to the picture's edge than this share of it.
GameObject* Hang(const char* prefab, GameObject& below, IActor& actor, float edge) {
    GameObject* sign = UISpawnPool::Spawn(UILoader::LoadPrefab(prefab));
    if (!sign) return nullptr;
    UIFollowTarget& follow = UIFollowTarget::Attach(*sign, below, 0, AboveHead);
    follow.viewportMin = {edge, 0};
    follow.viewportMax = {1 - edge, 1};
    follow.target = &actor.Object();
    follow.getHeightDelegate = [who = Ref<IActor>(&actor)] { return who ? who->Height() : 0.0f; };
    actor.Events().Destroyed.Add(&follow, [sign = Ref<GameObject>(sign)](IActor&) {
        if (sign) UISpawnPool::Despawn(sign.Get());
    });
    return sign;
}

bool IsOver(const Rect& a, const Rect& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

/// Names that nearly touch are read as a list, and nobody knows whose is whose.
bool IsBeside(const Rect& a, const Rect& b) {
    constexpr float Air = 26;
    return IsOver({a.x - Air, a.y - Air, a.width + 2 * Air, a.height + 2 * Air}, b);
}

}  // namespace

class UIYardName : public Component {
    COMPONENT(UIYardName, Component)
public:
    /// Who belongs to no house has nothing below his company's name.
    void Init(const String& name, const String& house, bool isOwn) {
        if (!names || !labelName || !labelOwn || !labelHouse) return;
        label = isOwn ? labelOwn : labelName;
        for (const auto& one : {labelName, labelOwn}) one->Object().SetActive(one == label);
        label->SetPlainText(name);
        labelHouse->SetPlainText(house);
        hasHouse = !house.empty();
        labelHouse->Object().SetActive(hasHouse);
        if (usual == Vec3()) usual = names->LocalPosition();
    }
    Vec2 Size(bool withHouse) const {
        if (!label) return {};
        constexpr Vec2 Plate{20, 6};  // around the words
        const Vec2 own = label->PrintedSize(), below = withHouse && hasHouse ? labelHouse->PrintedSize() : Vec2();
        return {std::max(own.x, below.x) + Plate.x, own.y + below.y + Plate.y};
    }
    void ShowHouse(bool shows) {
        if (hasHouse && labelHouse->Object().IsActive() != shows) labelHouse->Object().SetActive(shows);
    }
    /// So far beside its place.
    void Shift(float units) {
        const bool hasLine = hasHouse && labelHouse->Object().IsActive();
        if (names) names->SetLocalPosition(usual + Vec3{units, hasLine ? labelHouse->PrintedSize().y : 0, 0});
    }
    /// A name that another one hides goes softly, and comes back so.
    void Fade(bool out) {
        constexpr float Seconds = 0.25f;
        const float step = GetWorld().Clock().unscaledDelta / Seconds;
        for (const auto& one : {label, labelHouse})
            if (one) one->SetAlpha(Clamp01(one->Alpha() + (out ? -step : step)));
    }
    void SetShown(bool isShown) {
        if (names && names->IsActive() != isShown) names->SetActive(isShown);
    }
    /// Whoever has walked out of the picture leaves no name there.
    bool IsInPicture() const { return Object().Children().front()->IsActive(); }

private:
    Ref<GameObject> names;  // moves as one
    Ref<UILabel> labelName, labelOwn, labelHouse, label;
    Vec3 usual;
    bool hasHouse = false;
};
MEMBERS(UIYardName, names, labelName, labelOwn, labelHouse)

class UIArenaPuppetBalloon : public Component {
    COMPONENT(UIArenaPuppetBalloon, Component)
public:
    void Init(const ArenaNet::OpenRoom& shown) {
        room = shown;
        if (labelHost) labelHost->SetPlainText(room.creatorName);
    }
    bool IsSeen() const { return Object().Children().front()->IsActive(); }
    void SetShown(bool isShown) {
        if (plate && plate->IsActive() != isShown) plate->SetActive(isShown);
    }
    void Join() {
        if (GameType::IsRaid(room.type) && !ArenaUtil::MayJoinRaid(room.type, false))
            return ArenaUtil::PreCheckJoinRaid(room.type, false, [](bool) {});  // it says why
        String about = ActorDescTool::GetActorName(UIArenaGameListSource::Create(room)->boss) + "\n" +
                       Localizer::LTFormat("code.uiarenagamelistelem.12", GameType::GetDifficulty(room.type));
        if (room.reqBattlePower > 0) about = about + "\n" + Localizer::LTFormat("ui.yard.power", Format("{0:N0}", room.reqBattlePower));
        UIMessagePopup::Show(Localizer::LTFormat("ui.yard.join", EscapeMarkup(room.creatorName.View())), about, Empty,
                             UIMessagePopup::OwnNo, [room = room](UIPopupResult result) {
            if (result == UIPopupResult::Yes) ArenaManager::Join({room.type, room.id, room.ip, room.port, room.creatorId}, false);
        });
    }

private:
    ArenaNet::OpenRoom room;
    Ref<GameObject> plate;
    Ref<UILabel> labelHost;
};
MEMBERS(UIArenaPuppetBalloon, plate, labelHost)
METHODS(UIArenaPuppetBalloon, Join)

/// Hangs them below itself, for everybody who is there.
class UIYardNames : public Component {
    COMPONENT(UIYardNames, Component)
public:
    static inline PerWorld<Ref<UIYardNames>> instance;
    void Keep(UIArenaPuppetBalloon& plate) { plates.emplace_back(&plate); }

protected:
    void OnEnable() override {
        instance = this;
        const auto name = [this](IActor& actor) {
            if (actor.ActorType != ActorType::Hero || actor.HasTag(CampActor)) return;
            // There his own may be several, each of his company's name.
            if (isAfterBattle && (actor.ActorName == Team().name || actor.HasTag(MinionActor))) return;
            GameObject* sign = Hang("ui/prefab/YardName", Object(), actor, 0);
            if (!sign) return;
            names.push_back({&actor, sign->Get<UIYardName>()});
        };
        ActorManager::Instance().ActorAdded.Add(this, name);
        if (!isAfterBattle) return;
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor) name(*actor);
    }
    /// The player's own name and his friends' go before all others, and before invitations: else they would carry the names of those who
    /// stand right behind them.
    void OnLateUpdate() override {
        std::erase_if(names, [](const Name& name) { return !name.who || !name.sign; });
        std::erase_if(plates, [](const auto& plate) { return !plate || !plate->Object().IsActive(); });
        taken.clear();
        written.clear();
        KeepPanelsClear();
        panels = taken.size();
        std::ranges::sort(names, std::less(), [](const Name& name) { return std::tuple(!name.isOwn, !name.isFriend, name.Height()); });
        LookAtFigures();
        const auto others = std::ranges::find_if_not(names, &Name::IsKnown);
        std::for_each(names.begin(), others, [this](Name& name) { WriteName(name); });
        taken.insert(taken.end(), written.begin(), written.end());
        ShowPlates();
        std::for_each(others, names.end(), [this](Name& name) { WriteName(name); });
    }
    void OnDisable() override {
        if (ActorManager::HasInstance()) ActorManager::Instance().ActorAdded.RemoveAllOf(this);
        names.clear();
    }

private:
    struct Name {
        Ref<IActor> who;
        Ref<UIYardName> sign;
        bool isWritten = false, isOwn = false, isFriend = false;
        bool IsKnown() const { return isOwn || isFriend; }
        float Height() const { return sign->Object().LocalPosition().y; }  // in the picture: the nearer, the lower
    };
    /// Of two names that would lie over or close by each other the nearer one's is read; nor is one written across whoever stands nearer.
    /// Whom the player knows he looks for: there only what would lie over the name hides it. An invitation says its host's name itself.
    void WriteName(Name& name) {
        if (!std::exchange(name.isWritten, true)) {  // by now his server's word of him is read
            const ArenaSystem* told = ArenaSystem::Of(*name.who);
            name.isOwn = ArenaLink::IsOwned(*name.who);
            name.sign->Init(name.who->ActorName, told && !isOfOneHouse ? told->GuildName : String(Empty), name.isOwn);
        }
        name.isFriend = !name.isOwn && Team().FindFriend(name.who->Parameter().TeamId()) != nullptr;
        if (!name.sign->IsInPicture()) return;
        const float edge = Seen().x;
        const Vec3 place = name.sign->Object().LocalPosition();
        const auto at = [&](Vec2 size) { return Rect{place.x - size.x / 2, place.y, size.x, size.y}; };
        // In a crowd companies' names are enough, and below what somebody says there is room for no more.
        const bool isSpeaking = SpeechBalloonManager::HasInstance() && SpeechBalloonManager::Instance().IsSpeaking(*name.who);
        const bool isAlone =
            !isSpeaking && std::ranges::none_of(written, [box = at(name.sign->Size(true))](const Rect& o) { return IsBeside(o, box); });
        name.sign->ShowHouse(isAlone);
        const Vec2 size = name.sign->Size(isAlone);
        Rect own = at(size);
        own.x = std::clamp(own.x, -edge, std::max(-edge, edge - size.x));  // whoever stands at the edge is called all the same
        StepAside(own);
        const float shift = own.x + size.x / 2 - place.x;
        const bool isOverHead = own.x >= -edge && own.x + size.x <= edge + 1 && std::abs(shift) <= size.x / 2 + 1;
        const bool isFree = isOverHead && std::ranges::none_of(taken, [&own](const Rect& other) { return IsOver(other, own); });
        name.sign->SetShown(isFree);
        if (!isFree) return;
        name.sign->Shift(shift);
        bool isHidden = std::ranges::any_of(written, [&own, isKnown = name.IsKnown()](const Rect& nearer) {
            return isKnown ? IsOver(nearer, own) : IsBeside(nearer, own);
        });
        for (size_t other = 0; other < names.size() && !name.IsKnown(); ++other)
            isHidden |= names[other].Height() < name.Height() && IsOver(figures[other], own);
        name.sign->Fade(isHidden);
        if (!isHidden) written.push_back(own);
    }
    /// From under a panel, the shorter way.
    void StepAside(Rect& name) const {
        for (size_t i = 0; i < panels; ++i) {
            const Rect& other = taken[i];
            if (!IsOver(other, name)) continue;
            const float left = other.x - name.width, right = other.x + other.width;
            name.x = name.x - left <= right - name.x ? left : right;
        }
    }
    /// Where each of them stands in the picture.
    void LookAtFigures() {
        figures.assign(names.size(), {});
        const HudRoot* hud = Object().Get<HudRoot>();
        if (!hud) return;
        const Vec3 middle = Object().Position();
        for (size_t i = 0; i < names.size(); ++i) {
            if (!names[i].sign->IsInPicture()) continue;
            const IActor& who = *names[i].who;
            const Vec3 feet = (hud->Sight().Place(who.Position()) - middle) * UnitsPerWorld,
                       head = (hud->Sight().Place(who.Position() + Vec3{0, who.Height(), 0}) - middle) * UnitsPerWorld;
            constexpr float Wide = 0.4f;  // of his height
            const float height = head.y - feet.y, width = height * Wide;
            figures[i] = {feet.x - width / 2, feet.y, width, height};
        }
    }
    /// From the middle of the window to where one still reads.
    Vec2 Seen() const {
        constexpr float Margin = 8;
        const UICamera* camera = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
        const Vec2 size = camera ? camera->Size() : Vec2{1280, 720};
        return {size.x / 2 - Margin, size.y / 2 - Margin};
    }
    void KeepPanelsClear() {
        constexpr float Air = 8;
        const HudRoot* hud = Object().Get<HudRoot>();
        if (!hud) return;
        const Vec3 middle = Object().Position();
        for (const Rect& panel : hud->Covered())
            taken.push_back({(panel.x - middle.x) * UnitsPerWorld - Air, (panel.y - middle.y) * UnitsPerWorld - Air,
                             panel.width * UnitsPerWorld + 2 * Air, panel.height * UnitsPerWorld + 2 * Air});
    }
    /// What lies under a panel, or behind a nearer invitation, isn't shown: the list of open rooms has it, too.
    void ShowPlates() {
        constexpr float Wide = 192, High = 34;
        std::ranges::sort(plates, std::less(), [](const auto& plate) { return plate->Object().LocalPosition().y; });
        for (const Ref<UIArenaPuppetBalloon>& plate : plates) {
            if (!plate->IsSeen()) continue;
            const Vec3 place = plate->Object().LocalPosition();
            const Rect own{place.x - Wide / 2, place.y, Wide, High};
            const bool isFree = std::ranges::none_of(taken, [&own](const Rect& other) { return IsOver(other, own); });
            plate->SetShown(isFree);
            if (isFree) taken.push_back(own);
        }
    }
    std::vector<Name> names;
    std::vector<Ref<UIArenaPuppetBalloon>> plates;  // of those who wait for company
    size_t panels = 0;                              // the first of what is taken
    std::vector<Rect> taken, written, figures;      // by panels and plates, by names, and whoever stands there, in this frame
    bool isOfOneHouse = false;                      // whose yard it is, all know
    bool isAfterBattle = false;                     // people are there already
};
MEMBERS(UIYardNames, isOfOneHouse, isAfterBattle)

static const Fills filled([] {
    PuppetSystem::showBalloon = [](IActor& actor, const ArenaNet::OpenRoom& room) {
        constexpr float HalfASign = 0.095f;  // rather none than half of one
        UIYardNames* names = UIYardNames::instance.Get();
        GameObject* sign = names ? Hang("UI/Prefab/Arena/Plaza/UIArenaPuppetBalloon", names->Object(), actor, HalfASign) : nullptr;
        if (!sign) return;
        UIArenaPuppetBalloon* plate = sign->Get<UIArenaPuppetBalloon>();
        plate->Init(room);
        names->Keep(*plate);
    };
});

}  // namespace game
