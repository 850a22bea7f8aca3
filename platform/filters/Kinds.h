// Which kinds of objects leave a drawing, as who prints may want only some of them.
#pragma once

#include "document/Draft.h"

namespace filters {

struct Kinds {
  bool texts = true;
  /// All that is neither text nor picture.
  bool lines = true;
  bool pictures = true;
  /// Whatever colours texts have, they come out black.
  bool blackTexts = false;

  bool areAll() const { return *this == Kinds(); }
  friend bool operator==(const Kinds&, const Kinds&) = default;
};

/// Takes all others away.
void keepKinds(document::Draft& draft, const Kinds& kinds);

}  // namespace filters
