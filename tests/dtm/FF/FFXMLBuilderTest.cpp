/*
 * Checks the requests built by CFFH1XMLBuilder as complete texts. The expected ones are written in
 * short form and passed through Document(), which parses them and writes them out again, so quotes
 * and spacing follow the XML layer while the builder's output is compared untouched. The connect
 * request is the exception and is compared with a literal. The last test works the other way
 * round: it parses what the builder wrote and looks for the value that was put in.
 */
#include <gtest/gtest.h>

#include "dtm/FF/FFXMLBuilder.h"
#include "platform/xml/Xml.h"

using Builder = CFFH1XMLBuilder;

namespace {

// Each declaration starts with a blank because it is appended directly to the attributes of the
// root element.
constexpr const char16_t* kFdt = u" xmlns:fdt='x-schema:FDTDataTypesSchema.xml'";
constexpr const char16_t* kFfTypes = u" xmlns:fftypes='x-schema:FdtFFDataTypesSchema.xml'";
constexpr const char16_t* kFms = u" xmlns:fms='x-schema:FdtFFFmsSchema.xml'";

/// A whole request, written as the XML layer writes.
Text Document(std::initializer_list<const char16_t*> namespaces, const Text& request) {
  // The namespaces are declared in the order given. As results are compared as text, a test has to
  // list those its request declares, in the builder's order.
  Text root = u"<?xml version='1.0'?><FDT xmlns='x-schema:FdtFFH1CommunicationSchema.xml'";
  for (const char16_t* declaration : namespaces) root += declaration;
  return XmlDocument::Parse(root + u">" + request + u"</FDT>").Xml();
}

}  // namespace

TEST(FFXMLBuilder, LinkAndSystemManagementRequests) {
  const CDataLinkAddress address{.linkId = 0, .nodeId = 20, .selector = 65535};
  // The find-tag queries share reference, address and namespaces and differ in the element inside,
  // which is all a case has to pass.
  const auto findTag = [](const char16_t* query) {
    return Document({kFfTypes, kFdt},
                    u"<SmFindTagQuery fftypes:communicationReference='L1'>"
                    u"<fftypes:DataLinkAddress linkId='0' nodeId='20' selector='65535'/>" +
                        Text(query) + u"</SmFindTagQuery>");
  };
  // An empty reference still gets its attribute. An elementId of 0 is a value and is written as
  // elementID='0', while one that is not set leaves no attribute.
  const std::pair<Text, Text> cases[] = {
      {Builder::BuildDisconnectRequest(u"L1"),
       Document({kFfTypes}, u"<DisconnectRequest fftypes:communicationReference='L1' />")},
      {Builder::BuildAbort(u""), Document({kFfTypes}, u"<Abort fftypes:communicationReference=''/>")},
      {Builder::BuildSmIdentifyRequest(u"L1", address),
       Document({kFms, kFdt, kFfTypes},
                u"<SmIdentifyRequest fftypes:communicationReference='L1'>"
                u"<fftypes:DataLinkAddress linkId='0' nodeId='20' selector='65535'/></SmIdentifyRequest>")},
      {Builder::BuildSmFindTagQuery(u"L1", address, CSmQueryPhysicalDevice{u"PD"}),
       findTag(u"<SmQueryPhysicalDevice fdt:tag='PD'/>")},
      {Builder::BuildSmFindTagQuery(u"L1", address, CSmQueryVFD{.tag = u"PD", .vfdTag = u"VFD"}),
       findTag(u"<SmQueryVFD fdt:tag='PD' fftypes:vfdTag='VFD'/>")},
      {Builder::BuildSmFindTagQuery(u"L1", address, CSmQueryFB{.tag = u"FB"}), findTag(u"<SmQueryFB fdt:tag='FB'/>")},
      {Builder::BuildSmFindTagQuery(u"L1", address, CSmQueryFB{.tag = u"FB", .elementId = 0}),
       findTag(u"<SmQueryFB fdt:tag='FB' elementID='0'/>")},
  };
  for (const auto& [request, expected] : cases) EXPECT_EQ(request, expected);

  // Compared character by character, with its tabs and double quotes, since this request does not
  // have the form the XML layer writes. It carries no reference, because that comes with the
  // answer to it.
  EXPECT_EQ(
      Builder::BuildConnectRequest(),
      u"<?xml version=\"1.0\"?>\t\t<FDT xmlns=\"x-schema:FdtFFH1CommunicationSchema.xml\">\t\t<ConnectRequest/>\t\t"
      u"</FDT>");
}

