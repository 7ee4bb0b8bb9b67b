#pragma once

#include "platform/text/Text.h"

namespace Gui {

/// With two decimal places, and the signs and groups of the user's locale; empty for what is not finite. It rounds the
/// number as it is written with six places, half away from zero: 1.005 gives 1.01.
Text FormatUserNumber(double value);

/// While it lives, the user's locale is that of a name such as "de_DE". They nest.
class UserLocaleStandIn {
 public:
  explicit UserLocaleStandIn(const Text& name);
  ~UserLocaleStandIn();
  UserLocaleStandIn(const UserLocaleStandIn&) = delete;
  UserLocaleStandIn& operator=(const UserLocaleStandIn&) = delete;

 private:
  Text before_;
};

}  // namespace Gui
