#include "dtm/DeviceModel/commands/CommandAssembler.h"

#include <algorithm>
#include <bit>

#include "dtm/DeviceModel/ICommonServices.h"
#include "dtm/DeviceModel/commands/CommunicationOptimizer.h"
#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"
#include "dtm/DeviceModel/stores/Parameters.h"
#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/Conversions.h"
#include "dtm/foundation/RingLogger.h"
#include "platform/text/Format.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

CPrimitiveParameter& FindParameter(const CVirtualMemory& store, const CTransactionItem& item) {
  const CParameterBase* member = item.path ? ResolveNestedParameter(store, item.id, *item.path) : nullptr;
  return store.GetPrimitiveParameter(member ? member->GetParameterId() : item.id);
}

/// Where an item lies in the data of its command.
struct Field {
  const CTransactionItem& item;
  CPrimitiveParameter* parameter;  // null for a constant
  std::size_t offset;
  std::size_t length;

  std::span<std::uint8_t> In(Bytes& data) const { return std::span(data).subspan(offset, length); }
};

struct Layout {
  std::vector<Field> fields;
  std::size_t size = 0;
};

Layout LayOut(const CFFCommand& command, const CVirtualMemory& store) {
  Layout layout;
  layout.fields.reserve(command.items.size());
  std::size_t sharedLength = 0;  // of the bytes at the end that further bit fields may join
  std::uint32_t usedBits = 0;
  for (const CTransactionItem& item : command.items) {
    CPrimitiveParameter* parameter = item.constant ? nullptr : &FindParameter(store, item);
    std::size_t length = parameter ? parameter->GetRawSize() : 1;
    if (item.bitMask == 0) {
      sharedLength = 0;
    } else {
      length = item.byteLength ? item.byteLength : (std::bit_width(item.bitMask) + 7) / 8;
      if (length <= sharedLength && (usedBits & item.bitMask) == 0) {
        usedBits |= item.bitMask;
        layout.fields.push_back({item, parameter, layout.size - sharedLength, sharedLength});
        continue;
      }
      sharedLength = length;
      usedBits = item.bitMask;
    }
    layout.fields.push_back({item, parameter, layout.size, length});
    layout.size += length;
  }
  return layout;
}

std::uint8_t MirrorBits(std::uint8_t byte) {
  std::uint8_t mirrored = 0;
  for (int bit = 0; bit < 8; ++bit) mirrored = static_cast<std::uint8_t>(mirrored << 1 | (byte >> bit & 1));
  return mirrored;
}

/// Turns a whole value from the order of the store into that of the wire, or back: numbers go highest byte first, and
/// the fieldbus counts the bits of a set of flags from the highest one of its first byte.
void ChangeOrder(const CPrimitiveParameter& parameter, std::span<std::uint8_t> value) {
  switch (parameter.GetValueType()) {
    case EBitEnum8:
    case EBitEnum16:
    case EBitEnum24:
    case EBitEnum32:
    case EBitString:
      std::ranges::transform(value, value.begin(), MirrorBits);
      break;
    case ETime:
    case EFFDuration:  // 4 bytes of milliseconds, 2 of days
      std::ranges::reverse(value.first(4));
      std::ranges::reverse(value.subspan(4));
      break;
    case EFFTimeValue:
      std::ranges::reverse(value);
      break;
    default:
      if (parameter.GetValueWrapper().IsNumeric()) std::ranges::reverse(value);
  }
}

/// Call it under the store's lock.
void Put(const Field& field, Bytes& data) {
  const auto target = field.In(data);
  if (!field.parameter) {
    target[0] = *field.item.constant;
  } else if (const std::uint32_t mask = field.item.bitMask) {
    std::uint64_t bits = (ReadNumber(field.parameter->GetRawValue()) << std::countr_zero(mask)) & mask;
    for (std::size_t i = target.size(); i-- > 0; bits >>= 8) target[i] |= static_cast<std::uint8_t>(bits);
  } else {
    std::ranges::copy(field.parameter->GetRawValue(), target.begin());
    ChangeOrder(*field.parameter, target);
  }
}

