/*
 * Feeds several documents to one CUserInfo, since each load must replace what the one before left.
 * Before the first load the level is observer, but asking for either flag fails with 528.
 */
#include "dtm/documents/UserInfo.h"
#include "tests/dtm/documents/Documents.h"

TEST(UserInfo, TellsWhatTheFrameSaysOfTheUser) {
  CUserInfo user;
  EXPECT_EQ(user.GetUserLevel(), kObserver);
  EXPECT_EQ(ErrorCode([&] { user.IsAdministrator(); }), 528);
  EXPECT_EQ(ErrorCode([&] { user.IsOEMService(); }), 528);

  const auto document = [](const Text& namespaceUri, const Text& attributes) {
    return u"<?xml version='1.0'?><FDT xmlns='x-schema:" + namespaceUri + u"'><FDTUserInformation " + attributes +
           u"/></FDT>";
  };
  user.LoadFromXML(document(u"FDTUserInformationSchema.xml", u"userLevel='maintenance' administrator='1'"));
  EXPECT_EQ(user.GetUserLevel(), kMaintenance);
  EXPECT_TRUE(user.IsAdministrator());
  EXPECT_FALSE(user.IsOEMService());
  // The word true does not set administrator, and the missing userLevel falls back to observer
  // instead of keeping maintenance.
  user.LoadFromXML(document(u"FDTUserInformationSchema.xml", u"administrator='true' oemService='1'"));
  EXPECT_EQ(user.GetUserLevel(), kObserver);
  EXPECT_FALSE(user.IsAdministrator());
  EXPECT_TRUE(user.IsOEMService());

  // A document that is refused must not give anybody rights.
  for (const Text& refused : {document(u"Other.xml", u"userLevel='planningEngineer' administrator='1'"), Text(u"<")}) {
    // A foreign namespace and broken XML are refused with the same code.
    EXPECT_EQ(ErrorCode([&] { user.LoadFromXML(refused); }), 526);
    EXPECT_EQ(user.GetUserLevel(), kObserver);
    EXPECT_FALSE(user.IsAdministrator());
  }
}
