// The letters of the selected text as one takes hold of them: each has a node at its foot. Chosen
// ones move together, and get what is done to the look of the text.
#pragma once

#include <optional>
#include <set>

#include "application/transient/TransientObject.h"
#include "base/Event.h"
#include "document/WNodeHandle.h"
#include "text/Story.h"

class CZozivorView;

namespace tools {

class LetterNodes : public Tarmis::CBaseTransientObject {
 public:
  LetterNodes(CZozivorView& view, WNodeHandle text);
  ~LetterNodes() override;

  struct Letter {
    text::Range range;
    /// On the page: its foot, and the ways along the letter's line and up from it.
    RealPoint place;
    RealPoint along;
    RealPoint up;
  };

  WNodeHandle text() const { return text_; }
  const std::vector<Letter>& letters() const { return letters_; }
  /// Its place in `letters()`.
  std::optional<std::size_t> at(Point place) const;

  bool isChosen(std::size_t letter) const { return chosen_.contains(letters_[letter].range.begin); }
  std::size_t chosenCount() const { return chosen_.size(); }
  void choose(std::size_t letter, bool isChosen = true);
  /// Also turns those round that were chosen before, with `turns`.
  void chooseIn(const Rect& area, bool turns);
  void chooseAll(bool areChosen = true);

  /// The story with the chosen letters so much farther along their lines and up from these.
  std::shared_ptr<const text::Story> moved(RealPoint alongAndUp) const;
  /// Makes a step of it. Ways of next to nothing leave the text as it was.
  Result move(RealPoint alongAndUp);

  void Draw(Tarmis::IDrawingSurface& surface) override;

 private:
  void follow();
  void tell();
  RealPoint nodeOf(const Letter& letter) const;
  std::vector<text::Range> chosenRanges() const;

  CZozivorView& view_;
  WNodeHandle text_;
  std::vector<Letter> letters_;
  /// By where they begin.
  std::set<int> chosen_;
  Subscription changed_;
};

}  // namespace tools
