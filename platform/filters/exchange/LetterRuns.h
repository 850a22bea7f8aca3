// Letters of laid out text as lines of letters in one format.
#pragma once

#include <functional>

#include "display/Port.h"
#include "filters/foreign/Port.h"

namespace filters {

/// Calls `see` with each run of letters that stand on one straight line. Fill and outline of the
/// text are left empty; the format tells them, which may be null.
void forEachRun(
    const display::DrawnText& text,
    const std::function<void(foreign::Text run, const text::CharacterFormat* format)>& see);

}  // namespace filters
