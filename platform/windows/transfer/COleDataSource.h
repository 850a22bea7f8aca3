// Offers data to the clipboard or by a drag, in several formats. What is costly is made only when
// somebody asks for it.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Geometry.h"
#include "surface/Bitmap.h"
#include "windows/transfer/COleDataObject.h"

class CWnd;

/// What happens to the data where it is dropped, added up.
constexpr unsigned DROPEFFECT_NONE = 0;
constexpr unsigned DROPEFFECT_COPY = 1;
constexpr unsigned DROPEFFECT_MOVE = 2;
constexpr unsigned DROPEFFECT_LINK = 4;

/// What hangs on the pointer during a drag.
struct DragPicture {
  CBitmap picture;
  /// Where the pointer holds it.
  PixelPoint pointer = {};
};

/// A copy offers the same data. Put the best format first.
class COleDataSource {
 public:
  COleDataSource();

  using Render = std::function<std::string()>;
  void CacheData(std::string_view format, std::string data);
  /// `render` runs once at most, maybe long after: it must hold all that it needs. What it throws
  /// counts as no data in this format.
  void DelayRenderData(std::string_view format, Render render);
  void DelayRenderBitmap(std::function<CBitmap()> render);
  void CacheFiles(const std::vector<std::string>& paths);
  /// The same for files that are to vanish where they are when somebody pastes them.
  void CacheCutFiles(const std::vector<std::string>& paths);
  /// Files that lie elsewhere, such as on a server. `fetch` answers the paths of copies for whoever
  /// takes them: again at the next time when it brought none, and also while it still works.
  void OfferFilesElsewhere(std::vector<std::string> addresses,
                           std::function<std::vector<std::string>()> fetch);
  /// What the data are made from, so that this program need not take the way through bytes.
  void Attach(std::any original);

  void SetClipboard() const;
  /// Whether the clipboard still has what SetClipboard put there.
  bool isOnClipboard() const;
  /// Makes everything that the clipboard offers now, before what it comes from is gone. Files that
  /// lie elsewhere are offered no longer.
  static void FlushClipboard();

  /// Drags the data from a window until the user lets go. Answers what the target did.
  unsigned DoDragDrop(CWnd& from, unsigned allowed, const DragPicture& picture = {}) const;

  struct Offer;

 private:
  std::shared_ptr<Offer> offer_;
};
