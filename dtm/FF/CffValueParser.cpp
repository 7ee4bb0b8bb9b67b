#include "dtm/FF/CffValueParser.h"

#include <algorithm>

#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/StringUtilities.h"

namespace {

int Base(std::u16string_view value) {
  return CStringUtilities::Contains(CStringUtilities::ToLower(value), u"0x") ? 16 : 10;
}

}  // namespace

void CCffValueParser::Parse(std::u16string_view value, std::uint8_t& member) {
  member = CConversions::ToUInt8(value, Base(value));
}

void CCffValueParser::Parse(std::u16string_view value, std::uint16_t& member) {
  member = CConversions::ToUInt16(value, Base(value));
}

void CCffValueParser::Parse(std::u16string_view value, std::uint32_t& member) {
  member = CConversions::ToUInt32(value, Base(value));
}

void CCffValueParser::Parse(std::u16string_view value, bool& member) {
  const Text text = CStringUtilities::ToLower(value);
  if (text == u"0xff" || text == u"255") {
    member = true;
  } else {
    member = text != u"0x00" && CConversions::ToBool(text);
  }
}

void CCffValueParser::Parse(std::u16string_view value, Text& member) {
  if (value.starts_with(u'"')) value.remove_prefix(1);
  if (value.ends_with(u'"')) value.remove_suffix(1);
  member = value;
}

void CCffValueParser::ParseFmsFeatures(std::u16string_view value, std::array<std::uint32_t, 2>& member) {
  member = {};
  const std::size_t comma = value.find(u',');
  if (comma == value.npos) return ParseWordsOrNumber(value, CCffKeywords::kFmsServices, member[0]);
  ParseWords(value.substr(0, comma), CCffKeywords::kFmsServices, member[0]);
  ParseWords(value.substr(comma + 1), CCffKeywords::kFmsServices, member[1]);
}

bool CCffValueParser::FindWords(std::u16string_view value, std::span<const CCffKeyword> words, std::uint32_t& codes) {
  bool known = true;
  while (!value.empty()) {
    const std::size_t end = std::min(value.find(u'+'), value.size());
    if (end > 0) {
      const Text item = CStringUtilities::Trim(value.substr(0, end));
      const auto word = std::ranges::find(words, item.view(), &CCffKeyword::text);
      if (word == words.end()) {
        known = false;
      } else {
        codes |= word->code;
      }
    }
    value.remove_prefix(std::min(end + 1, value.size()));
  }
  return known;
}
