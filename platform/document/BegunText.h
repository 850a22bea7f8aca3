// Words that show in a drawing and are no step yet: those of a new text, until it has letters, and
// those that an input method or a window for words has not finished.
//
//   BegunText begun(document);
//   const WNodeHandle text = createArtisticText(document, place);
//   ...  // it stays only if a step has been made of it
#pragma once

#include <functional>
#include <optional>

#include "document/Draft.h"
#include "document/UnderWay.h"
#include "document/WNodeHandle.h"

namespace document {

struct BegunText {
  /// As long as it lives, what becomes of the texts of the drawing is no step. Who has begun it
  /// makes one; what is none when the last of them goes leaves no trace. `keep` makes one before
  /// somebody else does, since that would take the words along.
  explicit BegunText(ZAdadTransDoc& document, std::function<void()> keep = {});
  ~BegunText();
  BegunText(const BegunText&) = delete;
  BegunText& operator=(const BegunText&) = delete;

  /// Who has begun it makes the step now, or takes it back.
  void finish();
  void takeBack();

  static bool isIn(const ZAdadTransDoc& document);
  /// The drawing as its user would find it again: without texts that wait for their first letter,
  /// and what was drawn for them, since nobody would see those.
  static Drawing leftOut(const ZAdadTransDoc& document);
  /// Puts a text there: `add` answers it, or nothing where there can be none. Where no text is
  /// begun it is a step of its own, and so is a change.
  static WNodeHandle create(ZAdadTransDoc& document,
                            const std::function<std::optional<NodeId>(Draft& draft)>& add);
  static Result change(ZAdadTransDoc& document, const std::function<void(Draft& draft)>& change);

 private:
  static BegunText* in(const ZAdadTransDoc& document);

  const DocumentKey& drawing_;  // the user may close it
  std::function<void()> keep_;
  /// While there is anything that `keep` has not kept.
  std::optional<UnderWay> unkept_;
  bool isKept_ = true;
};

}  // namespace document
