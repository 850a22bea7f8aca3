/*
 * Hands a picture to a filter plug-in piece by piece and gathers its changes in a copy, so the
 * original stays as it is. begin() checks that both suit each other and fills block_, through
 * which host and plug-in talk; askParameters() may come before run(). run() then goes through
 * prepare, start, continue and finish. Between the calls advance() writes the last output piece
 * into result_ and alpha_ and fills the buffers for the areas asked for next.
 */
#include "plugins/FilterRun.h"

#include <algorithm>
#include <cerrno>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/bitmap-effects.h"
#include "plugins/Parameters.h"

namespace plugins {

namespace {

/// Without cancelling it a plug-in that never ends would keep the program busy for ever.
constexpr int mostCalls = 10'000'000;

Outcome<raster::Builder> copied(const raster::Image& image) {
  auto made = raster::Builder::make(image.kind(), image.size(), image.planes());
  if (!made) return made;
  made->properties = image.properties();
  for (int y = 0; y < image.height(); ++y) {
    std::copy_n(image.row(y), image.rowBytes(), made->row(y));
  }
  return made;
}

/// Where a selection shows less, more is left of the old pixels.
void keepOutside(raster::Builder& result, const raster::Image& old,
                 const raster::Image& selection) {
  const bool isDeep = old.bitsPerPlane() == 16;
  const int samples = old.width() * old.planes();
  for (int y = 0; y < old.height(); ++y) {
    const std::uint8_t* const part = selection.row(y);
    const auto blend = [&](auto* now, const auto* before) {
      for (int i = 0; i < samples; ++i) {
        // The samples of a pixel lie side by side, so i / planes is its place in the mask, which
        // has one byte for each pixel. With a share of 51, new 200 and old 100 give (200 * 51 +
        // 100 * 204) / 255 = 120. Samples of 16 bits fit too, as 65535 * 255 is well within an
        // int.
        const int share = part[i / old.planes()];
        now[i] = (now[i] * share + before[i] * (255 - share)) / 255;
      }
    };
    if (isDeep) {
      blend(reinterpret_cast<std::uint16_t*>(result.row(y)),
            reinterpret_cast<const std::uint16_t*>(old.row(y)));
    } else {
      blend(result.row(y), old.row(y));
    }
  }
}

}  // namespace

Outcome<std::unique_ptr<FilterRun>> FilterRun::begin(
    const Description& plugin, const FilterSubject& subject,
    std::shared_ptr<const colour::Conversion> colours) {
  const auto mode = modeOf(*subject.image);
  // Places in a palette and single bits can't be blended.
  const bool canSelect =
      !subject.selection ||
      (subject.selection->isMask() && subject.selection->size() == subject.image->size() &&
       mode != pluginIndexed && mode != pluginBlackWhite);
  // The mode is tested first, because a picture without one has nothing to pass to takes().
  if (!mode || !plugin.takes(*mode) || !canSelect) {
    return Result::failure(filled(loadString(texts::pluginUnsuitable), {plugin.name}), ENOTSUP);
  }
  auto loaded = Loaded::load(plugin);
  if (!loaded) return loaded.result();
  // Made on the heap and not moved afterwards: the services keep a pointer to themselves, and
  // their callback one to this run.
  std::unique_ptr<FilterRun> run(new FilterRun(*std::move(loaded), subject, std::move(colours)));
  run->describe(plugin.changesTransparency);
  return run;
}

FilterRun::FilterRun(Loaded plugin, const FilterSubject& subject,
                     std::shared_ptr<const colour::Conversion> colours)
    : plugin_(std::move(plugin)),
      subject_(subject),
      colours_(std::move(colours)),
      services_(*colours_) {
  // So the plug-in can fetch its next pieces from within a call, by the same way run() takes
  // between calls.
  services_.advance = [this] { return advance(); };
}

void FilterRun::describe(bool changesTransparency) {
  const raster::Image& image = *subject_.image;
  block_.host = services_.host();
  block_.picture = described(image);
  PixelRect area = subject_.area.isEmpty() ? image.area() : subject_.area;
  // Cut only after the empty area has been replaced, so an area wholly outside the picture ends up
  // empty instead of standing for all of it.
  area = area.intersected(image.area());
  block_.area = {area.left, area.top, area.right, area.bottom};
  block_.hasTransparency = changesTransparency && image.alpha() && image.bitsPerPlane() == 8;
  block_.hasMask = subject_.selection != nullptr;
  std::ranges::fill(block_.background, std::uint8_t(255));
}

Result FilterRun::askParameters(std::string& parameters) {
  putParameters(parameters, block_);
  services_.mayAsk = true;
  const Result asked = plugin_.call(filterParameters, &block_);
  // Asking is allowed for this one call only; run() may be in another thread, where no dialog may
  // open.
  services_.mayAsk = false;
  if (asked) parameters = parametersIn(block_);
  return asked;
}

Outcome<raster::ImagePtr> FilterRun::run(const std::string& parameters, Progress* progress) {
  const raster::Image& image = *subject_.image;
  putParameters(parameters, block_);
  services_.progress = progress;
  auto result = copied(image);
  if (!result) return result.result();
  result_ = *std::move(result);
  if (block_.hasTransparency) {
    auto alpha = copied(*image.alpha());
    if (!alpha) return alpha.result();
    alpha_ = *std::move(alpha);
  }

  Result done = plugin_.call(filterPrepare, &block_);
  if (done) done = plugin_.call(filterStart, &block_);
  // The plug-in asks for pieces by setting areas, and leaving all three empty is how it says that
  // it is done.
  const auto asks = [this] {
    return !isEmpty(block_.input.area) || !isEmpty(block_.output.area) ||
           !isEmpty(block_.mask.area);
  };
  for (int calls = 0; done && asks(); ++calls) {
    const bool isOver = calls == mostCalls || (progress && progress->isCancelled());
    if (isOver) done = Result::cancelled();
    // Comes before each continue call, which is to find its buffers filled. Once done holds a
    // failure, the steps after it are skipped and the loop ends.
    if (done && advance() != pluginDone) done = Result::failure(texts::pluginAsksNonsense);
    if (done) done = plugin_.call(filterContinue, &block_);
  }
  // It may tidy up whatever has happened, and what it was changing last belongs to the picture.
  block_.input.area = block_.output.area = block_.mask.area = {};
  if (done) (void)advance();
  // Called after a failure or a cancel as well. The earlier failure is the one returned.
  const Result finished = plugin_.call(filterFinish, &block_);
  services_.setProgress(1, 1);
  if (!done || !finished) return done ? finished : done;
  // Blended once, at the very end. The plug-in may fetch and change an area several times, and
  // blending each piece would count the share again every time.
  if (subject_.selection) keepOutside(*result_, image, *subject_.selection);
  if (alpha_) result_->properties.alpha = alpha_->finish();
  return result_->finish();
}

int FilterRun::fetch(PluginPixels& pixels, const Rows* from, std::vector<std::uint8_t>& buffer) {
  // Stays null for an empty area, a missing source or a failure, so the plug-in doesn't get a
  // pointer left from an earlier piece.
  pixels.data = nullptr;
  if (isEmpty(pixels.area) || !from) return pluginDone;
  // Transparency counts as one more plane besides those of the colours.
  const int planes = from->planes + (from->alpha ? 1 : 0);
  const auto bytes =
      isPossible(pixels, planes) ? layOut(pixels, raster::bitsPerPlane(from->kind)) : std::nullopt;
  if (!bytes) return pluginFailed;
  try {
    // The size follows from what the plug-in asks for, so running out of memory is answered with a
    // code and not left to end the run.
    buffer.resize(*bytes);
  } catch (const std::bad_alloc&) {
    return pluginOutOfMemory;
  }
  pixels.data = buffer.data();
  copyOut(*from, pixels);
  return pluginDone;
}

int FilterRun::advance() {
  // There is no result before run() has made one, so asking for pieces while the parameters are
  // chosen fails.
  if (!result_) return pluginFailed;
  const Rows result = Rows::of(*result_, alpha_ ? &*alpha_ : nullptr);
  // Must come before the fetches: they fill output_ anew, which holds these changes, and the next
  // output piece has to show them already.
  if (pending_) copyIn(*pending_, result);
  pending_.reset();

  // Input comes from the untouched original, while output is filled from the result so far.
  Rows source = Rows::of(*subject_.image);
  if (!block_.hasTransparency) source.alpha = {};
  const std::optional<Rows> selection =
      subject_.selection ? std::optional(Rows::of(*subject_.selection)) : std::nullopt;
  // Single pixels between others could not be written back.
  block_.output.step = 1;
  int done = fetch(block_.input, &source, input_);
  if (done == pluginDone) done = fetch(block_.mask, selection ? &*selection : nullptr, mask_);
  if (done == pluginDone) done = fetch(block_.output, &result, output_);
  // A copy of the description, since the plug-in sets the area in block_ for its next piece before
  // this one is written back.
  if (done == pluginDone && block_.output.data) pending_ = block_.output;
  return done;
}

}  // namespace plugins
