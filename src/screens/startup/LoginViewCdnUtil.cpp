/*
 * Settles for the login which region is played, whether the program needs an update, where the
 * servers are and which bundles are missing. The CDN sequence must run first, since it loads the
 * configuration and selects the region that the server search and the patch check read. The longer
 * jobs are routines started on a view and report through a callback. Without the content network,
 * hosts come from ServerSettings and no patch is asked for. The region's id is kept both in the
 * save data and in CdnSetting.
 */
#include "screens/startup/LoginViewCdnUtil.h"

#include <algorithm>

#include "content/CdnBundleManager.h"
#include "content/CdnBundleTools.h"
#include "content/CdnConfigManager.h"
#include "content/CdnDecryptor.h"
#include "content/CdnExceptionLogger.h"
#include "content/CdnSetting.h"
#include "content/HttpFileDownloader.h"
#include "content/StorageUtil.h"
#include "content/ViewPatchSelector.h"
#include "content/WebExceptionHandler.h"
#include "core/GlobalSaveData.h"
#include "core/Reply.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "platform/Auth.h"
#include "platform/PlatformPlugin.h"
#include "screens/startup/LoginView.h"
#include "screens/startup/PatchViewParam.h"
#include "screens/startup/UICdnExceptionPopup.h"
#include "screens/startup/UIMaintenancePopup.h"
#include "screens/startup/UIPaymentPolicyPopup.h"
#include "screens/startup/UISelectServerPopup.h"
#include "server/ClientInfo.h"
#include "server/GameClient.h"
#include "server/GameClientEnvChecker.h"
#include "server/ServerSettings.h"
#include "text/StringResourceManager.h"
#include "ui/ProgressBlock.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

String Text(const char* key) { return Localizer::LT(key); }
GlobalSaveData& Save() { return GlobalSaveData::Instance(); }
CdnConfigManager& Configuration() { return CdnConfigManager::Instance(); }
/// Null without the content network.
const CdnRegionConfig* Region() { return CdnSetting::UseCdn() ? Configuration().SelectedRegionConfig() : nullptr; }

void RememberRegion(const String& id) {
    // Does not select the region in the configuration. SelectFirstRegion does that itself, while
    // ChangeServer leaves it to the SelectRegion of the next login screen.
    Save().SetRegionId(id);
    CdnSetting::regionId = id;
}

/// The one that the player has, else his country's, else the default one.
bool SelectRegion() {
    CdnConfigManager& config = Configuration();
    // A player who accepted the terms before any region was stored is taken to be in "kr", ahead
    // of what his device's country says.
    if (Save().RegionId().empty() && Save().IsGrantedAccessTermsOnceBefore()) RememberRegion("kr");
    const String country = SystemLanguageUtil::GetCountryCodeBySystemLanguage(SystemLanguageUtil::DeviceLanguage());
    // The first attempt that succeeds ends the search. A stored id that the configuration no
    // longer knows falls through to the country and then to the default.
    const bool found = (!Save().RegionId().empty() && config.SelectRegionByRegionId(Save().RegionId())) ||
                       config.SelectRegionByCountryCode(country) || config.SelectDefaultRegion();
    if (found) RememberRegion(config.SelectedRegionConfig()->region_id);
    return found;
}

Routine Failed(const char* step, Exception exception) {
    // Recorded before the popup, so the entry exists even if the player quits while reading.
    CdnExceptionLogger::RecordException(step, exception);
    const Done closed;
    UICdnExceptionPopup::Show(exception, closed);
    co_await closed;
}

Routine Tell(String message) {
    const Reply<UIPopupResult> closed;
    UINoticePopup::Show(message, closed);
    co_await closed;
}

/// Until the configuration is here: without it nobody knows where the servers are.
Routine DownloadConfig() {
    for (;;) {
        const Reply<Exception> loaded;
        const Func<void(Exception)> answer = loaded;
        Exception failure;
        {
            // Ends with its scope, before the failure popup opens.
            const ProgressBlock block(Text("code.loginview_patch.3"));
            // Every round starts from a cleaned manager, so nothing of a failed attempt is left
            // for the next.
            Configuration().Cleanup();
            Configuration().Startup(CdnSetting::BuildConfigUrl(), [answer](const Exception& exception) { answer(exception); });
            failure = co_await loaded;
        }
        if (!failure) co_return;
        co_await Failed("cdn-config", failure);
    }
}

