// Pages that list the chosen kinds, effects and fills, each of which can be described further.

#include <algorithm>

#include "base/Strings.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/CFRWizardSheet.h"
#include "module/finding/DetailDialogs.h"
#include "module/frame/TileSources.h"
#include "module/selection/ObjectKinds.h"
#include "names/dialogs/FindEffects.h"
#include "names/dialogs/FindFills.h"
#include "names/dialogs/FindKinds.h"
#include "names/texts/finding.h"
#include "windows/controls/CListBox.h"

namespace finding {

namespace {

/// Its controls are told by the derived pages, whose numbers differ.
template <class Number>
class ListPage : public WizardPage {
 public:
  // Control numbers of the layout in use. `hint` is the text that `showRest` swaps, `edit` the
  // button that opens the details.
  struct Controls {
    int items;
    int edit;
    int hint;
    int summary;
    int next;
  };
  ListPage(int layout, CFRWizardSheet& wizard, const Controls& controls,
           Chosen<Number> CFindInfo::*chosen, const char* names)
      : WizardPage(layout, wizard), controls_(controls), chosen_(chosen), names_(names) {}

  // The choice may have changed on another page, so the list is built anew each time. `current()`
  // is read before `listed_` is cleared, because it looks `place_` up in the old list. With 2, 5,
  // 7 listed and the second row current, a new list 5, 7 puts `place_` at 0, still on 5; if 5 has
  // gone, the first row is taken.
  bool OnSetActive() override {
    const std::optional<Number> before = current();
    listed_.clear();
    auto& list = *GetDlgItem<CListBox>(controls_.items);
    list.ResetContent();
    // The enumerators have to run from 0 without gaps, and their order is part of the texts:
    // number 3 is shown with the text named by the prefix followed by 3.
    for (int i = 0; i < int(Number::count); ++i) {
      const auto number = Number(i);
      if (!has(info().*chosen_, number) || !isListed(number)) continue;
      listed_.push_back(number);
      list.AddString(withCapital(loadString(names_ + std::to_string(i))));
    }
    // In an empty list this gives place 0 as well, which `current()` then turns into nothing.
    const auto same = before ? std::ranges::find(listed_, *before) : listed_.end();
    place_ = same == listed_.end() ? 0 : int(same - listed_.begin());
    // Comes last, so that the base finds the filled list and the new place.
    return WizardPage::OnSetActive();
  }

 protected:
  virtual bool isListed(Number) const { return true; }
  virtual bool hasMore(Number) const = 0;
  virtual void describe(Number) = 0;

  // The row serves directly as the index into `listed_`, so the list box must keep the order in
  // which `OnSetActive` adds the names.
  void bind() override {
    bindChoice(
        controls_.items, [this] { return place_; }, [this](int place) { place_ = place; });
    bindButton(controls_.edit, [this] { describeCurrent(); });
  }

  void showRest() override {
    WizardPage::showRest();
    const auto number = current();
    enableItem(controls_.edit, number && hasMore(*number));
    // The hint of the layout is kept before the first replacement overwrites it; otherwise it
    // could not come back when a row with details is chosen again.
    if (about_.empty()) about_ = GetDlgItemText(controls_.hint);
    SetDlgItemText(controls_.hint,
                   !number || hasMore(*number) ? about_ : loadString(texts::searchNoDetails));
    tellSummary(controls_.summary);
    tellNext(controls_.next);
  }

  // A double click does what the edit button does. It does not pass through the bound button, so
  // `show()` is called here to bring the summary and the controls up to date.
  bool OnCommand(WPARAM wParam, LPARAM lParam) override {
    if (wParam.low() == controls_.items && wParam.high() == LBN_DBLCLK) {
      describeCurrent();
      show();
      return true;
    }
    return WizardPage::OnCommand(wParam, lParam);
  }

  // Nothing when no row is chosen (-1) or when the list is empty, so callers have to test the
  // result before they use it.
  std::optional<Number> current() const {
    return place_ >= 0 && place_ < int(listed_.size()) ? std::optional(listed_[std::size_t(place_)])
                                                       : std::nullopt;
  }

 private:
  // The test is needed although `showRest` disables the button: a double click gets here for any
  // row.
  void describeCurrent() {
    const auto number = current();
    if (!number || !hasMore(*number)) return;
    describe(*number);
    GetSheet()->GetDlgItem(ID_WIZNEXT)->SetFocus();
  }

