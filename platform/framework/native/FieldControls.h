// The controls behind the fields of a bar.
#pragma once

#include <QWidget>

#include "framework/Commands.h"
#include "framework/Fields.h"

namespace framework {

struct FieldControl {
  QWidget* widget;
  std::function<void()> refresh;
};

/// `leave` gives the focus back to the drawing.
FieldControl makeControl(const Field& field, const Command& command, CMDIFrameWnd& frame,
                         const std::function<void()>& leave);

}  // namespace framework
