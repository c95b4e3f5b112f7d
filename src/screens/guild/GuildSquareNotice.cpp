/*
 * Puts a notice board into a guild square and shows the guild's notice in a speech balloon over it
 * while the player's own actor stands near. Create builds the board from its config row. OnUpdate
 * then decides, from the distance and from whether somebody else is speaking, whether the balloon
 * is hidden or put up, and raises ShowHideSpeech when the actor comes or goes. The text last shown
 * is kept, so that a changed notice can be told from the one on display.
 */
#include "screens/guild/GuildSquareNotice.h"

#include <cmath>

#include "account/team/Session.h"
#include "battle/show/camera/PickingHelper.h"
#include "battle/show/screen/PlayerController.h"
#include "battle/show/speech/Speech.h"
#include "battle/show/speech/SpeechBalloon.h"
#include "core/VantorHelper.h"
#include "data/GuildRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"

namespace game {

MEMBERS(GuildSquareNoticeObject)

GuildSquareNoticeObject* GuildSquareNoticeObject::Create(World& world, int32_t guildSquareType) {
    const GuildSquareNoticeConfig* config = GuildSquareNoticeConfigTable::GetGuildSquareNoticeConfig(guildSquareType);
    if (!config) return nullptr;
    GameObject& object = world.Create("Notice");
    object.SetPosition(config->location);
    auto& board = object.Add<GuildSquareNoticeObject>();
    board.speechHeight = config->speechHeight;
    board.radius = config->colliderRadius;
    constexpr float Width = 2;
    GameObject& body = world.Create("Body", &object);
    body.SetLayer(LayerPicking);
    // Lifted by half its height, so that the box stands on the board's foot: a speechHeight of 2
    // gives a box from 0 to 2, 2 wide and 0.5 deep.
    body.Add<Collider>().Set({0, config->speechHeight / 2, 0}, {Width, config->speechHeight, Width / 4}, 0);
    return &board;
}
bool GuildSquareNoticeObject::IsUnder(Vec2 finger) const {
    const Collider* met = PickingHelper::Nearest(finger);
    // The collider sits on the child made in Create, so the parent of what was hit is compared,
    // not the hit object itself.
    return met && met->Object().Parent() == &Object();
}

void GuildSquareNoticeObject::OnUpdate() {
    const IActor* hero = PlayerController::HasInstance() ? PlayerController::Instance().ControlActor() : nullptr;
    const Vec3 way = hero ? hero->Position() - Object().Position() : Vec3();
    // Height is left out of the distance, and standing exactly on the radius counts as outside.
    const bool isThere = hero && std::hypot(way.x, way.z) < radius;
    const bool isTold = SpeechManager::HasInstance() && SpeechManager::Instance().IsShowing();  // whoever speaks is heard alone
    const GuildSchema* guild = Team().guild.get();
    // Hiding comes before showing: it clears _speech, so the next line can put up the new text in
    // the same frame.
    if (!isThere || (guild && guild->notice != shown)) HideNoticeSpeech();  // it may be written anew while somebody reads it
    if (isThere && !_speech && !isTold) ShowNoticeSpeech();
    if (std::exchange(isRead, isThere) != isThere) ShowHideSpeech(isThere);
}

void GuildSquareNoticeObject::ShowNoticeSpeech() {
    shown = Team().guild ? Team().guild->notice : String(Empty);
    SpeechBalloonParam param;
    param.followTransform = &Object();
    param.msg = shown.empty() ? Localizer::LT("code.guildsquarenoticeobject.1") : shown;
    param.fixedHeight = speechHeight;
    param.stayDuration = 1e9f;
    // The balloon that went is compared with the present one, so a late call for an old balloon
    // can't clear its successor.
    const auto gone = [self = Ref<GuildSquareNoticeObject>(this)](SpeechBalloon& balloon) {  // it comes again when it had to make room
        if (self && self->_speech.Get() == &balloon) self->_speech = nullptr;
    };
    _speech = SpeechBalloonManager::Instance().Show(param, gone, SpeechBalloonCustomLabelTextInjector);
}
void GuildSquareNoticeObject::HideNoticeSpeech() {
    if (_speech) _speech->Destroy();
    _speech = nullptr;
}

void GuildSquareNoticeObject::SpeechBalloonCustomLabelTextInjector(UILabel& label, const String& text) {
    constexpr int MostLines = 5, Width = 440;
    std::string shown;
    std::string_view rest = text.View();
    while (!rest.empty()) {
        // Either sign ends a line, so "\r\n" leaves an empty piece between the two, dropped like a
        // blank line: "A\r\n\r\n B " becomes "A\nB".
        const size_t end = rest.find_first_of("\r\n");
        std::string_view line = rest.substr(0, end);
        rest = end == rest.npos ? std::string_view() : rest.substr(end + 1);
        while (line.starts_with(' ')) line.remove_prefix(1);
        while (line.ends_with(' ')) line.remove_suffix(1);
        if (!line.empty()) shown += (shown.empty() ? "" : "\n") + std::string(line);
    }
    label.SetOverflow(TextOverflow::ResizeHeight);
    label.SetWidth(Width);
    label.SetMaxLines(MostLines);
    label.SetPlainText(shown);
}

}  // namespace game
