#pragma once

#include "frame/Frame.h"

namespace StandIn {

/// An entry of the DTM's menu.
struct Function {
  /// One word: "online", "offline" and "observe" for the standard functions, else the label in lower case.
  Text name;
  Text label;
  Text help;
  Text id;
  /// Of a standard function.
  Text applicationId;
  /// The file of an entry that is a document.
  Text path;
  bool hasControl = false, isEnabled = true, isHidden = false;

  /// The document that names this function to the DTM and to its controls.
  Text CallDocument() const;
};

/// As the DTM lists them now; none when it does not answer. The journal does not tell of this call.
std::vector<Function> ReadFunctions(const Frame& frame);

/// The id of the function that a call document names; empty when it names none.
Text CalledFunctionId(const Text& functionCall);

}  // namespace StandIn
