#include "dtm/foundation/XMLLoader.h"

#include <gtest/gtest.h>

#include <fstream>

#include "dtm/foundation/BaseException.h"

namespace {

template <typename Action>
CBaseException Failure(Action action) {
  try {
    action();
  } catch (const CBaseException& failure) {
    return failure;
  }
  return {};
}

}  // namespace

TEST(XMLLoader, ReportsWhereATextIsWrong) {
  CXMLLoader loader;
  const CBaseException failure = Failure([&] { loader.LoadFromString(u"<a>\n<b></a>"); });
  EXPECT_EQ(failure.GetErrorCode(), 526);
  EXPECT_TRUE(failure.GetMessage().starts_with(u"Error #: 4c\n Line #: 2\n LinePos #: 8\n Position in File #: 11\n Reason in File #: "))
      << failure.GetMessage();
  EXPECT_TRUE(failure.GetMessage().ends_with(u"\n Source Text #: <b></a>"));
  EXPECT_EQ(loader.GetLastParseError(), failure.GetMessage());

  const CBaseException invalid = Failure([&] { loader.Validate(u"X", u"<a>"); });
  EXPECT_EQ(invalid.GetErrorCode(), 526);
  EXPECT_EQ(invalid.GetMessage(), u"XML validation at -->X<-- failed!\n" + loader.GetLastParseError());
  EXPECT_FALSE(loader.IsValid(u"X", u"<a>"));
  EXPECT_TRUE(loader.IsValid(u"X", u"<a/>"));

  const std::string path = testing::TempDir() + "bad.xml";
  std::ofstream(path) << "<a>";
  EXPECT_TRUE(Failure([&] { loader.LoadFromFile(Text::FromUtf8(path)); })
                  .GetMessage()
                  .ends_with(u"\n Document URL #: " + Text::FromUtf8(path)));
}

TEST(XMLLoader, BindsPrefixesForQueries) {
  const Text xml = u"<FDT xmlns='x-schema:FDTDataTypesSchema.xml' xmlns:x='x-schema:DTMFunctionsSchema.xml'><x:A/><B/></FDT>";
  XmlDocument document = GetXMLLoader().LoadFromString(xml, false, GetFdtCommonNamespaceManager());
  EXPECT_TRUE(document.SelectSingleNode(u"//func:A"));
  EXPECT_TRUE(document.SelectSingleNode(u"/fdt:FDT/fdt:B"));
  document = GetXMLLoader().LoadFromString(xml);
  EXPECT_FALSE(document.SelectSingleNode(u"//func:A"));
  EXPECT_TRUE(document.SelectSingleNode(u"/FDT/x:A"));
  CNamespaceManager().Apply({});

  CXMLLoader::CheckNamespace(document, u"x-schema:DTMFunctionsSchema.xml");
  const CBaseException failure = Failure([&] { CXMLLoader::CheckNamespace(document, u"x-schema:DTMTopologyScanSchema.xml"); });
  EXPECT_EQ(failure.GetErrorCode(), 526);
  EXPECT_EQ(failure.GetMessage(), u"x-schema:DTMTopologyScanSchema.xml");
}