TEST(FFXMLBuilder, ConnectionRequests) {
  // Sets just the node of the address: linkId and selector are written as 0 all the same. The
  // calling values that are not set leave no attributes, whereas the empty vfdTag keeps its
  // element.
  CFmsInitiateRequest initiate{.connectOption = EConnectOption::NMAAccess,
                               .communicationReference = u"L1",
                               .tag = u"PD",
                               .dataLinkAddress = {.nodeId = 20},
                               .vfdTag = u""};
  EXPECT_EQ(Builder::BuildFmsInitiateRequest(initiate),
            Document({kFdt, kFfTypes, kFms},
                     u"<fms:FmsInitiateRequest connectOption='NMAAccess' fftypes:communicationReference='L1' "
                     u"fdt:tag='PD'>"
                     u"<fftypes:DataLinkAddress linkId='0' nodeId='20' selector='0'/><fftypes:VfdTag vfdTag=''/>"
                     u"</fms:FmsInitiateRequest>"));

  // A connect option without a name is written as an empty attribute and does not make the builder
  // fail.
  initiate.connectOption = EConnectOption{3};
  initiate.vfdTag = u"VFD";
  // The version is signed and the profile number is not: -1 stays '-1', while 0xFFFF becomes
  // '65535'.
  initiate.versionOdCalling = -1;
  initiate.profileNumberCalling = 0xFFFF;
  // Being set decides whether an attribute appears, not its value: false is written as '0', and
  // the empty password as an empty attribute.
  initiate.accessProtectionSupportedCalling = false;
  initiate.passwordAndAccessGroupsCalling = u"";
  EXPECT_EQ(Builder::BuildFmsInitiateRequest(initiate),
            Document({kFdt, kFfTypes, kFms},
                     u"<fms:FmsInitiateRequest connectOption='' fftypes:communicationReference='L1' fdt:tag='PD'"
                     u" versionOdCalling='-1' profileNumberCalling='65535' accessProtectionSupportedCalling='0'"
                     u" passwordAndAccessGroupsCallingAvailable=''>"
                     u"<fftypes:DataLinkAddress linkId='0' nodeId='20' selector='0'/><fftypes:VfdTag vfdTag='VFD'/>"
                     u"</fms:FmsInitiateRequest>"));

  // Without a detail the abortDetail attribute is left out; the next request has one. The
  // identifier is written in capitals, FMSUSER, unlike the enumerator.
  EXPECT_EQ(Builder::BuildFmsAbortRequest(u"C1", EAbortIdentifier::FMSUser, 255),
            Document({kFfTypes, kFms},
                     u"<fms:FmsAbortRequest fftypes:communicationReference='C1'"
                     u" abortIdentifier='FMSUSER' abortReason='255'/>"));
  // The identifier 4 has no name and becomes an empty attribute, like the unnamed connect option
  // above.
  EXPECT_EQ(Builder::BuildFmsAbortRequest(u"C1", EAbortIdentifier{4}, 0, u"why"),
            Document({kFfTypes, kFms},
                     u"<fms:FmsAbortRequest fftypes:communicationReference='C1' abortIdentifier=''"
                     u" abortReason='0' abortDetail='why'/>"));
}

