#pragma once

#include "platform/com/Apartment.h"
#include "platform/com/Stream.h"
#include "tests/dtm/core/InspectedDtm.h"

/// A DTM that works offline for a user of its frame.
class Dtm {
 public:
  /// With a new data set, or with one from a file: then see isConfigured.
  explicit Dtm(const Text& dataSetFile = {});
  ~Dtm();

  /// The one for all inputs: it takes long to make another.
  static Dtm& Get();
  /// With the values that it had at first, for inputs that may change them.
  static Dtm& Renewed();

  /// All its values, also those that are being edited: for a look at what changed.
  Text Values();
  /// Puts a stored data set in the place of the present one; throws when it is refused.
  void Load(std::string_view dataSet);
  /// What the frame gets to store. The texts are made anew from the values.
  std::string Save();

  /// Whether the DTM took what the frame gave it.
  template <typename I, typename... Parameters, typename... Arguments>
  bool Takes(HRESULT (I::*method)(Parameters...), const Arguments&... arguments) {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    return Succeeded(((*frame.Dtm<I>()).*method)(arguments..., &accepted)) && accepted == VARIANT_TRUE;
  }

 private:
  const Apartment apartment_;

 public:
  StandIn::Frame frame;
  InspectedDtm inside{frame};
  const bool isConfigured;
};

ComPtr<IStream> ToStream(std::string_view bytes);
