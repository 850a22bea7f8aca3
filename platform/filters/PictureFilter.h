// The formats of pictures made of pixels.
#pragma once

#include "filters/Filter.h"
#include "raster/Files.h"

namespace filters {

/// Other types of images have the numbers of raster::Kind.
constexpr std::int32_t sixteenColours = 9;
constexpr bool hasFewColours(std::int32_t imageType) {
  return imageType == sixteenColours || imageType == std::int32_t(raster::Kind::palette) ||
         imageType == std::int32_t(raster::Kind::blackWhite);
}
/// The same image where it is of that type.
Outcome<raster::ImagePtr> inType(const raster::ImagePtr& image, std::int32_t imageType,
                                 bool isDithered, const colour::Conversion& colours);

class PictureFilter : public Filter {
 public:
  PictureFilter(int id, raster::FileFormat format, std::vector<std::string> endings);

  bool recognises(const InputFile& file) const override;
  Outcome<Header> readHeader(const InputFile& file) const override;
  Outcome<Content> read(const InputFile& file, const ReadRequest& request,
                        Progress& progress) const override;
  Result write(const std::filesystem::path& path, const WriteRequest& request,
               Progress& progress) const override;
  std::vector<std::string> losses(const WriteRequest& request, Progress& progress) const override;
  ComPtr<IDispatch> options() const override;

  /// What a format can hold, the usual one first.
  static std::vector<raster::Kind> kindsOf(raster::FileFormat format);
  std::vector<raster::Kind> kinds() const { return kindsOf(format_); }
  /// The same as the options number them, with palettes of 16 colours beside those of 256.
  static std::vector<std::int32_t> imageTypesOf(raster::FileFormat format);
  std::vector<std::int32_t> imageTypes() const { return imageTypesOf(format_); }

 private:
  raster::FileFormat format_;
};

}  // namespace filters
