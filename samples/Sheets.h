// The templates that the program brings.
#pragma once

#include <string>
#include <vector>

#include "document/Draft.h"

namespace samples {

struct Sheet {
  /// The folder of its category.
  std::string category;
  std::string name;
  std::string description;
  document::Drawing drawing;
};

std::vector<Sheet> sheets();

}  // namespace samples
