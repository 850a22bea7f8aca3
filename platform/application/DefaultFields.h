// The data fields that new drawings begin with. They are kept in a file of the user's.
#pragma once

#include "document/DataFields.h"

/// Null for the usual ones.
std::shared_ptr<const document::DataFields> defaultDataFields();
/// Those of the fields that are usual are there from now on, the others no longer.
Result keepDefaultDataFields(const document::DataFields& fields);
