/*
 * Feeds short XML answers to CFFH1XMLExtractor and checks the reply structures, optional fields
 * and failures that come out. Most tests go through Answer, which puts a fragment under an FDT
 * root with the usual prefixes, and many then through GetSmReply, which fills a new reply of the
 * requested type. Failure turns a thrown exception into text, so that code and message are
 * compared in one step. A document has to be loaded before the extractor is queried. The last test
 * needs no XML: it checks the conversions between enum values and their words.
 */
#include <gmock/gmock.h>

#include "dtm/FF/FFXMLExtractor.h"
#include "dtm/foundation/BaseException.h"
#include "platform/text/Format.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;

namespace {

/// An answer as frames write it.
CFFH1XMLExtractor Answer(const Text& content) {
  // Elements without a prefix fall into the communication schema, which is the default namespace
  // here. The three declared prefixes are also the ones that the paths in the expected failure
  // messages use.
  CFFH1XMLExtractor extractor;
  extractor.LoadXML(
      u"<?xml version='1.0'?><FDT xmlns='x-schema:FdtFFH1CommunicationSchema.xml'"
      u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml' xmlns:fftypes='x-schema:FdtFFDataTypesSchema.xml'"
      u" xmlns:fms='x-schema:FdtFFFmsSchema.xml'>" +
      content + u"</FDT>");
  return extractor;
}

/// "CODE MESSAGE", or the text of a standard exception.
template <typename Action>
Text Failure(Action action) {
  try {
    action();
  } catch (const CBaseException& failure) {
    // A failure without a message still has the blank after its number, so code 528 alone reads
    // "528 ".
    return Format(u"%d %s", failure.GetErrorCode(), failure.GetMessage());
  } catch (const std::exception& failure) {
    // No number stands in front here, so an expected text without a code also says that a standard
    // exception came.
    return Text::FromUtf8(failure.what());
  }
  // A real word, so that a missing failure shows up as a mismatch with the expected text.
  return u"none";
}

template <typename Reply>
Reply GetSmReply(const Text& content) {
  // The extractor is a temporary that is gone before the reply is returned, so the tests read only
  // what the reply itself holds.
  Reply reply;
  Answer(content).GetSmReply(reply);
  return reply;
}

// The listCount has to equal the number of Index elements: a larger count makes the reading fail
// at the first missing one.
constexpr const char16_t* kIndexes =
    u"<fftypes:IndexList fftypes:listCount='2'><fftypes:Index fdt:index='401'/><fftypes:Index fdt:index='402'/>"
    u"</fftypes:IndexList>";

}  // namespace

TEST(FFXMLExtractor, HoldsOneAnswer) {
  CFFH1XMLExtractor extractor;
  // A query before the first load fails with 528 rather than answering "not found".
  EXPECT_EQ(Failure([&] { extractor.Contains(u"//FDT"); }), u"528 ");
  EXPECT_EQ(Failure([&] { extractor.GetVendor(); }), u"528 ");

  extractor.LoadXML(u"<A/>");
  // A load that fails must leave the earlier document in place: A is still found afterwards. Only
  // the code is compared, as the rest of the message comes from the parser. The next load succeeds
  // and replaces the document completely.
  EXPECT_TRUE(Failure([&] { extractor.LoadXML(u"<B>"); }).starts_with(u"526 "));
  EXPECT_TRUE(extractor.Contains(u"//A"));
  extractor.LoadXML(u"<B/>");
  EXPECT_FALSE(extractor.Contains(u"//A"));
}

TEST(FFXMLExtractor, SmIdentify) {
  const auto reply = GetSmReply<CSmIdentifyResponse>(
      u"<SmIdentifyResponse fftypes:communicationReference='L1'><SmIdentifyResponseEntry fdt:tag='PD1' "
      u"fftypes:devID='D1'/>"
      u"<SmIdentifyResponseEntry fdt:tag='PD2' fftypes:devID='D2'/></SmIdentifyResponse>");
  EXPECT_EQ(reply.communicationReference, u"L1");
  ASSERT_EQ(reply.entries.size(), 2u);
  EXPECT_EQ(reply.entries[0].tag, u"PD1");
  EXPECT_EQ(reply.entries[1].tag, u"PD2");
  EXPECT_EQ(reply.entries[1].deviceId, u"D2");

  // An answer without entries is valid and gives an empty list.
  EXPECT_THAT(GetSmReply<CSmIdentifyResponse>(u"<SmIdentifyResponse fftypes:communicationReference='L1'/>").entries,
              IsEmpty());
  // An entry without its tag is refused. The position in the path counts from zero, so [0] is the
  // first entry.
  EXPECT_EQ(Failure([] {
              GetSmReply<CSmIdentifyResponse>(
                  u"<SmIdentifyResponse fftypes:communicationReference='L1'>"
                  u"<SmIdentifyResponseEntry fftypes:devID='D1'/></SmIdentifyResponse>");
            }),
            u"545 //SmIdentifyResponseEntry[0]/@fdt:tag");
}

