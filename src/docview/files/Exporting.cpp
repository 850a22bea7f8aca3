#include "module/docview/files/Exporting.h"

#include <algorithm>
#include <cerrno>
#include <map>

#include "application/Desktop.h"
#include "application/Status.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "filters/LinkedPictures.h"
#include "filters/PluginFilter.h"
#include "filters/exchange/Outgoing.h"
#include "module/app/Messages.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/tasks/LastingTasks.h"
#include "names/texts/exchange.h"
#include "names/texts/print.h"

namespace {

std::string keyOf(const filters::Filter& filter) {
  return "Export/" + std::to_string(filter.format().id);
}

bool isRemembered(const com::Member& member) {
  return member.put && member.name != "Width" && member.name != "Height";
}

bool isText(const VARIANT& value) {
  return value.type() == VT_BSTR;
}

std::string captionOf(const std::filesystem::path& path) {
  return filled(loadString(texts::busyExporting), {path.filename().string()});
}

Announcement announcementOf(WVGDoc& document, const filters::Filter& filter,
                            const std::filesystem::path& path,
                            const filters::WriteRequest& request) {
  return {.occasion = Occasion::exporting,
          .document = &document,
          .file = path.string(),
          .filter = filter.format().id,
          .flag = !request.objects.empty(),
          .isOnePage = !request.pages.empty(),
          .isOfBitmap = std::holds_alternative<raster::ImagePtr>(request.content),
          .options = request.options};
}

void tellOfExport(Announcement announcement, const Result& written) {
  if (written) {
    const std::string name = std::filesystem::path(announcement.file).filename().string();
    StatusSetMessageText(filled(loadString(texts::exportDone), {name}));
  }
  announcement.occasion = Occasion::exported;
  if (announcement.document) announce(announcement);
}

}  // namespace

bool hasSelectionToExport(WVGDoc& document) {
  const std::vector<document::NodeId>& selected = document.selection().ids();
  return !selected.empty() && std::ranges::none_of(selected, [&](document::NodeId id) {
    return document.version().find(id)->pathType == document::PathType::guideline;
  });
}

filters::WriteRequest exportRequestOf(WVGDoc& document, ExportRange range) {
  filters::Drawing drawing = document.drawing();
  drawing.content = filters::outgoing(std::move(drawing.content));
  const display::Look look = lookOf(document.version(), int(display::Quality::enhanced));
  filters::WriteRequest request{.content = std::move(drawing),
                                .onlyPrintable = true,
                                .colours = look.colours,
                                .sharpestMitre = look.sharpestMitre};
  if (range != ExportRange::allPages) request.pages = {document.version().data().activePage};
  if (range == ExportRange::selection) request.objects = document.selection().ids();
  return request;
}

bool reportUnlessCancelled(const Result& result) {
  if (!result && result.systemError() != ECANCELED) {
    ShowWarningText(result.reason());
  }
  return result.ok();
}

Result writeExport(WVGDoc& document, const filters::Filter& filter,
                   const std::filesystem::path& path, const filters::WriteRequest& request) {
  const Announcement announcement = announcementOf(document, filter, path, request);
  announce(announcement);
  const Result written = answerStoppable<Result>(captionOf(path), [&](Progress& progress) {
    return filters::writeWhole(filter, path, request, progress);
  });
  tellOfExport(announcement, written);
  return written;
}

bool exportFile(WVGDoc& document, const filters::Filter& filter, const std::filesystem::path& path,
                const filters::WriteRequest& request) {
  return reportUnlessCancelled(writeExport(document, filter, path, request));
}

void ExportBesideWork(WVGDoc& document, const filters::Filter& filter,
                      const std::filesystem::path& path, const filters::WriteRequest& request) {
  if (!g_pVGApp->GetAppPrefs().GetMultiThreading()) {
    exportFile(document, filter, path, request);
    return;
  }
  // Whoever is still writing there would write over what the user wants now.
  static std::map<std::filesystem::path, std::weak_ptr<LastingTask>> underWay;
  std::erase_if(underWay, [](const auto& each) { return each.second.expired(); });
  if (const auto former = underWay[path].lock()) {
    former->RequestInterrupt();
    former->finish();
  }
  const Announcement announcement = announcementOf(document, filter, path, request);
  announce(announcement);
  // Of what was missing then the user has been told.
  const auto* const drawing = std::get_if<filters::Drawing>(&request.content);
  const std::string known = drawing ? filters::missingPictures(drawing->content.version) : "";
  const auto missing = std::make_shared<std::string>(known);
  const auto task = LastingTask::start(
      document.GetTitle(),
      {.name = captionOf(path),
       .work =
           [&filter, path, request, missing](Progress& progress) {
             return filters::writeWhole(filter, path, request, progress, missing.get());
           }},
      [announcement, known, missing, &key = document.key()](const Result& written) {
        Announcement end = announcement;
        // It may be closed by now.
        if (!key.document()) end.document = nullptr;
        tellOfExport(std::move(end), written);
        if (reportUnlessCancelled(written) && !missing->empty() && *missing != known)
          ShowWarningText(*missing);
      });
  underWay[path] = task;
  if (isDoneSoon([&task] { return task->isDone(); })) task->finish();
}

std::string stemOf(const WVGDoc& document) {
  if (document.HasPathName()) return std::filesystem::path(document.GetPathName()).stem().string();
  std::string title = document.GetTitle();
  std::ranges::replace(title, '/', '_');
  return title;
}

ComPtr<IDispatch> rememberedOptions(const filters::Filter& filter) {
  const ComPtr<IDispatch> options = filter.options();
  if (!options) return options;
  const Settings settings(g_pVGApp->settingsFile());
  for (const com::Member& member : options->GetTypeInfo().members()) {
    if (!isRemembered(member)) continue;
    if (isText(com::get(*options, member.name))) {
      const std::optional<std::string> text = settings.text(keyOf(filter), member.name);
      if (text) com::put(*options, member.name, *text);
    } else if (const auto number = settings.number(keyOf(filter), member.name)) {
      com::put(*options, member.name, std::int32_t(*number));
    }
  }
  return options;
}

void rememberOptions(const filters::Filter& filter, IDispatch& options) {
  Settings settings(g_pVGApp->settingsFile());
  for (const com::Member& member : options.GetTypeInfo().members()) {
    if (!isRemembered(member)) continue;
    const VARIANT value = com::get(options, member.name);
    if (isText(value)) {
      settings.set(keyOf(filter), member.name, value.toText());
    } else {
      settings.set(keyOf(filter), member.name, std::int64_t(value.toInteger()));
    }
  }
  (void)settings.save();
}

bool letPluginAsk(const filters::Filter& filter, const filters::WriteRequest& request) {
  const auto* const plugin = dynamic_cast<const filters::PluginFilter*>(&filter);
  if (!plugin || !request.options) return true;
  const Result asked = plugin->askOptions(*request.options, *request.colours);
  if (asked) rememberOptions(filter, *request.options);
  return reportUnlessCancelled(asked);
}
