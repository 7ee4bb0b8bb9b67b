/*
 * Exercises the text and path helpers at their edges: case folding, cutting, joining, splitting,
 * the binary stream form, and the combining and creating of paths. The stream tests share one
 * layout, a byte count followed by UTF-16 units, which is first compared byte by byte, then read
 * back, then broken on purpose. Seeking back to the start between writing and reading is needed
 * because both move the same position.
 */
#include <gtest/gtest.h>

#include "dtm/foundation/FilePaths.h"
#include "dtm/foundation/StringUtilities.h"

using S = CStringUtilities;

TEST(StringUtilities, ComparesAndCuts) {
  EXPECT_TRUE(S::IsEqual(u"Abc", u"aBC", true));
  EXPECT_FALSE(S::IsEqual(u"Abc", u"aBC", false));
  // Ignoring case does not reach beyond ASCII here, although ToUpper below does turn é into É.
  EXPECT_FALSE(S::IsEqual(u"\u00C9", u"\u00E9", true));
  EXPECT_EQ(S::Trim(u" \t\r\n"), u"");
  // The no-break space U+00A0 does not count as white space for Trim, so it stays in front while
  // the blank and newline at the end go.
  EXPECT_EQ(S::Trim(u"\u00A0 a b \n"), u"\u00A0 a b");
  // Replaces the first match and leaves the second one standing.
  EXPECT_EQ(S::Replace(u"{0}-{0}", u"{0}", u"5"), u"5-{0}");
  EXPECT_TRUE(S::EndsWith(u"aaa", u"aa"));
  EXPECT_EQ(S::GetTextAfterLastOf(u"a\\b/c", u"\\/"), u"c");
  EXPECT_EQ(S::GetTextAfterLastOf(u"abc", u"\\/"), u"abc");
  EXPECT_EQ(S::GetTextBeforeFirstOf(u"a,b", u","), u"a");
  EXPECT_EQ(S::ToUpper(u"0a\u00E9\u00F7"), u"0A\u00C9\u00F7");
}

TEST(StringUtilities, StreamForm) {
  const auto stream = CreateMemoryStream();
  S::WriteToStream(u"AB", stream.Get());
  S::WriteToStream(u"", stream.Get());
  stream->Seek(0, StreamOrigin::Start, nullptr);
  std::uint8_t bytes[12];
  stream->Read(bytes, sizeof bytes, nullptr);
  // The count is in bytes, little-endian: "AB" gives 4 and then two UTF-16 units without a
  // terminator. The empty text is a bare count of 0, so the total is 4 + 4 + 4 = 12 bytes.
  EXPECT_EQ(std::string(reinterpret_cast<char*>(bytes), 12), std::string("\x04\0\0\0A\0B\0\0\0\0\0", 12));
  stream->Seek(0, StreamOrigin::Start, nullptr);
  EXPECT_EQ(S::ReadFromStream(stream.Get()), u"AB");
  EXPECT_EQ(S::ReadFromStream(stream.Get()), u"");
  EXPECT_THROW(S::ReadFromStream(stream.Get()), std::runtime_error);  // the end
}

TEST(StringUtilities, RefusesACountThatTheStreamDoesNotHold) {
  // The first count is 0xFFFFFFFE with two bytes behind it. The second is 3, which the stream does
  // hold, but three bytes are not a whole number of UTF-16 units. The explicit lengths keep the
  // zero bytes in the strings.
  for (const std::string& bytes : {std::string("\xFE\xFF\xFF\xFF"
                                               "AB",
                                               6),
                                   std::string("\x03\0\0\0ABC", 7)}) {
    const auto stream = CreateMemoryStream();
    stream->Write(bytes.data(), static_cast<std::uint32_t>(bytes.size()), nullptr);
    stream->Seek(0, StreamOrigin::Start, nullptr);
    EXPECT_THROW(S::ReadFromStream(stream.Get()), std::runtime_error);
  }
}

TEST(FilePaths, Combine) {
  EXPECT_EQ(CombineFilePath(u"", u"a.xml"), u".\\a.xml");
  EXPECT_EQ(CombineFilePath(u"C:\\x\\", u"a.xml"), u"C:\\x\\a.xml");
  EXPECT_EQ(CombineFilePath(u"C:\\x", u"a.xml"), u"C:\\x\\a.xml");
  EXPECT_EQ(CombineFilePath(u"/x/", u".\\XML\\a.xml"), u"/x/.\\XML\\a.xml");
  EXPECT_TRUE(FileExists(Text::FromUtf8(SOURCE_ROOT) + u"\\tests\\dtm"));
  EXPECT_FALSE(FileExists(u"no such file"));
}

TEST(FilePaths, CreateDirectoryPath) {
  const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "FilePathsTest";
  std::filesystem::remove_all(folder);
  const Text path = Text::FromUtf8(folder.string()) + u"\\a\\b";
  EXPECT_TRUE(CreateDirectoryPath(path));
  EXPECT_TRUE(FileExists(Text::FromUtf8(folder.string()) + u"/a/b"));
  // False means that nothing was created, as the path is already there.
  EXPECT_FALSE(CreateDirectoryPath(path));
  std::filesystem::remove_all(folder);
}

TEST(StringUtilities, CutsJoinsAndSplits) {
  EXPECT_EQ(CStringUtilities::Mid(u"abcde", 3, 2), u"de");
  // A range that runs past the end gives an empty text, not a shortened one. The next case would
  // wrap if start and count were simply added: 3 + SIZE_MAX is 2.
  EXPECT_EQ(CStringUtilities::Mid(u"abcde", 3, 3), u"");
  EXPECT_EQ(CStringUtilities::Mid(u"abcde", 3, SIZE_MAX), u"");
  for (const char16_t* first : {u"a", u"a/"}) {
    for (const char16_t* second : {u"b", u"/b"}) EXPECT_EQ(CStringUtilities::Combine(first, second, u"/"), u"a/b");
  }
  std::vector<Text> pieces{u"x"};
  // Pieces are appended behind what the vector already holds. Each character of the last argument
  // separates on its own, so ".," encloses an empty piece and the final "." leaves one at the end.
  CStringUtilities::Split(u"a.b,.c.", pieces, u".,");
  EXPECT_EQ(pieces, (std::vector<Text>{u"x", u"a", u"b", u"", u"c", u""}));
}
