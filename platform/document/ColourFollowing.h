// Gives fills and outlines the colours of the colour styles that they follow. Objects share fills
// and outlines: each is looked at once, however many have it.
#pragma once

#include <unordered_map>

#include "document/Draft.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "styles/ColourStyles.h"

namespace document {

class ColourFollowing {
 public:
  /// They outlive it.
  explicit ColourFollowing(const styles::ColourStyles& styles) : styles_(styles) {}

  /// The same as before where nothing changes.
  fills::FillPtr now(const fills::FillPtr& fill);
  fills::OutlinePtr now(const fills::OutlinePtr& outline);
  /// An object, or a text with its letters.
  void run(Draft& draft, NodeId object);
  /// The named styles of a drawing have colours too, and so have the lines of new notes.
  void runStyles(Draft& draft);

 private:
  const styles::ColourStyles& styles_;
  std::unordered_map<fills::FillPtr, fills::FillPtr> fills_;
  std::unordered_map<fills::OutlinePtr, fills::OutlinePtr> outlines_;
};

}  // namespace document
