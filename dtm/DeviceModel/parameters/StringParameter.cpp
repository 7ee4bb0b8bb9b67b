#include "dtm/DeviceModel/parameters/StringParameter.h"

#include <algorithm>
#include <stdexcept>

#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/StringUtilities.h"
#include "platform/text/Format.h"

namespace {

constexpr int kNoCode = -1;

/// How the characters of a text lie in its bytes: one behind the other, the first in the highest bits.
struct StringForm {
  EValueType type;
  std::uint32_t bits;                ///< of one character
  int padding;                       ///< the code behind a short text; without one the text must be full
  const char16_t* refusal;           ///< of a character that is not allowed
  std::u16string_view characters;    ///< in the order of their codes. None: a character is its own code,
  char16_t lowest = 0, highest = 0;  ///< from here to there

  int GetCode(char16_t character) const {
    if (characters.empty()) return character >= lowest && character <= highest ? character : kNoCode;
    const auto code = characters.find(character);
    return code == characters.npos ? kNoCode : static_cast<int>(code);
  }
};

constexpr std::u16string_view kPackedCharacters = u"@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_ !\"#$%&'()*+,-./0123456789:;<=>?";

constexpr StringForm kForms[] = {
    {EPackedAscii, 6, u' ', u"EDMERROR_INVALID_PACKED_ASCII_STRING", kPackedCharacters},
    {EAscii, 8, 0, u"EDMERROR_INVALID_ASCII_STRING", {}, 0x01, 0xFE},
    {EBitString, 1, kNoCode, u"EDMERROR_INVALID_BIT_STRING_FORMAT", u"01"},
    {EOctetString, 4, kNoCode, u"FF_OCTET_PARAMETER_INVALID_FORMAT", u"0123456789ABCDEF"},
    {EFFVisible, 8, 0, u"FF_VISIBLE_STRING_PARAMETER_INVALID_FORMAT", {}, 0x20, 0x7E},
};

const StringForm& FindForm(EValueType type) { return *std::ranges::find(kForms, type, &StringForm::type); }

/// What one unit of the declared length takes.
std::uint32_t GetUnitBits(EValueType type) { return type == EOctetString ? 8 : FindForm(type).bits; }

std::size_t CountBytes(EValueType type, std::size_t length) {
  if (type == EPackedAscii && length % 4 != 0) {
    throw std::range_error(GetText(u"EDMERROR_INVALID_PACKED_ASCII_STRING_LENGTH").ToUtf8());
  }
  return length * GetUnitBits(type) / 8;
}

}  // namespace

CStringParameter::CStringParameter(ParameterId id, Text name, CVirtualMemory& store, EValueType type,
                                   std::uint32_t length)
    : CFormattedParameter(id, std::move(name), store, type, CountBytes(type, length)) {
  if (type == EOctetString) EditOptions().unit = u"hex";
}

std::size_t CStringParameter::GetLength() const { return GetRawSize() * 8 / GetUnitBits(GetValueType()); }

void CStringParameter::ApplyDefaultValue() {
  const StringForm& form = FindForm(GetValueType());
  Text text = GetOptions().defaultText;
  if (text.empty() && form.padding == kNoCode) text = Text(GetRawSize() * 8 / form.bits, u'0');
  Text message;
  if (!text.empty() && !SetFromEngineeringValue(text, message)) throw std::invalid_argument(message.ToUtf8());
}

Text CStringParameter::ToText(std::span<const std::uint8_t> bytes) const {
  const StringForm& form = FindForm(GetValueType());
  std::u16string text;
  std::uint32_t pending = 0;
  std::uint32_t count = 0;
  for (const std::uint8_t byte : bytes) {
    pending = pending << 8 | byte;
    for (count += 8; count >= form.bits;) {
      count -= form.bits;
      const std::uint32_t code = pending >> count & ((1u << form.bits) - 1);
      text += form.characters.empty() ? static_cast<char16_t>(code) : form.characters[code];
    }
  }
  if (form.type == EPackedAscii) {
    // Nothing but zeros is a text that was never written.
    if (text.find_first_not_of(u'@') == text.npos) std::ranges::fill(text, u'?');
    return CStringUtilities::TrimRight(text);
  }
  if (form.type == EAscii) std::erase(text, u'\xFF');  // fills unused places
  return text.c_str();                                 // a text ends at its first zero
}

bool CStringParameter::FromText(const Text& typed, std::span<std::uint8_t> bytes, Text& message) const {
  const StringForm& form = FindForm(GetValueType());
  const Text text = form.type == EOctetString ? CStringUtilities::ToUpper(typed) : typed;
  const std::size_t capacity = bytes.size() * 8 / form.bits;
  if (form.padding == kNoCode && text.size() != capacity) {
    message = Format(GetText(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_MISMATCH"), capacity);
    return false;
  }
  if (text.size() > capacity) {
    message = Format(GetText(u"EDMERROR_ENGINEERING_VALUE_STRING_LENGTH_EXCEEDED"), GetLength());
    return false;
  }
  auto target = bytes.begin();
  std::uint32_t pending = 0;
  std::uint32_t count = 0;
  for (std::size_t i = 0; i < capacity; ++i) {
    const int code = i < text.size() ? form.GetCode(text[i]) : form.padding;
    if (code == kNoCode) {
      message = GetText(form.refusal);
      return false;
    }
    pending = pending << form.bits | static_cast<std::uint32_t>(code);
    count += form.bits;
    if (count >= 8) *target++ = static_cast<std::uint8_t>(pending >> (count -= 8));
  }
  return true;
}
