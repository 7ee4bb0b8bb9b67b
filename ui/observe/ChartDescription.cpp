/*
 * Writes and reads the XML that says which values of a segment can be traced and on which axes.
 * BuildChartXml fills it from two fixed tables, turning offsets into parameter ids of one segment,
 * and ChartDescription::Parse makes a searchable structure of such a text. Parameters and axes are
 * tied together by the axis name alone, which FindAxisOf follows. Labels and units are fetched at
 * the time of the call, so a text built earlier keeps its old language.
 */
#include "ui/observe/ChartDescription.h"

#include <algorithm>

#include "dtm/foundation/Conversions.h"
#include "platform/text/Format.h"
#include "ui/deviceviews/SegmentBlock.h"
#include "ui/framework/model/TextProvider.h"
#include "ui/framework/util/GlobalUtilities.h"

namespace Observe {

namespace {

using enum SegmentBlock::Offset;

// Stands for a limit that an axis does not have. It is written as an empty attribute, so an offset
// of 0 could not be used as a real limit.
constexpr std::uint32_t kNoLimit = 0;

// clang-format off
constexpr struct {
  std::uint32_t offset;
  // The axis has to match a name in kAxes, or FindAxisOf returns null for the parameter. Two
  // parameters may share an axis, as the two signal levels do.
  const char16_t *labelKey, *axis;
} kParameters[] = {
    {NUM_FD,      u"NUM_FD_Label",      u"axis_num_fd"},
    {OUT_VOLTAGE, u"OUT_VOLTAGE_Label", u"axis_out_voltage"},
    {OUT_CURRENT, u"OUT_CURRENT_Label", u"axis_out_current"},
    {SIG_LEV_MIN, u"SIG_LEV_MIN_Label", u"axis_signal_level"},
    {SIG_LEV_MAX, u"SIG_LEV_MAX_Label", u"axis_signal_level"},
    {NOISE,       u"NOISE_Label",       u"axis_noise"},
    {JITTER_PEAK, u"JITTER_PEAK_Label", u"axis_jitter"},
};

constexpr struct {
  // A null unitKey gives an axis without a unit.
  const char16_t *name, *unitKey;
  // Offsets of the parameters that hold the limits, not the limits themselves. The signal level
  // axis takes its lower limit from the minimum's parameter and its upper one from the maximum's.
  std::uint32_t lowerLimit, upperLimit;
} kAxes[] = {
    {u"axis_num_fd",       nullptr,           NUM_FD_LIM_LO,        NUM_FD_LIM_HI},
    {u"axis_out_voltage",  u"unit_code_1240", OUT_VOLTAGE_LIM_LOLO, OUT_VOLTAGE_LIM_HIHI},
    {u"axis_out_current",  u"unit_code_1211", kNoLimit,             OUT_CURRENT_LIM_HIHI},
    {u"axis_signal_level", u"unit_code_1243", SIG_LEV_MIN_LIM_LOLO, SIG_LEV_MAX_LIM_HIHI},
    {u"axis_noise",        u"unit_code_1243", kNoLimit,             NOISE_LIM_HIHI},
    {u"axis_jitter",       u"unit_code_1057", kNoLimit,             JITTER_PEAK_LIM_HIHI},
};
// clang-format on

ParameterId IdOf(int segment, std::uint32_t offset) { return SegmentBlock::Base(segment) + offset; }

// The attributes are written between apostrophes, so an apostrophe in a text would end them early.
// Double quotes and the greater-than sign are legal there and pass unchanged.
Text Escape(const Text& text) {
  std::u16string escaped;
  for (const char16_t& c : text) {
    escaped += c == u'\'' ? u"&apos;" : c == u'&' ? u"&amp;" : c == u'<' ? u"&lt;" : std::u16string_view(&c, 1);
  }
  return escaped;
}

}  // namespace

Text BuildChartXml(int segment, const ITextResource& texts) {
  const auto id = [&](std::uint32_t offset) {
    return offset == kNoLimit ? Text() : CConversions::ToString(IdOf(segment, offset));
  };
  const auto text = [&](const char16_t* key) { return key ? Escape(texts.GetText(key)) : Text(); };

  Text xml = u"<ChartXml><ChartData label='Segment Trace'/><Parameters>";
  for (const auto& [offset, labelKey, axis] : kParameters) {
    // The axis name needs no escaping, as it comes from the table and has just letters and
    // underscores. The order of the table becomes the order of the parsed parameters.
    xml += Format(u"<Parameter id='%s' label='%s' yAxis='%s'/>", id(offset), text(labelKey), axis);
  }
  xml += u"</Parameters><YAxes>";
  for (const auto& [name, unitKey, lower, upper] : kAxes) {
    xml += Format(u"<YAxis name='%s' unit='%s' minParameterId='%s' maxParameterId='%s' />", name, text(unitKey),
                  id(lower), id(upper));
  }
  return xml + u"</YAxes></ChartXml>";
}

Text GetParameterLabel(int segment, ParameterId id, const ITextResource& texts) {
  for (const auto& parameter : kParameters) {
    // Each id is computed anew for the given segment, so the id of another segment does not match.
    // The label is returned as plain text, without the escaping used for XML.
    if (IdOf(segment, parameter.offset) == id) return texts.GetText(parameter.labelKey);
  }
  return u"UnknownParameter";
}

ChartDescription ChartDescription::Parse(const Text& xml) {
  const XmlDocument document = CGlobalUtilities::LoadXmlDocument(xml);
  const auto id = [](const XmlNode& node, const char16_t* name) {
    return CConversions::ToULongNoCheck(node.GetAttribute(name));
  };
  ChartDescription chart;
  chart.label = CGlobalUtilities::GetXmlValue(document, u"//ChartData/@label");
  // Matches the element name exactly, so the enclosing Parameters element is not taken for one.
  for (const XmlNode& node : document.SelectNodes(u"//Parameter")) {
    chart.parameters.push_back({id(node, u"id"), node.GetAttribute(u"label"), node.GetAttribute(u"yAxis")});
  }
  for (const XmlNode& node : document.SelectNodes(u"//YAxis")) {
    chart.yAxes.push_back({node.GetAttribute(u"name"), node.GetAttribute(u"unit"), id(node, u"minParameterId"),
                           id(node, u"maxParameterId")});
  }
  return chart;
}

const CParameterData* ChartDescription::FindParameter(ParameterId id) const {
  const auto found = std::ranges::find(parameters, id, &CParameterData::id);
  // An element without an id is stored with 0, and this check keeps a search for 0 from finding
  // it. The pointer leads into the vector and is void once the chart is assigned anew.
  return id == 0 || found == parameters.end() ? nullptr : &*found;
}

const CYAxisData* ChartDescription::FindAxisOf(ParameterId id) const {
  const CParameterData* const parameter = FindParameter(id);
  // An unknown parameter and an axis name without a match both end as null.
  const auto found = parameter ? std::ranges::find(yAxes, parameter->yAxis, &CYAxisData::name) : yAxes.end();
  return found == yAxes.end() ? nullptr : &*found;
}

}  // namespace Observe
