// The page for hatches: those of the libraries, and families of lines of the user's own.

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "fills/Library.h"
#include "names/dialogs/HatchingFill.h"
#include "names/texts/panels.h"
#include "panels/FillPage.h"
#include "panels/OutlineSamples.h"
#include "panels/Swatch.h"
#include "panels/UserLibrary.h"
#include "windows/Report.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CListBox.h"

namespace panels {

namespace {

using fills::Hatch;
using fills::HatchLines;

using enum dialogs::HatchingFill::Control;
// The least spacing is a tenth of a millimetre, which keeps the lines of a family from falling
// together; the greatest is a metre.
constexpr double closest = unitsPerMillimetre / 10;
constexpr double farthest = 1000 * unitsPerMillimetre;
constexpr std::size_t mostFamilies = 32;

fills::Library& library() {
  return fills::Library::ofProgram();
}

// The last library is the user's. keep() and drop() write to it, so the order of the libraries
// matters, and there must be at least one.
fills::HatchLibrary& ownHatches() {
  return library().hatchLibraries().back();
}

// A place in this list is also a line in the list box, as both follow the order of the libraries.
// The pointers lead into the libraries' own vectors and go stale when a hatch is added or dropped,
// so the list is made afresh for each use.
std::vector<const fills::Fill*> allHatches() {
  std::vector<const fills::Fill*> all;
  for (const fills::HatchLibrary& each : library().hatchLibraries()) {
    for (const fills::Fill& hatch : each.hatches) all.push_back(&hatch);
  }
  return all;
}

// Edits the hatch in fill_, one family of lines at a time: family_ says which one the line
// controls read and change. A hatch counts as one from a library until its lines are touched.
class HatchPage : public FillPage {
 public:
  HatchPage(const fills::Fill& before, const FillSubject& subject)
      : FillPage(dialogs::hatchingFill, texts::fillHatch, fills::FillKind::hatch, before, subject) {
  }

 protected:
  void bind() override {
    listHatches();
    bindChoice(
        hatchList, [this] { return placeInList(); }, [this](int place) { take(place); });
    bindText(
        nameField, [this] { return name_; }, [this](std::string name) { name_ = std::move(name); });
    bindButton(keepButton, [this] { keep(); });
    bindButton(forgetButton, [this] { forget(hatch().name); });
    bindFamilies();
    bindLines();
    bindColour(
        background, true, [this] { return hatch().background; },
        [this](const colour::Colour& colour) { hatch().background = colour; });
    bindNumber(
        scaleBox, percents(1, 10000), [this] { return hatch().scale; },
        [this](double scale) { hatch().scale = scale; });
    bindNumber(
        turnBox, degrees(), [this] { return fill_.placement.rotationDegrees(); },
        [this](double angle) {
          // Turns by the difference, so the rest of the placement is kept: with 30 shown and 45
          // typed, 15 degrees are added to what is there.
          const double more = angle - fill_.placement.rotationDegrees();
          fill_.placement = then(fill_.placement, Matrix::rotation(more));
        });
    bindCheck(
        followsObject, [this] { return hatch().followsObject; },
        [this](bool on) { setFollowsObject(fill_, on, subject_.frame); });
  }

  void showRest() override {
    FillPage::showRest();
    enableItem(keepButton, !trimmed(name_).empty());
    // The place alone would also let hatches of the other libraries through, and drop() looks in
    // the user's own.
    enableItem(forgetButton, placeInList() >= 0 && hatch().library == ownHatches().name);
    enableItem(addFamily, hatch().lines.size() < mostFamilies);
    // The last family cannot be removed, since lines() needs one to point at.
    enableItem(removeFamily, hatch().lines.size() > 1);
  }

 private:
  Hatch& hatch() { return *fill_.as<Hatch>(); }
  const HatchLines& lines() { return hatch().lines[family_]; }
  // The unit vector at right angles to the lines; for lines at angle 0 it is (0, 1).
  RealPoint across() { return Matrix::rotation(toDegrees(lines().angle)).mapVector({0, 1}); }
  /// How far the lines are moved sideways.
  double offset() { return dot(RealPoint(lines().origin), across()); }
  // For writing, where lines() is for reading: whoever asks for this gives up the mark of the
  // library, even if the value then set is the old one.
  HatchLines& changeLines() {
    hatch().isFromLibrary = false;
    return hatch().lines[family_];
  }

  void listHatches() {
    CListBox& list = *GetDlgItem<CListBox>(hatchList);
    list.ResetContent();
    for (const fills::Fill* each : allHatches()) {
      list.SetItemBitmap(list.AddString(each->as<Hatch>()->name),
                         swatches::ofFill(*each, {32, 20}));
    }
  }

  // Name and lines must both agree. After an edit to the lines there is usually no match, and -1
  // leaves the list without a choice.
  int placeInList() {
    const auto all = allHatches();
    const auto found = std::ranges::find_if(all, [this](const fills::Fill* each) {
      return each->as<Hatch>()->name == hatch().name && each->as<Hatch>()->lines == hatch().lines;
    });
    return found == all.end() ? -1 : int(found - all.begin());
  }

