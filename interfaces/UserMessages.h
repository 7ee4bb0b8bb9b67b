#pragma once

#include <cstdint>

// The codes of the messages that the frame shows for the DTM and its controls.

enum EMessageType : std::int32_t { kMessageExclamation, kMessageInformation, kMessageQuestion, kMessageStop };

enum EMessageButtons : std::int32_t {
  kButtonsAbortRetryIgnore,
  kButtonsOk,
  kButtonsOkCancel,
  kButtonsRetryCancel,
  kButtonsYesNo,
  kButtonsYesNoCancel
};

/// The button that is chosen when the user only confirms. Not the codes of the answer.
enum EDefaultButton : std::int32_t {
  kDefaultAbort,
  kDefaultRetry,
  kDefaultIgnore,
  kDefaultOk,
  kDefaultCancel,
  kDefaultYes,
  kDefaultNo
};

/// The button that the user pressed.
enum EMessageAnswer : std::int32_t {
  kAnswerNone,
  kAnswerAbort,
  kAnswerRetry,
  kAnswerIgnore,
  kAnswerOk,
  kAnswerCancel,
  kAnswerYes,
  kAnswerNo
};
