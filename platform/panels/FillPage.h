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
  /// False while it lacks something that the user has to bring.
  virtual bool isComplete() const { return true; }
  /// Asks him for that.
  virtual void complete() {}

 protected:
  /// It begins with `before` when that is of its kind.
  FillPage(int templateId, TextId caption, fills::FillKind kind, const fills::Fill& before,
           const FillSubject& subject);

  bool OnInitDialog() override;
  void showRest() override;
  /// What the preview shows.
  virtual fills::Fill sample() const;

  fills::Fill fill_;
  const FillSubject subject_;
};

using MakeFillPage = std::unique_ptr<FillPage>(const fills::Fill& before,
                                               const FillSubject& subject);
MakeFillPage makeFountainPage, makeHatchPage, makePrinterTexturePage, makeDotsPage, makePicturePage,
    makeTexturePage;

}  // namespace panels
