/*
 * Small pictures of files are made on a few background threads and handed to a window as bitmaps.
 * Painting calls of() or iconOf(), which answer at once from the kept bitmaps and queue what is
 * lacking. A worker takes a request, looks into the store on disc, makes the picture if need be
 * and posts a message. The window then calls collect(), which turns the results into bitmaps for
 * the next painting. Both sides share only Work, under its mutex; the maps, asked_ and the use
 * counter stay outside it and belong to the window's side.
 */
#include "module/scrapbook/Thumbnails.h"

#include "base/Folders.h"
#include "base/Settings.h"
#include "folders/LocalFolder.h"
#include "module/app/WVGApp.h"
#include "raster/Convert.h"
#include "raster/Transform.h"
#include "surface/DeviceContext.h"
#include "surface/Mix.h"

namespace scrapbook {
namespace {

using Clock = std::chrono::steady_clock;

// The memory limit holds for each of the two maps by itself.
constexpr std::size_t mostWanted = 400, mostMemory = 64 << 20;
constexpr std::uint64_t largestStore = 256 << 20;
constexpr int iconSide = 16, smallestWithSign = 96;
constexpr const char *settingsPart = "Icon Handler",
                     *noneFromOthers = "NoThumbnailsForNetworkedFiles";

// One store for all lists and threads, made at the first call; the language lets only one thread
// construct it.
const filters::ThumbnailStore& store() {
  static const filters::ThumbnailStore store(folders::cache() / "Thumbnails");
  return store;
}

bool isSame(const folders::Item& a, const folders::Item& b) {
  return a.changed == b.changed && a.size == b.size;
}

/// To its end: a disc may have gone while it was looked at.
bool canBeRead(const std::filesystem::path& path) {
  const auto file = InputFile::open(path);
  // Only the last byte is read. An empty file counts as readable once it opens.
  return file && (file->size() == 0 || file->read(file->size() - 1, 1));
}

/// In the middle of a square, so that names beside icons begin below each other.
raster::Picture iconOf(const raster::Picture& picture, int side) {
  const auto image = picture.pixels.empty() ? Outcome<raster::ImagePtr>(Result::failure(""))
                                            : raster::imageOf(picture);
  if (!image) return {};
  const auto small = raster::reducedTo(*image, side)->picture(0, *colour::Conversion::plain());
  raster::Picture icon{side, side, {}};
  icon.pixels.resize(std::size_t(side) * std::size_t(side));
  // The margins keep the 0 from resize() and so are transparent: 32 by 20 in a side of 32 gets
  // left 0 and top 6.
  const std::size_t left = std::size_t(side - small->width) / 2;
  const int top = (side - small->height) / 2;
  for (int y = 0; y < small->height; ++y) {
    std::copy_n(small->row(y), small->width,
                icon.pixels.begin() + std::ptrdiff_t(std::size_t(top + y) * side + left));
  }
  return icon;
}

unsigned brightnessOf(std::uint32_t pixel) {
  return ((pixel >> 16 & 0xFF) * 3 + (pixel >> 8 & 0xFF) * 6 + (pixel & 0xFF)) / 10;
}

/// Such as white icons on a white list.
bool isLostInList(const raster::Picture& picture) {
  std::uint64_t opaque = 0, bright = 0;
  for (const std::uint32_t pixel : picture.pixels) {
    opaque += pixel >> 24;
    bright += brightnessOf(pixel);
  }
  constexpr std::uint64_t most = 255;
  // A wholly transparent picture would divide by zero below; one covered to more than nine tenths
  // counts as visible on any list.
  if (opaque == 0 || opaque * 10 > picture.pixels.size() * most * 9) return false;
  constexpr int least = 50;
  const int list = int(brightnessOf(surface::toPixel(surface::Palette::current().base)));
  // Dividing by the summed alpha leaves out the transparent part, given colours already multiplied
  // by alpha: 256 opaque white pixels among 1024 give 65280 * 255 / 65280 = 255, which a white
  // list swallows.
  return std::abs(int(bright * most / opaque) - list) < least;
}

CBitmap bitmapOf(const raster::Picture& picture, double scale) {
  if (picture.pixels.empty()) return {};
  const PixelSize size{picture.width, picture.height};
  CBitmap bitmap({std::max(1, int(size.width / scale)), std::max(1, int(size.height / scale))},
                 scale);
  // The size in units is rounded down, so the pixels get the picture's own size: 101 at scale 2
  // make 50 units but stay 101 pixels.
  bitmap.picture().resize(size, scale);
  bitmap.picture().put({0, 0, size.width, size.height}, picture.pixels);
  if (!isLostInList(picture)) return bitmap;
  CBitmap standingOut(bitmap.size(), scale);
  CDC dc(standingOut);
  const PixelRect whole{0, 0, bitmap.size().width, bitmap.size().height};
  dc.FillSolidRect(whole, surface::Palette::current().label);
  dc.DrawTransparent(whole, bitmap);
  return standingOut;
}

}  // namespace

bool GetNoThumbnailsForNetworkedFiles() {
  // Without an entry in the settings the answer is yes.
  return Settings(g_pVGApp->settingsFile()).number(settingsPart, noneFromOthers).value_or(1) != 0;
}

Result SetNoThumbnailsForNetworkedFiles(bool on) {
  Settings settings(g_pVGApp->settingsFile());
  settings.set(settingsPart, noneFromOthers, on ? 1 : 0);
  return settings.save();
}

Thumbnails::Thumbnails(HWND window, UINT message) : work_(std::make_shared<Work>()) {
  work_->window = window;
  work_->message = message;
  // Set before a worker exists and not changed later, so workers read it without the lock.
  work_->readsFromOtherMachines = !GetNoThumbnailsForNetworkedFiles();
  // Static, so the store is cut down once per process, when the first list is made.
  static const Errand shrinking([](Progress&) { store().shrinkTo(largestStore); });
}

Thumbnails::~Thumbnails() = default;

// Requests already begun go on with the old side; collect() tells them by it and drops them.
void Thumbnails::setSize(int side, double scale) {
  if (side == side_ && scale == scale_) return;
  side_ = side;
  scale_ = scale;
  pictures_.clear();
  icons_.clear();
  forgetWanted();
}

void Thumbnails::forgetWanted() {
  // An empty entry means that a file gave no picture. These go, so that such files are tried
  // again, while finished pictures stay.
  for (Kept* const kept : {&pictures_, &icons_})
    std::erase_if(*kept, [](const auto& each) { return !each.second.picture; });
  const std::lock_guard lock(work_->mutex);
  work_->wanted.clear();
  work_->fresh = 0;
  asked_.clear();
}

CBitmap Thumbnails::find(Kept& kept, const folders::FolderPtr& folder, const folders::Item& item) {
  const auto found = kept.find(item.address);
  if (found == kept.end() && !showsPicture(item)) return {};
  // A changed date or size asks for a new picture while the old one is still handed out.
  if (found == kept.end() || !isSame(found->second.item, item)) ask(folder, item, &kept == &icons_);
  if (found == kept.end()) return {};
  // An old one is better than none.
  found->second.lastUse = ++uses_;
  return found->second.picture;
}

/// Asked for each file at each painting.
bool Thumbnails::showsPicture(const folders::Item& item) {
  if (item.isFolder) return false;
  const std::string ending = std::filesystem::path(item.nameOfFile()).extension().string();
  const auto known = showing_.find(ending);
  return known != showing_.end() ? known->second
                                 : showing_[ending] = filters::showsPicture(item.nameOfFile());
}

CBitmap Thumbnails::of(const folders::FolderPtr& folder, const folders::Item& item) {
  return find(pictures_, folder, item);
}

CBitmap Thumbnails::iconOf(const folders::FolderPtr& folder, const folders::Item& item) {
  return find(icons_, folder, item);
}

void Thumbnails::ask(const folders::FolderPtr& folder, const folders::Item& item, bool asIcon) {
  // An address stays in asked_ while its request is queued or being worked on, so repeated
  // paintings do not queue it twice.
  if (!asked_.insert(item.address).second) return;
  constexpr auto pause = std::chrono::milliseconds(10);
  const Clock::time_point now = Clock::now();
  // Calls at most 10 ms apart count as one painting; a longer gap starts a new one.
  const bool isNewPainting = now - std::exchange(lastAsked_, now) > pause;
  bool needsWorker = false;
  {
    const std::lock_guard lock(work_->mutex);
    // What is seen now comes before what was seen earlier, from the top down.
    if (isNewPainting) work_->fresh = 0;
    // With a and b waiting and fresh 0, c goes to place 0 and d to 1: c, d, a, b. A full queue can
    // drop the newest request itself, which leaves fresh at 401 with 400 waiting; hence the min.
    const auto place = std::min(work_->fresh, work_->wanted.size());
    work_->wanted.insert(work_->wanted.begin() + std::ptrdiff_t(place),
                         {folder, item, int(side_ * scale_), asIcon});
    work_->fresh = place + 1;
    if (work_->wanted.size() > mostWanted) {
      // Struck off asked_ too, or the next painting would take it for still waiting.
      asked_.erase(work_->wanted.back().item.address);
      work_->wanted.pop_back();
    }
    const int most = int(std::clamp(workerCount(), 1u, 4u));
    needsWorker = work_->workers < most;
    // Counted under the same mutex under which a worker finds the queue empty and signs off, so a
    // new request can't rely on a worker that is about to leave.
    if (needsWorker) ++work_->workers;
  }
  if (!needsWorker) return;
  std::erase_if(workers_, [](const Errand& each) { return each.isDone(); });
  // The thread holds its own share of Work, which therefore lives as long as the thread needs it.
  workers_.emplace_back([shared = work_](Progress& progress) { work(*shared, progress); });
}

// Runs until the queue is empty or the errand is cancelled. The mutex is held only to take a
// request and to deliver, not while files or the store are read.
void Thumbnails::work(Work& work, Progress& progress) {
  while (true) {
    Request request;
    {
      const std::lock_guard lock(work.mutex);
      if (work.wanted.empty() || progress.isCancelled()) {
        --work.workers;
        return;
      }
      request = std::move(work.wanted.front());
      work.wanted.pop_front();
      if (work.fresh > 0) --work.fresh;
    }
    const folders::Item& item = request.item;
    // With date and size in the key a changed file misses its old entry. The side is the
    // thumbnail's for icons too, so both use the same entry.
    filters::ThumbnailStore::Key key{item.address,
                                     item.changed.value_or(std::chrono::system_clock::time_point()),
                                     item.size.value_or(0), request.side};
    const std::filesystem::path path = request.folder->pathOf(item);
    // Where reading is not allowed, the store may still hold a picture from before.
    const bool mayRead =
        path.empty() || work.readsFromOtherMachines || !folders::isOnOtherMachine(path);
    std::optional<Outcome<folders::LocalFile>> file;
    if (mayRead && !path.empty()) {
      // Fetched before the store is asked, since the file that stands in decides the key. Items
      // without a path are fetched only if the store has nothing.
      file = request.folder->fetchPreview(item, progress);
      // Another file may stand for it, but only in this folder.
      if (*file && (*file)->path != path) key.address = (*file)->path.string();
    }
    std::optional<raster::Picture> picture = store().find(key);
    if (!picture) {
      // An empty picture means none. It is delivered as well, so that collect() can strike the
      // address off asked_.
      picture.emplace();
      if (mayRead) {
        if (!file) file = request.folder->fetchPreview(item, progress);
        auto made = *file ? filters::thumbnailOfFile((*file)->path, request.side, progress)
                          : Outcome<raster::Picture>(file->result());
        // What was cancelled may be incomplete, so it is neither stored nor delivered; the top of
        // the loop then signs the worker off.
        if (progress.isCancelled()) continue;
        const bool shows = made.ok();
        if (shows) picture = *std::move(made);
        // What can't be fetched or read now may come the next time.
        if (shows || (*file && canBeRead((*file)->path))) store().keep(key, *picture);
      }
    }
    // These 32 pixels become 16 units, as collect() gives icons the scale 2.
    if (request.asIcon) picture = scrapbook::iconOf(*picture, iconSide * 2);
    Made made{item, request.side, request.asIcon, std::move(*picture)};
    const std::lock_guard lock(work.mutex);
    work.made.push_back(std::move(made));
    // One message stands for all results until collect() clears isTold while it takes them; what
    // comes later posts a new one.
    if (!std::exchange(work.isTold, true)) PostMessage(work.window, work.message);
  }
}

bool Thumbnails::collect() {
  std::vector<Made> made;
  {
    const std::lock_guard lock(work_->mutex);
    made = std::exchange(work_->made, {});
    work_->isTold = false;
  }
  for (Made& each : made) {
    asked_.erase(each.item.address);
    if (each.side != int(side_ * scale_)) continue;
    CBitmap bitmap = bitmapOf(each.picture, each.asIcon ? 2 : scale_);
    if (bitmap && !each.asIcon && !each.item.sign.empty() && side_ >= smallestWithSign) {
      constexpr PixelRect corner{2, 2, 2 + iconSide, 2 + iconSide};
      CDC dc(bitmap);
      dc.FillSolidRect(corner, surface::Palette::current().base);
      dc.DrawIcon(corner, each.item.sign);
    }
    // Copied first, because the assignment moves the item away before the map looks up its key.
    const std::string address = each.item.address;
    (each.asIcon ? icons_ : pictures_)[address] = {std::move(each.item), std::move(bitmap),
                                                   ++uses_};
  }
  dropOld(pictures_);
  dropOld(icons_);
  return !made.empty();
}

void Thumbnails::dropOld(Kept& kept) const {
  const auto pixels = std::uint64_t(side_ * scale_ * side_ * scale_);
  // At side 64 and scale 1 a picture takes 16384 bytes, so 4096 may stay. Icons are counted at the
  // same size.
  const std::uint64_t mostKept = mostMemory / (pixels * sizeof(std::uint32_t));
  if (kept.size() <= mostKept) return;
  // Each use has a number of its own, so going back mostKept / 2 uses leaves about half at most,
  // and room before the next sweep. The min keeps the unsigned difference from wrapping.
  const std::uint64_t oldest = uses_ - std::min<std::uint64_t>(uses_, mostKept / 2);
  std::erase_if(kept, [&](const auto& each) { return each.second.lastUse < oldest; });
}

bool Thumbnails::isFinished() const {
  return asked_.empty();
}

}  // namespace scrapbook
