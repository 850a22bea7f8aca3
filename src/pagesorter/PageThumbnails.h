// Small pictures of the pages of a drawing. Threads draw them in the background, from the version
// that was shown last; a page that changes keeps its old picture until the new one is ready.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "display/Renderer.h"
#include "document/PageData.h"
#include "document/Version.h"
#include "surface/Bitmap.h"

class PageThumbnails {
 public:
  explicit PageThumbnails(int side) : side_(side) {}

  void show(const document::Version& version);
  /// From now on these are drawn, in their order; `scale` is how many pixels of the screen make one
  /// of the desktop. Pictures that nobody wants any more go when there are many.
  void want(std::vector<document::NodeId> pages, double scale);
  /// Takes over what the threads have finished meanwhile, and answers whose pictures are new.
  std::vector<document::NodeId> collect();
  /// Whether all that is wanted is there.
  bool isFinished() const { return drawing_.empty(); }

  /// None while it has not been drawn yet.
  CBitmap of(document::NodeId page) const;
  /// As large as it fits into the square.
  PixelSize sizeOf(const document::PageData& page) const;

 private:
  struct Picture {
    CBitmap bitmap;
    bool isOutdated = false;
  };

  void startDrawing();
  void draw(const document::Node& page);

  int side_;
  double scale_ = 1;
  std::optional<document::Version> version_;
  std::vector<document::NodeId> wanted_;
  std::map<document::NodeId, Picture> pictures_;
  std::map<document::NodeId, std::unique_ptr<display::Renderer>> drawing_;
};
