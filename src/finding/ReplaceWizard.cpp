/*
 * Asks the user what to replace and returns the answer, without touching the drawing. All
 * replacement pages refer to one optional result in `RunReplaceWizard`: each copies an earlier
 * result of its own kind into `what_`, edits that, and writes it back only when the user finishes
 * there. `StartPage` leads to one of them by its layout number, and each leads back to it. The
 * alternatives of `Replacement`, the radio buttons and the table of pages must keep the same
 * order, because one index serves for all three.
 */
#include "module/finding/ReplaceWizard.h"

#include <algorithm>

#include "base/Strings.h"
#include "document/Reach.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/ConditionPage.h"
#include "module/finding/LookTest.h"
#include "module/finding/Summary.h"
#include "names/dialogs/ReplaceColour.h"
#include "names/dialogs/ReplaceLetters.h"
#include "names/dialogs/ReplaceModel.h"
#include "names/dialogs/ReplaceOutline.h"
#include "names/dialogs/ReplaceStart.h"
#include "names/texts/finding.h"
#include "windows/dialogs/WPropertySheet.h"

namespace finding {

namespace {

class StartPage : public ConditionPage {
 public:
  /// `choice` counts the kinds of replacements.
  StartPage(bool& inSelection, int choice)
      : ConditionPage(dialogs::replaceStart), inSelection_(inSelection), choice_(choice) {}

  bool OnSetActive() override {
    GetSheet()->SetWizardButtons(PSWIZB_NEXT);
    // The kind used last is ticked only while no button is, so coming back from another page keeps
    // what the user chose. The numbers of the buttons have to be consecutive from `colour` to
    // `letters`.
    if (GetCheckedRadioButton(colour, letters) == 0)
      CheckRadioButton(colour, letters, colour + choice_);
    return true;
  }

  // The distance from the first button is the index into the table: with the third button ticked
  // it is 2, which leads to `replaceOutline`.
  int OnWizardNext() override {
    constexpr int pages[] = {dialogs::replaceColour, dialogs::replaceModel, dialogs::replaceOutline,
                             dialogs::replaceLetters};
    return pages[GetCheckedRadioButton(colour, letters) - colour];
  }

 protected:
  using enum dialogs::ReplaceStart::Control;

  void bind() override {
    const WVGDoc* const document = GetActiveVGDoc();
    bindCheck(
        inSelection, [this] { return inSelection_; }, [this](bool on) { inSelection_ = on; });
    // Without a selection there is nothing to restrict the replacement to, and `inSelection_`
    // keeps the false it began with.
    enableItem(inSelection, document && !document->selection().isEmpty());
  }

 private:
  bool& inSelection_;
  const int choice_;
};

/// Who finishes on a page has chosen that replacement, whatever he has looked at before.
template <class What>
class ReplacePage : public ConditionPage {
 public:
  /// The result holds what to begin with, if it is of this kind.
  ReplacePage(int layout, std::optional<Replacement>& result, What usual = {})
      : ConditionPage(layout), what_(std::move(usual)), result_(result) {
    // `get_if` gives null when the last replacement was of another kind; the page then keeps its
    // usual values.
    if (const What* const last = result ? std::get_if<What>(&*result) : nullptr) what_ = *last;
  }

  bool OnSetActive() override {
    show();
    return true;
  }
  int OnWizardBack() override { return dialogs::replaceStart; }
  // The result is written nowhere else, so edits on pages that the user merely passed through are
  // dropped.
  bool OnWizardFinish() override {
    result_ = what_;
    return true;
  }

 protected:
  virtual bool isReady() const = 0;

  void showRest() override {
    ConditionPage::showRest();
    // Runs at each refresh, so the finish button follows `isReady` as the user edits.
    GetSheet()->SetWizardButtons(PSWIZB_BACK | (isReady() ? PSWIZB_FINISH : PSWIZB_DISABLEDFINISH));
  }

  // For radio buttons: the one that goes off is ignored, and the one that goes on sets the value.
  // Acting on both would make the outcome depend on their order.
  void bindOneOf(int id, std::function<bool()> isChosen, std::function<void()> choose) {
    bindCheck(id, std::move(isChosen), [choose = std::move(choose)](bool on) {
      if (on) choose();
    });
  }

