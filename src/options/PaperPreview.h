// Paper as the settings of the pages make it, smaller. What lies on it is up to the page that shows
// it.
#pragma once

#include <functional>

#include "windows/CWnd.h"

struct LabelTemplate;

class PaperPreview : public CWnd {
 public:
  /// Draws on the paper, whose place on the screen it gets.
  using Contents = std::function<void(CDC& dc, const PixelRect& paper)>;

  /// In document units; without a width there is nothing to see.
  void show(double width, double height, Contents contents = {});

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  void OnPaint();
  PixelRect paperIn(const PixelRect& room) const;

  double width_ = 0;
  double height_ = 0;
  Contents contents_;
};

/// The labels of a sheet, as its contents.
PaperPreview::Contents drawingOf(const LabelTemplate& label);