TEST(FFXMLExtractor, SmStandardResponse) {
  const auto refusal = Answer(
                           u"<SmStandardResponse fftypes:communicationReference='L1' fftypes:smServiceID='SmIdentify'"
                           u" reasonCode='nonMatchingdevIDfromIdentify'/>")
                           .GetSmStandardResponse();
  ASSERT_TRUE(refusal);
  EXPECT_EQ(refusal->communicationReference, u"L1");
  EXPECT_EQ(refusal->smService, ESmService::SmIdentify);
  // The reason arrives as a word and is kept as its number in the table, here 16.
  EXPECT_EQ(refusal->reasonCode, ESmResult{16});

  // Another kind of answer gives an empty result and no failure, so a caller can ask for a refusal
  // first and then read the positive reply.
  EXPECT_FALSE(Answer(u"<SmIdentifyResponse fftypes:communicationReference='L1'/>").GetSmStandardResponse());
}

TEST(FFXMLExtractor, FoundTags) {
  // The attribute is found with and without its prefix, since answers with either form have to be
  // read.
  EXPECT_EQ(GetSmReply<CSmReplyPhysicalDevice>(u"<SmReplyPhysicalDevice fftypes:devID='D1'/>").deviceId, u"D1");
  EXPECT_EQ(GetSmReply<CSmReplyPhysicalDevice>(u"<SmReplyPhysicalDevice devID='D1'/>").deviceId, u"D1");

  const auto vfd =
      GetSmReply<CSmReplyVFD>(u"<SmReplyVFD vfdRef='1' fftypes:vfdRef='2' fftypes:versionOd='3' moreVCRL='1'>" +
                              Text(kIndexes) + u"</SmReplyVFD>");
  EXPECT_EQ(vfd.vfdRef, 2u) << "the one with the prefix counts";
  EXPECT_EQ(vfd.versionOd, 3);
  EXPECT_THAT(vfd.indexList, ElementsAre(401, 402));
  EXPECT_THAT(vfd.moreVcrl, Optional(true));

  const auto block = GetSmReply<CSmReplyFB>(
      u"<SmReplyFB vfdRef='1' fftypes:versionOd='3' fdt:index='400'><fftypes:IndexList listCount='0'/></SmReplyFB>");
  EXPECT_EQ(block.vfdRef, 1u);
  EXPECT_EQ(block.index, 400u);
  EXPECT_THAT(block.indexList, IsEmpty());
  // A missing moreVCRL stays empty, which differs from a false that the device has sent.
  EXPECT_FALSE(block.moreVcrl);

  // The first case lacks a required attribute, and the path names it without a prefix. In the
  // second, 32768 is one more than a signed 16-bit number can hold. In the third, the entries are
  // read one after the other, so the huge count ends at the first gap, Index[1], right behind the
  // single entry.
  const std::pair<const char16_t*, const char16_t*> refused[] = {
      {u"<SmReplyVFD fftypes:versionOd='3'/>", u"545 //@vfdRef"},
      {u"<SmReplyVFD vfdRef='1' fftypes:versionOd='32768'/>", u"Value is out of range"},
      {u"<SmReplyVFD vfdRef='1' fftypes:versionOd='3'><fftypes:IndexList listCount='4000000000'>"
       u"<fftypes:Index fdt:index='401'/></fftypes:IndexList></SmReplyVFD>",
       u"545 //fftypes:IndexList/fftypes:Index[1]/@fdt:index"},
  };
  for (const auto& [content, failure] : refused) EXPECT_EQ(Failure([&] { GetSmReply<CSmReplyVFD>(content); }), failure);
}