  struct PlaceControls {
    int inFills;
    int inOutlines;
    int inFountains;
    int inPatterns;
    int inBitmaps;
  };
  // The functions keep a reference to `places`, which therefore has to live as long as the page;
  // callers pass a part of `what_`.
  void bindPlaces(ColourPlaces& places, const PlaceControls& controls) {
    // Kept for `showPlaces`, which has no valid numbers before this has run.
    places_ = controls;
    for (const bool isOutline : {false, true}) {
      bindOneOf(
          isOutline ? controls.inOutlines : controls.inFills,
          [=, &places] { return places.inOutlines == isOutline; },
          [=, &places] { places.inOutlines = isOutline; });
    }
    bindCondition(controls.inFountains, places.inFountains, {});
    bindCondition(controls.inPatterns, places.inPatterns, {});
    bindCondition(controls.inBitmaps, places.inBitmaps, {});
  }
  // Fountains and patterns occur in fills alone, so their boxes are greyed out for outlines. Their
  // values stay, and the box for bitmaps is left as it is.
  void showPlaces(const ColourPlaces& places) {
    for (const int id : {places_.inFountains, places_.inPatterns})
      enableItem(id, !places.inOutlines);
  }

  What what_;

 private:
  PlaceControls places_{};
  std::optional<Replacement>& result_;
};

/// The colour of the object that is selected, or of the first in a group: where colours were
/// replaced last, or else in its other half.
void beginWithSelected(ColourReplacement& what) {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document || document->selection().isEmpty()) return;
  const document::Version& version = document->version();
  // Of several selected objects only the last in the list of ids is used.
  const std::vector<document::NodeId> objects =
      objectsMeant(version, {document->selection().ids().back()}, {});
  // If outlines were replaced last, the order is outlines, then fills; otherwise the reverse. When
  // neither has a colour, `what` stays as it was.
  for (const bool inOutlines : {what.places.inOutlines, !what.places.inOutlines}) {
    std::optional<colour::Colour> found;
    for (const document::NodeId id : objects) {
      if (inOutlines) {
        eachOutline(*version.find(id), [&found](const fills::OutlinePtr& outline) {
          if (!outline->isNone() && !found) found = outline->colour;
        });
      } else {
        // Only uniform fills have one colour to offer. The first one found is kept, also among the
        // letters of a text.
        eachFill(*version.find(id), [&found](const fills::FillPtr& fill) {
          if (const auto* const uniform = fill->as<fills::Uniform>(); uniform && !found)
            found = uniform->colour;
        });
      }
    }
    if (!found) continue;
    what.from = *found;
    what.places.inOutlines = inOutlines;
    return;
  }
}

class ColourPage : public ReplacePage<ColourReplacement> {
 public:
  explicit ColourPage(std::optional<Replacement>& result)
      : ReplacePage(dialogs::replaceColour, result) {
    // Runs after the base has restored the last replacement, since it begins with the places used
    // there. The selection then overrides `from`, while `to` remains.
    beginWithSelected(what_);
  }

 protected:
  using enum dialogs::ReplaceColour::Control;

  void bind() override {
    bindChosen(from, what_.from);
    bindChosen(to, what_.to);
    bindPlaces(what_.places, {inFills, inOutlines, inFountains, inPatterns, inBitmaps});
  }
  void showRest() override {
    ReplacePage::showRest();
    showPlaces(what_.places);
  }
  // Replacing a colour by itself would do nothing.
  bool isReady() const override { return what_.from != what_.to; }
};

// The controls work with places in `models_` and `palettes_`, while the replacement holds the
// models and palette numbers themselves. The constructor turns the latter into places, and
// `OnWizardFinish` turns them back.
class ModelPage : public ReplacePage<ModelReplacement> {
 public:
  explicit ModelPage(std::optional<Replacement>& result)
      : ReplacePage(dialogs::replaceModel, result) {
    const auto placeOf = [](const auto& all, auto member, const auto& wanted) {
      return int(std::ranges::find(all, wanted, member) - all.begin());
    };
    // The page can show a single source, so just the first model or palette is taken, and a model
    // goes before a palette.
    if (!what_.from.models.empty()) {
      source_ = Source::model;
      model_ = placeOf(models_, &NamedModel::model, *what_.from.models.begin());
    } else if (!what_.from.palettes.empty()) {
      source_ = Source::palette;
      palette_ =
          placeOf(palettes_, &std::pair<int, std::string>::first, *what_.from.palettes.begin());
    }
    target_ = placeOf(models_, &NamedModel::model, what_.to);
  }

