// Gives objects other fills and outlines.
#pragma once

#include <functional>

#include "document/Draft.h"
#include "fills/Fill.h"
#include "fills/Outline.h"

namespace document {

/// Both answer what they got where nothing changes. Neither gets null.
struct Repainting {
  std::function<fills::FillPtr(const fills::FillPtr&)> fill;
  std::function<fills::OutlinePtr(const fills::OutlinePtr&)> outline;
};

/// An object, or a text with its letters. Answers whether anything has changed.
bool repaint(Draft& draft, NodeId object, const Repainting& repainting);

}  // namespace document
