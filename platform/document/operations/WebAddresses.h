// Addresses that objects lead to: web pages, mail, files, other objects of the drawing.
#pragma once

#include <string>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"

struct URLINFO {
  /// Where a click follows the address: anywhere on the shape, or in a rectangle around it.
  enum class Region { none = 0, rectangle = 1, shape = 2 };

  /// As it was written; empty for none.
  std::string address{};
  Region region = Region::none;

  friend bool operator==(const URLINFO&, const URLINFO&) = default;
};

struct IDrawUrlUpdateData {
  static constexpr IID iid = "{72577C0D-DFEF-11D3-B6B6-009027575F64}"_guid;
  enum class What { address = 0, bookmark = 1 };
  What what = What::address;
  URLINFO address{};
  /// By which addresses in this drawing lead to the object.
  std::string bookmark{};
};

namespace document {

URLINFO webAddressOf(const Node& node);
/// As in "https"; empty for an address without one.
std::string schemeOf(const std::string& address);
/// As a browser wants it: with a scheme, and otherwise untouched.
std::string fullAddress(const std::string& address);
/// Addresses of objects in the same drawing begin with it.
constexpr char bookmarkSign = '#';
std::string bookmarkOf(const Node& node);

}  // namespace document

Result LogUrlUpdate(const document::Subject& objects, URLINFO address);
Result LogUrlBookmark(const document::Subject& object, std::string bookmark);

namespace document {
struct Work;
}
namespace document::operations {

Result updateAddresses(Work& work, IDrawUrlUpdateData& data);

}  // namespace document::operations
