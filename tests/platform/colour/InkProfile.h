// A small CMYK profile for tests: black ink is a dark grey, black is mixed from all inks, and every
// way back is exact.
#pragma once

#include <lcms2.h>

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "colour/Profile.h"

namespace colour::test {

/// How light the darkest print is, in sRGB.
constexpr double darkest = 0.14;

// Builds an ICC output profile in memory with lcms2 and hands it over through Profile::read(). Two
// grids are filled by the static samplers, one from ink to Lab and one back, both by way of sRGB.
// The samplers use the object's transforms, so it must live until bytes() has returned.
class InkProfile {
 public:
  static ProfilePtr make() { return *Profile::read(InkProfile().bytes()); }

 private:
  InkProfile() {
    const cmsHPROFILE lab = cmsCreateLab4Profile(nullptr);
    const cmsHPROFILE rgb = cmsCreate_sRGBProfile();
    toLab_ = cmsCreateTransform(rgb, TYPE_RGB_DBL, lab, TYPE_Lab_DBL, INTENT_RELATIVE_COLORIMETRIC,
                                cmsFLAGS_NOOPTIMIZE);
    toRgb_ = cmsCreateTransform(lab, TYPE_Lab_DBL, rgb, TYPE_RGB_DBL, INTENT_RELATIVE_COLORIMETRIC,
                                cmsFLAGS_NOOPTIMIZE);
    cmsCloseProfile(rgb);
    cmsCloseProfile(lab);
  }
  ~InkProfile() {
    cmsDeleteTransform(toLab_);
    cmsDeleteTransform(toRgb_);
  }

  std::vector<std::uint8_t> bytes() {
    const cmsHPROFILE profile = cmsCreateProfilePlaceholder(nullptr);
    cmsSetProfileVersion(profile, 4.3);
    cmsSetDeviceClass(profile, cmsSigOutputClass);
    cmsSetColorSpace(profile, cmsSigCmykData);
    cmsSetPCS(profile, cmsSigLabData);
    cmsWriteTag(profile, cmsSigMediaWhitePointTag, cmsD50_XYZ());
    cmsMLU* name = cmsMLUalloc(nullptr, 1);
    cmsMLUsetASCII(name, "en", "US", "Test press");
    cmsWriteTag(profile, cmsSigProfileDescriptionTag, name);
    cmsMLUfree(name);
    // 17 steps on four inks make 17^4 = 83521 nodes, and 33 steps on three Lab parts 33^3 = 35937.
    table(profile, cmsSigAToB0Tag, 4, 3, 17, inkToLab);
    table(profile, cmsSigBToA0Tag, 3, 4, 33, labToInk);

    cmsUInt32Number size = 0;
    // With no buffer, the call just tells the size needed.
    cmsSaveProfileToMem(profile, nullptr, &size);
    std::vector<std::uint8_t> bytes(size);
    cmsSaveProfileToMem(profile, bytes.data(), &size);
    cmsCloseProfile(profile);
    return bytes;
  }

  void table(cmsHPROFILE profile, cmsTagSignature tag, unsigned in, unsigned out, unsigned grid,
             cmsSAMPLER16 sampler) {
    cmsPipeline* steps = cmsPipelineAlloc(nullptr, in, out);
    cmsStage* cells = cmsStageAllocCLut16bit(nullptr, grid, in, out, nullptr);
    cmsStageSampleCLut16bit(cells, sampler, this, 0);
    // Null curves change nothing, but ICC's version 4 tables keep a grid between two sets of
    // curves. The pipeline takes over the stages, so freeing it frees them as well.
    cmsPipelineInsertStage(steps, cmsAT_END, cmsStageAllocToneCurves(nullptr, in, nullptr));
    cmsPipelineInsertStage(steps, cmsAT_END, cells);
    cmsPipelineInsertStage(steps, cmsAT_END, cmsStageAllocToneCurves(nullptr, out, nullptr));
    cmsWriteTag(profile, tag, steps);
    cmsPipelineFree(steps);
  }

  // Cyan, magenta and yellow take away red, green and blue, and black takes from all three: no ink
  // gives 1, full cyan a red of 0.14, and full black 0.14 everywhere.
  static cmsInt32Number inkToLab(const cmsUInt16Number in[], cmsUInt16Number out[], void* self) {
    double rgb[3];
    for (int i = 0; i < 3; ++i) {
      rgb[i] = darkest + (1 - darkest) * (1 - in[i] / 65535.0) * (1 - in[3] / 65535.0);
    }
    cmsCIELab lab;
    cmsDoTransform(static_cast<InkProfile*>(self)->toLab_, rgb, &lab, 1);
    cmsFloat2LabEncoded(out, &lab);
    return TRUE;
  }

  // The brightest part decides on black, and the other inks are measured against it. An sRGB red
  // of 1, 0.14, 0.14 becomes 1, 0, 0, so light is 1 and the inks are 0, 1, 1 and no black. At
  // light 0 there is nothing to divide by, and 0.6 of the three inks goes under full black.
  static cmsInt32Number labToInk(const cmsUInt16Number in[], cmsUInt16Number out[], void* self) {
    cmsCIELab lab;
    cmsLabEncoded2Float(&lab, in);
    double rgb[3];
    cmsDoTransform(static_cast<InkProfile*>(self)->toRgb_, &lab, rgb, 1);
    for (double& part : rgb) part = std::clamp((part - darkest) / (1 - darkest), 0.0, 1.0);
    const double light = std::max({rgb[0], rgb[1], rgb[2]});
    for (int i = 0; i < 3; ++i) {
      out[i] = static_cast<cmsUInt16Number>(65535 * (light > 0 ? 1 - rgb[i] / light : 0.6));
    }
    out[3] = static_cast<cmsUInt16Number>(65535 * (1 - light));
    return TRUE;
  }

  cmsHTRANSFORM toLab_ = nullptr;
  cmsHTRANSFORM toRgb_ = nullptr;
};

/// Of a screen whose red is blue, and whose blue is red.
inline ProfilePtr swappedProfile() {
  std::vector<std::uint8_t> bytes = Profile::sRgb()->bytes();
  // The tags rXYZ and bXYZ trade names in three steps. The stopgap -XYZ keeps them apart, for of
  // two equal names the search would find just the first. The names stay four bytes long, so no
  // offset moves.
  for (const auto& [from, to] : {std::pair('r', '-'), {'b', 'r'}, {'-', 'b'}}) {
    const std::string name = from + std::string("XYZ");
    *std::search(bytes.begin(), bytes.end(), name.begin(), name.end()) = std::uint8_t(to);
  }
  return *Profile::read(bytes);
}

}  // namespace colour::test
