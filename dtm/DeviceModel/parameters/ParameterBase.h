#pragma once

#include <atomic>
#include <memory>

#include "dtm/DeviceModel/parameters/ParameterOptions.h"

class CVirtualMemory;

/// One parameter of a store: its identity and its description.
class CParameterBase {
 public:
  CParameterBase(const CParameterBase&) = delete;
  CParameterBase& operator=(const CParameterBase&) = delete;
  virtual ~CParameterBase() = default;

  virtual EParameterType GetParameterType() const = 0;

  ParameterId GetParameterId() const { return id_; }
  /// The key of the name lookup, such as "TB_SEG_2__MODE_BLK__TARGET".
  const Text& GetName() const { return name_; }
  CVirtualMemory& GetVirtualMemory() const { return store_; }

  /// The text keys of label and help.
  const Text& GetLabel() const { return GetOptions().label; }
  const Text& GetHelp() const { return GetOptions().help; }
  bool IsReadable() const { return GetOptions().readable; }

  const CParameterOptions& GetOptions() const;
  /// For changes while the store is filled. Others that share the record keep it as it was.
  CParameterOptions& EditOptions();
  /// Shares a record instead of describing the parameter anew.
  void SetOptions(std::shared_ptr<CParameterOptions> options) { options_ = std::move(options); }

  static constexpr std::int64_t kNever = 0;
  /// When the store last received the value from the device, in UTC seconds since 1970.
  std::int64_t GetTimeStamp() const { return timeStamp_; }
  void SetTimeStamp(std::int64_t seconds) { timeStamp_ = seconds; }

 protected:
  CParameterBase(ParameterId id, Text name, CVirtualMemory& store);

 private:
  CVirtualMemory& store_;
  Text name_;
  std::shared_ptr<CParameterOptions> options_;
  std::atomic<std::int64_t> timeStamp_ = kNever;
  ParameterId id_;
};
