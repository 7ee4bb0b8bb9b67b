// Makes the language file of texts whose form is told at their top: language_file English.txt Language.xml

#include <algorithm>
#include <fstream>
#include <iostream>
#include <map>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace {

// Frames ask for the language of a country, such as 1033, English as in the USA. The DTM falls back to the number of
// the language alone: 9 is English from anywhere.
constexpr std::string_view kHead = R"(<?xml version="1.0" encoding="UTF-8"?>
<!-- Made of English.txt by the target "language": make changes there. -->
<texts>
<languages><language lcid="1033" code="en"/><language lcid="9" code="en"/></languages>
)";

// AddText refuses a key with any other character. A key can therefore stand in the XML attribute
// unescaped, and a name in angle brackets that no entry has defined is found.
constexpr std::string_view kKeyCharacters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_";

/// The endings of a key and of that of its help.
constexpr std::pair<std::string_view, std::string_view> kHelpEndings[] = {
    {"_label", "_help"}, {"_Label", "_Help"}, {"EnumDescr", "EnumHelp"}, {"_NAME", "_DESC"}, {"", "_help"}};

// One key of the source with its texts, lists in braces still unexpanded. The line is that of the
// key, for error messages.
struct Entry {
  int line = 0;
  std::string key, text, help;
};

// Searches on behind what it has put in, so "&amp;" put in for "&" is not found again.
void Replace(std::string& text, std::string_view what, std::string_view by) {
  for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += by.size()) {
    text.replace(at, what.size(), by);
  }
}

std::vector<std::string> Split(std::string_view text, char separator) {
  // One part is there from the start: an empty text gives one empty part, and two separators give
  // three parts.
  std::vector<std::string> parts(1);
  for (const char c : text) {
    if (c == separator) {
      parts.emplace_back();
    } else {
      parts.back() += c;
    }
  }
  return parts;
}

/// The words of a list, with "1..3" and "2^3..5" written out.
std::vector<std::string> GetWords(std::string_view list) {
  std::vector<std::string> words;
  for (const std::string& word : Split(list, ' ')) {
    const bool power = word.starts_with("2^");
    const std::size_t dots = word.find("..");
    if (!power && dots == std::string::npos) {
      words.push_back(word);
      continue;
    }
    // stoi stops at the first dot, so "1..3" gives 1 here and 3 below. "2^3..5" becomes 8, 16 and
    // 32, "3..1" counts down, and "2^4" without dots passes the loop once and gives 16.
    const int first = std::stoi(word.substr(power ? 2 : 0));
    const int last = dots == std::string::npos ? first : std::stoi(word.substr(dots + 2));
    const int step = first < last ? 1 : -1;
    for (int i = first; i != last + step; i += step) words.push_back(std::to_string(power ? 1LL << i : i));
  }
  return words;
}

/// The text for one word of a list.
std::string Choose(std::string text, std::size_t position, std::size_t count) {
  // Must come before the search for groups: the brace of a "{#}" within a wording would end its
  // group too early. At position 1 of 2, "{Low|High} limit {#}" becomes "High limit 2".
  Replace(text, "{#}", std::to_string(position + 1));
  for (std::size_t open = 0; (open = text.find('{', open)) != std::string::npos; ++open) {
    const std::size_t length = text.find('}', open) - open;
    const std::vector<std::string> wordings = Split(std::string_view(text).substr(open + 1, length - 1), '|');
    if (wordings.size() == 1) continue;  // a placeholder of the program
    if (wordings.size() != count) throw std::runtime_error("as many wordings as words are needed");
    text.replace(open, length + 1, wordings[position]);
  }
  return text;
}

// Collects the finished XML elements in texts_ as entries are added, and in keys_ every key
// written so far, helps included.
class LanguageFile {
 public:
  // Writes out the first list of the key and calls itself for the next one. "A{1 2}_{X Y}" with
  // the text "{left|right}" gives A1_X left, A1_Y right, A2_X left and A2_Y right.
  void Add(const Entry& entry) {
    const std::size_t open = entry.key.find('{');
    if (open == std::string::npos) {
      AddText(entry.key, entry.text);
      if (!entry.help.empty()) AddHelp(entry.key, entry.help);
      return;
    }
    const std::size_t length = entry.key.find('}', open) - open;
    const bool last = entry.key.find('{', open + length) == std::string::npos;
    const std::vector<std::string> words = GetWords(std::string_view(entry.key).substr(open + 1, length - 1));
    for (std::size_t i = 0; i < words.size(); ++i) {
      Entry one = entry;
      one.key.replace(open, length + 1, words[i]);
      // Only the last list chooses wordings. Until then the text keeps its braces for the deeper
      // calls.
      if (last) {
        one.text = Choose(entry.text, i, words.size());
        one.help = Choose(entry.help, i, words.size());
      }
      Add(one);
    }
  }

