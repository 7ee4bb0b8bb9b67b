#pragma once

#include <limits>
#include <span>

#include "frame/Device.h"
#include "platform/xml/Xml.h"

namespace StandIn {

/// A request on its way to the device and back.
struct Exchange {
  XmlNode request;  ///< the element of the request document
  Device& device;
  Text reference;  ///< of the connection that it came on
  Text vfdTag;     ///< the VFD at the end of an FMS connection
  /// How many bytes of an object the answer may hold.
  std::size_t limit = std::numeric_limits<std::size_t>::max();

  // What comes of it.
  Text newReference{};  ///< of an FMS connection that it opened, to vfdTag
  bool closes = false;  ///< the connection that it came on

  Text Attribute(std::u16string_view query) const;
  /// The object that it is about, "2005" or "MIB:401"; empty for a service without one.
  Text Object() const;
};

/// What the device does for one kind of request. Answers are the content of a response document.
struct Service {
  const char16_t* element;  ///< in the request document
  const char16_t* name;     ///< in the journal
  Text (*subject)(const Exchange&);
  Text (*answer)(Exchange&);  ///< raises FmsError for a refusal
  Text (*refusal)(Exchange&, const FmsError&);
};
extern const std::span<const Service> kServices;

Text ResponseDocument(const Text& content);

}  // namespace StandIn
