#include "module/docview/files/LettingOut.h"

#include <algorithm>

#include "document/UnderWay.h"
#include "filters/LinkedPictures.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/tasks/LastingTasks.h"
#include "names/texts/exchange.h"
#include "windows/Report.h"

namespace {

/// As it is when all have heard of it. Nothing when a macro has taken away what was to leave.
Outcome<filters::Outgoing> taken(WVGDoc& document, filters::Part part, const Departure& departure) {
  LastingTask::stopWriting(departure.place);
  document::leave(document, document::Ground::version, document::Cause::file);
  announce(departure.announcement);
  const bool hasPages = !part.pages.empty();
  std::erase_if(part.pages, [&](document::NodeId id) { return !document.version().find(id); });
  if (hasPages && part.pages.empty()) return Result::failure(texts::exportPageGone);
  return filters::Outgoing(document.drawing(), std::move(part));
}

void tellOfEnd(const Departure& departure, const Result& written) {
  if (written && departure.done) departure.done();
  Announcement end = departure.announcement;
  end.occasion = end.occasion == Occasion::printing ? Occasion::printed : Occasion::exported;
  if (end.document) announce(end);
}

Result writeNow(const Departure& departure, const Outcome<filters::Outgoing>& drawing) {
  const Result written =
      drawing ? answerStoppable<Result>(
                    departure.caption,
                    [&](Progress& progress) { return departure.write(*drawing, progress); })
              : drawing.result();
  tellOfEnd(departure, written);
  return written;
}

}  // namespace

void letOut(WVGDoc& document, const filters::Part& part, Departure departure) {
  departure.announcement.document = &document;
  const auto drawing = taken(document, part, departure);
  const auto known = std::make_shared<std::string>();
  const auto write = [departure, known](const filters::Outgoing& leaving, Progress& progress) {
    if (departure.isMissingKnown) *known = filters::missingPictures(leaving);
    return departure.write(leaving, progress);
  };
  const auto tellUser = [known, pictures = departure.pictures](const Result& written) {
    const std::string missing = pictures ? pictures->missing() : "";
    if (succeeds(written) && !missing.empty() && missing != *known) ShowWarningText(missing);
  };
  if (!drawing || departure.isAwaited || !g_pVGApp->GetAppPrefs().GetMultiThreading()) {
    Departure now = departure;
    now.write = write;
    return tellUser(writeNow(now, drawing));
  }
  LastingTask::start(
      document.GetTitle(),
      {.name = departure.caption,
       .work = [write, drawing = *drawing](Progress& p) { return write(drawing, p); },
       .canBeLeft = !departure.place.empty()},
      [departure, tellUser, &key = document.key()](const Result& written) {
        Departure ended = departure;
        // It may be closed by now.
        if (!key.document()) ended.announcement.document = nullptr;
        tellOfEnd(ended, written);
        tellUser(written);
      },
      departure.place);
}

Result letOutNow(WVGDoc& document, const filters::Part& part, const Departure& departure) {
  Departure now = departure;
  now.announcement.document = &document;
  return writeNow(now, taken(document, part, now));
}
