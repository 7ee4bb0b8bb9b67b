#pragma once

#include <atomic>
#include <memory>

#include "dtm/foundation/IPersistence.h"
#include "platform/xml/Xml.h"

/// How a device sits on its bus: the element "BusInformation" of its parameter document, and a part of its data set.
/// Each protocol has its own kind.
class CBusInformation : public IPersistence {
 public:
  void ReadFromXML(const Text& text) override;
  Text WriteToXML() override { return BuildXml(); }
  bool IsDirty() const override { return dirty_; }
  void ResetDirty() override { dirty_ = false; }

  /// Takes the values of the "BusInformation" anywhere in a document.
  virtual void Parse(const Text& xml) = 0;
  virtual Text BuildXml() const = 0;
  /// Raises std::bad_cast for another kind.
  virtual bool IsSameBusAddress(const CBusInformation& other) const = 0;
  virtual std::unique_ptr<CBusInformation> Clone() const = 0;
  /// The element with its values, in a document of its own.
  XmlNode GetClonedNode() const;

 protected:
  CBusInformation() = default;
  /// A copy has not been saved yet.
  CBusInformation(const CBusInformation&) : CBusInformation() {}

  void SetDirty() { dirty_ = true; }

 private:
  std::atomic<bool> dirty_ = true;
};
