#pragma once

#include <cstdint>

/// What the DTM tells its open controls through IUpdateUI. Each kind comes with a text. All open controls get it unless
/// a ProgID is named; "listeners" are the controls entered as listeners of the parameter store that changed.
namespace UpdateKind {

/// A status value changed: a DTMInfo element with that one attribute, such as "<DTMInfo state='Online' />". Sent by the
/// DTM's status, its online state observer, the communication service, and for a new language.
constexpr std::int32_t kDtmInfo = 1;
/// An explorer-view call went to the frame. Text: the second text of that call. To "PellumUI.ExplorerView".
constexpr std::int32_t kExplorerView = 3;

// The next three carry the decimal id of one parameter.

/// The parameter was written to the device for a control (to all), or its value became invalid or new (to listeners).
constexpr std::int32_t kParameterChanged = 100;
/// Its description changed: label, unit, range, formats and the like. To listeners.
constexpr std::int32_t kDescriptionChanged = 110;
/// Its value changed in the store. To listeners.
constexpr std::int32_t kValueChanged = 130;

/// New states of navigation entries, after a value change. Text: a navigation status document. To the control
/// concerned.
constexpr std::int32_t kNavigationStatus = 131;
/// The same after the device status was read. To "VXMOnline.UICtrl".
constexpr std::int32_t kDeviceStatus = 132;
/// The state of an entry in it whose status could not be read. The device's own are bytes.
constexpr std::int32_t kUnknownStatus = 256;

/// The online consistency service reads all values of the device: percentage in decimal, from "0" to "100"; start,
/// without text; end, with "success", "canceled" or "error".
constexpr std::int32_t kConsistencyProgress = 140;
constexpr std::int32_t kConsistencyStarted = 141;
constexpr std::int32_t kConsistencyEnded = 142;

/// The worker checks whether the expected device is connected: start, without text; end, with "1" when it is, else "2".
/// To "VXMOnline.UICtrl".
constexpr std::int32_t kIdentityCheckStarted = 150;
constexpr std::int32_t kIdentityCheckEnded = 151;

/// The frame asked for a transfer; without text.
constexpr std::int32_t kDownloadRequested = 500;
constexpr std::int32_t kUploadRequested = 501;
/// The worker ended the transfer, or the frame canceled it: "Success", "Error" or "Canceled" for a download; "Success",
/// "Failed" or "Canceled" for an upload.
constexpr std::int32_t kDownloadEnded = 502;
constexpr std::int32_t kUploadEnded = 503;

/// The device refused a read or write: an FFError document from the communication service. A failed tag or dictionary
/// query of a control sends it without text.
constexpr std::int32_t kDeviceError = 601;
/// Answers to services that a control asked for by an edit-session command: the device's response as it came.
constexpr std::int32_t kFmsStatusResponse = 602;
constexpr std::int32_t kFmsIdentifyResponse = 603;
constexpr std::int32_t kIdentifyOrDictionaryResponse = 604;
constexpr std::int32_t kFindTagResponse = 605;

/// The bus-information builder reads the device. Text: percentage in decimal.
constexpr std::int32_t kBusInformationProgress = 700;

/// An action before or after an edit runs on the device: a UILayoutDescription with the page to show meanwhile; then
/// its end, without text, on which the control goes on.
constexpr std::int32_t kEditActionStarted = 1600;
constexpr std::int32_t kEditActionEnded = 1601;

/// The observe service has other parameters to trace; without text.
constexpr std::int32_t kObservedParametersChanged = 1700;

}  // namespace UpdateKind
