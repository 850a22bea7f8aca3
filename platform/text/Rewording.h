// What was said anew between two versions of a story, however they look.
#pragma once

#include <map>

#include "text/Story.h"

namespace text {

/// Characters of the old version, and those of the new one in their place.
struct Rewording {
  Range replaced;
  Range inserted;

  /// Both versions say the same.
  bool isEmpty() const { return replaced.isEmpty() && inserted.isEmpty(); }
};

/// Quick for versions that came from one another.
Rewording rewording(const Story& before, const Story& after);

/// What fields show, and their names.
using FieldWords = std::map<std::u32string, std::string>;

/// Other words, paragraph by paragraph, in which line feeds break lines. Those that were there
/// before keep their look, and what stands between them looks like what stood there. Fields stay
/// what they are wherever they have gone.
std::shared_ptr<const Story> reworded(std::shared_ptr<const Story> story,
                                      const std::vector<std::u32string>& paragraphs,
                                      const FieldWords& fields = {});

/// What came in at either end of a field, or of a link, does not belong to it; `keepsLink` where it
/// stands for words that did.
std::shared_ptr<const Story> keptOutside(const Edit& edit, bool keepsLink = false);

}  // namespace text
