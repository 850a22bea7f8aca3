// A model that is looked at from many sides.
#pragma once

#include <memory>

#include "import3d/LineDrawing.h"
#include "import3d/Request.h"

namespace import3d {

class Preview {
 public:
  /// Reads the files of the request.
  static Outcome<Preview> open(const Request& request);

  /// The lines that are seen, on a mesh.
  LineDrawing seen(const View& view, bool keepsSolidsWhole) const;
  /// All edges: for large models much quicker.
  geometry::Path edges(const View& view) const;
  /// As wide as the model can get on the page, and where its middle lies there.
  double size() const;
  RealPoint middle(const View& view) const;

 private:
  struct Content;
  explicit Preview(std::shared_ptr<const Content> content) : content_(std::move(content)) {}

  std::shared_ptr<const Content> content_;
};

}  // namespace import3d
