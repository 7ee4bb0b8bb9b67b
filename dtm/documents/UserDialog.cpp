/*
 * Asks the user something through the frame: Show fills a message document, validates it and
 * returns the frame's answer as text. The two forms of ShowDialog differ in what happens next, as
 * one drops the answer and lets errors through, while the other reads the pressed button from it
 * and does not throw.
 */
#include "dtm/documents/UserDialog.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

void CUserDialog::ShowDialog(EMessageType type, const Text& title, const Text& message) {
  Show(type, title, message, kButtonsOk, kDefaultOk);
}

EMessageAnswer CUserDialog::ShowDialog(EMessageType type, const Text& title, const Text& message,
                                       EMessageButtons buttons, EDefaultButton defaultButton) noexcept {
  try {
    // Show runs inside the try as well, so a failure of the frame is logged and looks to the
    // caller like no answer.
    const XmlDocument answer = GetXMLLoader().LoadFromString(Show(type, title, message, buttons, defaultButton));
    const Text button = CXMLUtilities::GetNodeValue(answer, u"//@resultMessage", true);
    return static_cast<EMessageAnswer>(StringToMessageButton(button));
  } catch (...) {
    LogCaughtException();
    return kAnswerNone;
  }
}

Text CUserDialog::Show(EMessageType type, const Text& title, const Text& message, EMessageButtons buttons,
                       EDefaultButton defaultButton) {
  const XmlDocument document = GetXMLLoader().LoadFromString(
      u"<?xml version='1.0'?>"
      u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
      u"<FDTUserMessage messageType='' messageButtons='' messageDefault='' title=''><TextLine fdt:string=''/>"
      u"</FDTUserMessage></FDT>");
  // Relies on the text above having no blanks between its tags, so that the first child is the
  // message and its own first child the text line.
  const XmlNode element = document.DocumentElement().FirstChild();
  element.SetAttribute(u"messageType", MessageTypeToString(type));
  element.SetAttribute(u"messageButtons", MessageButtonsToString(buttons));
  element.SetAttribute(u"messageDefault", MessageButtonToString(defaultButton));
  element.SetAttribute(u"title", title);
  element.FirstChild().SetAttribute(u"fdt:string", message);
  const Text xml = document.Xml();
  // Checked only now, because the attributes above start out empty, and before the frame sees the
  // document.
  GetXMLLoader().Validate(Here(), xml);
  return frame_.UserDialog(xml);
}
