#include "screens/minigame/UIStallsPopup.h"

#include "account/modes/MiniGameDeals.h"
#include "core/TimeUtil.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/guide/Ways.h"
#include "text/Localizer.h"
#include "ui/UINetPicture.h"

namespace game {

MEMBERS(UIStallListElem, texPoster, labelName, notifier)
MEMBERS(UIStallList)
MEMBERS(UIStallsPopup, listGames, page)
METHODS(UIStallsPopup, ChooseGame)

namespace {

/// Until the festival has a page for everything that is on, its button leads to the stalls.
const int ways = [] {
    Ways::unifiedEvents = [] { UIStallsPopup::Show(MiniGameType::KnifeHit); };
    Ways::unifiedEvent = [](int32_t, int32_t game) { UIStallsPopup::Show(MiniGameType(game)); };
    return 0;
}();

}  // namespace

void UIStallListElem::OnRefresh() {
    if (labelName) labelName->SetText(Localizer::LT(Format("MiniGameName_{0}", Source()).View()));
    const MiniGameData* data = MiniGameDeals::FindData(Source());
    if (texPoster && data) UINetPicture::Show(texPoster, data->imageUrl);
    if (!notifier) return;
    const auto context = std::make_shared<MiniGameContext>();
    context->miniGameTypes = {Source()};
    notifier->SetContext(context);
}

void UIStallsPopup::Show(MiniGameType type) {
    if (auto* popup = UIPopupBase::Show<UIStallsPopup>("Ui/Popup/StallsPopup")) popup->Init(type);
}

void UIStallsPopup::Init(MiniGameType type) {
    List<int32_t> open = Empty;
    for (const MiniGameType game : MiniGameBalanceData::GetAllMiniGameTypes())
        if (const MiniGameData* data = MiniGameDeals::FindData(int32_t(game));
            data && MiniGameDeals::IsOpen(*data, TimeUtil::GetCurrentServerTick()))
            open.insert(open.begin(), int32_t(game));
    if (!listGames || open.empty()) return;
    listGames->SetSourceList(open).Renew();
    listGames->SelectIndex(open.Contains(int32_t(type)) ? int(std::ranges::find(open, int32_t(type)) - open.begin()) : 0);
}

void UIStallsPopup::ChooseGame(UIStallListElem& notice) {
    if (page) page->OnInit(MiniGameType(notice.Source()));
}

}  // namespace game
