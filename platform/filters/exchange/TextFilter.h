// Texts, plain or in RTF. Reading gives pages with the text; of drawings their texts are written.
#pragma once

#include "filters/exchange/DrawingFilter.h"

namespace filters {

class TextFilter : public DrawingFilter {
 public:
  explicit TextFilter(bool isRich);

  Result write(const std::filesystem::path& path, const WriteRequest& request,
               Progress& progress) const override;

 private:
  bool isRich_;
};

}  // namespace filters
