#include "dtm/DtmSpecific/UpdaterSegmentTag.h"

#include "dtm/DeviceModel/IMenuBuilder.h"
#include "interfaces/MenuIds.h"
#include "platform/text/Format.h"

void CUpdaterSegmentTag::Update() const {
  if (!menuBuilder_) return;
  Text label = Format(u"Segment %d", segment_);
  const Text tag = tag_.GetEngineeringValue();
  if (!tag.empty()) label += u" - " + tag;
  menuBuilder_->SetMenuItemLabel(MenuIds::Segment(segment_), label);
}
