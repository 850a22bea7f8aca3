// What is about to happen to a drawing or the program, and what has happened: for macros, scripts
// and plug-ins, which may also forbid it. Whoever opens, saves, prints or closes says so once,
// here.
//
//   if (!announce({Occasion::maySave, &document})) return false;
//
// What changes inside a drawing is News (News.h).
#pragma once

#include <functional>
#include <string>

#include "com/Dispatch.h"

class WVGDoc;
class WVGView;
struct SaveChoice;

enum class Occasion {
  // Asked before the work begins.
  mayClose,
  maySave,
  mayPrint,
  mayExport,
  mayQuit,
  // Told.
  opened,
  created,
  closing,
  reverted,
  saving,
  saved,
  printSetUp,  ///< the user has chosen how, and prints nothing now
  printing,
  printed,
  exporting,
  exported,
  pasted,  ///< after the step, in a format that the user has chosen: it stands in place of a file
  windowActivated,
  windowLeft,
  windowCloses,  ///< while others show the same drawing
  quitting,      ///< all is saved or given up, and the drawings are still open
};

struct Announcement {
  Occasion occasion;
  WVGDoc* document = nullptr;
  /// That is opened, written, or was the template of a new drawing.
  std::string file = {};
  /// The format of an export.
  int filter = 0;
  /// A save gets a name of its own, an export holds the selection alone, the objects of the
  /// template came along, or what is printed are no pages of the drawing.
  bool flag = false;
  WVGView* view = nullptr;
  /// An export leaves the other pages out.
  bool isOnePage = false;
  /// It goes to a printing shop or to the web, with choices that macros do not have.
  bool isPublished = false;
  /// It holds the pixels of the selected bitmap, however that lies in the drawing.
  bool isOfBitmap = false;
  /// Of the format of an export; null when it has none.
  ComPtr<IDispatch> options = {};
  /// Of a drawing that is being saved, before it becomes the usual one.
  const SaveChoice* choice = nullptr;
};

/// False when a listener forbids it; the others are not asked any more then.
bool announce(const Announcement& announcement);

/// Whoever tells of a drawing goes on with it when all have listened. As long as one of these
/// lives, nobody can close it: neither a macro that hears of it nor the user, whom a macro lets
/// work.
class KeepsOpen {
 public:
  explicit KeepsOpen(const WVGDoc* document);
  ~KeepsOpen();
  KeepsOpen(const KeepsOpen&) = delete;

  static bool isKept(const WVGDoc& document);
};

/// For the install() of a feature.
void onOccasion(std::function<bool(const Announcement&)> listener);
