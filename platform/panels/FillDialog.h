// Asks for a fill of any kind, with a page for each.
#pragma once

#include <functional>
#include <memory>

#include "base/Units.h"
#include "fills/Fill.h"
#include "fills/Placement.h"
#include "panels/TileMaking.h"
#include "windows/dialogs/CPropertySheet.h"

namespace panels {

class ColourPage;
class FillPage;

/// What the pages need to know beside the fill.
struct FillSubject {
  /// The object whose tiles are placed.
  fills::Frame frame{{0, 40 * unitsPerMillimetre, 40 * unitsPerMillimetre, 0}, {}};
  Unit unit = Unit::millimetre;
  Unit penUnit = Unit::millimetre;
  Resolution resolution{};
  /// Fetch what tiles are made of, and how that is drawn.
  std::function<Outcome<TileSource>()> askForFile{}, clipboard{};
  display::Look look{};
  /// Whether the user may choose that kind; without it, any.
  std::function<bool(fills::FillKind)> offers{};
};

class FillDialog : public CPropertySheet {
 public:
  /// It opens at the page of `kind`.
  FillDialog(const fills::Fill& before, fills::FillKind kind, const FillSubject& subject);
  ~FillDialog() override;

  /// The chosen one, after OK.
  fills::Fill fill;
  /// Hears what OK would give, whenever that may have changed.
  std::function<void(const fills::Fill&)> onChange;
  /// The part of the screen that shows it, which the dialog leaves free.
  PixelRect subjectOnScreen;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  /// What the user has made of the fill on a page.
  fills::Fill fillOf(const CPropertyPage& page) const;

  std::unique_ptr<ColourPage> colour_;
  std::vector<std::unique_ptr<FillPage>> others_;
};

}  // namespace panels
