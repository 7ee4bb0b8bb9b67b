#pragma once

#include <vector>

#include "platform/text/Text.h"

struct XmlNodeData;

/// The first nodes, up to a limit, that a query selects from a node, in document order. XmlNode::SelectSingleNode
/// describes the language. A query that cannot be read raises E_INVALIDARG.
std::vector<XmlNodeData*> SelectNodeData(XmlNodeData& context, std::u16string_view query, std::size_t limit);
