// Data of the operations that change how objects look.
#pragma once

#include <memory>

#include "com/Guid.h"
#include "document/Transaction.h"

struct IDrawFillData {
  static constexpr IID iid = "{B060A0B6-DF33-11D3-B6B6-009027575F64}"_guid;
  std::shared_ptr<const fills::Fill> fill;
};

/// The whole outline is taken over.
struct IDrawOutlineData {
  static constexpr IID iid = "{B060A0B4-DF33-11D3-B6B6-009027575F64}"_guid;
  std::shared_ptr<const fills::Outline> outline;
};