  // Clearing `from` first leaves at most one source set; with `Source::any` both sets stay empty.
  // All this must precede the call of the base, which copies `what_` into the result.
  bool OnWizardFinish() override {
    what_.from = {};
    if (source_ == Source::model) what_.from.models = {models_[std::size_t(model_)].model};
    if (source_ == Source::palette) what_.from.palettes = {palettes_[std::size_t(palette_)].first};
    what_.to = models_[std::size_t(target_)].model;
    return ReplacePage::OnWizardFinish();
  }

 protected:
  using enum dialogs::ReplaceModel::Control;

  void bind() override {
    for (const auto& [id, source] :
         {std::pair{anyColour, Source::any}, std::pair{ofModel, Source::model},
          std::pair{ofPalette, Source::palette}}) {
      bindOneOf(
          id, [=, this] { return source_ == source; }, [=, this] { source_ = source; });
    }
    // The lists get names only, in the order of `models_` and `palettes_`, so that a row is also
    // the index there. Source and target share the same names.
    std::vector<std::string> modelNames;
    for (const NamedModel& each : models_) modelNames.push_back(each.name);
    std::vector<std::string> paletteNames;
    for (const auto& [number, name] : palettes_) paletteNames.push_back(name);
    bindList(models, modelNames, model_);
    bindList(palettes, paletteNames, palette_);
    bindList(to, modelNames, target_);
    bindPlaces(what_.places, {inFills, inOutlines, inFountains, inPatterns, inBitmaps});
  }
  void showRest() override {
    ReplacePage::showRest();
    showPlaces(what_.places);
    enableItem(models, source_ == Source::model);
    enableItem(palettes, source_ == Source::palette);
  }
  // Only a change from a model to itself is refused. A palette, or any colour, may hold colours of
  // several models, so every target makes sense there.
  bool isReady() const override { return source_ != Source::model || model_ != target_; }

 private:
  enum class Source { any, model, palette };

  // Fetched once and constant, so the places stay valid as long as the page. Being members, they
  // are filled before the body of the constructor searches them.
  const std::vector<NamedModel> models_ = colourModels();
  const std::vector<std::pair<int, std::string>> palettes_ = colourPalettes();
  Source source_ = Source::any;
  // RGB, as most drawings have it, becomes CMYK.
  int model_ = 2;
  int palette_ = 0;
  int target_ = 1;
};

class OutlinePage : public ReplacePage<OutlineReplacement> {
 public:
  explicit OutlinePage(std::optional<Replacement>& result)
      : ReplacePage(dialogs::replaceOutline, result, usual()) {}

 protected:
  using enum dialogs::ReplaceOutline::Control;

  void bind() override {
    // The numbers come in pairs: a box that turns a condition on, then the control for its value.
    // Both sides list width, scaling and overprint in this order; a swap would tie a box to the
    // wrong condition.
    const auto bindSide = [this](OutlineTest& test, std::array<int, 6> controls) {
      bindCondition(controls[0], test.width.isOn, {controls[1]});
      bindPen(controls[1], test.width);
      bindCondition(controls[2], test.scalesWithObject.isOn, {controls[3]});
      bindYesNo(controls[3], test.scalesWithObject.value);
      bindCondition(controls[4], test.overprints.isOn, {controls[5]});
      bindYesNo(controls[5], test.overprints.value);
    };
    bindSide(what_.from, {fromWidth, width, fromScaling, scaling, fromOverprint, overprint});
    bindSide(what_.to, {toWidth, newWidth, toScaling, newScaling, toOverprint, newOverprint});
  }
  bool isReady() const override { return what_.from.isOn() && what_.to.isOn(); }

