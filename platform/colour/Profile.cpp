/*
 * Checks colour profiles with Little CMS and keeps what the rest of the program asks of them. File
 * contents and the built-in sRGB profile both end in read(), which opens the bytes, refuses
 * unsuitable kinds, and tries a conversion before it fills a Profile. The result holds bytes and
 * plain facts but no library handle, so whoever converts with it opens the bytes again.
 */
#include "colour/Profile.h"

#include <algorithm>
#include <fstream>

#include "base/Text.h"
#include "colour/Engine.h"

namespace colour {

namespace {

// 64 MiB, which is 67,108,864 bytes. readFile() checks it before it allocates, read() again for
// bytes that come from elsewhere.
constexpr std::size_t largestProfile = 64u << 20;

// Empty where the profile has no such text. Longer texts are cut to what the buffer holds.
std::string text(cmsHPROFILE profile, cmsInfoType type) {
  wchar_t buffer[256] = {};
  const auto bytes = cmsGetProfileInfo(profile, type, "en", "US", buffer, sizeof buffer);
  if (bytes == 0) return {};
  // Ends the loop below even if the text fills the whole buffer.
  buffer[std::size(buffer) - 1] = 0;
  std::u16string units;
  for (const wchar_t* c = buffer; *c; ++c) units += static_cast<char16_t>(*c);
  return std::string(trimmed(toUtf8(units)));
}

// A damaged profile tells any number, also those that the library's enumerations cannot hold.

Model modelOf(cmsUInt32Number space) {
  switch (space) {
    case cmsSigRgbData:
      return Model::rgb;
    case cmsSigCmykData:
      return Model::cmyk;
    case cmsSigGrayData:
      return Model::grey;
    case cmsSigLabData:
      return Model::lab;
    default:
      return Model::none;
  }
}

// Device links, abstract profiles and lists of named colours are left out.
bool isOfDevice(cmsUInt32Number kind) {
  return kind == cmsSigInputClass || kind == cmsSigDisplayClass || kind == cmsSigOutputClass ||
         kind == cmsSigColorSpaceClass;
}

/// A damaged profile often shows only when its tables are read.
bool leadsToLab(cmsHPROFILE profile) {
  // Builds a conversion to Lab only to see whether that works, and drops it unused. Without
  // optimisation no time goes into tables for it.
  const auto lab = engine::openLab();
  const auto format = cmsFormatterForColorspaceOfProfile(profile, 2, FALSE);
  return engine::Transform(cmsCreateTransform(profile, format, lab.get(), TYPE_Lab_16,
                                              INTENT_RELATIVE_COLORIMETRIC, cmsFLAGS_NOOPTIMIZE)) !=
         nullptr;
}

}  // namespace

Outcome<ProfilePtr> Profile::read(std::vector<std::uint8_t> bytes) {
  if (bytes.size() > largestProfile) return Result::failure("The colour profile is too large.");
  const auto opened = engine::open(bytes);
  if (!opened) return Result::failure("This is not a colour profile, or it is damaged.");

  // The constructor is private, so std::make_shared cannot reach it.
  std::shared_ptr<Profile> profile(new Profile);
  profile->model_ = modelOf(cmsGetColorSpace(opened.get()));
  if (profile->model_ == Model::none || !isOfDevice(cmsGetDeviceClass(opened.get()))) {
    return Result::failure("Colour profiles of this kind cannot be used.");
  }
  if (!leadsToLab(opened.get())) return Result::failure("The colour profile is damaged.");
  // A matrix profile can be reversed by calculation; one with tables needs its own table from Lab
  // to the device.
  profile->isOutput_ = cmsIsMatrixShaper(opened.get()) || cmsIsTag(opened.get(), cmsSigBToA0Tag);
  profile->name_ = text(opened.get(), cmsInfoDescription);
  profile->maker_ = text(opened.get(), cmsInfoManufacturer);
  // It begins with its length. Some files keep more room for it, which others take for damage.
  const std::size_t length = bytes[0] << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
  // A length below 128, the size of the header alone, is not believed. Of 600 bytes that claim
  // 560, 560 stay; if they claim 700, all 600 stay, as std::min keeps resize() from adding zeros.
  if (length >= 128) bytes.resize(std::min(length, bytes.size()));
  profile->bytes_ = std::move(bytes);
  return ProfilePtr(std::move(profile));
}

Outcome<ProfilePtr> Profile::readFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  // The file was opened at its end, so the position is its size; -1 means failure.
  const auto size = file.tellg();
  if (!file || size < 0) return Result::failure("The colour profile cannot be opened: " + path);
  if (static_cast<std::size_t>(size) > largestProfile) {
    return Result::failure("The colour profile is too large: " + path);
  }
  std::vector<std::uint8_t> bytes(static_cast<std::size_t>(size));
  file.seekg(0);
  if (!file.read(reinterpret_cast<char*>(bytes.data()), size)) {
    return Result::failure("The colour profile cannot be read: " + path);
  }
  return read(std::move(bytes));
}

// Made at the first call and kept until the program ends, so the reference stays valid.
const ProfilePtr& Profile::sRgb() {
  static const ProfilePtr profile = [] {
    const engine::OpenProfile made(cmsCreate_sRGBProfile());
    cmsUInt32Number size = 0;
    // Without a buffer this call only tells the size; the second one fills the bytes.
    cmsSaveProfileToMem(made.get(), nullptr, &size);
    std::vector<std::uint8_t> bytes(size);
    cmsSaveProfileToMem(made.get(), bytes.data(), &size);
    // The day it was made would make every run's files differ.
    constexpr std::uint8_t day[] = {0x07, 0xD0, 0, 1, 0, 1, 0, 0, 0, 0, 0, 0};
    // The time of making starts at byte 24 of the header. It is set before read() because a
    // Profile's bytes do not change afterwards.
    std::ranges::copy(day, bytes.begin() + 24);
    return *read(std::move(bytes));
  }();
  return profile;
}

}  // namespace colour
