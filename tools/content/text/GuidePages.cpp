/*
 * Builds a small static HTML site out of guide.json and text/texts.json. The maker registered as
 * "guide" fills one frame per topic, once in English and once in Korean, with a folder for each
 * language, and gathers links to those pages for an index written last. A topic's name ties the
 * sources together: it is the file name, the link and the end of its text keys. Whatever is
 * missing is thrown out of the maker at once, when earlier pages have already been written.
 */
#include <filesystem>
#include <map>

#include "engine/json/Json.h"
#include "tools/content/Command.h"
#include "tools/content/LoadJson.h"
#include "tools/content/WriteFile.h"
#include "tools/content/layout/LayoutFiles.h"

// The pages that the options' guides open in a browser: one for each topic and language.

namespace content {
namespace {

constexpr const char* Frame = R"(<!doctype html>
<html lang="%LANGUAGE%"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>%NAME%</title>
<style>
body { margin: 0; background: #26305c; color: #2a2333; font: 20px/1.6 "PT Sans", "Noto Sans KR", sans-serif }
main { max-width: 34em; margin: 8vh auto; padding: 2em 2.4em; background: #f3e6c8; border-radius: 10px; box-shadow: 0 6px 0 #1a2145 }
a { color: #7b4a7a } small { color: #8a7a5c } h1 { margin: 0 0 .6em; font: 700 1.9em/1.25 "Vollkorn", "Noto Serif KR", serif }
</style>
<main><small>%NAME%</small><h1>%TITLE%</h1>
%WORDS%</main></html>
)";

// Enough for text between tags, where a less-than sign or an ampersand would begin something.
// Quotes stay as they are, so the result doesn't fit an attribute.
std::string Escaped(std::string_view text) {
    std::string safe;
    for (const char c : text) c == '<' ? safe += "&lt;" : c == '&' ? safe += "&amp;" : safe += c;
    return safe;
}
// Replaces each occurrence, as %NAME% stands twice in the frame. The search goes on behind the
// inserted words, so words that contain the gap themselves don't keep it running for ever.
void Fill(std::string& page, std::string_view gap, const std::string& words) {
    for (size_t at = page.find(gap); at != std::string::npos; at = page.find(gap, at + words.size())) page.replace(at, gap.size(), words);
}

const Maker pages("guide", {"guide.json", "text/texts.json"}, [](const std::string& source, const std::string& output) {
    const Value topics = Value::Load(source + "/guide.json", "guide.json");
    const auto texts = LoadJson(source + "/text/texts.json");
    // Points into `texts`, which has to outlive this map.
    std::map<std::string, const engine::Json*, std::less<>> titles;
    for (const engine::Json& text : (*texts)["texts"])
        if (text["key"].Text().starts_with("Guide")) titles[std::string(text["key"].Text())] = &text;

    constexpr const char* Languages[] = {"en", "ko"};
    // The index also picks the half of each paragraph pair, 0 for English and 1 for Korean, so
    // this order must match the order in guide.json.
    for (size_t i = 0; i < std::size(Languages); ++i) {
        const std::string folder = output + "/" + Languages[i] + "/";
        std::filesystem::create_directories(folder);
        std::string list;
        const auto write = [&](const std::string& name, const std::string& heading, const std::string& about, const std::string& words) {
            std::string page = Frame;
            Fill(page, "%LANGUAGE%", Languages[i]);
            Fill(page, "%NAME%", about);
            Fill(page, "%TITLE%", heading);
            // Filled last, so that a paragraph which happens to mention another gap keeps it as
            // written.
            Fill(page, "%WORDS%", words);
            WriteFile(folder + name + ".html", page);
        };
        for (const Value& topic : topics.items) {
            std::string words;
            for (const Value& paragraph : topic.items) {
                if (!WrittenWords::Are(paragraph)) throw std::runtime_error(paragraph.Place() + ": expected [English, Korean]");
                words += "<p>" + Escaped(paragraph.items[i].text) + "</p>\n";
            }
            const auto text = [&](const char* key) {
                const auto found = titles.find(key + topic.name);
                if (found == titles.end()) throw std::runtime_error(topic.Place() + ": there is no guide of that name");
                return Escaped((*found->second)[Languages[i]].Text());
            };
            write(topic.name, text("GuideTitleName_"), text("GuideName_"), words);
            list += "<p><a href=\"" + topic.name + "\">" + text("GuideName_") + "</a></p>\n";
        }
        write("index", i ? "등불 길" : "Lantern Road", i ? "모든 안내" : "All guides", list);
    }
});

}  // namespace
}  // namespace content
