// What of a drawing would not look or work on the web as it does here. It looks at a version, for
// any thread.
#pragma once

#include <vector>

#include "module/web/Publication.h"

namespace web {

struct Problem {
  /// Names its texts: see resources/texts/en/web.ts.
  int number = 0;
  enum class Level { note, warning, severe };
  Level level = Level::warning;
  /// The objects, layers or pages that have it.
  std::vector<document::NodeId> where;
};

/// Of the pages and objects that are published. The severe ones first.
std::vector<Problem> problemsOf(const Publication& publication);

}  // namespace web
