/*
 * Checks the shipped language file against the program that uses it. The fixture loads
 * Language.xml anew for each test; its texts are then compared with the parameter tables, with the
 * string literals in the sources and with the arguments that get filled in. The source scan passes
 * each line that holds a quote through FindKeys and looks for the results among the keys of the
 * XML, with IsNoKey as the list of exceptions. SOURCE_ROOT has to be a string literal from the
 * build, because paths are joined to it at compile time.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>

#include "dtm/DtmSpecific/DeviceDictionary.h"
#include "dtm/DtmSpecific/TextKeys.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/XMLLoader.h"
#include "platform/text/Format.h"

namespace {

const Text kPath = Text::FromUtf8(SOURCE_ROOT "/deploy/NLS/Language.xml");

class LanguageFile : public testing::Test {
 protected:
  LanguageFile() { texts_.SetLanguageFromFile(kPath, u"1033", false); }

  CLanguageSupport texts_;
};

// What the sources ask for

bool IsWord(std::string_view text) {
  return !text.empty() && std::ranges::all_of(text, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
}

/// The keys in a line of a source: what GetText looks up, "{KEY}" in templates and menus, and what is written like a
/// key: "UPLOAD_SERVICE_FAILED", "limitValues_pg_%d_Label". The numbers of "%d" become 6, which every numbered key has;
/// two of them are the range of a page of field devices.
std::vector<std::string> FindKeys(std::string line, bool hasOtherNames) {
  if (const std::size_t comment = line.find("// "); comment != line.npos) line.resize(comment);
  // Escaped quotes and the character '"' would swap code and literals for the rest of the line, so
  // they go before the split.
  for (const std::string_view quote : {"\\\"", "'\"'"}) {
    for (std::size_t at; (at = line.find(quote)) != line.npos;) line.erase(at, quote.size());
  }
  // Code lands at even indexes and literals at odd ones: f(u"A", "B") becomes f(u | A | , | B | ).
  std::vector<std::string> parts(1);  // code and literals in turn
  for (const char c : line) c == '"' ? parts.emplace_back() : parts.back() += c;

  std::vector<std::string> keys;
  // The part after a literal must exist. This skips a literal that is not closed on its line and
  // makes parts[i + 1] below valid.
  for (std::size_t i = 1; i + 1 < parts.size(); i += 2) {
    std::string& literal = parts[i];
    // The pair goes first; the loop below would otherwise turn it into "6_6" instead of "5_8".
    if (const std::size_t at = literal.find("%d_%d"); at != literal.npos) literal.replace(at, 5, "5_8");
    // npos is the largest value, so min gives the nearer place and npos only when neither is left.
    for (std::size_t at; (at = std::min(literal.find("%d"), literal.find("%u"))) != literal.npos;) {
      literal.replace(at, 2, "6");
    }
    for (std::size_t open = 0; (open = literal.find('{', open)) != literal.npos; ++open) {
      const std::string key = literal.substr(open + 1, literal.find('}', open) - open - 1);
      // A brace counts at the start of the literal or after an apostrophe. IsWord refuses an empty
      // key, so key[0] exists. Places such as "{0}" start with a digit and are left out.
      if ((open == 0 || literal[open - 1] == '\'') && IsWord(key) && !std::isdigit(key[0])) keys.push_back(key);
    }
    // The literal must be the whole argument: in GetText(u"a" + b) a plus follows, so "a" does not
    // count as looked up.
    const bool isLookedUp = (parts[i - 1].ends_with("GetText(u") || parts[i - 1].ends_with("GetTextWithArgument(u")) &&
                            (parts[i + 1].starts_with(')') || parts[i + 1].starts_with(','));
    const bool isLabel = literal.ends_with("_Label") || literal.ends_with("_label");
    // Two underscores are the least: "A_B_C" counts, "A_B" does not.
    const bool isCapital =
        !hasOtherNames && std::ranges::count(literal, '_') > 1 && std::ranges::none_of(literal, islower);
    if (IsWord(literal) && (isLookedUp || isLabel || isCapital)) keys.push_back(literal);
  }
  return keys;
}

/// Names that are written like keys. The texts of errors and of the user interface's framework are in the program,
/// with places such as "{step}" for their arguments.
bool IsNoKey(const std::string& name) {
  return name == "ABOUT_VIEW_URL" || name == "step" || name.starts_with("LOG_LEVEL_") ||
         name.starts_with("ERROR_TEXT_") || name.starts_with("UI_TEXT_") || name.starts_with("XDG_");
}

}  // namespace

TEST_F(LanguageFile, ServesEveryEnglish) {
  // The language numbers 1033 and 9 must both lead to the same English texts.
  EXPECT_EQ(texts_.GetText(u"unit_code_1057"), u"\u00B5s");
  EXPECT_EQ(texts_.GetText(u"blank"), u"");
  CLanguageSupport other;
  other.SetLanguageFromFile(kPath, u"9", false);
  EXPECT_EQ(other.GetText(u"unit_code_1057"), u"\u00B5s");
}

TEST_F(LanguageFile, DescribesEveryParameterAndTellsItsValuesApart) {
  for (const TextKey& key : GetTextKeys()) EXPECT_TRUE(texts_.HasText(key.key)) << key.key << ", " << key.use;

  for (const DeviceBlock& block : GetDeviceBlocks()) {
    for (const DeviceObject& object : block.objects) {
      for (const DeviceParameter& parameter : object.parameters) {
        const CParameterOptions& options = *parameter.options;
        // A help that merely repeats the label fails.
        EXPECT_NE(texts_.GetText(options.help), texts_.GetText(options.label)) << parameter.name;
        // The set is new for each parameter, so two parameters may share a description but two
        // values of one parameter may not.
        std::set<Text> descriptions;
        for (const CPossibleEnumValue& value : options.possibleValues) {
          const Text description = texts_.GetText(value.descriptionKey);
          EXPECT_TRUE(descriptions.insert(description).second) << parameter.name << ": two times " << description;
        }
      }
    }
  }
}

TEST_F(LanguageFile, HasTheTextsThatTheSourcesAskFor) {
  std::set<std::string> texts;
  for (const XmlNode& text : CXMLLoader().LoadFromFile(kPath).SelectNodes(u"//text")) {
    texts.insert(text.GetAttribute(u"key").ToUtf8());
  }
  std::size_t found = 0;
  for (const char* room : {"/dtm", "/ui"}) {
    // The directory iterator throws for a folder that does not exist.
    if (!std::filesystem::exists(SOURCE_ROOT + std::string(room))) continue;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(SOURCE_ROOT + std::string(room))) {
      const std::string path = entry.path().string();
      if (!path.ends_with(".cpp") && !path.ends_with(".h")) continue;
      // Parameters and capabilities have names in capitals, too.
      const bool hasOtherNames = path.find("/DtmSpecific/") != path.npos || path.find("/Cff") != path.npos;
      std::ifstream file(path);
      for (std::string line; std::getline(file, line);) {
        if (line.find('"') == line.npos) continue;
        for (const std::string& key : FindKeys(line, hasOtherNames)) {
          // The sources may build a key of several parts.
          const auto text = texts.lower_bound(key);
          // The set is sorted, so whatever starts with the key stands exactly where lower_bound
          // points. Looking for "A_B_" finds "A_B_C", and one comparison decides.
          const bool isThere = text != texts.end() && text->starts_with(key);
          EXPECT_TRUE(isThere || IsNoKey(key)) << path << " asks for " << key << ", which deploy/NLS/English.txt lacks";
          ++found;
        }
      }
    }
  }
  // Without this a scan that finds no sources would pass. Repeated keys and exceptions count as
  // well.
  EXPECT_GT(found, 200u);
}

TEST_F(LanguageFile, HasRoomForWhatTheProgramFillsIn) {
  const auto check = [&](const Text& key, const auto&... arguments) {
    const Text text = texts_.GetText(key);
    // The text needs one percent sign per argument. A literal "%%" would count as two and fail.
    EXPECT_EQ(std::ranges::count(text.view(), u'%'), sizeof...(arguments)) << key;
    EXPECT_EQ(Format(text, arguments...).view().find(u'%'), std::u16string_view::npos) << Format(text, arguments...);
  };
  check(u"COMMUNICATION_SERVICE_ERROR_READING_PARAM", u"Noise");
  check(u"COMMUNICATION_SERVICE_PARAM_NOT_EXIST", 1u);
  check(u"DOWNLOAD_SERVICE_ERROR_WRITING_PARAM", u"NOISE");
  check(u"EDMERROR_ENGINEERING_VALUE_OUT_OF_RANGE", 0.5, 1.5);
  check(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED", 32);
  check(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_MISMATCH", 32);
  // The values are samples; their number matters. Here the text must have eight places.
  check(u"ERROR_MISMATCH_COMMAND_1", 1u, 2u, 3u, 4u, 5u, 6u, 7u, 8u);
  check(u"ERROR_WRITING_PARAM", u"Noise");
  check(u"FMS_READ_SERVICE_ERROR_WITHOUT_SUBINDEX", 6, 5, 2000);
  check(u"FMS_READ_SERVICE_ERROR_WITH_SUBINDEX", 6, 5, 2000, 1);
  check(u"FMS_WRITE_SERVICE_ERROR_WITHOUT_SUBINDEX", 6, 5, 2000);
  check(u"FMS_WRITE_SERVICE_ERROR_WITH_SUBINDEX", 6, 5, 2000, 1);
  check(u"PARAMETER_ID_DUPLICATE", 1u);
  check(u"PARAMETER_ID_NOT_FOUND", 1u);
  check(u"UPLOAD_SERVICE_ERROR_READING_PARAM", u"NOISE", 1u);
  check(u"UPLOAD_SERVICE_ERROR_READING_VIEW", u"tb_vxm_view_1");
  // This text marks its place with "{0}" instead of a percent sign, so check does not fit it.
  EXPECT_NE(texts_.GetText(u"PARAMETER_INVALID_INPUT_FORMAT").view().find(u"{0}"), std::u16string_view::npos);
}
