#pragma once

#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace engine {
class UILabel;
}

namespace game {

struct GuildSchema;
class SpeechBalloon;

/// The board in the yard: whoever walks up to it with his own hero reads the house's notice over it.
class GuildSquareNoticeObject : public Component {
    COMPONENT(GuildSquareNoticeObject, Component)
public:
    /// Null: no board stands in that kind of yard.
    static GuildSquareNoticeObject* Create(World& world, int32_t guildSquareType);

    bool IsRead() const { return isRead; }
    bool IsUnder(Vec2 finger) const;
    Event<bool> ShowHideSpeech;  // somebody has come there, or gone

    /// At most five lines, and dots for more.
    static void SpeechBalloonCustomLabelTextInjector(UILabel& label, const String& text);

protected:
    void OnUpdate() override;
    void OnDestroy() override { HideNoticeSpeech(); }

private:
    void ShowNoticeSpeech();
    void HideNoticeSpeech();

    float speechHeight = 2, radius = 2;
    bool isRead = false;
    String shown;
    Ref<SpeechBalloon> _speech;
};

}  // namespace game
