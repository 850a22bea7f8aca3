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

/// `leave` gives the focus back to the drawing. Where changes wait for others, `waits` says so:
/// then the drawing does not show either what the user is still choosing.
FieldControl makeControl(const Field& field, const Command& command, CMDIFrameWnd& frame,
                         const std::function<void()>& leave,
                         const std::function<bool()>& waits = {});

}  // namespace framework
