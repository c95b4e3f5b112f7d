// Any screen at once, by a script: for whoever builds one and doesn't want to play until it opens.

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <string>
#include <utility>

#include "account/economy/ShopSchemaUtil.h"
#include "account/team/Session.h"
#include "battle/show/scene/UICutsceneFrame.h"
#include "core/GlobalSaveData.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/app/Driver.h"
#include "engine/record/Record.h"
#include "platform/Auth.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/gallery/PopupTrial.h"
#include "screens/parts/economy/ShopViewParam.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/startup/LoginViewCdnUtil.h"
#include "screens/startup/LoginViewParam.h"
#include "screens/startup/PatchView.h"
#include "text/StringResourceManager.h"
#include "ui/Screen.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

std::string Word(const std::vector<std::string>& words, size_t i, const char* otherwise) {
    return i < words.size() ? words[i] : std::string(otherwise);
}

/// Nothing greets whoever a script has signed in.
void ComeUnseen(const std::string& name) {
    static PerWorld<std::string> signedIn;
    *signedIn = name;
    static const Func<bool()> usual = std::exchange(EnterMainViewsUtil::isInMenu, [] {
        const GlobalSaveData& save = GlobalSaveData::Instance();
        const bool isScript = save.AuthType() == int32_t(SDK::Auth::AuthType::Dev) && save.DevAuthId() == *signedIn;
        return isScript || (usual && usual());
    });
}

/// signin [NAME] [LANGUAGE]: from the first picture into the camp. The stand-in servers give names that begin with "workbench" a company
/// that has come far; others begin as everybody does.
const DriverStep signIn("signin", [](const std::vector<std::string>& words) {
    constexpr double Patience = 120;
    static PerWorld<bool> isAsked;
    static PerWorld<double> asked;
    ViewLoader& loader = ViewLoader::Instance();
    const ViewType view = loader.CurrentViewType();
    GlobalSaveData& save = GlobalSaveData::Instance();
    if (!save.IsSelectedLanguageBefore()) {
        StringResourceManager::SetLanguage(SystemLanguageUtil::GetSystemLanguageByLanguageCode(Word(words, 2, "en")));
        save.SetIsSelectedLanguageBefore(true);
    }
    auto* param = view == ViewType::LoginView ? loader.GetViewParam<LoginViewParam>(view) : nullptr;
    if (const String region = LoginViewCdnUtil::TermsRegion(); param && !save.IsGrantedAccessTerms(region)) save.GrantAccessTerms(region);
    if (param && !std::exchange(*isAsked, true)) {
        *asked = Application::Instance()->Seconds();
        save.SetAuth(int32_t(SDK::Auth::AuthType::Dev), Empty);
        save.SetDevAuthId(Word(words, 1, "workbench"));
        save.SetDevAuthPw("workbench");
        param->startupLoginMode = "sdk_auto";  // the login goes on by itself
        ComeUnseen(Word(words, 1, "workbench"));
    }
    if (auto* patch = dynamic_cast<PatchView*>(loader.CurrentView())) patch->Confirm();  // servers that publish have a download for him
    if (UICutsceneFrame* scene = UICutsceneFrame::Instance()) scene->Skip();             // new companies are told why it is dark
    const bool isIn = (view == ViewType::CampView || view == ViewType::AdventureView) && !loader.IsLoading();
    if (!isIn && *isAsked && Application::Instance()->Seconds() - *asked > Patience) throw std::runtime_error("nobody came in");
    if (isIn) *isAsked = false;
    return isIn;
});

/// open NAME [WORD...]: a view by its name, with the parameter that it has by itself, or a popup by its class. PopupTrials know of both
/// which need more.
const DriverStep open("open", [](const std::vector<std::string>& words) {
    ViewLoader& loader = ViewLoader::Instance();
    if (loader.IsLoading()) return false;
    const std::string name = Word(words, 1, "");
    int32_t type = 0;
    const bool isView = EnumTypeOf<ViewType>()->Parse(name, type);
    if (ViewLoader::IsBeforeContent() && !(isView && loader.CurrentViewType() == ViewType(type)))
        throw std::runtime_error(name + " shows an account: sign in first");
    if (!isView) {
        if (words.size() > 1 && PopupTrial::Open(name, TrialWords({words.begin() + 2, words.end()}))) return true;
        const std::string file = name.starts_with("UI") ? name.substr(2) : name;  // empty, as nobody knows what it shows
        if (!UIPopupBase::Show<UIPopupBase>(("ui/popup/" + file).c_str())) throw std::runtime_error("there is no view or popup " + name);
        return true;
    }
    static int32_t pushed = 0;
    static double since = 0;
    constexpr double Patience = 5;  // the screen before may have to store what was done there
    const bool isPushed = std::exchange(pushed, 0) == type;
    if (loader.CurrentViewType() == ViewType(type)) return true;
    if (isPushed && Application::Instance()->Seconds() - since < Patience) return pushed = type, false;
    if (isPushed) throw std::runtime_error(name + " didn't open");
    if (Screens::Of(ViewType(type)).needsParam) throw std::runtime_error(name + " needs a parameter: write a step that pushes it");
    if (!loader.CanShow(ViewType(type))) throw std::runtime_error(name + " has no template");
    if (PopupTrial::Open(name, TrialWords({}))) return true;
    pushed = type;
    since = Application::Instance()->Seconds();
    loader.Push(ViewType(type), nullptr, loader.CurrentViewType() == ViewType::BattleView ? Unasked() : nullptr);
    return false;
});

/// cart [SHOP]: Barro stops nearby, as he sometimes does after a battle, also for whoever hasn't met him yet; or that shop has its goods.
const DriverStep cart("cart", [](const std::vector<std::string>& words) {
    const int32_t type = words.size() > 1 ? std::stoi(words[1]) : int32_t(ShopType::Wanderer);
    static bool isAsked = false;
    const Ptr<ShopSchema> shop = Team().FindShopByShopType(type);
    const bool isHere = shop && ShopSchemaUtil::IsShopOpened(shop.get(), Now());
    if (!isHere && shop) ShopOpenManager::OpenShopByCond(type);
    else if (!shop && !std::exchange(isAsked, true)) ShopOpenManager::ForceOpen(type);
    if (shop) isAsked = false;
    return shop != nullptr;
});

/// maybe NAME: touches it, when it is there. What is begun once a day is there only once.
const DriverStep maybe("maybe", [](const std::vector<std::string>& words) {
    static PerWorld<std::optional<Driver>> hands;
    Application& app = *Application::Instance();
    if (!*hands) {
        const auto there = Driver::Touchables(app);
        const auto found = std::ranges::find(there, Word(words, 1, ""), [](const auto& one) { return one.first; });
        if (found == there.end()) return true;
        hands->emplace(app);
        (*hands)->Load("tap " + found->first);
    }
    if ((*hands)->Step()) return false;
    hands->reset();
    return true;
});

/// counter NAME: the market, at that counter: Honor, Wanderer, Costume, Mileage, Raid, Event.
const DriverStep counter("counter", [](const std::vector<std::string>& words) {
    if (ViewLoader::Instance().IsLoading()) return false;
    const auto param = std::make_shared<ShopViewParam>();
    param->startupMode = Word(words, 1, "Honor");
    ViewLoader::Instance().Push(ViewType::ShopView, param, Unasked());
    return true;
});

}  // namespace
}  // namespace game