  std::string GetXml() const { return std::string(kHead) + texts_ + "</texts>\n"; }

 private:
  void AddHelp(const std::string& key, const std::string& help) {
    // The first ending that fits wins, and the empty one at the end of the table fits every key,
    // so there is always a result to dereference. "A_label" gets "A_help", and so does plain "A".
    const auto& [ending, helpEnding] =
        *std::ranges::find_if(kHelpEndings, [&](const auto& endings) { return key.ends_with(endings.first); });
    AddText(key.substr(0, key.size() - ending.size()).append(helpEnding), help);
  }

  void AddText(const std::string& key, std::string text) {
    if (key.find_first_not_of(kKeyCharacters) != std::string::npos) throw std::runtime_error("no key: " + key);
    if (!keys_.insert(key).second) throw std::runtime_error("two texts for " + key);
    // The ampersand has to go first, or the one in "&lt;" would be escaped as well.
    Replace(text, "&", "&amp;");
    Replace(text, "<", "&lt;");
    texts_ += "<text key=\"" + key + "\"><locale code=\"en\">" + text + "</locale></text>\n";
  }

  std::set<std::string> keys_;
  std::string texts_;
};

// Reads "KEY = text" lines, each followed by indented lines that belong to it. Empty lines and
// those that begin with "#" are passed over, but still counted.
std::vector<Entry> ReadEntries(std::istream& file) {
  std::vector<Entry> entries;
  std::string line;
  bool hasText = false;
  for (int number = 1; std::getline(file, line); ++number) {
    if (line.empty() || line[0] == '#') continue;
    if (line[0] != ' ') {
      const std::size_t equals = std::min(line.find(" ="), line.size());
      // Skips the three characters " = ". The minimum keeps substr within a line that has no sign
      // or ends with it.
      entries.push_back({number, line.substr(0, equals), line.substr(std::min(equals + 3, line.size())), {}});
      hasText = !entries.back().text.empty();
      continue;
    }
    Entry& entry = entries.back();
    line.erase(0, line.find_first_not_of(' '));
    const bool goesOn = line[0] == '|';
    // With no text on the key's line, all indented lines are text. Otherwise they are help, except
    // that those with "|" continue the text until help has begun. After "K = a", the lines "|b"
    // and "c" give the text "a|b" and the help "c".
    std::string& text = !hasText || (goesOn && entry.help.empty()) ? entry.text : entry.help;
    if (!text.empty() && !goesOn) text += ' ';
    text += line;
  }
  return entries;
}

}  // namespace

int main(int argc, char** argv) {
  std::ifstream source(argc == 3 ? argv[1] : "");
  if (!source) {
    std::cerr << "usage: language_file TEXTS LANGUAGE_FILE\n";
    return 2;
  }
  LanguageFile file;
  std::vector<std::pair<std::string, std::string>> names;
  for (Entry& entry : ReadEntries(source)) {
    try {
      // An entry whose whole key is in angle brackets defines a name and is not written out. Its
      // meaning replaces the name, brackets included, in the entries after it, later definitions
      // among them.
      const bool isName = entry.key.starts_with('<') && entry.key.find('>') == entry.key.size() - 1;
      for (const auto& [name, meaning] : names) {
        for (std::string* text : {&entry.key, &entry.text, &entry.help}) Replace(*text, name, meaning);
      }
      if (isName) {
        names.emplace_back(entry.key, entry.text);
      } else {
        file.Add(entry);
      }
    } catch (const std::exception& e) {
      std::cerr << argv[1] << ":" << entry.line << ": " << e.what() << "\n";
      return 1;
    }
  }
  // Reached only when every entry has been accepted, so an error leaves an existing language file
  // as it was. Binary mode keeps the line ends as they are on every platform.
  std::ofstream(argv[2], std::ios::binary) << file.GetXml();
}
