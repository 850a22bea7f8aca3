/*
 * Turns the choices of a web export into the numbered fields of a preset and back. One walk over
 * the fields, visitFields, serves both ways: writing visits each field once, while reading repeats
 * the walk for each entry in the content and takes the field whose number matches. An applied
 * preset goes straight into the open export, or waits as text until setOpenExport names the next
 * one. The open export is only pointed to, so null must be set before it goes away.
 */
#include "module/web/ExportPresets.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Strings.h"
#include "base/Wire.h"
#include "module/frame/CPresetManager.h"
#include "names/texts/styles.h"
#include "names/texts/web.h"

namespace web {

namespace {

constexpr const char* className = "CHTMLPresetInfo";

WebExport* openExport = nullptr;
/// Chosen while none was open: the content of a preset, with which the next one begins.
std::string waiting;

/// All that a preset keeps, each under the number that stands in the files. The layout belongs to
/// the drawing, and passwords are kept nowhere.
template <class Visit>
void visitFields(WebExport& choice, const Visit& visit) {
  WHTMLExportSettings& all = choice.all.settings;
  // These numbers are the layout of saved presets: giving one to another field would load old
  // files into the wrong place, so a new field needs an unused number.
  visit(1, choice.uploads);
  visit(2, choice.server.name);
  visit(3, choice.server.folder);
  visit(4, choice.server.user);
  visit(5, all.pictures.format);
  visit(6, all.pictures.quality);
  visit(7, all.pictures.isInterlaced);
  visit(8, all.dotsPerInch);
  visit(9, all.isSmooth);
  visit(10, all.resamplesBitmaps);
  visit(11, choice.folder);
  visit(12, all.hasFolderForEachPage);
  visit(13, all.pictureFolder);
  visit(14, choice.replaces);
  visit(15, all.keepsBitmaps);
  visit(16, all.keepsLinkedFiles);
  visit(17, all.textAsPicture);
  visit(18, all.hasClientMaps);
  visit(19, all.hasServerMaps);
  visit(20, all.areServerMapsCern);
  visit(21, all.hasNamedRules);
  visit(22, all.hasStyleFile);
  visit(23, choice.opensBrowser);
  visit(24, all.hasStatistics);
  visit(25, all.embedsFonts);
  visit(26, all.hasScripts);
}

/// Whether a field says where the pages go.
bool isDestination(std::uint32_t field) {
  // Fields 1 to 4 are the upload switch and the server; the folder came to stand apart, at 11. Any
  // further destination must be named here, or addUsualPreset would write it down.
  return field <= 4 || field == 11;
}

struct Writing {
  wire::Writer& out;

  void operator()(std::uint32_t field, bool value) const { out.integer(field, value); }
  void operator()(std::uint32_t field, int value) const { out.integer(field, value); }
  void operator()(std::uint32_t field, PictureFormat value) const {
    out.integer(field, int(value));
  }
  void operator()(std::uint32_t field, const std::string& value) const { out.text(field, value); }
  void operator()(std::uint32_t field, const std::filesystem::path& value) const {
    out.text(field, value.string());
  }
};

/// Takes the field at which the reader stands.
struct Reading {
  wire::Reader& in;

  void operator()(std::uint32_t field, bool& value) const {
    if (in.field() == field) value = in.integerBetween(0, 1) != 0;
  }
  void operator()(std::uint32_t field, int& value) const {
    constexpr int most = 2400;
    if (in.field() == field) value = int(in.integerBetween(1, most));
  }
  void operator()(std::uint32_t field, PictureFormat& value) const {
    if (in.field() == field) value = PictureFormat(in.integerBetween(0, int(PictureFormat::png)));
  }
  void operator()(std::uint32_t field, std::string& value) const {
    if (in.field() == field) value = in.text();
  }
  void operator()(std::uint32_t field, std::filesystem::path& value) const {
    if (in.field() == field) value = in.text();
  }
};

PresetFile presentSettings(WVGDoc& document) {
  PresetFile preset{.className = className, .type = exportPresetType};
  wire::Writer out;
  WebExport present = openExport ? *openExport : exportOf(document);
  visitFields(present, Writing{out});
  preset.content = out.take();
  return preset;
}

/// False for a damaged preset, which changes nothing.
bool take(const std::string& content, WebExport& choice) {
  // Fields are read into a copy, which replaces the choice only when the reader found the whole
  // content in order. A field that the content lacks keeps its value, and of one that comes twice
  // the later counts.
  WebExport changed = choice;
  wire::Reader in(content);
  while (in.next()) visitFields(changed, Reading{in});
  if (in.ok()) choice = std::move(changed);
  return in.ok();
}

Result applySettings(WVGDoc&, const std::filesystem::path& file) {
  const auto preset = readPreset(file);
  if (!preset) return preset.result();
  // With nothing open the preset is still read, into a throwaway, so that a damaged one is
  // reported now instead of waiting.
  WebExport none;
  if (preset->className != className || !take(preset->content, openExport ? *openExport : none))
    return Result::failure(texts::presetDamaged);
  waiting = openExport ? "" : preset->content;
  return {};
}

}  // namespace

void addUsualPreset() {
  CPresetManager& manager = CPresetManager::ofProgram();
  const std::string name = loadString(texts::htmlUsualPreset);
  const auto& all = manager.presets(exportPresetType);
  if (std::ranges::count(all, name, &Preset::name) > 0) return;
  WebExport usual;
  wire::Writer out;
  visitFields(usual, [&out](std::uint32_t field, auto& value) {
    // With the destinations left out, applying this preset keeps the server and folder of the open
    // export, because take changes only what it finds.
    if (!isDestination(field)) Writing{out}(field, value);
  });
  const std::string current = manager.GetCurrentPreset(exportPresetType);
  const Result saved =
      manager.SavePreset(exportPresetType, name,
                         {.className = className, .type = exportPresetType, .content = out.take()});
  if (!saved) logWarning(saved.reason());
  // Set again even after a failed save, so that adding the preset does not change which one is
  // current.
  manager.SetCurrentPreset(exportPresetType, current);
}

void setOpenExport(WebExport* choice) {
  openExport = choice;
  // The exchange empties what waited, so that it counts for one export only; null leaves it
  // waiting. The result needs no look, as applySettings has already read the same content without
  // failure.
  if (choice) take(std::exchange(waiting, {}), *choice);
}

void installExportPresets() {
  // It can be applied at any time, since applySettings lets it wait when no export is open.
  CPresetManager::ofProgram().add({.type = exportPresetType,
                                   .folder = "HTML Export",
                                   .caption = texts::htmlTitle,
                                   .canApply = [] { return true; },
                                   .apply = &applySettings,
                                   .present = &presentSettings});
}

}  // namespace web
