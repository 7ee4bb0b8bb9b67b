#pragma once

#include "frame/Frame.h"
#include "frame/Words.h"

namespace StandIn {

/// Calls a method of the DTM: "Environment" or, where several interfaces have a method of that name, "IDtm.InitNew".
/// The arguments are its in-arguments. Raises RunError when there is no such method or the words do not fit it.
void CallDtm(Frame& frame, const Text& method, Words& arguments);

}  // namespace StandIn
