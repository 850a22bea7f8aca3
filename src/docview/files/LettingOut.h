// The one road for what leaves the program: as a file, on paper, as web pages, as a movie.
//
//   letOut(document, {}, {.announcement = {.occasion = Occasion::exporting, .file = path},
//                         .caption = name, .place = path, .write = write, .done = tell});
//
// What the user has begun ends first, and macros hear of it. The drawing that is written is the one
// of the moment after that, so that they can still change it.
#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "base/Result.h"
#include "base/Threads.h"
#include "filters/Outgoing.h"
#include "module/app/Occasions.h"

class WVGDoc;

struct Departure {
  /// `exporting` or `printing`; its end is told likewise, however it ends.
  Announcement announcement;
  /// What the user reads meanwhile.
  std::string caption;
  /// What is still being written there is stopped: it would write over what the user wants now.
  std::filesystem::path place;
  /// For any thread.
  std::function<Result(const filters::Outgoing& drawing, Progress& progress)> write;
  /// In the user's thread, when all is there.
  std::function<void()> done = {};
  /// That write() reads, so that the user hears what was missing.
  std::shared_ptr<filters::LinkedPictures> pictures = {};
  /// He has been asked about what is missing as it begins.
  bool isMissingKnown = false;
  /// Where a dialog stays open he would hear of the end only behind it: he waits, or stops it.
  bool isAwaited = false;
};

/// While the user draws on, also after the drawing is closed. He hears how it ends.
void letOut(WVGDoc& document, const filters::Part& part, Departure departure);

/// The same before this returns, for whoever needs what is written: he tells the user why it
/// failed.
Result letOutNow(WVGDoc& document, const filters::Part& part, const Departure& departure);
