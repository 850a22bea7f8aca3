// What envelopes, perspectives and distortions are told alike.
#pragma once

#include "base/TextId.h"
#include "document/Bends.h"
#include "document/CTransactionMgr.h"
#include "names/texts/operations.h"

namespace document {
struct Work;

/// Whether the node, or an object in its group, has an effect of this kind.
bool isBentBy(const Version& version, const Node& node, EffectKind kind);
/// From the coordinates in which the last effect of an object, or of the first one in a group, was
/// given to those of the page; none when it is of another kind.
std::optional<Matrix> placeOfBend(const Version& version, const Node& node, EffectKind kind);

}  // namespace document
namespace document::operations {

/// The objects among the nodes that can be bent, those of groups too.
std::vector<NodeId> bendable(const Version& version, const std::vector<NodeId>& nodes);
/// The box around them on the page.
Rect boxAround(const Version& version, const std::vector<NodeId>& objects);

/// Gives each object what `next` makes of the last effect of a kind that it has; null for one
/// without any, and where nothing can come of it. `isNew` puts another one on top for all. When
/// nobody gets anything, `refusal` tells why.
Result changeBends(Work& work, EffectKind kind, const std::function<EffectPtr(const Effect*)>& next,
                   bool isNew, double tolerance, TextId refusal);
/// The same for an operation whose data hold the change, a tolerance and whether it is a new one.
template <class Made, class Data>
Result changeBendOf(Work& work, const Data& data, TextId refusal = texts::operationNoBend) {
  using Record = std::decay_t<decltype(std::declval<const Made&>().record())>;
  const auto next = [&data](const Effect* effect) -> EffectPtr {
    const auto* const own = effect ? &static_cast<const Made*>(effect)->record() : nullptr;
    const std::optional<Record> record = data.each.of(own);
    if (!record) return nullptr;
    if constexpr (requires { record->isPossible(); })
      if (!record->isPossible()) return nullptr;
    return std::make_shared<const Made>(bounded(*record));
  };
  return changeBends(work, Made(Record()).kind(), next, data.isNew, data.tolerance, refusal);
}
Result clearBend(Work& work, EffectKind kind);

}  // namespace document::operations
