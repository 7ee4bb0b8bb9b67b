/*
 * Loads texts from XML files, strings and binary files into CLanguageSupport and checks what is
 * kept, replaced or refused, then lets CTranslator fill in attribute values. Steps within a test
 * build on each other: the last file and language loaded are remembered, and asking for them again
 * does not read the file until Clear is called. CTranslator takes its texts from the global
 * GetLanguageSupport, so that test clears it at the end.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "dtm/foundation/BaseException.h"
#include "dtm/foundation/LanguageSupport.h"
#include "dtm/foundation/Translator.h"
#include "tests/ErrorCodeOf.h"

namespace {

// The languages element leads from the number to the code that picks the locale elements: 1031
// gives de. OPEN has two German texts, ONLY_ENGLISH none, and that of EMPTY is empty.
constexpr const char16_t* kTwoLanguages =
    uR"(<?xml version="1.0"?>
<texts>
  <locale code="en">no key</locale>
  <text key="OPEN"><locale code="en">Open</locale><locale code="de">&#214;ffnen</locale></text>
  <text key="ONLY_ENGLISH"><locale code="en">x <b key="B">&amp;</b> y</locale></text>
  <group><text key="OPEN"><locale code="de">Auf</locale></text></group>
  <text key="EMPTY"><locale code="de"/></text>
  <languages><language lcid="1033" code="en"/><language lcid="1031" code="de"/></languages>
</texts>)";

class LanguageFile : public testing::Test {
 protected:
  // The process id keeps test processes that run side by side off each other's file.
  LanguageFile() : path_(Text::FromUtf8(testing::TempDir()) + u"language" + Text::FromUtf8(std::to_string(getpid()))) {}
  ~LanguageFile() override { std::filesystem::remove(path_.ToUtf8()); }
  void Write(const std::string& bytes) { std::ofstream(path_.ToUtf8(), std::ios::binary) << bytes; }

  const Text path_;
  CLanguageSupport texts_;
};

}  // namespace

TEST_F(LanguageFile, HoldsSeveralLanguages) {
  Write(Text(kTwoLanguages).ToUtf8());
  texts_.SetLanguageFromFile(path_, u"1033", true);
  EXPECT_EQ(texts_.GetLanguage(), u"1033");
  EXPECT_EQ(texts_.GetText(u"OPEN"), u"Open");
  // EMPTY has no English text, so its key comes back behind the prefix for missing texts.
  EXPECT_EQ(texts_.GetText(u"EMPTY"), u"##EMPTY");

  texts_.SetLanguageFromFile(path_, u"1031", true);
  EXPECT_EQ(texts_.GetText(u"OPEN"), u"Auf");  // the later of two
  // Kept from the English load because the last argument is true; of the nested element just its
  // text counts.
  EXPECT_EQ(texts_.GetText(u"ONLY_ENGLISH"), u"x & y");
  EXPECT_TRUE(texts_.HasText(u"EMPTY"));

  EXPECT_EQ(ErrorCodeOf([&] { texts_.SetLanguageFromFile(path_, u"1036", false); }), 520);
  // The quotes belong to the value and must not alter the lookup; taken as a condition, '1'='1'
  // would hold for any language.
  EXPECT_EQ(ErrorCodeOf([&] { texts_.SetLanguageFromFile(path_, u"1031' or '1'='1", false); }), 520);
  // Both refused calls passed false, yet the old texts are still there: nothing is dropped before
  // the language is found.
  EXPECT_EQ(texts_.GetText(u"OPEN"), u"Auf");

  Write("no document");
  texts_.SetLanguageFromFile(path_, u"1031", false);  // the same again: the file is not read
  EXPECT_EQ(ErrorCodeOf([&] { texts_.SetLanguageFromFile(path_, u"1033", false); }), 526);
  EXPECT_EQ(texts_.GetLanguage(), u"1031");

  texts_.Clear();
  EXPECT_EQ(texts_.GetLanguage(), u"");
  EXPECT_EQ(ErrorCodeOf([&] { texts_.SetLanguageFromFile(path_, u"1031", true); }), 526);
}

TEST_F(LanguageFile, ATextReplacesAllOthersUnlessTheyAreKept) {
  texts_.SetText(u"OLD", u"old");
  texts_.SetLanguageFromString(kTwoLanguages, u"1033", true);
  EXPECT_EQ(texts_.GetText(u"OLD"), u"old");
  texts_.SetLanguageFromString(kTwoLanguages, u"1033", false);
  EXPECT_FALSE(texts_.HasText(u"OLD"));
  texts_.SetMissingTextPrefix(u"");
  EXPECT_EQ(texts_.GetText(u"OLD"), u"OLD");
}

TEST_F(LanguageFile, BinaryFormIsReadUpToTheFirstRecordThatDoesNotFit) {
  const std::string head("\x09\x04\0\0", 4);
  // Key and text are each a 32-bit count, the UTF-16 characters and a closing zero that is not
  // counted. The length 18 is given to the string because the literal holds zeros, at which it
  // would otherwise end.
  const std::string record("\x01\0\0\0K\0\0\0\x02\0\0\0a\0\xDC\0\0\0", 18);
  // Announces 0x7FFFFFFF characters, far more than the file holds, so reading ends here and keeps
  // the record before.
  const std::string tooLong("\xFF\xFF\xFF\x7FK\0\0\0", 8);
  EXPECT_EQ(ErrorCodeOf([&] { texts_.SetLanguageFromBinaryFile(path_, true); }), ENOENT);
  Write(head + record + tooLong);
  texts_.SetLanguageFromBinaryFile(path_, false);
  EXPECT_EQ(texts_.GetLanguage(), u"1033");
  EXPECT_EQ(texts_.GetText(u"K"), u"a\u00DC");

  texts_.SetLanguageFromString(kTwoLanguages, u"1033", true);
  // A head without records leaves the language empty, though the same head gave 1033 above.
  Write(head);
  texts_.SetLanguageFromBinaryFile(path_, false);
  EXPECT_EQ(texts_.GetLanguage(), u"");
  EXPECT_FALSE(texts_.HasText(u"K"));
}

TEST(Translator, ReplacesWholeValuesInBraces) {
  GetLanguageSupport().SetText(u"OPEN", u"Open");
  const XmlDocument document = XmlDocument::Parse(u"<a b='{OPEN}'><c d='{}' e='{' f='{OPEN} x' g='{NO}'/></a>");
  // The call gets the inner element c, yet b on the root is translated too, so it covers the
  // node's whole document.
  CTranslator::TranslateAttributeValues(document.DocumentElement().FirstChild());
  EXPECT_EQ(document.Xml(), XmlDocument::Parse(u"<a b='Open'><c d='##' e='{' f='{OPEN} x' g='##NO'/></a>").Xml());
  EXPECT_EQ(ErrorCodeOf([] { CTranslator::TranslateAttributeValues({}); }), 551);
  GetLanguageSupport().Clear();
}
