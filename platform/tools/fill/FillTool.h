// Lays colours that run into each other over an object.
#pragma once

/// Makes the tool known. Once, before any view is made.
#include <cstddef>
#include <optional>

void InitializeFillTool();

/// Which stop of the selected object's gradient the user has chosen by its end of the arrow; none
/// while another tool is in use.
std::optional<std::size_t> chosenStopOfGradient();
