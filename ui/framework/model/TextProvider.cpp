/*
 * Finds the text for a key by asking the DTM first. A key without a text comes back with "##" in
 * front, and the other two lookups build on that mark: the one for UiText turns to the built-in
 * table, and GetTextOrKey gives the bare key back. Until services are set, every lookup takes its
 * fallback.
 */
#include "ui/framework/model/TextProvider.h"

#include "dtm/foundation/Conversions.h"

namespace {

/// How the DTM marks a key that has no text.
constexpr char16_t kMissing[] = u"##";

// Searched by id, so the order of the entries does not matter. Parts in braces, such as {min}, are
// returned as they stand.
constexpr struct {
  UiText id;
  const char16_t* text;
} kBuiltInTexts[] = {
    {UiText::Connected, u"Connected"},
    {UiText::Disconnected, u"Disconnected"},
    {UiText::ValidModified, u"ValidModified"},
    {UiText::InvalidModifiedState, u"InvalidModified"},
    {UiText::AllDataLoaded, u"AllDataLoaded"},
    {UiText::Default, u"Default"},
    {UiText::Communicating, u"Communication with device is in progress"},
    {UiText::DataSet, u"Data set"},
    {UiText::DataSetLocked, u"Data set locked"},
    {UiText::Device, u"Device"},
    {UiText::DeviceLocked, u"Device locked"},
    {UiText::Failure, u"Failure"},
    {UiText::FunctionalCheck, u"Functional check"},
    {UiText::OffSpecification, u"Off specification"},
    {UiText::MaintenanceRequired, u"Maintenance required"},
    {UiText::Ok, u"OK"},
    {UiText::DiagnosisDeactivated, u"Diagnosis deactivated"},
    {UiText::UnknownValidationError, u"Unknown validation error"},
    {UiText::ValueOutOfRange, u"Numeric value must be within {min} and {max}"},
    {UiText::LengthOutOfRange, u"String length must be within {min} and {max}"},
    {UiText::NoWholeNumber, u"Input is not a valid whole number"},
    {UiText::NoFloatingNumber, u"Input is not a valid floating number"},
    {UiText::NotDivisible, u"Input value must be divisible by {step}"},
    {UiText::ModifiedInDevice, u"Data modified in device"},
    {UiText::DirectMode, u"Direct mode"},
    {UiText::ButtonDisabled, u"This button is currently disabled!"},
    {UiText::ValueNotAvailable, u"Value is not available!"},
    {UiText::ValueRefreshing, u"This value is read from device periodically!"},
    {UiText::ValueModified, u"This value is modified!"},
    {UiText::Collapse, u"Collapse"},
    {UiText::Expand, u"Expand"},
    {UiText::DeviceAndDataSet, u"Device/Data set"},
    {UiText::DeviceAndDataSetLocked, u"Device/Data set locked"},
    {UiText::InvalidModified, u"Invalid modified"},
    {UiText::DataSetValue, u"Data set value"},
    {UiText::InsecureValue, u"Insecure value"},
    {UiText::CyclicRefresh, u"Cyclic refresh"},
    {UiText::Modified, u"Modified"},
    {UiText::DataSetMismatch, u"Instance data set not equal device data set"},
    {UiText::Connecting, u"Connecting"},
    {UiText::Disconnecting, u"Disconnecting"},
    {UiText::StandBy, u"Stand by"},
    {UiText::Disturbed, u"Disturbed"},
    {UiText::Observer, u"Observer"},
    {UiText::Operator, u"Operator"},
    {UiText::MaintenancePersonnel, u"Maintenance personnel"},
    {UiText::PlanningEngineer, u"Planning Engineer"},
    {UiText::Administrator, u"Administrator"},
    {UiText::OemService, u"OEM Service"},
};

}  // namespace

Text CTextProvider::GetText(const Text& key) const {
  Text text;
  // Missing services and a failed call end alike: the key "Abc" gives "##Abc". A call that
  // succeeds is believed, even if its text is empty.
  return services_ && Succeeded(services_->GetText(key, &text)) ? text : kMissing + key;
}

Text CTextProvider::GetText(UiText id) const {
  const Text key = u"UI_TEXT_" + CConversions::ToString(static_cast<std::uint32_t>(id));
  const Text text = GetText(key);
  // UiText::Failure is 13, so its key is "UI_TEXT_13". If "##UI_TEXT_13" comes back, the table
  // supplies "Failure"; any other text is the DTM's and wins.
  if (text != kMissing + key) return text;
  for (const auto& builtIn : kBuiltInTexts) {
    if (builtIn.id == id) return builtIn.text;
  }
  // Reached by an id without a table entry, which then shows as its marked key. A new UiText needs
  // an entry above to avoid that.
  return text;
}

Text CTextProvider::GetTextOrKey(const Text& key) const {
  const Text text = GetText(key);
  // Only the start is compared, so a DTM text that itself begins with "##" is dropped for the key
  // as well.
  return text.starts_with(kMissing) ? key : text;
}
