#pragma once

/// The views of the device's blocks, by the names under which they are read: VIEW_1 to VIEW_4 of each block.
namespace DeviceViews {

constexpr const char16_t* kDevice[] = {u"tb_vxm_view_1", u"tb_vxm_view_2", u"tb_vxm_view_3", u"tb_vxm_view_4"};
constexpr const char16_t* kResource[] = {u"__res_2_view_1", u"__res_2_view_2", u"__res_2_view_3", u"__res_2_view_4"};
constexpr const char16_t* kSegments[][4] = {
    {u"tb_seg_1_view_1", u"tb_seg_1_view_2", u"tb_seg_1_view_3", u"tb_seg_1_view_4"},
    {u"tb_seg_2_view_1", u"tb_seg_2_view_2", u"tb_seg_2_view_3", u"tb_seg_2_view_4"},
    {u"tb_seg_3_view_1", u"tb_seg_3_view_2", u"tb_seg_3_view_3", u"tb_seg_3_view_4"},
    {u"tb_seg_4_view_1", u"tb_seg_4_view_2", u"tb_seg_4_view_3", u"tb_seg_4_view_4"},
    {u"tb_seg_5_view_1", u"tb_seg_5_view_2", u"tb_seg_5_view_3", u"tb_seg_5_view_4"},
    {u"tb_seg_6_view_1", u"tb_seg_6_view_2", u"tb_seg_6_view_3", u"tb_seg_6_view_4"},
    {u"tb_seg_7_view_1", u"tb_seg_7_view_2", u"tb_seg_7_view_3", u"tb_seg_7_view_4"},
    {u"tb_seg_8_view_1", u"tb_seg_8_view_2", u"tb_seg_8_view_3", u"tb_seg_8_view_4"},
};

}  // namespace DeviceViews
