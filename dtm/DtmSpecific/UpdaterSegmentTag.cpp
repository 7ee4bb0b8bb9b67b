#include "dtm/DtmSpecific/UpdaterSegmentTag.h"

#include "dtm/DeviceModel/IMenuBuilder.h"
#include "platform/text/Format.h"

void CUpdaterSegmentTag::Update() const {
  if (!menuBuilder_) return;
  constexpr std::uint32_t kSegmentItems = 0xEE0000;  // the menus' entries of the segments follow
  Text label = Format(u"Segment %d", segment_);
  const Text tag = tag_.GetEngineeringValue();
  if (!tag.empty()) label += u" - " + tag;
  menuBuilder_->SetMenuItemLabel(kSegmentItems + segment_, label);
}
