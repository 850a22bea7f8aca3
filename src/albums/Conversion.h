// One file written again in another format, without a drawing being opened.
#pragma once

#include <filesystem>
#include <optional>

#include "colour/Conversion.h"
#include "filters/Filter.h"

namespace albums {

struct TargetFormat {
  const filters::Filter* filter = nullptr;
  /// Of pictures; none to keep what each has, as far as the format can.
  std::optional<std::int32_t> imageType = {};
  /// From Filter::options(). Nobody may change them any more.
  ComPtr<IDispatch> options = {};
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  /// Corners of fewer degrees are bevelled.
  double sharpestMitre = filters::WriteRequest().sharpestMitre;
};

struct Converted {
  /// How many pages or pictures the file has; where the format holds only one, it is the first.
  int pages = 1;
  /// What the user reads of linked pictures that could not be taken.
  std::string missing = {};
};

/// For any thread. On failure an old file is as it was. A picture made of pixels does not become a
/// drawing.
Outcome<Converted> convertFile(const std::filesystem::path& from, const std::filesystem::path& to,
                               const TargetFormat& format, Progress& progress);

}  // namespace albums
