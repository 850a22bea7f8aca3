// Gives fills and outlines the colours of the colour styles that they follow. Objects share fills
// and outlines: each is looked at once, however many have it.
#pragma once

#include <span>
#include <unordered_map>

#include "document/Draft.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "styles/ColourStyles.h"

namespace document {

/// A colour of a fill or an outline that is to follow a style.
struct StyledPlace {
  fills::FillPtr fill;
  fills::OutlinePtr outline;
  std::uint16_t slot = 0;
  styles::ColourStyleId style = 0;
};

class ColourFollowing {
 public:
  /// Both outlive it. With places, colours that stand there begin to follow their styles.
  explicit ColourFollowing(const styles::ColourStyles& styles,
                           std::span<const StyledPlace> places = {});

  /// The same as before where nothing changes.
  fills::FillPtr now(const fills::FillPtr& fill);
  fills::OutlinePtr now(const fills::OutlinePtr& outline);
  /// An object, or a text with its letters.
  void run(Draft& draft, NodeId object);

 private:
  const styles::ColourStyles& styles_;
  /// By their fills and outlines.
  std::unordered_multimap<const void*, const StyledPlace*> places_;
  std::unordered_map<fills::FillPtr, fills::FillPtr> fills_;
  std::unordered_map<fills::OutlinePtr, fills::OutlinePtr> outlines_;
};

}  // namespace document
