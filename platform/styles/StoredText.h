// Text attributes as bytes: in styles, stories, presets and on the clipboard.
//
// Every attribute is a field of its own, so that what a newer version adds can be told apart and
// kept.
#pragma once

#include <string>

#include "base/Wire.h"
#include "text/Attributes.h"

namespace styles {

/// Writes what the record sets.
void write(wire::Writer& out, std::uint32_t field, const TXT_Attributes& attributes,
           const std::string& unknown = {});
/// Sets what was written; fields that are not known here are added to `unknown`.
void read(wire::Reader& in, TXT_Attributes& attributes, std::string* unknown = nullptr);

/// Whole formats, without what is as in a new one.
void write(wire::Writer& out, std::uint32_t field, const text::CharacterFormat& format);
void write(wire::Writer& out, std::uint32_t field, const text::ParagraphFormat& format);
void read(wire::Reader& in, text::CharacterFormat& format);
void read(wire::Reader& in, text::ParagraphFormat& format);

}  // namespace styles
