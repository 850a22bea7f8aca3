// How large thumbnails are: chosen from a list, typed, or pulled at the corners of a sample.
#pragma once

#include <functional>
#include <optional>

#include "base/Event.h"
#include "windows/dialogs/CDialog.h"

namespace scrapbook {

constexpr int smallestThumbnail = 32, largestThumbnail = 128;

/// The same in all lists.
int thumbnailSize();
Event<>& thumbnailSizeChanged();
/// False when the user leaves it as it is.
bool chooseThumbnailSize();

class ThumbnailSample : public CWnd {
 public:
  void show(int side);
  /// The user pulls at a corner.
  std::function<void(int side)> pulled;

 protected:
  const MessageMap& GetMessageMap() const override;

 private:
  PixelRect square() const;
  bool isCorner(PixelPoint at) const;
  void OnPaint();
  void OnMouseMove(WPARAM keys, LPARAM point);

  int side_ = 0;
  bool isPulled_ = false;
};

class ThumbnailSizeDialog : public CDialog {
 public:
  explicit ThumbnailSizeDialog(int side);

  int side;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void show(int wanted);
  void OnPreset();
  void OnTyped();

  ThumbnailSample sample_;
};

}  // namespace scrapbook