Routine CdnSequence(Ref<LoginView> view, Func<void(bool)> callback) {
    // The callback gets false when the login has to start over. The player must have been told why
    // by then, because LoginView opens the fresh screen without a word.
    view->UpdateState("code.loginview.23");
    const Reply<Exception> stored;
    const Func<void(Exception)> made = stored;
    StorageUtil::Init([made](const Exception& exception) { made(exception); });
    if (const Exception failure = co_await stored) {
        co_await Failed("storage-init", failure);
        callback(false);
        co_return;
    }
    // Asked only after the storage is set up, which is therefore ready without the content network
    // too.
    if (!CdnSetting::UseCdn()) {
        callback(true);
        co_return;
    }

    view->UpdateState("code.loginview.12");
    if (!Save().IsOldBundleConverted()) {
        const Done converted;
        CdnOldBundleConverter::Convert(StorageUtil::OriginalDir(), converted);
        co_await converted;
        // Set after the conversion has finished, so one that was interrupted runs again at the
        // next start.
        Save().SetIsOldBundleConverted(true);
    }
    co_await DownloadConfig();
    const Ptr<const CdnConfig> config = Configuration().Config();
    if (config->HasMaintenanceMsg()) {
        const Reply<UIPopupResult> closed;
        // The language of the device is used, as a new player chooses his own only after this
        // sequence.
        const String code = SystemLanguageUtil::GetLanguageCodeBySystemLanguage(SystemLanguageUtil::DeviceLanguage());
        UIMaintenancePopup::Show(config->GetMaintenanceMsg(code), config->GetMaintenanceEndTime(), closed);
        co_await closed;
        callback(false);
        co_return;
    }
    view->UpdateState("");
    if (!SelectRegion()) {
        co_await Tell(Text("code.loginview.17"));
        callback(false);
        co_return;
    }
    const CdnRegionConfig& region = *Configuration().SelectedRegionConfig();
    // A required update wins over an optional one: with both set, the player gets the notice and
    // no question.
    bool leaves = region.has_required_update;
    if (leaves) {
        co_await Tell(Text("code.loginview_patch.1"));
    } else if (region.has_optional_update) {
        const Reply<UIPopupResult> answer;
        UIMessagePopup::Show(Empty, Text("code.loginview_patch.2"), Empty, UIMessagePopup::OwnNo, answer);
        leaves = co_await answer == UIPopupResult::Yes;
    }
    if (leaves) {
        // If the address cannot be opened, the next notice waits until no popup is left.
        if (!OpenAddress(region.market_url)) co_await Until([] { return !UIPopupBase::GetLastPopup(); });  // he reads the address
        co_await Tell(Text("code.loginview.18"));
    }
    // Whoever leaves for the update gets a fresh login screen on his return. If the required
    // update is still missing, the sequence stops him there again.
    callback(!leaves);
}

Routine SelectFirstRegion(Func<void()> callback) {
    const Ptr<const CdnConfig> config = Configuration().Config();
    if (!Save().IsSelectedServerBefore()) {
        // A single region is taken without asking; with two or more the player chooses.
        const CdnRegionConfig* region = config->RegionList().size() == 1 ? &config->RegionList()[0] : nullptr;
        if (!region) {
            const Reply<const CdnRegionConfig*> chosen;
            UISelectServerPopup::Show(nullptr, false, chosen);
            region = co_await chosen;
        }
        // Without a choice the region that SelectRegion found earlier stays. The two flags below
        // are set either way.
        if (region) {
            RememberRegion(region->region_id);
            // Region(), used just below and by FindServer, reads the configuration's selection and
            // not the saved id.
            Configuration().SelectRegionByRegionId(region->region_id);
        }
        Save().SetIsSelectedServerBefore(true);
        Save().SetIsPaymentPolicyShown(false);
    }
    // Either reason is enough: a region that demands the policy, or Japanese as the language. It
    // is marked as shown after the popup is closed, so quitting before that brings it back.
    const bool asks = (Region() && Region()->show_payment_policy) || Localizer::CurLanguage() == SystemLanguageId::Japanese;
    if (asks && !Save().IsPaymentPolicyShown()) {
        const Reply<UIPopupResult> read;
        UIPaymentPolicyPopup::Show(read);
        co_await read;
        Save().SetIsPaymentPolicyShown(true);
    }
    callback();
}

Routine FetchTerm(String file, Func<void(String)> callback) {
    const String url = CdnSetting::BuildTermsUrl(file);
    // Has no way to report failure: after each popup it tries again, and the callback runs once
    // there is a text.
    for (;;) {
        String text;
        Exception failure;
        try {
            const ProgressBlock block(Text("code.uiaccesstermspopup.2"));
            const auto web = WebExceptionHandler::InCoroutine([url] { return HttpFileDownloader::DownloadToBuffer(url, 0); });
            co_await web->Run();
            const Bytes plain = CdnDecryptor::Decrypt(BytesOf(web->DownloadResult()->Bytes()));
            text = std::string(plain.begin(), plain.end());
        } catch (...) {
            // Download and decryption errors both end up here. They are shown after the handler,
            // since co_await is not allowed within it.
            failure = Exception::Current();
        }
        // An empty text counts as damaged even if nothing was thrown. In that case the popup gets
        // an exception made from the file name.
        if (!failure && !text.empty()) {
            callback(text);
            co_return;
        }
        co_await Failed("access-term", failure ? failure : Exception(std::runtime_error(file + " is damaged")));
    }
}

