#include "module/bitmaps/ImageFilters.h"

#include <cerrno>

#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/KeyFrames.h"
#include "document/Log.h"
#include "document/PictureLinks.h"
#include "document/Reach.h"
#include "document/TransactionRow.h"
#include "document/operations/BitmapEffects.h"
#include "document/preferences/OwnPreferences.h"
#include "module/app/WVGApp.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/KeptSettings.h"
#include "module/docview/DocumentCommands.h"
#include "names/commands.h"
#include "names/texts/bitmap-effects.h"
#include "panels/ColourDialog.h"
#include "plugins/FilterRun.h"
#include "plugins/Parameters.h"
#include "tools/base/Creation.h"

Result LogBmpPlugins(const document::Subject& bitmaps, IDrawBitmapPluginData data) {
  return document::log(bitmaps, document::Operation::bitmapFilter, data);
}

namespace {

using document::operations::NewPixels;
using plugins::Description;

const std::vector<const Description*>& filters() {
  static const std::vector<const Description*> all = [] {
    std::vector<const Description*> found;
    for (const Description& plugin : plugins::installed()) {
      if (plugin.kind == Description::Kind::filter) found.push_back(&plugin);
    }
    constexpr std::size_t room = cmd::lastImageFilter - cmd::firstImageFilter + 1;
    for (std::size_t i = room; i < found.size(); ++i)
      logWarning("The menu has no room for the image filter \"" + found[i]->name + '"');
    return found;
  }();
  return all;
}

const Description* filterOf(UINT command) {
  const std::size_t place = command - cmd::firstImageFilter;
  return place < filters().size() ? filters()[place] : nullptr;
}

/// Where two have the same name, with the library of each.
std::string nameApart(const Description& filter) {
  const bool isAlone = std::ranges::count(filters(), filter.name, &Description::name) == 1;
  return isAlone ? filter.name : filter.name + " (" + filter.library.stem().string() + ')';
}

/// The selected bitmaps, also those in groups; none where the filter doesn't suit one of them.
std::vector<EffectTargets::Bitmap> targetsOf(const WVGDoc& drawing, const Description& filter) {
  std::vector<EffectTargets::Bitmap> bitmaps;
  const document::Version& version = drawing.version();
  for (const document::NodeId id :
       objectsMeant(version, document::selectedNow(drawing), document::toChange)) {
    const document::Node& node = *version.find(id);
    if (!hasOwnPixels(node)) return {};
    const auto mode = plugins::modeOf(*node.details->image);
    if (!mode || !filter.takes(*mode)) return {};
    bitmaps.push_back({id, node.details->image});
  }
  return bitmaps;
}

Result applyFilter(document::Work& work, IDrawBitmapPluginData& data) {
  const auto& all = filters();
  const auto filter = std::ranges::find_if(all, [&data](const Description* each) {
    return each->name == data.filter && each->library == data.library;
  });
  if (filter == all.end())
    return Result::failure(filled(loadString(texts::pluginNotLoaded), {data.filter}));
  std::vector<EffectTargets::Bitmap> bitmaps;
  for (const document::NodeId id : work.objects()) {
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

void runFilter(WVGDoc& drawing, UINT command) {
  const Description* const filter = filterOf(command);
  const auto targets = filter ? targetsOf(drawing, *filter) : std::vector<EffectTargets::Bitmap>();
  if (targets.empty()) return;
  KeptSettings kept("Filter " + nameApart(*filter));
  IDrawBitmapPluginData data{.filter = filter->name,
                             .library = filter->library.string(),
                             .parameters = plugins::fromText(kept.get().value_or("")),
                             .colours = g_pVGApp->GetAppColorInfo().conversion()};
  {
    const auto asked =
        plugins::FilterRun::begin(*filter, {.image = targets[0].image}, data.colours);
    if (!asked) return tools::report(asked.result());
    const Result answered = (*asked)->askParameters(data.parameters);
    if (answered.isCancelled()) return;
    if (!answered) return tools::report(answered);
    kept.set(plugins::toText(data.parameters));
  }
  tools::report(LogBmpPlugins(drawing, data));
}

void updateFilter(WVGDoc& drawing, CCmdUI& ui) {
  const Description* const filter = filterOf(ui.m_nID);
  if (!filter) return ui.Enable(false);
  const std::string name = nameApart(*filter);
  ui.SetText(filter->category.empty() ? name : filter->category + ": " + name);
  ui.Enable(!targetsOf(drawing, *filter).empty());
}

}  // namespace

void installImageFilters() {
  plugins::setLeftOut([](const std::filesystem::path& library) {
    return document::isPluginLeftOut(g_pVGApp->GetAppPrefs(), library);
  });
  plugins::setColourDialog([](const std::string& title, colour::Colour& colour) {
    ColourDialog dialog(colour, title);
    if (dialog.DoModal() != IDOK) return false;
    colour = dialog.colour;
    return true;
  });
  document::provide<&applyFilter>(document::Operation::bitmapFilter, document::onObjects,
                                  document::repeatable);
  addCommands<WVGDoc>([](DocumentCommands& map) {
    map.commands(cmd::firstImageFilter, cmd::lastImageFilter, &runFilter)
        .updates(cmd::firstImageFilter, cmd::lastImageFilter, &updateFilter);
  });
}
