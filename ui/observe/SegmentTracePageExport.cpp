/*
 * Writes the recorded rows to a file the user picks, and guards rows that are not yet exported.
 * StartStop passes CheckExport before a new recording clears samples_; a yes there leads into
 * OnCsvExport, which chooses a path, probes it and writes, and asks again when the probe fails.
 * The recording sets unexportedData_, and it is cleared here once WriteCsv has returned.
 */
#include "platform/text/Format.h"
#include "platform/text/Paths.h"
#include "platform/windows/SaveDialog.h"
#include "ui/observe/EditModel.h"
#include "ui/observe/SegmentTracePageDlg.h"

namespace Observe {

namespace {

constexpr char16_t kFailureTitle[] = u"BREMO VXM DTM";

/// Created if it is missing; empty when the user has no folder for documents.
Text GetExportFolder() {
  const Text documents = Gui::DocumentsFolder();
  if (documents.empty()) return {};
  const Text folder = documents + u"/BREMO_VXM_DTM/";
  std::error_code ignored;  // the dialog starts elsewhere then
  std::filesystem::create_directory(NativePath(folder), ignored);
  return folder;
}

}  // namespace

bool CSegmentTracePageDlg::CheckExport() {
  const ComPtr<IUserInteraction> user = model_.GetUserInteraction();
  if (!unexportedData_ || !user) return true;
  // An answer that stays at this value is neither yes nor no, so the rows are kept.
  std::int32_t answer = kAnswerNone;
  CheckResult(user->ShowQuestion(kMessageQuestion, Texts().GetText(u"TITLE_CHECK_EXPORT"),
                                 Texts().GetText(u"MSG_CHECK_EXPORT"), kButtonsYesNo, kDefaultNo, &answer));
  // A yes counts only if a file was written: an empty path from the save dialog gives false, and
  // no recording starts.
  return answer == kAnswerNo || (answer == kAnswerYes && OnCsvExport());
}

bool CSegmentTracePageDlg::OnCsvExport() {
  if (nothingRecorded_ || !model_.GetController().IsPrivateDialogEnabled()) return false;
  try {
    // The control may be closed behind each dialog and message.
    while (window_) {
      const Text path = ChooseExportFile();
      if (path.empty()) break;
      // The probe uses a name beside the chosen one, so a file that is to be replaced stays
      // untouched until WriteCsv.
      if (TestWriteAccess(path + u"_temp")) {
        WriteCsv(path, samples_);
        // A write that throws skips this, and the rows still count as unexported.
        unexportedData_ = false;
        return true;
      }
      ShowMessage(u"Insufficient user rights",
                  u"The current user doesn't havesufficient rights to create a file.\n"
                  u"Please select a different location");
    }
  } catch (const std::out_of_range& error) {
    // This handler has to precede the one for std::exception, the base class, which would take the
    // error first.
    ShowMessage(kFailureTitle, Format(u"Error during CSV-Export: %s", Text::FromUtf8(error.what())));
  } catch (const std::exception& error) {
    ShowMessage(kFailureTitle, Format(u"Error during CSV-Export.: %s", Text::FromUtf8(error.what())));
  } catch (...) {
    ShowMessage(kFailureTitle, u"Error during CSV export.\nCSV-Export failed.");
  }
  return false;
}

Text CSegmentTracePageDlg::ChooseExportFile() const {
  return Gui::SaveDialog{GetExportFolder(), u"BremoVXMData.csv", u"Comma Separated Values (*.csv)", u"csv"}.Run(
      window_);
}

bool CSegmentTracePageDlg::TestWriteAccess(const Text& probePath) const {
  const int error = ProbeFile(probePath);
  if (error != 0) ShowMessage(u"Error", Format(u"CreateFile failed with error code %d", error));
  return error == 0;
}

void CSegmentTracePageDlg::ShowMessage(const Text& title, const Text& text) const {
  if (const auto user = model_.GetUserInteraction()) user->ShowMessage(kMessageInformation, title, text);
}

}  // namespace Observe
