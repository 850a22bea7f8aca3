#include "document/operations/Projection.h"

#include "document/DocumentData.h"
#include "document/Log.h"
#include "document/TransactionTable.h"

Result LogDrawingProfile(const document::Subject& document, CDrawingProfile profile) {
  IDrawProfileData data{std::move(profile)};
  return document::log(document, 400, data);
}

namespace document::operations {

Result setDrawingProfile(Work& work, IDrawProfileData& data) {
  if (!data.profile.isValid()) return refused("out-of-range");
  work.draft.data().drawingProfile = data.profile;
  return {};
}

}  // namespace document::operations
