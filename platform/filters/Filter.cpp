#include "filters/Filter.h"

#include "base/Strings.h"
#include "filters/LinkedPictures.h"
#include "names/texts/drawing.h"

namespace filters {

Outcome<Seen> WriteRequest::seen(Progress& progress) const {
  const auto* const drawing = std::get_if<Outgoing>(&content);
  if (!drawing) return Result::failure(texts::formatNoDrawing);
  LinkedPictures own;
  return drawing->seen(pictures ? *pictures : own, progress);
}

}  // namespace filters
