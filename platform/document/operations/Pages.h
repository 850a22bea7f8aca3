// Operations on pages and on what is set up for all of them.
#pragma once

#include "base/Units.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/PageData.h"

struct IDrawPageCreateData {
  static constexpr IID iid = "{FB1BC66A-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::createPages};
  int count = 1;
  /// The new pages come before the reference page, else behind it. Pages are counted from 1.
  bool isBefore = false;
  int page = 1;
  bool goesThere = true;
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t paperType = 0;
  /// Given back.
  document::Nodes pages{};
  WNodeHandle previousActivePage{};
};

struct IDrawPageDeleteData {
  static constexpr IID iid = "{FB1BC66B-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::deletePages};
  int page = 1;
  int count = 1;
  /// `page` is the last one of those that go, not the first.
  bool isLast = false;
};

struct IDrawPageMoveData {
  static constexpr IID iid = "{9FC6C989-00C6-11D4-B6E0-009027586C74}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::movePage};
  WNodeHandle page{};
  WNodeHandle destination{};
  bool isBefore = true;
  /// Given back, counted from 1.
  int oldIndex = 0;
  int newIndex = 0;
};

struct IDrawPageSetupData {
  static constexpr IID iid = "{FB1BC66C-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::setUpPages};
  std::int32_t paperType = 0;
  std::int32_t width = 0;
  std::int32_t height = 0;
  bool isBorderVisible = true;
  int layout = 1;
  bool hasFacingPages = false;
  bool isLeftPageFirst = false;
  Unit horizontalUnits = Unit::millimetre;
  Unit verticalUnits = Unit::millimetre;
  bool printsBackground = true;
  std::int32_t bleed = 0;
  document::PageBackground background{};
  /// Size and background hold for the active page alone.
  bool forCurrentPage = false;
  /// Without them pages keep those that they have.
  bool changesSize = true;
  bool changesBackground = true;
};

struct IDrawPageSizeData {
  static constexpr IID iid = "{FB1BC66F-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::resizePage};
  std::int32_t width = 0;
  std::int32_t height = 0;
  std::int32_t paperType = 0;
  /// None for the active one.
  WNodeHandle page{};
};

struct IDrawPageOrientationData {
  static constexpr IID iid = "{FB1BC66E-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::turnPage};
  bool isLandscape = false;
  WNodeHandle page{};
};

struct IDrawPageCleanupDesktopData {
  static constexpr IID iid = "{FB1BC66D-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::goToPage};
  WNodeHandle page{};
};

struct IDrawPageFacingData {
  static constexpr IID iid = "{E45C6568-7CE4-11D4-B73B-009027586C74}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::facingPages};
  bool isLeftPageFirst = false;
  bool hasFacingPages = false;
};

struct NUDGETRANS {
  static constexpr IID iid = "{FB1BC670-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::nudgeDistance};
  Point duplicateOffset{};
  std::int32_t distance = 0;
  int superMultiple = 2;
  int microDivisor = 2;
  Unit units = Unit::millimetre;
  bool isSameUnits = true;
};

Outcome<document::Nodes> LogPageCreate(const document::Subject& document, IDrawPageCreateData data);
Result LogPageDelete(const document::Subject& document, int page, int count = 1,
                     bool isLast = false);
Result LogPageMove(const document::Subject& document, WNodeHandle page, WNodeHandle destination,
                   bool isBefore);
Result LogPageSetup(const document::Subject& document, IDrawPageSetupData data);
Result LogPageSize(const document::Subject& document, std::int32_t width, std::int32_t height,
                   std::int32_t paperType = 0, WNodeHandle page = {});
Result LogPageOrientation(const document::Subject& document, bool isLandscape,
                          WNodeHandle page = {});
/// Goes to a page. What lay beside the one that is left, off the paper, waits on the desktop, which
/// all pages share; what the user had put from there onto the paper belongs to that page. For no
/// page the active one stays, and is tidied so.
Result LogPageCleanupDesktop(const document::Subject& document, WNodeHandle page);
Result LogPageFacingOn(const document::Subject& document, bool isLeftPageFirst);
Result LogNudgeSettings(const document::Subject& document, NUDGETRANS settings);

namespace document {
struct Work;
}
namespace document::operations {

Result createPages(Work& work, IDrawPageCreateData& data);
Result deletePages(Work& work, IDrawPageDeleteData& data);
Result movePage(Work& work, IDrawPageMoveData& data);
Result setUpPages(Work& work, IDrawPageSetupData& data);
Result resizePage(Work& work, IDrawPageSizeData& data);
Result turnPage(Work& work, IDrawPageOrientationData& data);
Result cleanUpDesktop(Work& work, IDrawPageCleanupDesktopData& data);
Result setFacingPages(Work& work, IDrawPageFacingData& data);
Result setNudge(Work& work, NUDGETRANS& data);

}  // namespace document::operations
