// Addresses that objects lead to: web pages, mail, files, other objects of the drawing.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/Each.h"
#include "colour/Colour.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

struct URLINFO {
  /// Where a click follows the address: anywhere on the shape, or in a rectangle around it.
  enum class Region { none = 0, rectangle = 1, shape = 2 };

  /// As it was written; empty for none.
  std::string address{};
  Region region = Region::none;
  /// In which the drawing marks the place, for who wants to see where its links are. No colour for
  /// the usual ones.
  colour::Colour foreground{};
  colour::Colour background{};

  friend bool operator==(const URLINFO&, const URLINFO&) = default;
};

struct IDrawUrlUpdateData {
  static constexpr IID iid = "{72577C0D-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::linkAddress};
  enum class What { address = 0, alternativeText = 1 };
  What what = What::address;
  Each<URLINFO> address{};
  /// What is read where the object cannot be seen.
  std::string alternativeText{};
};

namespace document {

URLINFO webAddressOf(const Node& node);
/// Whose link a click on a node follows. A body leads where its shape does, unless it has a link of
/// its own, and what flies between two key frames where these do; any other node has its own.
const Node& linkedBy(const Version& version, const Node& node);
/// As in "https"; empty for an address without one.
std::string schemeOf(const std::string& address);
/// As a browser wants it: with a scheme, and otherwise untouched.
std::string fullAddress(const std::string& address);
/// The same for what is published: an address without a scheme leads to a server or, as
/// "manual.pdf" does, to a file beside the page.
std::string addressBeside(const std::string& address);
std::string alternativeTextOf(const Node& node);
/// Addresses of objects in the same drawing begin with it.
constexpr char bookmarkSign = '#';
/// The name that stands behind it: see WebObjects.h.
std::string bookmarkOf(const Node& node);
/// By which links find what a frame shows: an object with key frames has one name for all of them.
std::string bookmarkShownBy(const Version& version, const Node& node);
/// The address of a page of the same drawing, counted from 1, and the page that such an address
/// names; nothing for others.
std::string pageAddress(int page);
std::optional<int> pageIn(std::string_view address);
/// Where links lead whose page was deleted: nowhere.
constexpr std::string_view lostPage = "#_PAGE0";

}  // namespace document

Result LogUrlUpdate(const document::Subject& objects, const Each<URLINFO>& each);
Result LogUrlAltName(const document::Subject& objects, std::string alternativeText);

namespace document {
struct Work;
}
namespace document::operations {

Result updateAddresses(Work& work, IDrawUrlUpdateData& data);

}  // namespace document::operations
