// Pages and layers as bytes.
#pragma once

#include "base/Wire.h"
#include "document/LayerData.h"
#include "document/PageData.h"

namespace document {

void write(wire::Writer& out, std::uint32_t field, const PageData& data);
void read(wire::Reader& in, PageData& data);

void write(wire::Writer& out, std::uint32_t field, const LayerData& data);
void read(wire::Reader& in, LayerData& data);

}  // namespace document
