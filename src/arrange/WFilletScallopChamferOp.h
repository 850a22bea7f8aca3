// Cuts the corners of the selected objects: while nodes are edited, those that are chosen.
#pragma once

#include <cstdint>
#include <functional>

#include "base/Result.h"
#include "document/CTransactionMgr.h"

class WVGDoc;

class WFilletScallopChamferOp {
 public:
  /// Null for none.
  explicit WFilletScallopChamferOp(WVGDoc* document) : document_(document) {}

  bool CanApply() const;
  Result ApplyFillet(std::int32_t radius) const;
  Result ApplyScallop(std::int32_t radius) const;
  Result ApplyChamfer(std::int32_t distanceA, std::int32_t distanceB) const;

 private:
  Result apply(
      const std::function<Result(const document::Subject&, bool isNodeEdit)>& operation) const;

  WVGDoc* document_;
};
