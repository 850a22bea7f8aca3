// How exactly things are drawn.

#include "application/RulerFormat.h"
#include "effects/extrusion/Facets.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PreferencePage.h"
#include "module/options/Pages.h"
#include "names/dialogs/EditingPage.h"
#include "tools/base/Creation.h"

namespace {

using enum dialogs::EditingPage::Control;

// Angles are kept in millionths of a degree while the boxes show degrees, so 15 in the box stands
// for 15,000,000 in the preferences.
constexpr double unitsPerDegree = 1e6;

/// Drawings that keep no size of their own have that of the program.
Result setFacets(int size, bool isKept) {
  // May be null when no drawing is open. Then only the program's default and its followers are
  // concerned.
  WVGDoc* const active = GetActiveVGDoc();
  Result done = active ? effects::setFacetSize(*active, size, isKept) : Result();
  // A size that the active drawing keeps for itself concerns neither the program's default nor
  // other drawings.
  if (isKept) return done;
  g_pVGApp->GetDefaultDocPrefs().SetExtFacetSize(size);
  for (CDocument* const each : g_pVGApp->documents()) {
    auto& drawing = static_cast<WVGDoc&>(*each);
    if (&drawing == active || drawing.version().preferences().GetSaveExtFacetSize()) continue;
    // One failing drawing does not stop the rest. The last failure is what the caller gets, and a
    // later success does not hide it.
    if (Result other = effects::setFacetSize(drawing, size, false); !other) done = other;
  }
  return done;
}

// Most numbers and the check box go through the tables of PreferencePage. The facet size is
// handled by hand, because it belongs either to the drawing or to the program: OnInitDialog picks
// the owner and remembers what is shown, and OnOK calls setFacets only if that differs.
class WSEditPage : public PreferencePage {
 public:
  WSEditPage()
      : PreferencePage(
            dialogs::editingPage,
            {{centred, &WPrefsApp::GetAutoCenterInsetra, &WPrefsApp::SetAutoCenterInsetra}},
            {{precision, &WPrefsApp::GetDrawingPrecision, &WPrefsApp::SetDrawingPrecision, {0, 6}},
             {constrainAngle,
              &WPrefsApp::GetConstrainAngle,
              &WPrefsApp::SetConstrainAngle,
              {1, 90},
              unitsPerDegree},
             {mitreLimit,
              &WPrefsApp::GetMiterLimit,
              &WPrefsApp::SetMiterLimit,
              {5, 45},
              unitsPerDegree}}) {}

 protected:
  bool OnInitDialog() override {
    const WVGDoc* const drawing = GetActiveVGDoc();
    const WPrefsDoc& ofAll = g_pVGApp->GetDefaultDocPrefs();
    const WPrefsDoc& own = drawing ? drawing->version().preferences() : ofAll;
    // False without a drawing, and the box is then disabled too, so setFacets is not asked to keep
    // a size in a drawing that is not there.
    const bool isKept = drawing && own.GetSaveExtFacetSize();
    CheckDlgButton(keepsFacets, isKept);
    enableItem(keepsFacets, drawing != nullptr);
    NumberFormat lengths = paperLength(own, {254, 9'144'000});
    lengths.units = units::lengths();
    GetDlgItem<WNumbox>(facetSize)->Initialize(std::move(lengths),
                                               (isKept ? own : ofAll).GetExtFacetSize());
    // Read back from the controls instead of copied from the preferences, so that rounding in the
    // number box does not look like a change later.
    shown_ = facets();
    return PreferencePage::OnInitDialog();
  }

  void OnOK() override {
    if (const Facets wanted = facets(); wanted != shown_) {
      tools::report(setFacets(wanted.first, wanted.second));
      // Accepting again without a further edit then leaves the drawings alone.
      shown_ = wanted;
    }
    PreferencePage::OnOK();
  }

 private:
  using Facets = std::pair<int, bool>;

  Facets facets() const {
    const double size = GetDlgItem<WNumbox>(facetSize)->GetValue();
    return {int(std::lround(size)), IsDlgButtonChecked(keepsFacets) != 0};
  }

  Facets shown_;
};

}  // namespace

options::Page options::makeEditingPage() {
  return std::make_unique<WSEditPage>();
}
