// A page of the manual that lists all that macros know, made from the same tables that they use.
#pragma once

#include <string>

#include "macros/Surroundings.h"

namespace macros {

/// "SetSize(Width As Double, Height As Double)"
std::string signatureOf(const com::Member& member);

/// In Markdown.
std::string referenceOf(const Surroundings& surroundings);

}  // namespace macros
