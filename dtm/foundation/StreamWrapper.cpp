#include "dtm/foundation/StreamWrapper.h"

#include <algorithm>
#include <array>
#include <bit>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/RingLogger.h"
#include "dtm/foundation/StringUtilities.h"

namespace {

constexpr std::uint32_t kMostTextBytes = 0x100000;  // with the closing zero

enum class Kind { Signed, Unsigned, Real };

/// The types that are stored as a number of fixed size. All others are stored as a text.
struct NumberForm {
  VarType type;
  int bytes;
  Kind kind;
};
constexpr NumberForm kNumberForms[] = {
    {VT_I1, 1, Kind::Signed},    {VT_UI1, 1, Kind::Unsigned},  {VT_I2, 2, Kind::Signed},    {VT_UI2, 2, Kind::Unsigned},
    {VT_BOOL, 2, Kind::Signed},  {VT_I4, 4, Kind::Signed},     {VT_UI4, 4, Kind::Unsigned}, {VT_R4, 4, Kind::Real},
    {VT_INT, 4, Kind::Signed},   {VT_UINT, 4, Kind::Unsigned}, {VT_ERROR, 4, Kind::Signed}, {VT_I8, 8, Kind::Signed},
    {VT_UI8, 8, Kind::Unsigned}, {VT_R8, 8, Kind::Real},       {VT_CY, 8, Kind::Signed},    {VT_DATE, 8, Kind::Real},
};

const NumberForm* FindNumberForm(VarType type) {
  const auto form = std::ranges::find(kNumberForms, type, &NumberForm::type);
  return form != std::end(kNumberForms) ? form : nullptr;
}

bool IsObject(VarType type) { return type == VT_DISPATCH || type == VT_UNKNOWN; }

std::uint64_t ToBits(const Variant& value, const NumberForm& form) {
  if (form.kind != Kind::Real) return static_cast<std::uint64_t>(value.WholeValue());
  return form.bytes == 4 ? std::bit_cast<std::uint32_t>(static_cast<float>(value.RealValue()))
                         : std::bit_cast<std::uint64_t>(value.RealValue());
}

Variant FromBits(std::uint64_t bits, const NumberForm& form) {
  if (form.kind == Kind::Real) {
    return Variant::Real(form.type, form.bytes == 4 ? std::bit_cast<float>(static_cast<std::uint32_t>(bits))
                                                    : std::bit_cast<double>(bits));
  }
  const int unused = 64 - 8 * form.bytes;
  const auto value = static_cast<std::int64_t>(bits << unused);
  return Variant::Whole(form.type, form.kind == Kind::Signed ? value >> unused : static_cast<std::int64_t>(bits));
}

void Append(std::string& record, std::uint64_t number, int bytes) {
  for (int i = 0; i < bytes; ++i) record += static_cast<char>(number >> 8 * i);
}

[[noreturn]] void Fail(HRESULT result, std::source_location place = std::source_location::current()) {
  throw CBaseException(Here(place), 522, CConversions::ToString(result));
}

}  // namespace

std::uint64_t CStreamWrapper::Seek(std::int64_t move, StreamOrigin origin, Place place) {
  if (!stream_) throw CBaseException(Here(place), 528);
  std::uint64_t position = 0;
  const HRESULT result = stream_->Seek(move, origin, &position);
  if (result != S_OK) Fail(result, place);
  return position;
}

std::string CStreamWrapper::Read(std::uint32_t count, Place place) {
  if (!stream_) throw CBaseException(Here(place), 528);
  std::string bytes(count, '\0');
  std::uint32_t read = 0;
  const HRESULT result = stream_->Read(bytes.data(), count, &read);
  if (Failed(result) || read != count) Fail(Failed(result) ? result : E_FAIL, place);
  return bytes;
}

std::uint64_t CStreamWrapper::ReadNumber(int bytes, Place place) {
  std::uint64_t number = 0;
  int shift = 0;
  for (const char byte : Read(bytes, place)) {
    number |= std::uint64_t{static_cast<std::uint8_t>(byte)} << shift;
    shift += 8;
  }
  return number;
}

void CStreamWrapper::Write(const std::string& bytes, Place place) {
  if (!stream_) throw CBaseException(Here(place), 528);
  std::uint32_t written = 0;
  const auto count = static_cast<std::uint32_t>(bytes.size());
  const HRESULT result = stream_->Write(bytes.data(), count, &written);
  if (Failed(result) || written != count) Fail(Failed(result) ? result : E_FAIL, place);
}