TEST(FFXMLBuilder, ObjectRequests) {
  // The index is written unsigned, so 0xFFFFFFFF gives 4294967295 and not -1. A subindex of 0 gets
  // its element, a missing one does not. Write data is passed on as it is: 'no hex' shows that the
  // builder does not check for hex digits.
  const std::pair<Text, Text> cases[] = {
      {Builder::BuildFmsStatusRequest(u"C1"),
       Document({kFfTypes, kFms}, u"<fms:FmsStatusRequest fftypes:communicationReference='C1' />")},
      {Builder::BuildFmsIdentifyRequest(u"C1"),
       Document({kFfTypes, kFms}, u"<fms:FmsIdentifyRequest fftypes:communicationReference='C1' />")},
      {Builder::BuildFmsReadRequest(u"C1", 0xFFFFFFFF),
       Document({kFfTypes, kFdt, kFms},
                u"<fms:FmsReadRequest fftypes:communicationReference='C1' ><fms:AccessSpecificationVar>"
                u"<fftypes:Index fdt:index='4294967295' /></fms:AccessSpecificationVar></fms:FmsReadRequest>")},
      {Builder::BuildFmsReadRequest(u"C1", 2470, 0),
       Document({kFfTypes, kFdt, kFms},
                u"<fms:FmsReadRequest fftypes:communicationReference='C1' ><fms:AccessSpecificationVar>"
                u"<fftypes:Index fdt:index='2470' /></fms:AccessSpecificationVar><fftypes:SubIndex subIndex='0' />"
                u"</fms:FmsReadRequest>")},
      {Builder::BuildFmsWriteRequest(u"C1", 2005, {}, u"10101910"),
       Document({kFfTypes, kFdt, kFms},
                u"<fms:FmsWriteRequest fftypes:communicationReference='C1' ><fms:AccessSpecificationVar>"
                u"<fftypes:Index fdt:index='2005' /></fms:AccessSpecificationVar>"
                u"<fdt:CommunicationData byteArray='10101910' /></fms:FmsWriteRequest>")},
      {Builder::BuildFmsWriteRequest(u"C1", 2005, 3, u"no hex"),
       Document({kFfTypes, kFdt, kFms},
                u"<fms:FmsWriteRequest fftypes:communicationReference='C1' ><fms:AccessSpecificationVar>"
                u"<fftypes:Index fdt:index='2005' /></fms:AccessSpecificationVar><fftypes:SubIndex subIndex='3' />"
                u"<fdt:CommunicationData byteArray='no hex' /></fms:FmsWriteRequest>")},
  };
  for (const auto& [request, expected] : cases) EXPECT_EQ(request, expected);
}

TEST(FFXMLBuilder, ObjectDescriptionRequests) {
  // Both overloads share this frame. The flags are the same in all calls below: true is written as
  // allAttributes='1' and false as startFlag='0'.
  const auto expected = [](const Text& specification) {
    return Document({kFfTypes, kFdt, kFms},
                    u"<fms:FmsGetOdRequest fftypes:communicationReference='C1' allAttributes='1'"
                    u" startFlag='0' ><fms:AccessSpecificationOd>" +
                        specification + u"</fms:AccessSpecificationOd></fms:FmsGetOdRequest>");
  };
  // The position in the list is the value of the name kind. Kind 5 has no element, so the access
  // specification stays empty.
  const char16_t* names[] = {u"<fms:VariableName fdt:name='N'/>", u"<fms:VariableListName fdt:name='N'/>",
                             u"<fms:DomainName fdt:name='N'/>",   u"<fms:EventName fdt:name='N'/>",
                             u"<fms:PiName fdt:name='N'/>",       u""};
  for (std::int32_t kind = 0; kind < 6; ++kind)
    EXPECT_EQ(Builder::BuildFmsGetOdRequest(u"C1", true, false, EOdNameKind{kind}, u"N"), expected(names[kind]));
  // Works like the names: 0 asks for a single index, 1 for a start index, and 2 is unnamed and
  // leaves the specification empty.
  const char16_t* indexes[] = {u"<fftypes:Index fdt:index='7'/>", u"<fms:StartIndex fdt:index='7'/>", u""};
  for (std::int32_t kind = 0; kind < 3; ++kind)
    EXPECT_EQ(Builder::BuildFmsGetOdRequest(u"C1", true, false, EOdIndexKind{kind}, 7), expected(indexes[kind]));
}

TEST(FFXMLBuilder, ValuesCannotBreakOutOfTheirAttribute) {
  // Holds both kinds of quotes, the end of an element, the start of another, an entity and a tab.
  // The entity's ampersand has to be escaped once more, or it would be read back as a bare '&'.
  // The tab needs a character reference, since a parser turns a literal one in an attribute into a
  // blank.
  const Text hostile = u"'\"/><Abort x='&amp;\t";
  const XmlDocument request = XmlDocument::Parse(Builder::BuildAbort(hostile));
  // A second match would mean that the element inside the value had become part of the document.
  EXPECT_EQ(request.SelectNodes(u"//Abort").size(), 1u);
  EXPECT_EQ(request.SelectSingleNode(u"//@fftypes:communicationReference").Value(), hostile);
}
