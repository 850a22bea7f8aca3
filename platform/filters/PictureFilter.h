// The formats of pictures made of pixels.
#pragma once

#include "filters/Filter.h"
#include "raster/Files.h"

namespace filters {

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

 private:
  raster::FileFormat format_;
};

}  // namespace filters
