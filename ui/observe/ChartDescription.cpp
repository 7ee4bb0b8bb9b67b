#include "ui/observe/ChartDescription.h"

#include <algorithm>

#include "dtm/foundation/Conversions.h"
#include "platform/text/Format.h"
#include "ui/deviceviews/SegmentBlock.h"
#include "ui/framework/model/TextProvider.h"
#include "ui/framework/util/GlobalUtilities.h"

namespace Observe {

namespace {

constexpr std::uint32_t kNoLimit = 0;

// Parameters and limits go by their codes within a segment's block.
// clang-format off
constexpr struct {
  std::uint32_t code;
  const char16_t *labelKey, *axis;
} kParameters[] = {
    {0x12E, u"NUM_FD_Label",      u"axis_num_fd"},
    {0x133, u"OUT_VOLTAGE_Label", u"axis_out_voltage"},
    {0x13A, u"OUT_CURRENT_Label", u"axis_out_current"},
    {0x13F, u"SIG_LEV_MIN_Label", u"axis_signal_level"},
    {0x144, u"SIG_LEV_MAX_Label", u"axis_signal_level"},
    {0x149, u"NOISE_Label",       u"axis_noise"},
    {0x14E, u"JITTER_PEAK_Label", u"axis_jitter"},
};

constexpr struct {
  const char16_t *name, *unitKey;
  std::uint32_t lowerLimit, upperLimit;
} kAxes[] = {
    {u"axis_num_fd",       nullptr,           0x130,    0x12F},  // NUM_FD_LIM_LO, _HI
    {u"axis_out_voltage",  u"unit_code_1240", 0x137,    0x135},  // OUT_VOLTAGE_LIM_LOLO, _HIHI
    {u"axis_out_current",  u"unit_code_1211", kNoLimit, 0x13C},  // OUT_CURRENT_LIM_HIHI
    {u"axis_signal_level", u"unit_code_1243", 0x141,    0x146},  // SIG_LEV_MIN_LIM_LOLO, SIG_LEV_MAX_LIM_HIHI
    {u"axis_noise",        u"unit_code_1243", kNoLimit, 0x14B},  // NOISE_LIM_HIHI
    {u"axis_jitter",       u"unit_code_1057", kNoLimit, 0x150},  // JITTER_PEAK_LIM_HIHI
};
// clang-format on

ParameterId IdOf(int segment, std::uint32_t code) { return SegmentBlock::Base(segment) | code << 12; }

Text Escape(const Text& text) {
  std::u16string escaped;
  for (const char16_t& c : text) {
    escaped += c == u'\'' ? u"&apos;" : c == u'&' ? u"&amp;" : c == u'<' ? u"&lt;" : std::u16string_view(&c, 1);
  }
  return escaped;
}

}  // namespace

Text BuildChartXml(int segment, const ITextResource& texts) {
  const auto id = [&](std::uint32_t code) {
    return code == kNoLimit ? Text() : CConversions::ToString(IdOf(segment, code));
  };
  const auto text = [&](const char16_t* key) { return key ? Escape(texts.GetText(key)) : Text(); };

  Text xml = u"<ChartXml><ChartData label='Segment Trace'/><Parameters>";
  for (const auto& [code, labelKey, axis] : kParameters) {
    xml += Format(u"<Parameter id='%s' label='%s' yAxis='%s'/>", id(code), text(labelKey), axis);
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
    if (IdOf(segment, parameter.code) == id) return texts.GetText(parameter.labelKey);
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
  return id == 0 || found == parameters.end() ? nullptr : &*found;
}

const CYAxisData* ChartDescription::FindAxisOf(ParameterId id) const {
  const CParameterData* const parameter = FindParameter(id);
  const auto found = parameter ? std::ranges::find(yAxes, parameter->yAxis, &CYAxisData::name) : yAxes.end();
  return found == yAxes.end() ? nullptr : &*found;
}

}  // namespace Observe
