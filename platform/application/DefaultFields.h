// The data fields that new drawings begin with. They are kept in a file of the user's.
#pragma once

#include "document/DataFields.h"

/// Null for the usual ones.
std::shared_ptr<const document::DataFields> defaultDataFields();
/// The user has changed the fields of a drawing. New drawings have those from now on that have
/// become usual, and no longer those that have ceased to be or are gone. What else has changed of a
/// usual field changes there too, and nothing more: the drawing may be another user's.
Result keepDefaultDataFields(const document::DataFields& before, const document::DataFields& now);
