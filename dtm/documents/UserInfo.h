#pragma once

#include <optional>

#include "dtm/foundation/Threading.h"
#include "platform/text/Text.h"

/// What a user of the frame may do, from least to most.
enum EUserLevel : std::int32_t { kObserver, kOperator, kMaintenance, kPlanningEngineer };

/// Who works with the DTM, as the frame says. Callable from any thread.
class CUserInfo {
 public:
  /// Takes an FDT user information document. One that is refused, with code 526, changes nothing.
  void LoadFromXML(const Text& xml);

  /// Before the first document the user counts as an observer, and the roles raise code 528.
  EUserLevel GetUserLevel() const;
  bool IsAdministrator() const { return GetUser().administrator; }
  /// Whether the user works in the service of the device's maker.
  bool IsOEMService() const { return GetUser().oemService; }

 private:
  struct User {
    EUserLevel level;
    bool administrator;
    bool oemService;
  };
  User GetUser() const;

  mutable Threading::CCriticalSection lock_;
  std::optional<User> user_;
};