Routine FetchBothTerms(Func<void(const String&, const String&)> callback) {
    const Reply<String> terms, privacy;
    // The second file is fetched after the first has arrived, so no two failure popups compete.
    co_await FetchTerm("access_terms.bytes", terms);
    co_await FetchTerm("privacy.bytes", privacy);
    const String access = co_await terms, personal = co_await privacy;
    callback(access, personal);
}

/// The last part of "https://.../patch/1234/".
String PatchNumber(std::string_view address) {
    if (address.ends_with('/')) address.remove_suffix(1);
    // Without its last slash the address ends in "/patch/1234", and what follows the last
    // remaining slash is "1234". If there is no slash at all, npos + 1 wraps round to 0 and the
    // whole text is returned.
    return address.substr(address.rfind('/') + 1);
}

Routine Patch(Func<void(LoginViewCdnUtil::DoPatchResult)> callback) {
    using enum LoginViewCdnUtil::DoPatchResult;
    const bool wantsLess = Save().CdnQuality() == GlobalSaveData::CdnQualityType::Low;
    // DoPatch has asked for UseCdn before, and the CDN sequence has selected a region, so Region()
    // is not null here.
    const String address = wantsLess ? Region()->patch_url_low : Region()->patch_url;
    const Reply<Exception> listed;
    const Func<void(Exception)> answer = listed;
    Exception failure;
    {
        const ProgressBlock block(Text("code.loginviewcdnutil.5"));
        *GameClient::CdnPatchNumber = PatchNumber(address.View());
        // The manager is cleaned before each start, as a second login in the same run comes
        // through here again.
        CdnBundleManager::Cleanup();
        CdnBundleManager::Startup(address, StorageUtil::DownloadDir(), StorageUtil::OriginalDir(),
                                  [answer](const Exception& exception) { answer(exception); });
        failure = co_await listed;
    }
    if (failure) {
        co_await Failed("cdn-bundlelist", failure);
        callback(HasError);
        co_return;
    }
    // The bundle list has just been replaced, so the texts are read anew before any further popup
    // is shown.
    StringResourceManager::ClearAndReload();

    const auto param = std::make_shared<PatchViewParam>();
    const Reply<Exception> filtered;
    const Func<void(Exception)> sorted = filtered;
    ViewPatchSelector::BuildBundleInfosToDownload([param, sorted](const Exception& exception, const ViewPatchSelector::Bundles& missing) {
        // Filled before sorted is called, because the routine reads the list as soon as it wakes.
        // The shared pointer keeps param alive until then.
        param->bundleInfosToDownload = missing;
        sorted(exception);
    });
    if (const Exception wrong = co_await filtered) {
        co_await Failed("cdn-bundlelist-filter", wrong);
        callback(HasError);
        co_return;
    }
    // This is also the way taken after a finished patch, when Login runs a second time and finds
    // nothing missing.
    if (param->bundleInfosToDownload.empty()) {
        callback(DontRequirePatch);
        co_return;
    }
    callback(WillMoveToPatchView);  // first: the login is kept before its screen ends
    ViewLoader::Instance().Push(ViewType::PatchView, param);
}

}  // namespace

void LoginViewCdnUtil::DoCdnSequence(LoginView& view, Func<void(bool)> callback) {
    Save().SetCdnQuality(GlobalSaveData::CdnQualityType::Normal);  // nobody is asked
    CdnSetting::languageCode = SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Localizer::CurLanguage());
    view.GetWorld().Start(view, CdnSequence(&view, std::move(callback)));
}

void LoginViewCdnUtil::SelectServerFirstTime(Func<void()> callback) {
    // Here the callback runs before the method returns; otherwise it runs later, from the routine.
    if (!CdnSetting::UseCdn()) return callback();
    ViewBase* view = ViewLoader::Instance().CurrentView();
    view->GetWorld().Start(*view, SelectFirstRegion(std::move(callback)));
}

