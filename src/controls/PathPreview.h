// Shows a shape in a dialog or a panel, as large as there is room.
#pragma once

#include <string>
#include <vector>

#include "geometry/Path.h"
#include "windows/CWnd.h"

class PathPreview : public CWnd {
 public:
  /// A letter beside the shape.
  struct Mark {
    std::string text;
    Point place;
    /// In pixels, to the right and downwards.
    PixelPoint away;

    friend bool operator==(const Mark&, const Mark&) = default;
  };
  void show(geometry::Path path, std::vector<Mark> marks = {});

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  void OnPaint();

  geometry::Path path_;
  std::vector<Mark> marks_;
};
