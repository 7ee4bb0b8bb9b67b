/*
 * Runs CUserDialog against a frame that records the message document it gets and returns a
 * prepared answer. A test sets the answer, shows a dialog, then checks the recorded XML or the
 * button code read from the answer.
 */
#include "dtm/documents/UserDialog.h"
#include "tests/dtm/documents/Documents.h"

namespace {

struct Frame : IContainerServices {
  Text UserDialog(const Text& message) override {
    shown = message;
    return answer;
  }
  ComPtr<IDispatch> GetDTMForSystemTag(const Text&) override { return {}; }
  bool ReleaseDTMForSystemTag(const Text&) override { return false; }
  std::vector<Text> GetLinkedDTMs(const Text&, const Text&) override { return {}; }

  Text answer;
  Text shown;
};

// The attributes vary while title and line stay fixed; their ampersand and less-than sign must
// arrive escaped.
Text Message(const Text& attributes) {
  return Rewritten(
      u"<?xml version='1.0'?><FDT xmlns='x-schema:FDTUserMessageSchema.xml' "
      u"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>"
      u"<FDTUserMessage " +
      attributes + u" title='A &amp; B'><TextLine fdt:string='1 &lt; 2'/></FDTUserMessage></FDT>");
}

}  // namespace

TEST(UserDialog, ShowsMessages) {
  Frame frame;
  CUserDialog dialog(frame);
  // Leaving out buttons and default button gives buttonsOk and buttonOk.
  dialog.ShowDialog(kMessageInformation, u"A & B", u"1 < 2");
  EXPECT_EQ(frame.shown,
            Message(u"messageType='messageInformation' messageButtons='buttonsOk' messageDefault='buttonOk'"));
}

TEST(UserDialog, AsksQuestions) {
  Frame frame;
  CUserDialog dialog(frame);
  const auto ask = [&](const Text& answer) {
    frame.answer = answer;
    return dialog.ShowDialog(kMessageQuestion, u"A & B", u"1 < 2", kButtonsYesNo, kDefaultNo);
  };
  const auto pressed = [](const Text& button) {
    return u"<FDT xmlns='x-schema:FDTUserMessageSchema.xml'><FDTUserMessageResponse resultMessage='" + button +
           u"'/></FDT>";
  };
  EXPECT_EQ(ask(pressed(u"buttonNo")), kAnswerNo);
  EXPECT_EQ(frame.shown,
            Message(u"messageType='messageQuestion' messageButtons='buttonsYesNo' messageDefault='buttonNo'"));
  EXPECT_EQ(ask(pressed(u"buttonYes")), kAnswerYes);
  EXPECT_EQ(ask(pressed(u"buttonCancel")), kAnswerCancel);
  // An unknown button word, a missing response element and an empty answer all count as no answer
  // instead of raising an error.
  for (const Text& none : {pressed(u"nobutton"), pressed(u"other"), Text(u"<FDT/>"), Text()}) {
    EXPECT_EQ(ask(none), kAnswerNone) << none;
  }
}

TEST(UserDialog, ShowsOnlyWhatTheSchemaAllows) {
  const WithSchemas schemas;
  Frame frame;
  frame.answer = u"<a resultMessage='buttonOk'/>";
  CUserDialog dialog(frame);
  // With a default button of 7 nothing reaches the frame: shown stays empty and the prepared
  // buttonOk does not count.
  EXPECT_EQ(dialog.ShowDialog(kMessageStop, u"", u"", kButtonsOk, static_cast<EDefaultButton>(7)), kAnswerNone);
  EXPECT_EQ(frame.shown, u"");
  // The answer is accepted although its element is named a; the resultMessage attribute decides.
  EXPECT_EQ(dialog.ShowDialog(kMessageStop, u"", u"", kButtonsOk, kDefaultOk), kAnswerOk);
}
