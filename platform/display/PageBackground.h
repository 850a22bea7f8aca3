// What covers the paper of a page behind everything else: a colour, or an image side by side.
#pragma once

#include <optional>

#include "display/Port.h"
#include "display/Scene.h"

namespace display {

/// That of the page or, where it has none, of all pages. Nothing for white paper. With `bleed` it
/// goes so far beyond the paper, but not over a page that faces it.
std::optional<DrawnPath> pageBackground(const document::Version& version,
                                        const document::Node& page, std::int32_t bleed = 0);

/// The same for a picture of the page; `offset` as in ShownPage.
std::optional<Decoration> paintedBackground(const document::Version& version,
                                            const document::Node& page, Point offset,
                                            std::shared_ptr<const colour::Conversion> colours,
                                            std::int32_t bleed = 0);

}  // namespace display
