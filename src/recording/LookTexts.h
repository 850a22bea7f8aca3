// Fills and outlines as macros set them.
#pragma once

#include "fills/Fill.h"
#include "fills/Outline.h"
#include "fills/WOutlineFlags.h"
#include "module/recording/VBARecord.h"

/// Throws Unrecordable, before anything is written, for a fill that macros can't make.
void RecordFill(VBARecord& macro, const Objects& objects, const fills::Fill& fill);
/// Only the parts that the flags name.
void RecordOutline(VBARecord& macro, const Objects& objects, const fills::Outline& outline,
                   WOutlineFlags parts);
/// "OutlineStyles(0)"
std::string outlineStyleText(const fills::Outline& outline);
/// Of a printing ink: what sets its halftone screen.
std::string screenText(const fills::Screen& screen);
