/*
 * Reduces names to what they look like, and finds a word in a name in spite of signs, marks and
 * lookalike letters. EachLetter takes a name apart and drops combining marks, and LatinOf turns
 * one character into a small Latin letter where it can. LikenessOf strings these together.
 * HasLikeWord first cuts the name into pieces and then compares the likeness of each with the
 * word, so the word has to be a likeness already.
 */
#include "sandbox/Likeness.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

#include "engine/text/TextLayout.h"

namespace game {
namespace {

// What is left of Latin letters without their marks, from U+00C0 and U+1E00 on. A point: it is no such letter.
constexpr std::string_view Marked =
    "aaaaaa.ceeeeiiiidnooooo.ouuuuy..aaaaaa.ceeeeiiiidnooooo.ouuuuy.yaaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiii..jjkk.llllll."
    ".llnnnnnn...oooooo..rrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzsb........................kl.....oo.............uu.....z........."
    ".............aaiioouuuuuuuuuueaaaa....ggkkoooo..j...gg..nnaa....aaaaeeeeiiiioooorrrruuuusstt..hh......aaeeooooooooyy............"
    ".......e.....r.y";
constexpr std::string_view MarkedToo =
    "aabbbbbbccddddddddddeeeeeeeeeeffgghhhhhhhhhhiiiikkkkkkllllllllmmmmmmnnnnnnnnoooooooopppprrrrrrrrssssssssssttttttttuuuuuuuuuuvvvv"
    "wwwwwwwwwwxxxxyyzzzzzzhtwy.s....aaaaaaaaaaaaaaaaaaaaaaaaeeeeeeeeeeeeeeeeiiiioooooooooooooooooooooooouuuuuuuuuuuuuuyyyyyyyy......";

// One lookalike. The Latin letter has to be a small one, as LatinOf gives only those for A to Z.
struct Twin {
    char32_t letter;
    char latin;
};
constexpr Twin Twins[] = {
    // digits and signs
    {U'0', 'o'},
    {U'1', 'l'},
    {U'3', 'e'},
    {U'|', 'l'},
    {U'@', 'a'},
    {U'$', 's'},
    // Cyrillic
    {U'А', 'a'},
    {U'В', 'b'},
    {U'Е', 'e'},
    {U'К', 'k'},
    {U'М', 'm'},
    {U'Н', 'h'},
    {U'О', 'o'},
    {U'Р', 'p'},
    {U'С', 'c'},
    {U'Т', 't'},
    {U'У', 'y'},
    {U'Х', 'x'},
    {U'а', 'a'},
    {U'в', 'b'},
    {U'г', 'r'},
    {U'е', 'e'},
    {U'к', 'k'},
    {U'м', 'm'},
    {U'н', 'h'},
    {U'о', 'o'},
    {U'р', 'p'},
    {U'с', 'c'},
    {U'т', 't'},
    {U'у', 'y'},
    {U'х', 'x'},
    {U'Ё', 'e'},
    {U'ё', 'e'},
    {U'Ѕ', 's'},
    {U'І', 'i'},
    {U'Ї', 'i'},
    {U'Ј', 'j'},
    {U'ѕ', 's'},
    {U'і', 'i'},
    {U'ї', 'i'},
    {U'ј', 'j'},
    {U'һ', 'h'},
    {U'ԁ', 'd'},
    {U'ԛ', 'q'},
    {U'ԝ', 'w'},
    {U'ѵ', 'v'},
    {U'ӏ', 'l'},
    // Greek
    {U'Α', 'a'},
    {U'Β', 'b'},
    {U'Ε', 'e'},
    {U'Ζ', 'z'},
    {U'Η', 'h'},
    {U'Ι', 'i'},
    {U'Κ', 'k'},
    {U'Μ', 'm'},
    {U'Ν', 'n'},
    {U'Ο', 'o'},
    {U'Ρ', 'p'},
    {U'Τ', 't'},
    {U'Υ', 'y'},
    {U'Χ', 'x'},
    {U'α', 'a'},
    {U'ε', 'e'},
    {U'η', 'n'},
    {U'ι', 'i'},
    {U'κ', 'k'},
    {U'ν', 'v'},
    {U'ο', 'o'},
    {U'ρ', 'p'},
    {U'τ', 't'},
    {U'υ', 'u'},
    {U'χ', 'x'},
    {U'ω', 'w'},
    {U'ϲ', 'c'},
    {U'ό', 'o'},
    {U'ά', 'a'},
    {U'έ', 'e'},
    {U'ί', 'i'},
    {U'ύ', 'u'},
    // for phonetics
    {U'ɑ', 'a'},
    {U'ɡ', 'g'},
    {U'ɩ', 'i'},
    {U'ʀ', 'r'},
    {U'ᴏ', 'o'},
    {U'ᴘ', 'p'},
    {U'ᴇ', 'e'},
    {U'ᴀ', 'a'},
    {U'ᴛ', 't'}};

// Unicode's combining marks, the upper ends excluded. An e followed by U+0301 thus counts as a
// plain e.
bool IsMark(char32_t letter) {
    return (letter >= 0x300 && letter < 0x370) || (letter >= 0x1AB0 && letter < 0x1B00) || (letter >= 0x20D0 && letter < 0x2100);
}

/// 0: it has none.
char LatinOf(char32_t letter) {
    // Has to come first, so that the tests below see the plain character: U+FF21 becomes 'A' and
    // then 'a', and a wide zero still finds its twin.
    if (letter >= 0xFF01 && letter <= 0xFF5E) letter -= 0xFF01 - '!';  // as wide as Korean ones
    if (letter >= 'A' && letter <= 'Z') return char(letter + 32);
    if (letter >= 'a' && letter <= 'z') return char(letter);
    // The distance from `first` is the place in the string: U+00E9 is looked up at 0xE9 - 0xC0 =
    // 41. Lower letters are ruled out before the subtraction, which would wrap around. A point
    // becomes 0, so that the next table gets its turn.
    const auto in = [letter](std::string_view letters, char32_t first) {
        const char plain = letter >= first && letter - first < letters.size() ? letters[letter - first] : '.';
        return plain == '.' ? '\0' : plain;
    };
    if (const char plain = in(Marked, 0xC0)) return plain;
    if (const char plain = in(MarkedToo, 0x1E00)) return plain;
    const auto twin = std::ranges::find(Twins, letter, &Twin::letter);
    return twin == std::end(Twins) ? '\0' : twin->latin;
}

template <class F>
void EachLetter(const std::string& name, const F& call) {
    // The loop has no step of its own: it ends because NextCharacter moves `at` past the
    // character. What `call` gets points into `name` and has to be copied if it is to be kept.
    for (size_t at = 0; at < name.size();) {
        const size_t begin = at;
        const char32_t letter = engine::NextCharacter(name, at);
        if (!IsMark(letter)) call(letter, std::string_view(name).substr(begin, at - begin));
    }
}
bool IsSign(char32_t letter) {
    const bool isDigit = letter >= '0' && letter <= '9';
    // Characters with a twin, such as '$' or '|', are no signs but stay part of the word. A space
    // is one.
    return (letter < 0xC0 && !isDigit && !LatinOf(letter)) || (letter >= 0x2000 && letter < 0x2C00) ||
           (letter >= 0x3000 && letter < 0x3040);
}

}  // namespace

std::string LikenessOf(std::string_view name) {
    std::string likeness;
    bool isAmongSmall = false;  // there a capital I is an l
    EachLetter(std::string(name), [&](char32_t letter, std::string_view written) {
        const char latin = letter == 'I' && isAmongSmall ? 'l' : LatinOf(letter);
        isAmongSmall = (letter >= 'a' && letter <= 'z') || (letter == 'I' && isAmongSmall);
        // Letters without a Latin likeness stay as written, so names in other scripts still differ
        // from each other.
        if (latin) likeness += latin;
        else likeness += written;
    });
    return likeness;
}

bool HasLikeWord(std::string_view name, std::string_view word) {
    // Signs may stand between its letters, "op.era-tor", or at its ends, "The_Operator7".
    std::vector<std::string> words;
    std::string whole, part;
    const auto end = [&words](std::string& letters) { words.push_back(std::exchange(letters, {})); };
    // The added space closes the last piece. `part` ends at every sign, `whole` only at a space:
    // "The_Operator7" gives "The", "Operator7" and "TheOperator7", while "op.era-tor" yields
    // "operator" only as a whole.
    EachLetter(std::string(name) + " ", [&](char32_t letter, std::string_view written) {
        if (IsSign(letter)) end(part);
        else whole += written, part += written;
        if (letter == ' ') end(whole);
    });
    return std::ranges::any_of(words, [word](const std::string& letters) {
        // Digits at the end are tried both ways, as some pass for letters: "hell0" is "hello" with
        // its last digit and "hell" without. For nothing but digits, npos + 1 wraps to 0 and
        // leaves an empty piece.
        const size_t size = letters.find_last_not_of("0123456789") + 1;
        return LikenessOf(letters) == word || LikenessOf(letters.substr(0, size)) == word;
    });
}

}  // namespace game
