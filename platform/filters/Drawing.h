// All that a file of the program's own format holds.
#pragma once

#include <string>
#include <vector>

#include "com/Storage.h"
#include "document/Draft.h"
#include "filters/Chunks.h"
#include "filters/Summary.h"
#include "filters/exchange/Tables.h"

namespace foreign {
struct Flow;
}

namespace filters {

struct Drawing {
  document::Drawing content = {};
  Summary summary = {};
  /// A small picture of the first page, as a PNG file; may be empty.
  std::string thumbnail = {};
  /// Everything else in the compound file: "apc" with the macro project, "Objects" with the
  /// embedded ones. It is written again as it came.
  com::Storage others = {};
  /// Parts of the drawing that only newer programs understand.
  std::vector<Chunk> unknown = {};
  /// Sentences about what a file of another program has and this drawing has not.
  std::vector<std::string> losses = {};
  /// In texts of other programs. Whoever takes them over can draw their lines.
  std::vector<Table> tables = {};
  /// The text with these tables as its file has it: other pages have another room for them.
  std::shared_ptr<const foreign::Flow> flow = {};
};

}  // namespace filters
