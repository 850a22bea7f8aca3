#include "module/docview/files/Exporting.h"

#include <algorithm>
#include <cerrno>

#include "application/Desktop.h"
#include "application/Status.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "filters/exchange/Outgoing.h"
#include "module/app/Messages.h"
#include "module/app/Occasions.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/exchange.h"
#include "names/texts/print.h"

namespace {

std::string keyOf(const filters::Filter& filter) {
  return "Export/" + std::to_string(filter.format().id);
}

bool isRemembered(const com::Member& member) {
  return member.put && member.name != "Width" && member.name != "Height";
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
  const std::string name = path.filename().string();
  Announcement announcement{.occasion = Occasion::exporting,
                            .document = &document,
                            .file = path.string(),
                            .filter = filter.format().id,
                            .flag = !request.objects.empty()};
  announce(announcement);
  const Result written = answerStoppable<Result>(
      filled(loadString(texts::busyExporting), {name}),
      [&](Progress& progress) { return filter.write(path, request, progress); });
  if (written) StatusSetMessageText(filled(loadString(texts::exportDone), {name}));
  announcement.occasion = Occasion::exported;
  announce(announcement);
  return written;
}

bool exportFile(WVGDoc& document, const filters::Filter& filter, const std::filesystem::path& path,
                const filters::WriteRequest& request) {
  return reportUnlessCancelled(writeExport(document, filter, path, request));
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
    const std::optional<std::int64_t> value = settings.number(keyOf(filter), member.name);
    if (value && isRemembered(member)) com::put(*options, member.name, std::int32_t(*value));
  }
  return options;
}

void rememberOptions(const filters::Filter& filter, IDispatch& options) {
  Settings settings(g_pVGApp->settingsFile());
  for (const com::Member& member : options.GetTypeInfo().members()) {
    if (!isRemembered(member)) continue;
    settings.set(keyOf(filter), member.name,
                 std::int64_t(com::get(options, member.name).toInteger()));
  }
  (void)settings.save();
}
