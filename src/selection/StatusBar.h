// What the displays of the status bar show at the moment.
#pragma once

#include <optional>
#include <string>

#include "framework/Fields.h"

namespace status {

/// Work in progress, news, what a tool measures, what is selected or what will be drawn: the first
/// of these that there is.
framework::Choice information();
/// What is selected, whatever else there is to tell.
framework::Choice selected();
std::optional<double> progress();
framework::Choice details();
framework::Choice prompt();
/// What goes on since the user has begun it, such as a recording. It stands there as long, whatever
/// else there is to tell; empty at its end.
framework::Choice goingOn();
void setGoingOn(std::string text, std::string icon);
/// What the user is asked for, by a macro that waits: as long as this lives, it stands in place of
/// what tools say.
class Request {
 public:
  explicit Request(std::string text);
  ~Request();
  Request(const Request&) = delete;

 private:
  std::string before_;
};

/// What the pointer has snapped to.
framework::Choice cursorTarget();
framework::Choice position();
framework::Choice plane();
framework::Choice snapModes();

/// Of the selection, or what the eyedropper holds.
framework::Choice fill();
framework::Choice outline();

}  // namespace status