void CStreamWrapper::StoreSeekPointer() { storedPosition_ = Seek(0, StreamOrigin::Current); }

void CStreamWrapper::RestoreSeekPointer() { Seek(static_cast<std::int64_t>(storedPosition_), StreamOrigin::Start); }

void CStreamWrapper::ResetSeekPointer() { Seek(0, StreamOrigin::Start); }

void CStreamWrapper::FindInitialReadPosition() {
  const std::uint64_t position = Seek(0, StreamOrigin::Current);
  if (position == 0) return;
  GetLogger().Log(2, {}, Here(), u"Stream pointer is not 0!");
  if (position == Seek(0, StreamOrigin::End)) {
    GetLogger().Log(2, {}, Here(), u"Stream pointer was at the end of the stream. Set pointer to 0!");
    ResetSeekPointer();
  } else {
    storedPosition_ = position;
    RestoreSeekPointer();
  }
}

std::uint32_t CStreamWrapper::GetDataSize() { return static_cast<std::uint32_t>(Seek(0, StreamOrigin::Current)); }

std::uint32_t CStreamWrapper::ReadDWORD() { return static_cast<std::uint32_t>(ReadNumber(4)); }

void CStreamWrapper::WriteDWORD(std::uint32_t number) {
  std::string record;
  Append(record, number, 4);
  Write(record);
}

Text CStreamWrapper::ReadString() {
  if (!stream_) throw CBaseException(Here(), 528);
  return CStringUtilities::ReadFromStream(stream_.Get());
}

void CStreamWrapper::WriteString(const Text& text) {
  if (!stream_) throw CBaseException(Here(), 528);
  CStringUtilities::WriteToStream(text, stream_.Get());
}

Variant CStreamWrapper::ReadVariant() {
  const std::uint64_t begin = Seek(0, StreamOrigin::Current);
  try {
    return ReadValue();
  } catch (...) {
    stream_->Seek(static_cast<std::int64_t>(begin), StreamOrigin::Start, nullptr);
    throw;
  }
}

Variant CStreamWrapper::ReadValue() {
  const auto type = static_cast<VarType>(ReadNumber(2));
  if (const NumberForm* form = FindNumberForm(type)) return FromBits(ReadNumber(form->bytes), *form);
  if (IsObject(type)) {
    // A stored class id must not decide what code runs here, so only "no object" is read.
    if (Read(16) != std::string(16, '\0')) Fail(E_ACCESSDENIED);
    return Variant(nullptr, type);
  }
  const auto count = static_cast<std::uint32_t>(ReadNumber(4));
  if (count > kMostTextBytes) Fail(E_ACCESSDENIED);
  const std::string bytes = Read(count);
  if (count % 2 != 0 || !(count == 0 || bytes.ends_with(std::string(2, '\0')))) Fail(E_FAIL);
  if (type == VT_EMPTY) return {};
  if (type != VT_BSTR) Fail(DISP_E_TYPEMISMATCH);
  return Text::FromUtf16Le(std::string_view(bytes).substr(0, std::max(count, 2u) - 2));
}

void CStreamWrapper::WriteVariant(const Variant& value) {
  if (!IsStorable(value)) Fail(E_ACCESSDENIED);
  std::string record;
  Append(record, value.Type(), 2);
  if (const NumberForm* form = FindNumberForm(value.Type())) {
    Append(record, ToBits(value, *form), form->bytes);
  } else if (IsObject(value.Type())) {
    record.append(16, '\0');
  } else {
    const Text text = value.TextValue();
    Append(record, text.size() * 2 + 2, 4);
    record += text.ToUtf16Le();
    Append(record, 0, 2);
  }
  Write(record);
}

bool CStreamWrapper::IsStorable(const Variant& value) {
  return !value.Object() && !value.ArrayValue() && value.TextValue().size() * 2 + 2 <= kMostTextBytes;
}

std::uint32_t CopyStream(IStream& source, IStream& target, std::uint32_t count) {
  std::array<char, 65536> part;
  std::uint32_t copied = 0;
  while (copied < count) {
    std::uint32_t read = 0;
    std::uint32_t written = 0;
    source.Read(part.data(), std::min<std::uint32_t>(count - copied, part.size()), &read);
    if (read > 0) target.Write(part.data(), read, &written);
    copied += written;
    if (read == 0 || written < read) break;
  }
  return copied;
}
