/*
 * Keeps the user's level and roles from the last accepted XML document in one optional record
 * behind a lock, which LoadFromXML replaces as a whole and the getters copy from.
 */
#include "dtm/documents/UserInfo.h"

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/FdtEnumTexts.h"
#include "dtm/foundation/XMLLoader.h"
#include "dtm/foundation/XMLUtilities.h"

void CUserInfo::LoadFromXML(const Text& xml) {
  try {
    const XmlDocument document = GetXMLLoader().LoadFromString(xml, true);
    CXMLLoader::CheckNamespace(document, u"x-schema:FDTUserInformationSchema.xml");
    const User user{
        .level = static_cast<EUserLevel>(StringToUserLevel(CXMLUtilities::GetNodeValue(document, u"//@userLevel"))),
        .administrator = CXMLUtilities::GetNodeValue(document, u"//@administrator") == u"1",
        .oemService = CXMLUtilities::GetNodeValue(document, u"//@oemService") == u"1"};
    // The record is complete before the lock is taken, so a document that fails to parse leaves
    // the old user in place and readers do not wait for the parsing.
    const CAutoLock lock(lock_);
    user_ = user;
  } catch (...) {
    RethrowCaughtException();
  }
}

EUserLevel CUserInfo::GetUserLevel() const {
  const CAutoLock lock(lock_);
  return user_ ? user_->level : kObserver;
}

CUserInfo::User CUserInfo::GetUser() const {
  const CAutoLock lock(lock_);
  if (!user_) throw CBaseException(Here(), 528);
  return *user_;
}
