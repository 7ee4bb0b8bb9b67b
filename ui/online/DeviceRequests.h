#pragma once

#include "ui/deviceviews/DialogSite.h"

// What the model and its dialogs ask of the device. Each request goes to the back of the DTM's queue, and its result
// comes as notifications. Without the DTM's parameter access nothing is asked.
namespace Online {

void RequestWrite(const DialogSite& site, std::uint32_t parameterId);
/// Follows a write: the DTM holds what was typed until a read tells what the device has made of it. Neither a change
/// of view nor the end of the control cancels this one.
void RequestReadBack(const DialogSite& site, std::uint32_t parameterId);
/// One of DeviceViews.h.
void RequestView(const DialogSite& site, const Text& name);
/// VIEW_1 to VIEW_4 of a segment's block.
void RequestSegmentView(const DialogSite& site, int segment, int view);

/// True as well when the DTM does not say.
bool IsIdentityCheckNeeded(const DialogSite& site);

}  // namespace Online
