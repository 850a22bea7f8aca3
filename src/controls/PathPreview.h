// Shows a shape in a dialog or a panel, as large as there is room.
#pragma once

#include "geometry/Path.h"
#include "windows/CWnd.h"

class PathPreview : public CWnd {
 public:
  void show(geometry::Path path);

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  void OnPaint();

  geometry::Path path_;
};
