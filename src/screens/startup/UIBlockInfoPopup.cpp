/*
 * Fills a popup made from a template with the name, reason and end of a block, then replaces the
 * notice or the button text where the template's own doesn't fit. The start time is accepted but
 * not shown.
 */
#include "screens/startup/UIBlockInfoPopup.h"

#include "core/GlobalSaveData.h"
#include "core/TimeUtil.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIBlockInfoPopup, labelName, labelReason, labelDate, labelNotice, labelCloseButton)

/// Whoever runs the game may have none. Then nobody is told to write.
static bool HasSupportAddress() {
    // Without a region "kr" is looked up. For a region "jp" either "CsMailAddress.jp" or
    // "CsMailAddress.default" is enough.
    const String region = GlobalSaveData::Instance().RegionId();
    return Localizer::Contains("CsMailAddress." + (region.empty() ? String("kr") : region)) || Localizer::Contains("CsMailAddress.default");
}

void UIBlockInfoPopup::Show(const String& blockName, int64_t, int64_t blockEndTime, const String& blockReason, UIPopupCallback callback,
                            const String& customNoticeText, const String& customCloseButtonText) {
    auto* popup = ShowFromResource<UIBlockInfoPopup>("_Prefab/BlockInfoPopup", std::move(callback));
    if (!popup) return;
    popup->Init(blockName, blockEndTime, blockReason);
    // The caller's notice goes first; the one about waiting replaces the template's only when
    // there is no address to write to.
    if (!customNoticeText.empty()) Write(popup->labelNotice, customNoticeText);
    else if (!HasSupportAddress()) Write(popup->labelNotice, Localizer::LT("ui.blockinfo.notice.wait"));
    if (popup->labelCloseButton && !customCloseButtonText.empty()) popup->labelCloseButton->SetText(customCloseButtonText);
}

void UIBlockInfoPopup::Init(const String& blockName, int64_t blockEndTime, const String& blockReason) {
    constexpr std::string_view KeyMark = "[LT]";
    const bool isKey = blockReason.starts_with(KeyMark);
    Write(labelName, blockName);
    // "[LT]some.key" loses its first four characters and is looked up as "some.key"; a reason
    // without the mark is shown as it came.
    Write(labelReason, isKey ? Localizer::LT(blockReason.View().substr(KeyMark.size())) : blockReason);
    if (labelDate) labelDate->SetText(Format(Localizer::LT("code.uiblockinfopopup.1"), TimeUtil::GetServerDateTime(blockEndTime)));
}

}  // namespace game
