// What a list shows where the selected objects differ.
#pragma once

#include "base/Strings.h"
#include "framework/Fields.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/status.h"

inline framework::Choice variousChoice() {
  return {GetActiveVGDoc() ? loadString(texts::statusDiffers) : "", ""};
}
