#include "module/bitmaps/ImageFilters.h"

#include <cerrno>

#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/Log.h"
#include "document/PictureLinks.h"
#include "document/TransactionRow.h"
#include "document/operations/BitmapEffects.h"
#include "document/operations/shapes/PagePaths.h"
#include "document/preferences/OwnPreferences.h"
#include "module/app/WVGApp.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/KeptSettings.h"
#include "module/docview/DocumentCommands.h"
#include "names/commands.h"
#include "names/texts/bitmap-effects.h"
#include "panels/ColourDialog.h"
#include "plugins/FilterRun.h"
#include "tools/base/Creation.h"

Result LogBmpPlugins(const document::Subject& bitmaps, IDrawBitmapPluginData data) {
  return document::log(bitmaps, 346, data);
}

namespace {

using document::operations::NewPixels;
using plugins::Description;

std::vector<const Description*> filters() {
  std::vector<const Description*> found;
  for (const Description& plugin : plugins::installed()) {
    if (plugin.kind == Description::Kind::filter) found.push_back(&plugin);
  }
  return found;
}

const Description* filterOf(UINT command) {
  const std::vector<const Description*> all = filters();
  const std::size_t place = command - cmd::firstImageFilter;
  return place < all.size() ? all[place] : nullptr;
}

/// The selected bitmaps, also those in groups; none where the filter doesn't suit one of them.
std::vector<EffectTargets::Bitmap> targetsOf(const WVGDoc& drawing, const Description& filter) {
  std::vector<EffectTargets::Bitmap> bitmaps;
  const document::Version& version = drawing.version();
  for (const document::NodeId id : objectsIn(version, drawing.selection().ids())) {
    const document::Node& node = *version.find(id);
    if (!hasOwnPixels(node) || node.flags.locked) return {};
    const auto mode = plugins::modeOf(*node.details->image);
    if (!mode || !filter.takes(*mode)) return {};
    bitmaps.push_back({id, node.details->image});
  }
  return bitmaps;
}

Result applyFilter(document::Work& work, IDrawBitmapPluginData& data) {
  const auto all = filters();
  const auto filter = std::ranges::find(all, data.filter, &Description::name);
  if (filter == all.end())
    return Result::failure(filled(loadString(texts::pluginNotLoaded), {data.filter}));
  std::vector<EffectTargets::Bitmap> bitmaps;
  for (const document::NodeId id : objectsIn(work.version(), work.nodes)) {
    const document::Node& node = work.node(id);
    if (hasOwnPixels(node)) bitmaps.push_back({id, node.details->image});
  }
  document::operations::PixelsOfBitmaps made;
  const Result done =
      document::operations::runLongWork(data.filter, [&](Progress& progress) -> Result {
        progress.setTotal(bitmaps.size() * plugins::HostServices::steps);
        for (const auto& [id, image] : bitmaps) {
          const auto run = plugins::FilterRun::begin(**filter, {.image = image}, data.colours);
          const auto next =
              run ? NewPixels::of((*run)->run(data.parameters, &progress)) : run.result();
          if (!next) return next.result();
          made.emplace(id, *next);
        }
        return {};
      });
  if (!done) return done;
  return document::operations::replaceImages(
      work, [&](const document::Node& node) -> Outcome<NewPixels> { return made.at(node.id); });
}

/// What the filter wants to know, as text: its bytes may be any.
std::string toHex(const std::string& bytes) {
  constexpr char digits[] = "0123456789abcdef";
  std::string text;
  // Most of the room is empty.
  const std::size_t last = bytes.find_last_not_of('\0');
  for (const char c : bytes.substr(0, last == bytes.npos ? 0 : last + 1)) {
    text += {digits[std::uint8_t(c) >> 4], digits[std::uint8_t(c) & 15]};
  }
  return text;
}
std::string fromHex(const std::string& text) {
  std::string bytes;
  for (std::size_t i = 0; i + 1 < text.size(); i += 2) {
    bytes += char(std::strtol(text.substr(i, 2).c_str(), nullptr, 16));
  }
  return bytes;
}

void runFilter(WVGDoc& drawing, UINT command) {
  const Description* const filter = filterOf(command);
  const auto targets = filter ? targetsOf(drawing, *filter) : std::vector<EffectTargets::Bitmap>();
  if (targets.empty()) return;
  KeptSettings kept("Filter " + filter->name);
  IDrawBitmapPluginData data{.filter = filter->name,
                             .parameters = fromHex(kept.get().value_or("")),
                             .colours = g_pVGApp->GetAppColorInfo().conversion()};
  {
    const auto asked =
        plugins::FilterRun::begin(*filter, {.image = targets[0].image}, data.colours);
    if (!asked) return tools::report(asked.result());
    const Result answered = (*asked)->askParameters(data.parameters);
    if (answered.systemError() == ECANCELED) return;
    if (!answered) return tools::report(answered);
    kept.set(toHex(data.parameters));
  }
  tools::report(LogBmpPlugins(drawing, data));
}

void updateFilter(WVGDoc& drawing, CCmdUI& ui) {
  const Description* const filter = filterOf(ui.m_nID);
  if (!filter) return ui.Enable(false);
  ui.SetText(filter->category.empty() ? filter->name : filter->category + ": " + filter->name);
  ui.Enable(!targetsOf(drawing, *filter).empty());
}

}  // namespace

void installImageFilters() {
  plugins::setLeftOut([](const std::filesystem::path& library) {
    return document::isPluginLeftOut(g_pVGApp->GetAppPrefs(), library);
  });
  plugins::setColourDialog([](const std::string&, colour::Colour& colour) {
    ColourDialog dialog(colour);
    if (dialog.DoModal() != IDOK) return false;
    colour = dialog.colour;
    return true;
  });
  document::provide<&applyFilter>(346, document::onNodes, document::repeatable);
  addCommands<WVGDoc>([](DocumentCommands& map) {
    map.commands(cmd::firstImageFilter, cmd::lastImageFilter, &runFilter)
        .updates(cmd::firstImageFilter, cmd::lastImageFilter, &updateFilter);
  });
}