 private:
  // Both sides begin with the outline conditions of a new search in the active drawing. An earlier
  // replacement of outlines takes their place in the base constructor.
  static OutlineReplacement usual() {
    const OutlineTest outline = CFindInfo::fresh(GetActiveVGDoc()).outline;
    return {outline, outline};
  }
};

class LettersPage : public ReplacePage<LetterReplacement> {
 public:
  explicit LettersPage(std::optional<Replacement>& result)
      : ReplacePage(dialogs::replaceLetters, result, usual()) {}

 protected:
  using enum dialogs::ReplaceLetters::Control;

  void bind() override {
    const auto bindSide = [this](LetterTest& test, std::array<int, 6> controls) {
      bindCondition(controls[0], test.family.isOn, {controls[1]});
      bindFont(controls[1], test.family.value);
      bindCondition(controls[2], test.style.isOn, {controls[3]});
      // Takes the family as well, because the styles on offer depend on the font.
      bindStyle(controls[3], test.family, test.style.value);
      bindCondition(controls[4], test.size.isOn, {controls[5]});
      bindTypeSize(controls[5], test.size);
    };
    bindSide(what_.from, {fromFont, font, fromStyle, style, fromSize, size});
    bindSide(what_.to, {toFont, newFont, toStyle, newStyle, toSize, newSize});
  }
  void showRest() override {
    // Has to come before the base: `offerStyle` may turn a style condition off, and the base asks
    // `isReady` for the finish button. The other way round, the button could stay enabled by a
    // condition that has just gone.
    offerStyle(what_.from, fromStyle);
    offerStyle(what_.to, toStyle);
    ReplacePage::showRest();
  }
  // Each side needs at least one condition: one to find letters by, one to say what they become.
  bool isReady() const override {
    const auto isOn = [](const LetterTest& test) {
      return test.family.isOn || test.style.isOn || test.size.isOn;
    };
    return isOn(what_.from) && isOn(what_.to);
  }

 private:
  /// A font with a single style leaves nothing to choose.
  void offerStyle(LetterTest& test, int box) {
    // While the font does not matter, any style may occur and the box is offered. With a font of
    // one style the count is 1, so the condition is turned off and the box greyed out.
    const bool isOffered = !test.family.isOn || stylesOf(test.family.value).size() > 1;
    if (!isOffered) test.style.isOn = false;
    // The condition may have changed without a click, so the box is set from it again.
    CheckDlgButton(box, test.style.isOn);
    enableItem(box, isOffered);
  }

  static LetterReplacement usual() {
    const LetterTest letters = CFindInfo::fresh(GetActiveVGDoc()).artisticText;
    return {letters, letters};
  }
};

}  // namespace

std::optional<WantedReplacement> RunReplaceWizard(const std::optional<Replacement>& last) {
  bool inSelection = false;
  // Begins as the last replacement, which is how the pages get their starting values. It is
  // declared before them, as they keep a reference to it.
  std::optional<Replacement> what = last;
  // The index of the alternative is the place of the radio button: a `Replacement` holding its
  // second alternative ticks the second button.
  StartPage start(inSelection, last ? int(last->index()) : 0);
  ColourPage colour(what);
  ModelPage model(what);
  OutlinePage outline(what);
  LettersPage letters(what);
  // Declared after the pages, so it is destroyed before them.
  WPropertySheet wizard(texts::searchReplaceTitle, nullptr, 0);
  wizard.SetWizardMode();
  for (CPropertyPage* const page :
       std::initializer_list<CPropertyPage*>{&start, &colour, &model, &outline, &letters}) {
    wizard.AddPage(*page);
  }
  // The button has to be tested: after cancelling, `what` still holds the last replacement and
  // would be taken for a new one.
  if (wizard.DoModal() != ID_WIZFINISH || !what) return std::nullopt;
  return WantedReplacement{*what, inSelection};
}

}  // namespace finding
