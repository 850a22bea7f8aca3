// What has happened to the words of a text, so that a stretch of it stays with its own words,
// whoever changes the others.
#pragma once

#include "document/TEXT.h"
#include "text/Rewording.h"

class FollowedText {
 public:
  /// `text` lives as long as its document.
  explicit FollowedText(TEXT& text);
  /// The same for all who follow a text.
  static std::shared_ptr<FollowedText> of(TEXT& text);

  /// Counts the changes so far.
  std::size_t changes() const { return changes_.size(); }
  /// Where a stretch is now that was there after so many changes.
  text::Range now(text::Range stretch, std::size_t changes) const;
  /// For who knows better than a comparison what has changed since then: letters may look alike.
  void correct(std::size_t changes, const text::Rewording& change);

 private:
  void look();

  TEXT& text_;
  WNodeHandle frame_;
  std::shared_ptr<const text::Story> known_;
  std::vector<text::Rewording> changes_;
  Subscription changed_;
};
