/*
 * Turns an exception into texts for the player. KindOf sorts it into a named kind, the kind forms
 * the keys of the message and the detail, and the arguments fill their placeholders. A redirect
 * brings its own address, which is written into the text and opened on closing. The second popup
 * shows a finished message and reports when it is closed.
 */
#include "screens/startup/UICdnExceptionPopup.h"

#include <new>
#include <system_error>

#include "content/FileExceptionHandler.h"
#include "content/HttpFileDownloader.h"
#include "content/LzmaFileDecompressor.h"
#include "content/LzmaUtil.h"
#include "content/WebExceptionHandler.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "platform/PlatformPlugin.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UICdnExceptionPopup, labelMsg, labelDetail, labelExMsg)
MEMBERS(UICdnDiskFullWarningPopup, labelMsg)

const char* UICdnExceptionPopup::KindOf(const Exception& exception) {
    // The first match wins, so narrow kinds stand before broad ones: a full disk reported as a
    // std::system_error would otherwise come out as "IO".
    if (exception.As<InternetNotRechableException>()) return "InternetNotRechable";
    if (exception.As<WebException>() || exception.As<HttpFileDownloaderDifferentContentLengthException>() ||
        exception.As<HttpFileDownloaderDifferentFileLengthException>())
        return "Network";
    if (exception.As<HttpFileDownloaderRedirectException>()) return "Redirected";
    // The full disk has two texts: one for the patch view, one for elsewhere.
    if (FileExceptionHandler::IsDiskFullException(exception))
        return ViewLoader::Instance().CurrentViewType() == ViewType::PatchView ? "DiskFull" : "DiskFullWithoutSpace";
    if (exception.As<std::bad_alloc>()) return "OutOfMemory";
    if (exception.As<std::system_error>() || exception.As<LzmaFileDecompressorDifferentFileLengthException>()) return "IO";
    if (exception.As<LzmaDataException>() || exception.As<LzmaFileDecompressorDifferentHashException>()) return "DataError";
    return "Unknown";
}

void UICdnExceptionPopup::Show(const Exception& exception, Func<void()> callback, std::initializer_list<FormatValue> args) {
    // Copied out now, because the exception may be gone when the popup closes.
    const String redirect = exception.As<HttpFileDownloaderRedirectException>() ? String(exception.Message()) : String();
    auto* popup = ShowFromResource<UICdnExceptionPopup>("_Prefab/LoginCdnExceptionPopup", [redirect, callback](UIPopupResult) {
        if (!redirect.empty()) OpenAddress(redirect);
        if (callback) callback();
    });
    if (!popup) return;
    // For a redirect the address takes the place of the caller's arguments.
    const std::vector<FormatValue> values = redirect.empty() ? std::vector<FormatValue>(args) : std::vector<FormatValue>{redirect};
    const auto text = [&](const char* part) {
        std::string out;
        // With the kind "Network" and the part "Msg" the key is "CdnError_Network_Msg".
        FormatTo(out, Localizer::LT(Format("CdnError_{0}_{1}", KindOf(exception), part)), values);
        return String(out);
    };
    Write(popup->labelMsg, text("Msg"));
    Write(popup->labelDetail, text("Detail"));
    if (popup->labelExMsg)
        popup->labelExMsg->SetPlainText(Format(Localizer::LT("Cdn_ExceptionInfo"), exception.TypeName(), exception.Message()));
}

void UICdnDiskFullWarningPopup::Show(const String& message, Func<void()> callback) {
    // The callback is called without a test, so unlike above it has to be given.
    auto* popup =
        ShowFromResource<UICdnDiskFullWarningPopup>("_Prefab/LoginCdnDiskFullWarningPopup", [callback](UIPopupResult) { callback(); });
    if (popup && popup->labelMsg) popup->labelMsg->SetText(message);
}

}  // namespace game