void LoginViewCdnUtil::FindServer(ServerKind kind, Func<void(bool)> callback) {
    using HostConfig = GameClientEnvChecker::HostConfig;
    const bool entry = kind == ServerKind::Entry;
    const ServerSettings& servers = ServerSettings::Instance();
    HostConfig host = entry ? HostConfig{servers.entryHost, servers.entryPort} : HostConfig{servers.gameHost, servers.gamePort};
    List<HostConfig> others;
    // These limits hold without a region; with one, the configuration's values replace them.
    float connectTimeout = 10, timeout = 10;
    if (const CdnRegionConfig* region = Region()) {
        host = entry ? HostConfig{region->entry_server_host, region->entry_server_port}
                     : HostConfig{region->game_server_host, region->game_server_port};
        std::string_view rest = (entry ? region->entry_server_ips : region->game_server_ips).View();
        while (!rest.empty()) {
            // Splits the list at commas. For "a, b," the first round takes "a" and leaves " b,";
            // the second trims " b" to "b" and leaves nothing. If no comma is left, min turns npos
            // into the length of the rest.
            const size_t comma = std::min(rest.find(','), rest.size());
            std::string_view one = rest.substr(0, comma);
            while (one.starts_with(' ')) one.remove_prefix(1);
            while (one.ends_with(' ')) one.remove_suffix(1);
            // The further addresses carry no port of their own and share that of the host. Empty
            // entries, as between two commas, are skipped.
            if (!one.empty()) others.push_back({one, host.port});
            // The limit matters for a last entry without a comma, where comma + 1 would go past
            // the end.
            rest.remove_prefix(std::min(comma + 1, rest.size()));
        }
        connectTimeout = Configuration().Config()->ServerConnectTimeout();
        timeout = Configuration().Config()->ServerTimeout();
    }
    GameClientEnvChecker::Check(host, others, connectTimeout, timeout,
                                [entry, callback](const HostConfig* found, GameClientHttpModuleType module) {
        GameClient& client = GameClient::Instance();
        // The entry server sets the client up; the game server is merely added to it. So the
        // search for Entry has to come before that for Game.
        if (found && entry) {
            client.HttpModuleType = module;
            client.Init(found->host, found->port);
        } else if (found) {
            client.SetGameServerHost(found->host, found->port);
        }
        // Called after the client knows the host, because ConnectToEntryServer connects as soon as
        // it hears true.
        callback(found != nullptr);
    });
}

void LoginViewCdnUtil::DoPatch(Func<void(DoPatchResult)> callback) {
    if (!CdnSetting::UseCdn()) return callback(DoPatchResult::DontRequirePatch);
    ViewBase* view = ViewLoader::Instance().CurrentView();
    view->GetWorld().Start(*view, Patch(std::move(callback)));
}

const CdnRegionConfig* LoginViewCdnUtil::ShownRegion() {
    // Null also when there is just one region, which makes LoginView hide its server display. The
    // configuration is tested because this may be asked before it is loaded.
    return CdnSetting::UseCdn() && Configuration().Config() && Configuration().Config()->RegionList().size() > 1 ? Region() : nullptr;
}

void LoginViewCdnUtil::ChangeServer() {
    if (!CdnSetting::UseCdn()) {
        UINoticePopup::Show("[개발용] CDN 사용시에만 서버 선택이 가능합니다.");
        return;
    }
    UISelectServerPopup::Show(Region(), true, [](const CdnRegionConfig* chosen) {
        // Closing without a choice or picking the present region changes nothing, and the account
        // stays signed in.
        if (!chosen || (Region() && Region()->region_id == chosen->region_id)) return;
        // The id is copied, as the notice may be closed long after the pointer to the region has
        // gone.
        UINoticePopup::Show(Text("code.loginview.22"), [id = chosen->region_id](UIPopupResult) {
            RememberRegion(id);
            const auto authType = SDK::Auth::AuthType(Save().AuthType());
            if (authType != SDK::Auth::AuthType::None) {
                // Needs the kind of account, which ClearAuth would remove from the save data.
                SDK::Auth::SignOut(authType);
                Save().ClearAuth();
            }
            Save().SetIsPaymentPolicyShown(false);
            // Comes last: the disconnect handler opens a fresh login screen, which selects its
            // region by the id saved above.
            GameClient::Instance().Disconnect();
        });
    });
}

void LoginViewCdnUtil::FetchTerms(Component& owner, Func<void(const String&, const String&)> callback) {
    // With the content network the terms are downloaded and arrive later. Otherwise they come from
    // the game's own texts, and the callback runs at once.
    if (CdnSetting::UseCdn()) owner.GetWorld().Start(owner, FetchBothTerms(std::move(callback)));
    else callback(Text("access_terms"), Text("privacy"));
}

// Falls back to "kr", the same region that SelectRegion assumes for players without a stored one
// who had accepted the terms.
String LoginViewCdnUtil::TermsRegion() { return Region() ? Region()->region_id : String("kr"); }

}  // namespace game
