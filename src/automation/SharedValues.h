// What components of the program's family ask the program and its drawings by fixed identities,
// through INubixCmn_Object: {A2524Fxx-50C1-11D3-8EA3-0090271BECDD}, where xx is one of the numbers
// below.
#pragma once

#include <optional>

#include "com/Variant.h"

class WVGDoc;

enum class SharedValue {
  // Of the program.
  productClass = 0x21,
  settingsKey = 0x22,
  executable = 0x27,
  productName = 0x28,
  filePattern = 0x29,
  mitreLimit = 0x2B,
  version = 0x2E,
  // Of a drawing. Pages count from 1, lengths are in document units.
  title = 0x60,
  paperSize = 0x61,
  pageCount = 0x62,
  currentPage = 0x63,
  pageLabels = 0x65,
  paperSizes = 0x66,
  author = 0x68,  ///< or whoever uses the program
  keywords = 0x69,
  subject = 0x6A,
  shownPages = 0x6B,  ///< counted from 0
  rulerUnit = 0x6C,
  origin = 0x6D,
  pageLayout = 0x6E,
  bleed = 0x70,
  objectCounts = 0x71,  ///< for each page its number, False, and how many objects it has
};

GUID identityOf(SharedValue value);

/// As they are now; none for other identities.
std::optional<VARIANT> sharedByProgram(const GUID& id);
std::optional<VARIANT> sharedByDrawing(WVGDoc& document, const GUID& id);
