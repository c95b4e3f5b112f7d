/*
 * Shows a yard by its type number, with its texts, its pictures and the time that remains, and
 * lets the player turn through the preview pictures. A refresh answers the layout, sets the fixed
 * pictures and decides whether the preview starts over. Both a refresh and a turn end in
 * ShowPreview, which draws picture, dots and arrows from the same number. The popup at the end
 * wraps one such view.
 */
#include "screens/guild/UIGuildSquareInfo.h"

#include "account/guild/GuildDescTool.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIGuildSquareInfo, texThumbnail, texPreview, texLayout, sprIcon, labelRemainedExpireTime, dots, litDots, switcherHasEarlier,
        switcherHasLater, labelFormatters, switchers)
MAY_LACK(UIGuildSquareInfo)
METHODS(UIGuildSquareInfo, PrevPreview, NextPreview)
MEMBERS(UIGuildSquareListElem)
MEMBERS(UIGuildSquareList)
MEMBERS(UIGuildSquarePreviewPopup, infoGuildSquare)

void UIGuildSquareInfo::OnRefresh() {
    const HouseThing square{HouseThing::Square, Source()};
    const auto value = [&square](LabelFormatterValueType type) -> FormatValue {
        switch (type) {
            case LabelFormatterValueType::Name:
                return square.Name();
            case LabelFormatterValueType::Desc:
                return square.Desc();
            case LabelFormatterValueType::PlaceDesc:
                return GuildDescTool::BuildGuildSquarePlaceDesc(square.type);
            case LabelFormatterValueType::ExtendCost:
                return square.ExtendCost();
            case LabelFormatterValueType::None:
                break;
        }
        return {};
    };
    const auto holds = [&square](LabelFormatterConditionType condition) {
        switch (condition) {
            case LabelFormatterConditionType::Always:
                return true;
            case LabelFormatterConditionType::HasGuildSquare:
                return square.IsOwned();
            case LabelFormatterConditionType::IsCurGuildSquare:
                // Without a house no yard is the current one.
                return Team().guild && Team().guild->square == square.type;
            case LabelFormatterConditionType::HasExpireTime:
                return square.ExpireTime() > 0;
            case LabelFormatterConditionType::HasExtendDuration:
                return square.ExtendDuration() > 0;
        }
        return false;
    };
    AnswerLayout(value, holds);
    if (texThumbnail) texThumbnail->SetPicture(GuildSquareThumbnailTextureTable::Instance().GetTexture(square.type));
    if (texLayout) texLayout->SetPicture(GuildSquareLayoutTextureTable::Instance().GetTexture(square.type));
    if (sprIcon) sprIcon->SetSprite(square.SpriteName());
    countdown.Restart();
    // Stores the new type and compares the one before. A refresh of the same yard, after a
    // purchase for instance, keeps the picture the player has turned to; going from type 3 to type
    // 5 starts again at 0.
    if (std::exchange(shown, square.type) != square.type) preview = 0;
    ShowPreview();
}

bool UIGuildSquareInfo::HasPicture(int32_t number) const {
    const GuildSquareConfig* config = GuildSquareConfigTable::GetGuildSquareConfig(Source());
    // Numbers count from 0, so with 4 pictures 0 to 3 exist and -1 and 4 don't. A type without a
    // config has none.
    return config && number >= 0 && number < config->previewTextureCnt;
}
void UIGuildSquareInfo::ShowPreview() {
    // Type and picture share one key: picture 2 of type 3 is 302. The keys of two yards stay apart
    // as long as a yard has at most 100 pictures.
    if (texPreview) texPreview->SetPicture(GuildSquarePreviewTextureTable::Instance().GetTexture(Source() * 100 + preview));
    // The layout may hold more dots than this yard has pictures; the surplus is hidden.
    for (size_t i = 0; i < dots.size(); ++i) Show(dots[i], HasPicture(int32_t(i)));
    for (size_t i = 0; i < litDots.size(); ++i) Show(litDots[i], int32_t(i) == preview);
    // The neighbours are asked, so each arrow's switch agrees with what Turn would allow in that
    // direction.
    Switch(switcherHasEarlier, HasPicture(preview - 1));
    Switch(switcherHasLater, HasPicture(preview + 1));
}
void UIGuildSquareInfo::Turn(int32_t step) {
    // Tested before preview changes, so a refused step leaves it where it was. There is no
    // wrapping round: a step of -1 from picture 0 is refused.
    if (!HasPicture(preview + step)) return UIAlert::Refuse("code.uiguildsquarepreviewpopup.1");
    preview += step;
    ShowPreview();
}

void UIGuildSquarePreviewPopup::Show(int32_t type) {
    // An unknown type is turned away before the popup opens, since there would be no pictures to
    // turn in it.
    if (!GuildSquareConfigTable::GetGuildSquareConfig(type)) return;
    if (auto* popup = UIPopupBase::Show<UIGuildSquarePreviewPopup>("Ui/Popup/Guild/GuildSquarePreviewPopup"))
        popup->infoGuildSquare->SetSource(type);
}

}  // namespace game
