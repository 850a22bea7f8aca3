// One fill or pen for several objects, whatever these had before.
#pragma once

#include "base/Each.h"
#include "fills/Fill.h"
#include "fills/WOutlineFlags.h"

namespace fills {

/// The same for all. Overprinting is a switch of its own, and stays.
Each<Fill> alike(const Fill& fill);
Each<Outline> alike(const Outline& pen);
/// These parts of it. Who has no line gets one where its kind is among them.
Each<Outline> alike(const Outline& pen, WOutlineFlags parts);

/// What all get of it, whatever they had. No fill where each makes something else of its own.
std::optional<Fill> givenToAll(const Each<Fill>& each);
WOutlineFlags givenToAll(const Each<Outline>& each);

}  // namespace fills
