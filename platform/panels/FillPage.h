// A page of the dialog for fills: it works on a fill of its own kind, and shows it in its true
// size.
#pragma once

#include "panels/BoundPage.h"
#include "panels/FillDialog.h"

namespace panels {

class FillPage : public BoundPage {
 public:
  const fills::Fill& fill() const { return fill_; }
  virtual bool isFor(fills::FillKind kind) const { return kind == fill_.kind(); }
  /// Asks for what the fill still lacks. False when it cannot be used yet.
  virtual bool complete() { return true; }

 protected:
  /// It begins with `before` when that is of its kind.
  FillPage(int templateId, const char* caption, fills::FillKind kind, const fills::Fill& before,
           const FillSubject& subject);

  void showRest() override;
  /// For pages with the controls for tiles.
  void bindTiles();

  fills::Fill fill_;
  const FillSubject subject_;

 private:
  template <class Value>
  void bindTilePlace(int id, NumberFormat format, Value fills::TilePlace::*part, double scale = 1);
};

std::unique_ptr<FillPage> makeFountainPage(const fills::Fill& before, const FillSubject& subject);
std::unique_ptr<FillPage> makeHatchPage(const fills::Fill& before, const FillSubject& subject);
std::unique_ptr<FillPage> makeDotsPage(const fills::Fill& before, const FillSubject& subject);
std::unique_ptr<FillPage> makePicturePage(const fills::Fill& before, const FillSubject& subject);
std::unique_ptr<FillPage> makeTexturePage(const fills::Fill& before, const FillSubject& subject);

}  // namespace panels
