/*
 * Keeps a text in two numbered copies, so that a damaged one costs no more than the last change.
 * Read checks both, takes the one with the higher number and remembers its place; Write then
 * replaces the other under the next number. Where files exist, Read must come first, or the
 * numbers start again at 1 and an older copy may win later.
 */
#include "core/TwinFile.h"

#include <charconv>
#include <system_error>

#include "core/FileUtil.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"

namespace game {
namespace {

/// The last line holds the number of the change and the checksum of all before.
std::string WithChecksum(std::string_view content, int64_t number) {
    // Content "abc" with number 7 is hashed as "abc#7 ", so the checksum covers the number too.
    const std::string text = std::string(content) + "#" + std::to_string(number) + " ";
    return text + std::string(BasicCrypto::BytesToHexString(Sha256(BytesOf(text))).View().substr(0, 16)) + "\n";
}

bool TakeContent(std::string& text, int64_t& number) {
    // The content may contain marks of its own; the last one is ours, as only digits, hexadecimal
    // text and blanks follow it.
    const size_t mark = text.rfind('#');
    if (mark == text.npos) return false;
    std::from_chars(text.data() + mark + 1, text.data() + text.size(), number);
    const std::string_view content = std::string_view(text).substr(0, mark);
    // Building the ending anew and comparing everything also catches an unreadable number or a cut
    // line.
    if (WithChecksum(content, number) != text) return false;
    text.resize(mark);
    return true;
}

}  // namespace

std::optional<std::string> TwinFile::Read() {
    std::optional<std::string> best, rest;
    std::optional<std::system_error> failure;
    for (int copy = 0; copy < 2; ++copy) {
        try {
            std::optional<std::string> text = ReadFile(PathOf(copy));
            if (!text) continue;
            int64_t change = 0;
            if (!TakeContent(*text, change)) {
                if (!rest) rest = std::move(text);
                continue;
            }
            ++wholeCopies;
            if (best && change <= number) continue;
            best = std::move(text);
            number = change;
            newest = copy;
        } catch (const std::system_error& error) {
            failure = error;
        }
    }
    if (best) return best;
    // A copy that couldn't be read may still be whole, so the error goes before a damaged rest.
    if (failure) throw *failure;
    isLost = rest.has_value();  // also where there was one copy only: it is the first that was written
    return rest;
}

void TwinFile::Write(std::string_view content) {
    const int older = 1 - newest;
    WriteFileAtomically(PathOf(older), WithChecksum(content, number + 1));
    // Counted only after the write succeeded: if it throws, the next attempt replaces the same
    // older copy.
    ++number;
    newest = older;
}

}  // namespace game