TEST(FFXMLExtractor, FmsInitiate) {
  // The numbers lie at the edges of their types: -1 needs a sign, and 65535 needs all 16 bits
  // without one. The '0' has to come out as a present false, not as an absent value.
  const CFFH1XMLExtractor positive = Answer(
      u"<fms:FmsInitiateResponse fftypes:communicationReference='C1' fftypes:versionOd='-1' profileNumberCalled='2'"
      u" accessProtectionSupportedCalled='0' passwordAndAccessGroupsCalled='65535'/>");
  EXPECT_FALSE(positive.GetFmsInitiateError());
  const CFmsInitiateResponse response = positive.GetFmsInitiateResponse();
  EXPECT_EQ(response.communicationReference, u"C1");
  EXPECT_THAT(response.versionOd, Optional(-1));
  EXPECT_THAT(response.profileNumberCalled, Optional(2));
  EXPECT_THAT(response.accessProtectionSupportedCalled, Optional(false));
  EXPECT_THAT(response.passwordAndAccessGroupsCalled, Optional(65535));
  // Apart from the reference, which the next check shows to be required, attributes may be absent
  // and then stay empty.
  EXPECT_FALSE(
      Answer(u"<fms:FmsInitiateResponse fftypes:communicationReference='C1'/>").GetFmsInitiateResponse().versionOd);
  EXPECT_EQ(Failure([] { Answer(u"<fms:FmsInitiateResponse/>").GetFmsInitiateResponse(); }),
            u"545 //@fftypes:communicationReference");

  const auto refusal = Answer(
                           u"<fms:FmsInitiateError errorClass='0' errorCode='2' maxFmsPduReceivingCalled='128'"
                           u" fftypes:fmsFeaturesSupported='00'/>")
                           .GetFmsInitiateError();
  ASSERT_TRUE(refusal);
  // In a refusal a missing reference gives an empty text, while the positive response fails
  // without it.
  EXPECT_EQ(refusal->communicationReference, u"");
  EXPECT_EQ(refusal->errorInfo.errorCode, 2);
  EXPECT_FALSE(refusal->maxFmsPduSendingCalled);
  EXPECT_THAT(refusal->maxFmsPduReceivingCalled, Optional(128));
  EXPECT_EQ(refusal->fmsFeaturesSupported, u"00");
}

TEST(FFXMLExtractor, FmsServiceErrors) {
  const auto common = Answer(
                          u"<fms:FmsServiceError fftypes:communicationReference='C1' errorClass='6' errorCode='5'>"
                          u"<fms:CommonErrorType/></fms:FmsServiceError>")
                          .GetFmsServiceError();
  ASSERT_TRUE(common);
  EXPECT_EQ(common->communicationReference, u"C1");
  EXPECT_FALSE(common->index);
  EXPECT_EQ(common->errorInfo.errorClass, 6);
  EXPECT_EQ(common->errorInfo.errorCode, 5);
  EXPECT_FALSE(common->errorInfo.additionalCode);
  EXPECT_FALSE(common->errorInfo.description);

  // Left open on purpose: it ends after the first EnumeratorEntry, so that each case below can add
  // the second one or leave it out.
  const Text start =
      u"<fms:FmsServiceError fftypes:communicationReference='C1' errorClass='6' errorCode='5' additionalCode='-3'"
      u" additionalDescription='locked' fdt:index='2005'><fms:ErrorDescription>"
      u"<fdt:EnumeratorEntry index='6' name='access' descriptor='Access'/>";
  const Text end = u"</fms:ErrorDescription></fms:FmsServiceError>";
  const auto described = Answer(start + u"<fdt:EnumeratorEntry index='5' name='denied'/>" + end).GetFmsServiceError();
  // The description is dereferenced below, so the test must stop here when it is absent.
  ASSERT_TRUE(described && described->errorInfo.description);
  EXPECT_THAT(described->index, Optional(2005));
  EXPECT_THAT(described->errorInfo.additionalCode, Optional(-3));
  EXPECT_EQ(described->errorInfo.additionalDescription, u"locked");
  // The two entries are told apart by position alone: the first describes the class (6), the
  // second the code (5).
  const auto& [errorClass, errorCode] = *described->errorInfo.description;
  EXPECT_EQ(errorClass.index, 6u);
  EXPECT_EQ(errorClass.descriptor, u"Access");
  EXPECT_EQ(errorCode.name, u"denied");
  EXPECT_EQ(errorCode.descriptor, u"");

  // One entry is not enough for a description; the failure names the second, [1], as the missing
  // one.
  EXPECT_EQ(Failure([&] { Answer(start + end).GetFmsServiceError(); }),
            u"545 //fms:ErrorDescription/fdt:EnumeratorEntry[1]/@index");
  EXPECT_FALSE(Answer(u"<fms:FmsReadResponse/>").GetFmsServiceError());
}

