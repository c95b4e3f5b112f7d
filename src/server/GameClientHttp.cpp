/*
 * Runs both transports over the same HTTP transfer, which the constructor starts at once and the
 * other methods look at. The transports differ in two places: whether redirects are followed, and
 * which statuses Error lets pass.
 */
#include "server/GameClientHttp.h"

#include "engine/net/Http.h"
#include "engine/text/Format.h"

namespace game {

GameClientHttp::GameClientHttp(GameClientHttpModuleType t, const String& url, std::string postData, float connectTimeout, float timeout,
                               int64_t maxLength)
    : type(t) {
    HttpRequest request;
    request.method = HttpRequest::Method::Post;
    request.url = url;
    request.body = std::move(postData);
    request.headers = {{"Content-Type", "application/json"}};
    request.connectTimeout = connectTimeout;
    request.readTimeout = timeout;
    request.maxLength = maxLength;
    // WebRequest has to see the redirect itself, or Error could never report a status from 300 to
    // 399 with its Location.
    request.followRedirects = type == GameClientHttpModuleType::Plugin;
    transfer = SendHttp(std::move(request));
}

void GameClientHttp::Dispose() { transfer->Abort(); }
int64_t GameClientHttp::Downloaded() const { return transfer->Received(); }
int64_t GameClientHttp::DownloadLength() const { return transfer->Length(); }
bool GameClientHttp::IsDone() const { return transfer->IsDone(); }
int32_t GameClientHttp::StatusCode() const { return transfer->Status(); }
const std::string& GameClientHttp::Body() const { return transfer->Body(); }

// The status is judged first, and the transfer's own error is given only when the status passes. A
// 204 is fine for Plugin and an error for WebRequest. Status 0 gets a fixed text from Plugin,
// while WebRequest goes on to the transfer's own reason.
String GameClientHttp::Error() const {
    const int status = transfer->Status();
    if (type == GameClientHttpModuleType::Plugin) {
        if (status == 0) return "HttpError_ResponseNull";
        if (status < 200 || status >= 300) return Format("HttpError_Status({0})", status);
    } else {
        if (status >= 300 && status < 400) return Format("The server sent us elsewhere: {0}", transfer->Header("Location"));
        if (status != 0 && status != 200) return Format("The remote server returned an error: ({0}) {1}", status, HttpStatusName(status));
    }
    return transfer->Error();
}

}  // namespace game
