// Fields have a type, a constraint and a target too. Macros give them a meaning, so the program
// shows them only to users whose settings ask for it: "ObjectDataManagerAdvancedUI=1" below
// "[Tarmis]".
#pragma once

#include <string>

#include "document/DataFields.h"

namespace objectmanager {

bool isDataAdvanced();

constexpr int fieldTypes = 4;
/// A field without a target is for everything.
std::string targetOf(const document::DataField& field);
/// All that fields of the drawing have, sorted.
std::vector<std::string> targetsIn(const document::Version& version);

}  // namespace objectmanager