TEST(FFXMLExtractor, FmsValues) {
  // The value with the prefix wins over the one without, so 0A1B is taken and not 01. Without
  // either, a nested CommunicationData is used, and without any of them the result is empty.
  EXPECT_EQ(Answer(u"<fms:FmsReadResponse byteArray='01' fdt:byteArray='0A1B'/>").GetByteArray(), u"0A1B");
  EXPECT_EQ(
      Answer(u"<fms:FmsReadResponse><fdt:CommunicationData byteArray='01'/></fms:FmsReadResponse>").GetByteArray(),
      u"01");
  EXPECT_EQ(Answer(u"<fms:FmsReadResponse/>").GetByteArray(), u"");

  EXPECT_EQ(Answer(u"<fms:FmsStandardResponse responseType='FmsWrite'/>").GetResponseType(), EFmsService::FmsWrite);
  EXPECT_EQ(Failure([] { Answer(u"<fms:FmsReadResponse/>").GetResponseType(); }), u"545 //@responseType");

  const CFFH1XMLExtractor status =
      Answer(u"<fms:FmsStatusResponse logicalStatus='limitedServicesPermitted' physicalStatus='inoperable'/>");
  EXPECT_EQ(status.GetLogicalStatus(), ELogicalStatus::LimitedServicesPermitted);
  EXPECT_EQ(status.GetPhysicalStatus(), EPhysicalStatus::Inoperable);

  const CFFH1XMLExtractor identity = Answer(u"<fms:FmsIdentifyResponse fdt:vendor='V' modelName='M' revision='R'/>");
  // Joining the three texts lets one comparison notice a mix-up: exchanged attributes would change
  // the order of the letters.
  EXPECT_EQ(identity.GetVendor() + identity.GetModelName() + identity.GetRevision(), u"VMR");

  const CFFH1XMLExtractor descriptions =
      Answer(u"<fms:FmsGetOdResponse moreFollows='1' numberOfObjectDescriptions='300'/>");
  EXPECT_TRUE(descriptions.GetMoreFollows());
  // 300 is 256 + 44, so the low byte 44 remains; a larger count wraps around without a failure.
  EXPECT_EQ(descriptions.GetNumberOfObjectDescriptions(), 44) << "the count has one byte";
}

TEST(FFXMLExtractor, AnswersMayNameThePrefixesOtherwise) {
  // Here fdt stands for the FMS schema and d for the data types. A search by the written prefix
  // would look for fdt:index and miss d:index, so names have to be resolved through their
  // namespaces.
  CFFH1XMLExtractor extractor;
  extractor.LoadXML(
      u"<FDT xmlns='x-schema:FdtFFH1CommunicationSchema.xml' xmlns:d='x-schema:FDTDataTypesSchema.xml'"
      u" xmlns:t='x-schema:FdtFFDataTypesSchema.xml' xmlns:fdt='x-schema:FdtFFFmsSchema.xml'>"
      u"<fdt:FmsServiceError t:communicationReference='C1' errorClass='6' errorCode='5' d:index='2005'/></FDT>");
  const auto error = extractor.GetFmsServiceError();
  ASSERT_TRUE(error);
  EXPECT_EQ(error->communicationReference, u"C1");
  EXPECT_THAT(error->index, Optional(2005));
}

TEST(FFEnumTexts, WordsOutsideTheTablesGiveTheLastValue) {
  // Each number from 0 to 21 must survive the way to its word and back, which also rules out two
  // numbers with the same word.
  for (std::int32_t value = 0; value <= 21; ++value)
    EXPECT_EQ(ParseSmResult(SmResultText(ESmResult{value})), ESmResult{value});
  EXPECT_EQ(SmResultText(ESmResult{13}), u"mutipleResponsefromWhoHasPDTag");
  // Numbers on both sides of the table give an empty text instead of reading past its ends.
  EXPECT_EQ(SmResultText(ESmResult{22}), u"");
  EXPECT_EQ(SmResultText(ESmResult{-1}), u"");
  EXPECT_EQ(ParseSmResult(u"Success"), ESmResult{21});
  // Upper and lower case count: FmsWrite is known, fmsWrite is not and falls to the last value.
  EXPECT_EQ(ParseFmsService(u"fmsWrite"), EFmsService::FmsAbort);
  EXPECT_EQ(FmsServiceText(EFmsService::FmsGenericDownloadSegment), u"FmsGenericDownloadSegment");
  EXPECT_EQ(ParseSmService(u""), ESmService::Other);
  EXPECT_EQ(ParseLogicalStatus(u""), ELogicalStatus::Other);
  EXPECT_EQ(ParsePhysicalStatus(u""), EPhysicalStatus::Other);
}
