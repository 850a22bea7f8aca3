// The formats of pictures on web pages, by the names under which the user knows them.
#pragma once

#include <string>
#include <vector>

#include "module/web/Publication.h"
#include "raster/Image.h"
#include "surface/Bitmap.h"

class WPrefsDoc;

namespace web {

struct NamedChoice {
  std::string name;
  PictureChoice choice;
};

/// From the presets that the program brings or the user has; never none.
const std::vector<NamedChoice>& pictureChoices();
/// Whether the user has ever said how the images of a drawing shall be.
bool hasChosenPictures(const WPrefsDoc& preferences);
/// What the drawing's preferences say; without a choice what suits drawings best.
PictureChoice usualPictures(const WPrefsDoc& preferences);
/// Keeps the choice under the name that comes nearest to it.
void setUsualPictures(WPrefsDoc& preferences, const PictureChoice& choice);

/// As it fits into a room on the screen; never larger than it is.
CBitmap shrunk(const raster::Image& image, PixelSize room);
/// "800 × 600 pixels, 24 KB".
std::string sizeWords(const raster::Image& image, std::uint64_t bytes);

}  // namespace web
