// The page for tiles of dots in two colours.

#include <algorithm>

#include "fills/DeliveredPens.h"
#include "names/dialogs/PatternFill.h"
#include "names/texts/panels.h"
#include "panels/DotEditor.h"
#include "panels/Swatch.h"
#include "panels/TilePage.h"
#include "panels/UserLibrary.h"
#include "windows/Report.h"
#include "windows/controls/CListBox.h"

namespace panels {

namespace {

using fills::DotPattern;

using enum dialogs::PatternFill::Control;

// The list, the editor and the tile sources all change the same dots, those of the pattern inside
// fill_. known_ is the program's library itself and not a copy, and the list box is filled from it
// in order, so a place in the one is a place in the other.
class DotsPage : public TilePage {
 public:
  DotsPage(const fills::Fill& before, const FillSubject& subject)
      : TilePage(dialogs::patternFill, texts::fillDots, fills::FillKind::dotPattern, before,
                 subject) {}

 protected:
  void bind() override {
    listPatterns();
    bindChoice(
        patternList, [this] { return placeInList(); }, [this](int place) { take(known_[place]); });
    // Each pointer to member is copied into its lambdas, because the pairs of this loop are gone
    // by the time a colour is shown or chosen.
    for (const auto& [id, part] : {std::pair(foreground, &DotPattern::foreground),
                                   std::pair(background, &DotPattern::background)}) {
      bindColour(
          id, false, [this, part = part] { return pattern_.*part; },
          [this, part = part](const colour::Colour& colour) { pattern_.*part = colour; });
    }
    editor_.SubclassDlgItem(editor, *this);
    editor_.onChange = [this] { show(); };
    bindButton(keepButton, [this] {
      known_.push_back(pattern_.dots);
      savePatterns();
    });
    bindButton(forgetButton, [this] {
      // This needs dots that are in the list, as erasing at -1 is undefined; showRest disables the
      // button for all others.
      known_.erase(known_.begin() + placeInList());
      savePatterns();
    });
    bindSources([this](const TileSource& source) {
      const auto dots = dotsOf(source, subject_.look);
      // When the source gives no dots, the pattern stays as it was and the failure is passed on.
      if (dots) take(*dots);
      return dots.result();
    });
    bindTiles();
  }

  void showRest() override {
    TilePage::showRest();
    editor_.Invalidate();
    enableItem(keepButton, placeInList() < 0);
    // The delivered patterns count as the first places of the list: with 20 of them, place 20 is
    // the first that can be forgotten. The signed size also lets -1, for dots not in the list,
    // compare as smaller.
    enableItem(forgetButton, placeInList() >= std::ssize(fills::deliveredDotPatterns()));
  }

 private:
  int placeInList() const {
    const auto found = std::ranges::find(known_, pattern_.dots);
    return found == known_.end() ? -1 : int(found - known_.begin());
  }

  /// Dots stay as square as they were.
  void take(const DotPattern::Dots& dots) {
    const DotPattern::Dots before = std::exchange(pattern_.dots, dots);
    // Only the height of the tile is adapted. Going from 16 by 16 dots to 32 wide and 16 high
    // gives 16 * 16 / 32 / 16 = 0.5: twice the dots share the width, so half the height keeps them
    // square.
    const double stretch = double(dots.height) * before.width / dots.width / before.height;
    const auto place = tilePlace(fill_, subject_.frame);
    if (place && stretch != 1) setTileSize(place->width, place->height * stretch);
  }

  void listPatterns() {
    CListBox& list = *GetDlgItem<CListBox>(patternList);
    list.ResetContent();
    for (const DotPattern::Dots& dots : known_) {
      fills::Fill sample = fills::defaultFill(fills::FillKind::dotPattern);
      sample.as<DotPattern>()->dots = dots;
      list.SetItemBitmap(list.AddString(""), swatches::inTrueSize(sample, {32, 32}));
    }
  }

  void savePatterns() {
    listPatterns();
    succeeds(saveUserLibrary());
  }

  // This has to be declared before editor_, whose initialiser uses it.
  DotPattern& pattern_ = *fill_.as<DotPattern>();
  std::vector<DotPattern::Dots>& known_ = fills::Library::ofProgram().dotPatterns();
  DotEditor editor_{pattern_.dots};
};

}  // namespace

std::unique_ptr<FillPage> makeDotsPage(const fills::Fill& before, const FillSubject& subject) {
  return std::make_unique<DotsPage>(before, subject);
}

}  // namespace panels
