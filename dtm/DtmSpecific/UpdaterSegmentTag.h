#pragma once

#include "dtm/DeviceModel/parameters/PrimitiveParameter.h"

/// Names a segment in the menus by its number and its tag: "Segment 3 - Boiler house". The stores share the menus, so
/// these show the tag that changed or arrived last.
class CUpdaterSegmentTag final : public CUpdaterBase {
 public:
  /// The updater belongs to the tag.
  CUpdaterSegmentTag(const CPrimitiveParameter& tag, int segment) : tag_(tag), segment_(segment) {}

  void OnValueChanged() override { Update(); }
  void OnValueReceived() override { Update(); }

 private:
  void Update() const;

  const CPrimitiveParameter& tag_;
  int segment_;
};
