// Fills and outlines as macros set them.
#pragma once

#include "fills/Fill.h"
#include "fills/Outline.h"
#include "fills/Placement.h"
#include "fills/WOutlineFlags.h"
#include "module/recording/VBARecord.h"
#include "text/Story.h"

/// What a look is given to.
struct Painted {
  Objects objects;
  /// Of the only one, a text: these letters alone.
  std::optional<text::Range> letters = {};

  VBARecord::Named named(VBARecord& macro, unsigned how = VBARecord::anyhow) const;
  /// One statement on them: "Fill.ApplyNoFill". Ranges may know it under another name.
  void call(VBARecord& macro, std::string_view member, std::string_view memberOfRange = {},
            unsigned how = VBARecord::anyhow) const;
};

/// Throws Unrecordable, for a fill that macros can't make.
void RecordFill(VBARecord& macro, const Painted& painted, const fills::Fill& fill);
/// Only the parts that the flags name. Width and angle of the nib are those on the page.
void RecordOutline(VBARecord& macro, const Painted& painted, const fills::Outline& outline,
                   WOutlineFlags parts, unsigned how = VBARecord::anyhow);
/// That of an object, or of its letters, as macros tell it.
fills::Outline outlineToTell(const fills::OutlinePtr& kept, const document::Node& object);
/// The arguments that set these parts: "LineCaps:=kvtOutlineRoundLineCaps".
std::string outlineArguments(const VBARecord& macro, const fills::Outline& outline,
                             WOutlineFlags parts);
/// "OutlineStyles(0)"
std::string outlineStyleText(const fills::Outline& outline);
/// Of a printing ink: what sets its halftone screen.
std::string screenText(const fills::Screen& screen);

/// From 0 for black to 255: how much of an object is there.
int greyLevel(const colour::Colour& colour);
/// As the page shows it. The frame here and below is that of the first object, as the macro sees
/// them.
std::string angleText(const fills::Fountain& fountain, const fills::Frame& frame);
/// How the tiles of a pattern or a texture lie, inside a block on it.
void writeTiles(VBARecord& macro, const fills::Fill& fill, const fills::Frame& frame);
/// A pattern of two colours as a text; a long one gets a variable.
std::string canvasText(VBARecord& macro, const fills::DotPattern& pattern);
/// What is set in a texture, inside a block on it.
void writeTextureDetails(VBARecord& macro, const fills::Fill& fill, const fills::Frame& frame);
/// As many as macros can ask for: finer ones look the same.
constexpr int mostFountainSteps = 256;
/// The colours between the ends, and where both ends lie, inside a block on the fountain.
void writeFountainDetails(VBARecord& macro, const fills::Fountain& fountain,
                          const fills::Frame& frame, bool isGrey);
