// The program's own format among the others.
#pragma once

#include "filters/Filter.h"

namespace filters {

class NativeFilter : public Filter {
 public:
  NativeFilter();

  bool recognises(const InputFile& file) const override;
  Outcome<Header> readHeader(const InputFile& file) const override;
  Outcome<Content> read(const InputFile& file, const ReadRequest& request,
                        Progress& progress) const override;
  Result write(const std::filesystem::path& path, const WriteRequest& request,
               Progress& progress) const override;
};

}  // namespace filters
