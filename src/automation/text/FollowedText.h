// What has happened to the words of a text, so that a stretch of it stays with its own words,
// whoever changes the others.
#pragma once

#include <map>
#include <optional>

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
  struct Stretch {
    std::shared_ptr<FollowedText> text;
    text::Range range;
    /// Of its text, when it was there.
    std::size_t changes = 0;
  };
  /// Where a stretch is now. Words that have left with their frame are in another text.
  static Stretch now(Stretch stretch);
  WNodeHandle frame() const { return frame_; }
  /// For who knows better than a comparison what has changed since then: letters may look alike.
  void correct(std::size_t changes, const text::Rewording& change);

 private:
  /// What became another text: the words from a position of this one on.
  struct Parted {
    int begin = 0;
    Stretch rest;
  };

  void look();
  std::optional<Parted> parted(const text::Rewording& change);
  /// Where a stretch of this text is after one of its changes.
  text::Range after(text::Range stretch, const text::Rewording& change) const;

  TEXT& text_;
  WNodeHandle frame_;
  std::shared_ptr<const text::Story> known_;
  document::Nodes frames_;
  std::vector<text::Rewording> changes_;
  /// By the number of the change.
  std::map<std::size_t, Parted> parted_;
  Subscription changed_;
};
