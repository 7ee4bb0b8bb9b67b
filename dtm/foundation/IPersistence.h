#pragma once

#include "platform/text/Text.h"

/// An object that is saved with the data set as a text of its own.
class IPersistence {
 public:
  virtual ~IPersistence() = default;
  virtual void ReadFromXML(const Text& text) = 0;
  virtual Text WriteToXML() = 0;
  /// Whether it changed since it was loaded or saved.
  virtual bool IsDirty() const = 0;
  virtual void ResetDirty() = 0;
};
