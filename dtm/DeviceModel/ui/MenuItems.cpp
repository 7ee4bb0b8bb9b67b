#include "dtm/DeviceModel/ui/MenuItems.h"

#include "dtm/documents/UserInfo.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/Translator.h"

std::uint32_t ComputeUserMask(const CUserInfo& user) {
  std::uint32_t bits = kObserverBit << user.GetUserLevel();
  try {
    if (user.IsAdministrator()) bits |= kAdministratorBit;
    if (user.IsOEMService()) bits |= kOemServiceBit;
  } catch (...) {
    // Nobody has said yet who the user is.
  }
  return bits;
}

const CMenuItem* CMenuItem::FindViewItem(std::uint32_t users, std::uint32_t viewId) const {
  if (id == viewId && (userBits & users)) return this;
  for (const auto& child : children) {
    if (const CMenuItem* found = child->FindViewItem(users, viewId)) return found;
  }
  return nullptr;
}

Text CMenuItem::GetLabel() const {
  const CAutoLock lock(lock_);
  return label_;
}

void CMenuItem::SetLabel(const Text& label) {
  const CAutoLock lock(lock_);
  label_ = label;
}

Text CMenuItem::GetLabelText() const {
  return kind == EMenuItemKind::Tab ? GetText(GetLabel()) : CTranslator::Translate(GetLabel());
}