  /// Where the hatch lies, and on what, stays.
  void take(int place) {
    const Hatch& chosen = *allHatches()[place]->as<Hatch>();
    hatch().lines = chosen.lines;
    hatch().library = chosen.library;
    hatch().name = chosen.name;
    hatch().isFromLibrary = true;
    // The hatch taken may have fewer families than the one before, so the old number could point
    // past its end.
    family_ = 0;
  }

  void keep() {
    // The exchange also empties the name field, which shuts the keep button when the page is next
    // shown.
    hatch().name = trimmed(std::exchange(name_, {}));
    hatch().library = ownHatches().name;
    hatch().isFromLibrary = true;
    // Makes room first, so that keeping under a name already in the user's library replaces that
    // hatch instead of adding a second.
    drop(hatch().name);
    // The whole fill goes in, with placement and background, though take() later brings back just
    // the lines and names.
    ownHatches().hatches.push_back(fill_);
    saveHatches();
  }

  void forget(const std::string& name) {
    drop(name);
    saveHatches();
  }

  static void drop(const std::string& name) {
    std::erase_if(ownHatches().hatches,
                  [&name](const fills::Fill& each) { return each.as<Hatch>()->name == name; });
  }

  // The list box is filled anew before saving, so it agrees with the library in memory even when
  // the file cannot be written.
  void saveHatches() {
    listHatches();
    succeeds(saveUserLibrary());
  }

  void bindFamilies() {
    bindChoice(
        familyList,
        [this] {
          CComboBox& list = *GetDlgItem<CComboBox>(familyList);
          const int count = int(hatch().lines.size());
          // Each line names the total as well, so a new count makes all of them wrong: going from
          // 2 to 3 empties the list and adds three. With the count unchanged, the loop below adds
          // nothing.
          if (list.GetCount() != count) list.ResetContent();
          for (int i = list.GetCount(); i < count; ++i) {
            list.AddString(filled(loadString(texts::hatchFamilyOf),
                                  {std::to_string(i + 1), std::to_string(count)}));
          }
          return family_;
        },
        [this](int place) { family_ = place; });
    bindButton(addFamily, "list-add", [this] {
      // A copy, not a reference, since push_back may move the vector. It keeps spacing and pen,
      // and 90 degrees more makes it cross the chosen family.
      HatchLines crossing = changeLines();
      crossing.angle = toAngle(toDegrees(crossing.angle) + 90);
      // Taken before the push, so it is the place of the new family.
      family_ = int(hatch().lines.size());
      hatch().lines.push_back(crossing);
    });
    bindButton(removeFamily, "list-remove", [this] {
      hatch().lines.erase(hatch().lines.begin() + family_);
      hatch().isFromLibrary = false;
      // The family before the removed one is chosen: removing place 2 leads to 1, and removing
      // place 0 stays at 0.
      family_ = std::max(0, family_ - 1);
    });
  }

  void bindLines() {
    bindNumber(
        angleBox, degrees(), [this] { return toDegrees(lines().angle); },
        [this](double angle) { changeLines().angle = toAngle(angle); });
    bindNumber(
        spacingBox, lengths(subject_.unit, closest, farthest, subject_.resolution),
        [this] { return lines().spacing; },
        [this](double spacing) { changeLines().spacing = toUnit(spacing); });
    bindNumber(
        offsetBox, lengths(subject_.unit, -farthest, farthest, subject_.resolution),
        [this] { return offset(); },
        [this](double now) {
          // Moves the origin across the lines by the difference and leaves its share along them.
          // At angle 0 with origin (5, 10), typing 30 gives (5, 30).
          changeLines().origin = rounded(RealPoint(lines().origin) + across() * (now - offset()));
        });
    bindNumber(
        widthBox, lengths(subject_.penUnit, 1, unitsPerInch, subject_.resolution),
        [this] { return lines().pen.width; },
        [this](double width) { changeLines().pen.width = toUnit(width); });
    CComboBox& styles = *GetDlgItem<CComboBox>(styleList);
    // The styles have pictures and no text, and stand in the library's order, so that a place in
    // the list is also an index there.
    for (const fills::LineStyle& style : library().standardStyles()) {
      styles.SetItemBitmap(styles.AddString(""), outline_samples::of(style));
    }
    bindChoice(
        styleList, [this] { return library().styleOf(lines().pen); },
        [this](int place) { library().standardStyles()[place].applyTo(changeLines().pen); });
    bindColour(
        lineColour, false, [this] { return lines().pen.colour; },
        [this](const colour::Colour& colour) { changeLines().pen.colour = colour; });
  }

  int family_ = 0;
  /// Under which the hatch is to be kept.
  std::string name_;
};

}  // namespace

std::unique_ptr<FillPage> makeHatchPage(const fills::Fill& before, const FillSubject& subject) {
  return std::make_unique<HatchPage>(before, subject);
}

}  // namespace panels
