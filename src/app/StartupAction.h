// What the user sees first.
#pragma once

/// The numbers stand in the settings.
enum class StartupAction {
  ask = 0,
  newDrawing = 1,
  open = 2,
  lastDrawing = 3,
  fromTemplate = 4,
  tutorial = 5,
  nothing = 6,
  news = 7,
  script = 8,
  webPage = 9,
};
