// Fills and outlines as bytes: in drawings, presets, style sheets and on the clipboard.
//
// What a newer version has added is kept and written again. Damaged bytes give a failure.
#pragma once

#include <string>
#include <string_view>

#include "base/Result.h"
#include "base/Wire.h"
#include "fills/Arrowhead.h"
#include "fills/Fill.h"
#include "fills/Lens.h"
#include "fills/WideLine.h"
#include "raster/Image.h"

namespace fills {

std::string toBytes(const Fill& fill);
std::string toBytes(const Outline& outline);
Outcome<Fill> fillFrom(std::string_view bytes);
Outcome<Outline> outlineFrom(std::string_view bytes);

/// For larger values that hold fills, outlines and their parts: a write() for each, and a read()
/// that makes the reader of the surrounding value fail when the bytes are damaged. The attachments
/// of writers and readers, if they have any, are images.
void write(wire::Writer& out, std::uint32_t field, const colour::Colour& colour);
void write(wire::Writer& out, std::uint32_t field, const geometry::Path& path);
/// As it is, not compressed. Packed later, photographs take half the room if they are written as
/// the differences of their pixels.
enum class Pixels { plain, differences };
void write(wire::Writer& out, std::uint32_t field, const raster::Image& image,
           Pixels ofPhotographs = Pixels::plain);
void write(wire::Writer& out, std::uint32_t field, const Screen& screen);
void write(wire::Writer& out, std::uint32_t field, const Arrowhead& arrowhead);
void write(wire::Writer& out, std::uint32_t field, const WideLine& line);
void write(wire::Writer& out, std::uint32_t field, const Outline& outline);
void write(wire::Writer& out, std::uint32_t field, const Fill& fill);

void write(wire::Writer& out, std::uint32_t field, const Transparency& transparency);
void write(wire::Writer& out, std::uint32_t field, const Lens& lens);

void read(wire::Reader& in, colour::Colour& colour);
void read(wire::Reader& in, geometry::Path& path);
void read(wire::Reader& in, raster::ImagePtr& image);
void read(wire::Reader& in, Screen& screen);
void read(wire::Reader& in, Arrowhead& arrowhead);
void read(wire::Reader& in, WideLine& line);
void read(wire::Reader& in, Outline& outline);
void read(wire::Reader& in, Fill& fill);
void read(wire::Reader& in, Transparency& transparency);
void read(wire::Reader& in, Lens& lens);

}  // namespace fills
