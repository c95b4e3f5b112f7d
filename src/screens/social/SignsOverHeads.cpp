// What others say by pictures stands over the heads of their heroes: in battles, yards and squares.

#include <algorithm>
#include <limits>

#include "arena/battle/ArenaLink.h"
#include "arena/battle/LiveSigns.h"
#include "battle/rules/fog/FogOfWar.h"
#include "battle/show/hud/HudRoot.h"
#include "engine/base/Hook.h"
#include "engine/object/Members.h"
#include "engine/ui/UIWidget.h"
#include "screens/social/Emoticons.h"
#include "ui/UIFollowTarget.h"
#include "ui/UILoader.h"

namespace game {

/// It follows somebody for as long as it is there.
class Emotion : public UIEmotionBubble {
    COMPONENT(Emotion, UIEmotionBubble)
public:
    static void Show(IActor& actor, const Emoticons::Said& said) {
        HudRoot* hud = HudRoot::Instance();
        // The player's own pictures are shown even while he hides those of others.
        if (!hud || (!ArenaLink::IsOwned(actor) && Emoticons::Ignores())) return;
        // Comes before the new bubble has its target; afterwards it would hide the new one too.
        HideOver(actor);
        GameObject* object = UILoader::Instantiate("Ui/Prefab/Emoticon");
        Emotion* made = object ? object->Get<Emotion>() : nullptr;
        if (!made) return;
        // HideOver looks for bubbles among the HUD's children, so the new one must hang there.
        object->SetParent(&hud->Object(), true);
        made->target = &actor;
        made->Say(said);
    }

    static void HideOver(const IActor& actor) {
        const HudRoot* hud = HudRoot::Instance();
        if (!hud) return;
        for (const auto& other : hud->Object().Children())
            if (auto* before = other->Get<Emotion>(); before && before->target.Get() == &actor) before->Hide();
    }

protected:
    void OnLateUpdate() override {
        const HudRoot* hud = HudRoot::Instance();
        // A bubble whose hero drops out of the player's sight is destroyed and doesn't return when
        // he is seen again.
        if (!hud || !target || !FogOfWar::VisibleManager::ShowsToPlayer(*target)) return Object().Destroy();
        Vec3 place = hud->Sight().Place(target->Position() + Vec3{0, target->Height(), 0});
        // Starts at the top of the hero's head and is raised if his signs reach higher; it is
        // never lowered.
        place.y = std::max(place.y, AboveSigns(*hud));
        Object().SetPosition(place + hud->WayOut(Around(place)));
    }
    void OnOver() override { Object().Destroy(); }

private:
    /// In yards his company's name is over his head, and perhaps his house's below it.
    float AboveSigns(const HudRoot& hud) const {
        constexpr float TwoLines = 56 / UnitsPerWorld;
        // Without a sign this lowest value is returned, and the max in OnLateUpdate leaves the
        // height as it was. With signs at 3 and 4, the result is 4 plus two lines.
        float top = std::numeric_limits<float>::lowest();
        for (const auto& sign : hud.Object().Children())
            if (const auto* follows = sign->Get<UIFollowTarget>(); follows && follows->target.Get() == &target->Object())
                top = std::max(top, sign->Position().y + TwoLines);
        return top;
    }
    /// Where it stands, above a place.
    static Rect Around(Vec3 place) {
        constexpr float Size = 96 / UnitsPerWorld;
        // Centred on x but standing on y: at x = 0 it reaches from -48 to 48 units sideways and 96
        // upwards.
        return {place.x - Size / 2, place.y, Size, Size};
    }
    Ref<IActor> target;
};
MEMBERS(Emotion)

void Emoticons::HideOver(const IActor& actor) { Emotion::HideOver(actor); }

static const Fills filled([] {
    using Type = Emoticons::Said::Type;
    // Both hooks pass a bare number; which of them is called decides whether it is an item or a
    // medal.
    LiveSigns::emoticon = [](IActor& actor, int32_t item) { Emotion::Show(actor, {Type::Emoticon, item}); };
    LiveSigns::medal = [](IActor& actor, int32_t medal) { Emotion::Show(actor, {Type::Medal, medal}); };
});

}  // namespace game
