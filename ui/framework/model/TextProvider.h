#pragma once

#include "interfaces/DtmInterfaces.h"

/// The framework's own texts.
enum class UiText : std::int32_t {
  Connected = 0,
  Disconnected = 1,
  ValidModified = 3,
  InvalidModifiedState = 4,
  AllDataLoaded = 5,
  Default = 6,
  Communicating = 7,
  DataSet = 8,
  DataSetLocked = 9,
  Device = 10,
  DeviceLocked = 11,
  Failure = 13,
  FunctionalCheck = 14,
  OffSpecification = 15,
  MaintenanceRequired = 16,
  Ok = 17,
  DiagnosisDeactivated = 18,
  UnknownValidationError = 19,
  ValueOutOfRange = 20,
  LengthOutOfRange = 21,
  NoWholeNumber = 22,
  NoFloatingNumber = 23,
  NotDivisible = 24,
  ModifiedInDevice = 25,
  DirectMode = 26,
  ButtonDisabled = 27,
  ValueNotAvailable = 28,
  ValueRefreshing = 29,
  ValueModified = 30,
  Collapse = 31,
  Expand = 32,
  DeviceAndDataSet = 33,
  DeviceAndDataSetLocked = 34,
  InvalidModified = 35,
  DataSetValue = 36,
  InsecureValue = 37,
  CyclicRefresh = 38,
  Modified = 39,
  DataSetMismatch = 40,
  Connecting = 41,
  Disconnecting = 42,
  StandBy = 43,
  Disturbed = 44,
  Observer = 45,
  Operator = 46,
  MaintenancePersonnel = 47,
  PlanningEngineer = 48,
  Administrator = 49,
  OemService = 50,
};

class ITextResource {
 public:
  virtual ~ITextResource() = default;
  /// The DTM's text; "##" and the key when it has none.
  virtual Text GetText(const Text& key) const = 0;
  /// The DTM's text for "UI_TEXT_" and the number, else the built-in English one.
  virtual Text GetText(UiText id) const = 0;
};

class CTextProvider final : public ITextResource {
 public:
  void SetDtmBaseServices(ComPtr<IDTMBaseServices> services) { services_ = std::move(services); }

  Text GetText(const Text& key) const override;
  Text GetText(UiText id) const override;
  /// For what may be a key or already a text.
  Text GetTextOrKey(const Text& key) const;

 private:
  ComPtr<IDTMBaseServices> services_;
};
