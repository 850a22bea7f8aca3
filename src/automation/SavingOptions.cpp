#include "module/automation/SavingOptions.h"

#include <filesystem>

#include "base/Strings.h"
#include "filters/WFilterManager.h"
#include "module/automation/Bound.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/WFltSaveDlg.h"

namespace fs = std::filesystem;

namespace {

const filters::Filter& writerFor(const fs::path& file, kvtFilter number) {
  const WFilterManager& all = WFilterManager::instance();
  // Two numbers of older programs.
  int id = int(number);
  if (id == 1283) id = 1305;
  if (id == 1809) id = 819;
  const filters::Filter* const filter = id == 0 ? all.ofName(file) : all.find(id);
  if (!filter || !filter->format().canWrite) com::fail(E_INVALIDARG, "automation.no-format");
  return *filter;
}

void checkTarget(const fs::path& file, bool overwrites) {
  std::error_code none;
  if (!overwrites && fs::exists(file, none))
    com::fail(E_INVALIDARG, "automation.exists", {file.string()});
}

/// As far as the format offers it.
void choose(IDispatch& options, const char* name, VARIANT value) {
  if (options.GetTypeInfo().find(name)) com::put(options, name, std::move(value));
}

ComPtr<IDispatch> optionsFor(const filters::Filter& filter, const StructExportOptions& wanted,
                             WVGDoc& document) {
  ComPtr<IDispatch> options = filter.options();
  if (!options) return options;
  const int usual = dotsPerInch(document.version().preferences().GetHPixelResolution());
  const int resolution = wanted.resolutionX > 0 ? wanted.resolutionX : usual;
  choose(*options, "Resolution", resolution);
  choose(*options, "Width", std::max(wanted.width, 0));
  choose(*options, "Height", std::max(wanted.height, 0));
  choose(*options, "ImageType", wanted.imageType);
  choose(*options, "AntiAliased", wanted.antiAliasing != 0);
  choose(*options, "Transparent", wanted.isTransparent);
  choose(*options, "Compressed", wanted.compression != 0);
  return options;
}

}  // namespace

const com::Class& StructSaveAsOptions::type() {
  using S = StructSaveAsOptions;
  static const com::Class type(
      "StructSaveAsOptions",
      {field<&S::filter>("Filter"), field<&S::version>("Version"),
       field<&S::thumbnailSize>("ThumbnailSize"), field<&S::range>("Range"),
       field<&S::overwrites>("Overwrite"), field<&S::keepsProfile>("EmbedICCProfile"),
       field<&S::keepsMacros>("EmbedVBAProject"), field<&S::forPresentations>("IncludeNMXData")});
  return type;
}

const com::Class& StructExportOptions::type() {
  using S = StructExportOptions;
  static const com::Class type(
      "StructExportOptions",
      {field<&S::width>("Width"), field<&S::height>("Height"),
       field<&S::resolutionX>("ResolutionX"), field<&S::resolutionY>("ResolutionY"),
       field<&S::antiAliasing>("AntiAliasingType"), field<&S::overwrites>("Overwrite"),
       field<&S::imageType>("ImageType"), field<&S::isTransparent>("RasterFlag1"),
       field<&S::rasterFlag>("RasterFlag5"), field<&S::usesProfile>("UseColorProfile"),
       field<&S::compression>("Compression"), field<&S::keepsLayers>("MaintainLayers"),
       field<&S::keepsAspect>("MaintainAspect")});
  return type;
}

void saveDrawingAs(WVGDoc& document, const std::string& file, const StructSaveAsOptions& options) {
  checkTarget(file, options.overwrites);
  const kvtFilter native{WFilterManager::nativeId};
  const kvtFilter filter = options.filter == kvtFilter() ? native : options.filter;
  if (writerFor(file, filter).format().id != WFilterManager::nativeId) {
    exportDrawing(document, file, filter, options.range, *makeCom<StructExportOptions>());
    if (options.range != kvtExportRange::selection) document.SetModifiedFlag(false);
    return;
  }
  SaveChoice choice = document.file().usualChoice();
  choice.path = file;
  // 0, 1, 2, 3 for none, small, medium, large.
  constexpr int sizes[] = {0, 1, 5, 10};
  choice.thumbnailSize = sizes[std::clamp(options.thumbnailSize, 0, 3)];
  // For this one save alone: the next one writes the whole drawing again.
  choice.onlySelection = options.range == kvtExportRange::selection;
  choice.keepsMacros = options.keepsMacros;
  choice.keepsProfile = options.keepsProfile;
  const auto saved = document.file().saveWith(choice);
  const bool isDone = saved == DocumentFile::Saved::running ? document.file().finishSaving()
                                                            : saved == DocumentFile::Saved::yes;
  if (!isDone) com::fail(E_FAIL, "automation.not-saved", {file});
}

void exportDrawing(WVGDoc& document, const std::string& file, kvtFilter number,
                   kvtExportRange range, const StructExportOptions& options) {
  const filters::Filter& filter = writerFor(file, number);
  needWithin("Range", int(range), 0, 2);
  checkTarget(file, options.overwrites);
  constexpr ExportRange ranges[] = {ExportRange::allPages, ExportRange::currentPage,
                                    ExportRange::selection};
  const bool isOnePage = !filter.format().holdsPages && range == kvtExportRange::allPages;
  filters::WriteRequest request =
      exportRequestOf(document, isOnePage ? ExportRange::currentPage : ranges[int(range)]);
  request.options = optionsFor(filter, options, document);
  need(writeExport(document, filter, file, request));
}