  const Controls controls_;
  // Points to the member of `CFindInfo` that holds the chosen numbers, so that one template serves
  // kinds, effects and fills.
  Chosen<Number> CFindInfo::*const chosen_;
  const std::string names_;
  std::vector<Number> listed_;
  int place_ = 0;
  std::string about_;
};

/// Of kinds and effects, which have dialogs.
template <class Number>
class DetailsPage : public ListPage<Number> {
 public:
  using ListPage<Number>::ListPage;

 protected:
  bool hasMore(Number number) const override { return canEdit(number); }
  void describe(Number number) override { editDetails(this->info(), number); }
};

// Adds two boxes to the list: any fill of the current type will do, or only one like a sample.
// There is a sample for each type in `info().samples`, and the boxes always speak of the one that
// belongs to the current row.
class FillsPage : public ListPage<FillType> {
  using enum dialogs::FindFills::Control;

 public:
  explicit FillsPage(CFRWizardSheet& wizard)
      : ListPage(dialogs::findFills, wizard, {items, edit, about, summary, next}, &CFindInfo::fills,
                 "search.fill-") {}

 protected:
  // No fill has nothing to describe, and uniform fills are tested by `info().uniform` instead of a
  // sample.
  bool isListed(FillType type) const override {
    return type != FillType::none && type != FillType::uniform;
  }
  // `kindOf` knows no fill kind for a mesh, so there is nothing that the dialog could edit.
  bool hasMore(FillType type) const override { return type != FillType::mesh; }

  void bind() override {
    ListPage::bind();
    bindCheck(
        anyFill, [this] { return !sample().isOn; }, [this](bool) { sample().isOn = false; });
    // Without a sample the dialog opens, and cancelling it leaves `isOn` false. Thus a sample that
    // is on always has a value, which `LookTest::suits` relies on when it reads through the
    // pointer.
    bindCheck(
        likeSample, [this] { return sample().isOn; },
        [this](bool) {
          // One that he has made before counts again.
          sample().isOn = sample().value != nullptr;
          if (const auto type = current(); type && !sample().isOn) describe(*type);
        });
  }

  void showRest() override {
    ListPage::showRest();
    for (const int id : {anyFill, likeSample}) enableItem(id, current() && hasMore(*current()));
  }

  // Begins with the earlier sample or, lacking one, with the default fill of the kind. Cancelling
  // changes neither the sample nor whether it is on.
  void describe(FillType type) override {
    const fills::FillKind kind = kindOf(type);
    const fills::Fill before = sample().value ? *sample().value : fills::defaultFill(kind);
    // What was found can still be looked through when its drawing is closed.
    const WVGDoc* const document = GetActiveVGDoc();
    panels::FillSubject subject = document ? fillSubjectOf(*document) : panels::FillSubject();
    // Only the kind of the current row is offered, since the result goes into the slot of that
    // type.
    subject.offers = [kind](fills::FillKind each) { return each == kind; };
    panels::FillDialog dialog(before, kind, subject);
    if (dialog.DoModal() == IDOK)
      sample() = {std::make_shared<const fills::Fill>(dialog.fill), true};
  }

 private:
  // The reverse of `fillTypeOf`, found by trying each kind. It yields `none` for types without a
  // kind in this list, such as mesh.
  static fills::FillKind kindOf(FillType type) {
    using fills::FillKind;
    for (const FillKind kind :
         {FillKind::fountain, FillKind::dotPattern, FillKind::imagePattern,
          FillKind::drawingPattern, FillKind::texture, FillKind::printerTexture}) {
      if (fillTypeOf(kind) == type) return kind;
    }
    return FillKind::none;
  }
  /// That of no fill is never on.
  Condition<fills::FillPtr>& sample() const {
    // The slot changes with the current row, so the reference is fetched anew for each use and not
    // kept. Without a row, the slot of no fill stands in to keep the index valid.
    return info().samples[std::size_t(current().value_or(FillType::none))];
  }
};

}  // namespace

Page makeKindsPage(CFRWizardSheet& wizard) {
  namespace control = dialogs::FindKinds;
  return std::make_unique<DetailsPage<Kind>>(
      dialogs::findKinds, wizard,
      ListPage<Kind>::Controls{control::items, control::edit, control::about, control::summary,
                               control::next},
      &CFindInfo::kinds, "search.kind-");
}

Page makeEffectsPage(CFRWizardSheet& wizard) {
  namespace control = dialogs::FindEffects;
  return std::make_unique<DetailsPage<Effect>>(
      dialogs::findEffects, wizard,
      ListPage<Effect>::Controls{control::items, control::edit, control::about, control::summary,
                                 control::next},
      &CFindInfo::effects, "search.effect-");
}

Page makeFillsPage(CFRWizardSheet& wizard) {
  return std::make_unique<FillsPage>(wizard);
}

}  // namespace finding
