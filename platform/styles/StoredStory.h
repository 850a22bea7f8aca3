// Stories and the frames they run through as bytes: in drawings and on the clipboard.
#pragma once

#include <memory>
#include <vector>

#include "base/Wire.h"
#include "text/Frame.h"
#include "text/Story.h"

namespace styles {

/// Formats that stretches of the text share are written once.
void write(wire::Writer& out, std::uint32_t field, const text::Story& story);
/// Null, and a reader that has failed, when the bytes are damaged.
std::shared_ptr<const text::Story> readStory(wire::Reader& in);

void write(wire::Writer& out, std::uint32_t field, const text::Frame& frame);
void read(wire::Reader& in, text::Frame& frame);

}  // namespace styles
