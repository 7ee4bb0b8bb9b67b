/*
 * Tests loading, error reports, namespace prefixes for queries, and validation against a schema
 * cache. A loader keeps its last parse error and its cache between calls, and loaders can share
 * one cache. A document whose namespace has no schema in the cache counts as valid, so the tests
 * detect a loaded schema by seeing a wrong element refused. The last test runs one loader on
 * several threads at once.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/XMLLoader.h"

namespace {

// Returns the failure so that its code and message can be checked together. If nothing is thrown,
// a default exception comes back and the comparisons with it fail; exceptions of other types pass
// through.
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
  EXPECT_TRUE(failure.GetMessage().starts_with(
      u"Error #: 4c\n Line #: 2\n LinePos #: 8\n Position in File #: 11\n Reason in File #: "))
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
  // For a file, the report ends with its path as the document URL.
  EXPECT_TRUE(Failure([&] { loader.LoadFromFile(Text::FromUtf8(path)); })
                  .GetMessage()
                  .ends_with(u"\n Document URL #: " + Text::FromUtf8(path)));
}

TEST(XMLLoader, BindsPrefixesForQueries) {
  const Text xml =
      u"<FDT xmlns='x-schema:FDTDataTypesSchema.xml' xmlns:x='x-schema:DTMFunctionsSchema.xml'><x:A/><B/></FDT>";
  // The manager binds func and fdt to namespace URIs for queries. The document itself uses x and a
  // default namespace, yet both queries match, since the URI decides and not the prefix.
  XmlDocument document = GetXMLLoader().LoadFromString(xml, false, GetFdtCommonNamespaceManager());
  EXPECT_TRUE(document.SelectSingleNode(u"//func:A"));
  EXPECT_TRUE(document.SelectSingleNode(u"/fdt:FDT/fdt:B"));
  // Without the manager, func is unknown and the prefixes of the document apply: x works, and a
  // bare FDT finds the element in the default namespace.
  document = GetXMLLoader().LoadFromString(xml);
  EXPECT_FALSE(document.SelectSingleNode(u"//func:A"));
  EXPECT_TRUE(document.SelectSingleNode(u"/FDT/x:A"));
  // Applying a manager to an empty document must simply do nothing.
  CNamespaceManager().Apply({});

  CXMLLoader::CheckNamespace(document, u"x-schema:DTMFunctionsSchema.xml");
  const CBaseException failure =
      Failure([&] { CXMLLoader::CheckNamespace(document, u"x-schema:DTMTopologyScanSchema.xml"); });
  EXPECT_EQ(failure.GetErrorCode(), 526);
  EXPECT_EQ(failure.GetMessage(), u"x-schema:DTMTopologyScanSchema.xml");
}

TEST(XMLLoader, ValidatesAgainstTheSchemasOfAFolder) {
  const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "schemas";
  std::filesystem::remove_all(folder);
  // Writes a schema that declares a single empty element, so any other element in its namespace is
  // invalid.
  const auto write = [&](const char* name, const char* element) {
    const std::filesystem::path path = folder / name;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << "<Schema><ElementType name='" << element << "' content='empty'/></Schema>";
  };
  const Text path = Text::FromUtf8(folder.string());
  // The cache finds a schema by the namespace "x-schema:" plus the file name, so the document has
  // to use exactly that.
  const auto isValid = [](CXMLLoader& loader, const Text& file, const Text& element) {
    return loader.IsValid(u"", u"<" + element + u" xmlns='x-schema:" + file + u"'/>");
  };

  CXMLLoader loader;
  write("none.txt", "");
  // False says that no schema was added, but the loader has a cache from here on.
  EXPECT_FALSE(loader.InitializeSchemaCacheFromDirectory(path, true));
  EXPECT_TRUE(loader.GetSchemaCache());

  // Two files of the same name compete for one namespace. The folder's own file wins over the one
  // in its subfolder, so First is valid below and Second is not.
  write("A.XML", "First");
  write("z/A.XML", "Second");
  write("z/B.xml", "B");
  // From here on come entries the search must pass over without failing: a hidden folder, a hidden
  // file, a malformed schema, a dangling link and a folder that cannot be opened.
  write(".hidden/C.xml", "C");
  write(".D.xml", "D");
  std::ofstream(folder / "bad.xml") << "<Schema>";
  std::filesystem::create_symlink("nowhere", folder / "link.xml");
  std::filesystem::create_directory(folder / "locked");
  std::filesystem::permissions(folder / "locked", std::filesystem::perms::none);  // not for root
  EXPECT_TRUE(loader.InitializeSchemaCacheFromDirectory(path, true));
  // A second pass finds nothing new to add and so returns false.
  EXPECT_FALSE(loader.InitializeSchemaCacheFromDirectory(path, true));
  std::filesystem::remove(folder / "locked");
  EXPECT_TRUE(isValid(loader, u"A.XML", u"First"));
  EXPECT_FALSE(isValid(loader, u"A.XML", u"Second"));
  EXPECT_FALSE(isValid(loader, u"B.xml", u"X"));
  // X is accepted for these names because none of their schemas got into the cache.
  for (const char16_t* name : {u"C.xml", u".D.xml", u"bad.xml"}) EXPECT_TRUE(isValid(loader, name, u"X")) << Text(name);

  CXMLLoader other;
  EXPECT_TRUE(isValid(other, u"A.XML", u"X"));
  other.SetSchemaCache(loader.GetSchemaCache());
  EXPECT_FALSE(isValid(other, u"A.XML", u"X"));
  EXPECT_FALSE(other.GetLastParseError().empty());
  // Reset clears the last error and lets go of the shared cache, so X is valid again.
  other.Reset();
  EXPECT_TRUE(other.GetLastParseError().empty());
  EXPECT_TRUE(isValid(other, u"A.XML", u"X"));

  // One loadable file is enough for success, even if another in the list is missing. A.XML lies in
  // the same folder but was not named, so it is not loaded.
  EXPECT_TRUE(other.InitializeSchemaCache(path + u"\\z", {u"B.xml", u"missing.xml"}));
  EXPECT_FALSE(isValid(other, u"B.xml", u"X"));
  EXPECT_TRUE(isValid(other, u"A.XML", u"X"));

  CXMLLoader flat;
  // Without recursion the schema in the folder itself is loaded and B.xml, which exists only in
  // the subfolder, is not.
  EXPECT_TRUE(flat.InitializeSchemaCacheFromDirectory(path, false));
  EXPECT_FALSE(isValid(flat, u"A.XML", u"X"));
  EXPECT_TRUE(isValid(flat, u"B.xml", u"X"));
}

TEST(XMLLoader, ServesSeveralThreads) {
  const Text folder = Text::FromUtf8(SOURCE_ROOT "/tests/platform/xml/schemas");
  CXMLLoader loader;
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      for (int round = 0; round < 20; ++round) {
        // The result is ignored because it depends on whether another thread has already filled
        // the cache.
        loader.InitializeSchemaCacheFromDirectory(folder, true);
        EXPECT_TRUE(loader.IsValid(u"", u"<t:Note xmlns:t='x-schema:TypesSchema.xml'>1</t:Note>"));
        EXPECT_FALSE(loader.IsValid(u"", u"<a>"));
        // Drops the cache in rounds 0, 5, 10 and 15 while other threads may be validating. The
        // note is valid with or without its schema and "<a>" is malformed either way, so the
        // expectations hold whatever the timing.
        if (round % 5 == 0) loader.SetSchemaCache(nullptr);
      }
    });
  }
  for (std::thread& thread : threads) thread.join();
}
