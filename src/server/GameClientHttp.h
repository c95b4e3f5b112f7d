#pragma once

#include <memory>

#include "core/Game.h"
#include "engine/base/String.h"

namespace engine {
class HttpTransfer;
}

namespace game {

/// Two ways to reach the servers, which differ in what they take for an answer. Some networks let only one of them through: the
/// login tries both and keeps the one that works.
enum class GameClientHttpModuleType : int32_t {
    Plugin,     // follows redirects; any status from 200 to 299 is fine
    WebRequest  // only 200, from the very address that was asked
};

/// A request to a server on its way, to look at once a frame. What it says is final once it is done.
class IGameClientHttpResult {
public:
    virtual ~IGameClientHttpResult() = default;
    virtual void Dispose() = 0;
    virtual int64_t Downloaded() const = 0;
    virtual int64_t DownloadLength() const = 0;  // 0 or less while unknown
    virtual bool IsDone() const = 0;
    virtual int32_t StatusCode() const = 0;  // 0: no server answered
    virtual String Error() const = 0;        // empty: a good answer
    virtual const std::string& Body() const = 0;
};

class GameClientHttp : public IGameClientHttpResult {
public:
    /// Posts `postData` as JSON. `connectTimeout` runs until the answer begins, `timeout` from then on; both in seconds.
    /// An answer of more than `maxLength` bytes is refused.
    GameClientHttp(GameClientHttpModuleType type, const String& url, std::string postData, float connectTimeout, float timeout,
                   int64_t maxLength);
    ~GameClientHttp() override { Dispose(); }

    void Dispose() override;
    int64_t Downloaded() const override;
    int64_t DownloadLength() const override;
    bool IsDone() const override;
    int32_t StatusCode() const override;
    String Error() const override;
    const std::string& Body() const override;

private:
    GameClientHttpModuleType type;
    std::shared_ptr<HttpTransfer> transfer;
};

}  // namespace game
