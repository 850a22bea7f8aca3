// What users do with objects that follow files: pictures, and files of other programs. A file that
// cannot be read keeps none of the others back; the answer names it.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "document/PictureLinks.h"
#include "filters/MovedFiles.h"
#include "module/links/FileStep.h"

namespace links {

/// Null for one that has gone.
const document::Node* nodeOf(const WNodeHandle& object);

/// Locks keep it as it is, also that of its layer. What symbols show is updated in their
/// definitions.
bool canBeUpdated(const document::Version& version, const document::Node& object);

/// Shows what is new in the files.
FileStep updateLinks(WVGDoc& document, const document::Nodes& objects);
/// The drawing holds them from now on: pictures with all their pixels, other files whole.
FileStep embedLinked(WVGDoc& document, const document::Nodes& objects);
/// The same beside the user's work. Of files that are missing he may keep what the drawing shows.
void embedBesideWork(WVGDoc& document, const document::Nodes& objects);
/// An object follows another file from now on.
FileStep linkTo(WVGDoc& document, const WNodeHandle& object, const std::string& file);
/// The user shows where the file of an object is now. Others that were in the same folder are found
/// there too. Nothing when he doesn't know.
std::optional<FileStep> askForFile(WVGDoc& document, const WNodeHandle& object);

/// Objects whose files are not as the drawing knows them, and the files as they are now. For any
/// thread.
using ChangedFile = std::pair<document::NodeId, document::PictureLink>;
std::vector<ChangedFile> changedFiles(const document::Version& version, const Progress& progress);

/// All pictures that can be changed, and those in symbols.
document::Nodes linkedPictures(const WVGDoc& document);

/// A drawing, or the template with which it began, was moved or copied together with its files:
/// they are found beside it, as they lay beside the old place. Nothing to undo, and nothing to
/// save.
void followMovedDrawing(WVGDoc& document, const std::string& file,
                        filters::Moved how = filters::Moved::read);
/// Keeps for that where the drawing is being saved. It may have been moved since it was opened.
void keepPlace(WVGDoc& document, const std::string& file);

}  // namespace links
