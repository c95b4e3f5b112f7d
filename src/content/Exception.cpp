/*
 * Keeps a thrown failure beyond its catch block, and runs a Routine so that its outcome reaches a
 * callback as an Exception. The constructor throws the held failure once more to get at the
 * std::exception inside; anything else thrown is replaced by a runtime_error.
 */
#include "content/Exception.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <typeinfo>

#include "engine/app/Application.h"
#include "engine/object/Routine.h"

namespace game {

Exception::Exception(std::exception_ptr failure) : held(std::move(failure)) {
    try {
        std::rethrow_exception(held);
    } catch (const std::exception& exception) {
        what = &exception;
    } catch (...) {
        *this = std::runtime_error("unknown failure");
    }
}

String Exception::TypeName() const {
    if (!what) return Empty;
    // Dereferencing gives the class that was really thrown, not std::exception.
    const char* mangled = typeid(*what).name();
    // __cxa_demangle allocates with malloc, hence std::free.
    const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr), std::free);
    const std::string_view name = readable ? readable.get() : mangled;
    // "game::WebException" becomes "WebException".
    const size_t colon = name.rfind(':');
    return colon == name.npos ? name : name.substr(colon + 1);
}

static Routine Observe(Routine work, Func<void(const Exception&)> callback) {
    Exception exception;
    try {
        co_await work;
    } catch (...) {
        exception = Exception::Current();
    }
    // Outside the try block, so an exception from the callback itself doesn't call it a second
    // time.
    callback(exception);
}

void StartAndReport(Routine work, Func<void(const Exception&)> callback) {
    Application::Instance()->GetWorld().Start(Observe(std::move(work), std::move(callback)));
}

}  // namespace game