Bytes Take(const Field& field, Bytes& data) {
  const auto source = field.In(data);
  Bytes value(source.begin(), source.end());
  if (const std::uint32_t mask = field.item.bitMask) {
    std::ranges::reverse(value);
    const std::uint64_t bits = (ReadNumber(value) & mask) >> std::countr_zero(mask);
    value.resize(field.parameter->GetRawSize());
    WriteNumber(bits, value);
  } else {
    ChangeOrder(*field.parameter, value);
  }
  return value;
}

void Trace(const Layout& layout, Bytes& data, const char16_t* constantText,
           std::source_location caller = std::source_location::current()) {
  constexpr int kTraceLevel = 4;
  if (!GetLogger().Takes(kTraceLevel)) return;
  const Text place = Here(caller);
  for (const Field& field : layout.fields) {
    if (field.parameter) {
      GetLogger().Log(kTraceLevel, {}, place, u"Parameter name" + field.parameter->GetName(),
                      field.parameter->GetEngineeringValue());
    } else {
      const auto constant = static_cast<std::int8_t>(field.In(data)[0]);
      GetLogger().Log(kTraceLevel, {}, place, constantText, CConversions::ToString(std::int32_t{constant}));
    }
  }
}

}  // namespace

const CFFCommand& CCommandAssembler::AddCommand(CFFCommand command) {
  constexpr std::uint32_t kFirstNameId = 30000;  // keeps the small numbers clear of the ids of other names
  const std::uint32_t number = command.number;
  const auto [place, added] = commands_.try_emplace(number, std::move(command));
  if (added) {
    names_.Register(number < kFirstNameId - 1 ? number + kFirstNameId : number, CConversions::ToString(number));
  }
  return place->second;
}

const CFFCommand* CCommandAssembler::GetCommand(std::uint32_t number) const {
  const auto found = commands_.find(number);
  return found == commands_.end() ? nullptr : &found->second;
}

CVirtualMemory& CCommandAssembler::GetStore(const CFFCommand& command) const {
  return command.targetStore ? *command.targetStore : *parameters_.GetSelected();
}

std::vector<CPrimitiveParameter*> CCommandAssembler::GetParameters(const CFFCommand& command) const {
  const CVirtualMemory& store = GetStore(command);
  std::vector<CPrimitiveParameter*> parameters;
  for (const CTransactionItem& item : command.items) {
    if (!item.constant) parameters.push_back(&FindParameter(store, item));
  }
  return parameters;
}

Text CCommandAssembler::AssembleRequestData(const CFFCommand& command) const {
  if (command.direction != CFFCommand::Write) return {};
  const CVirtualMemory& store = GetStore(command);
  const Layout layout = LayOut(command, store);
  Bytes data(layout.size);
  {
    CAutoLock lock(store.GetLock());  // for the whole record, so that its members belong together
    for (const Field& field : layout.fields) Put(field, data);
  }
  Trace(layout, data, u"A constant is added");
  return CConversions::ToHexString(data);
}

void CCommandAssembler::DisassembleResponseData(const CFFCommand& command, const Text& response) {
  if (command.direction != CFFCommand::Read) return;
  CVirtualMemory& store = GetStore(command);
  const Layout layout = LayOut(command, store);
  Bytes data = CConversions::to_byte_array(response);
  if (data.size() < layout.size) {
    throw CBaseException(Here(), 555, Format(u"%u bytes instead of %u", data.size(), layout.size));
  }
  for (const Field& field : layout.fields) {
    if (!field.parameter) continue;
    const ParameterId id = field.parameter->GetParameterId();
    store.SetParameterRawValue(id, Take(field, data));
    optimizer_.ForgetParameter(id);
  }
  Trace(layout, data, u"A constant was in the response");
}

void CCommandAssembler::InvalidateResponseParameters(const CFFCommand& command) {
  if (command.direction != CFFCommand::Read) return;
  for (CPrimitiveParameter* parameter : GetParameters(command)) {
    parameter->SetValueValid(false);
    parameter->GetVirtualMemory().NotifyParameterChanged(UpdateKind::kParameterChanged, parameter->GetParameterId());
  }
}
