// Operations on symbols, and what is known of their definitions.
#pragma once

#include <string>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/Symbols.h"

/// What a definition says of itself.
struct SYMBOLDEFPROP {
  static constexpr std::size_t longestText = 255;

  std::string name{};
  std::string description{};
  /// The last change, in seconds since 1970.
  std::int64_t time = 0;
  /// Two definitions with the same one are states of one symbol.
  std::string id{};
  /// The library file of a linked definition.
  std::string link{};
};

struct IDrawSymbolCreateData {
  static constexpr IID iid = "{9B6A1C50-4D0E-4E6B-9E67-3F1B2A7C0403}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::createSymbol};
  /// Another one is found for an empty one, and for one that is taken.
  std::string name{};
  /// Given back: it stands where the objects were.
  WNodeHandle instance{};
};

struct IDrawSymbolPlaceData {
  static constexpr IID iid = "{9B6A1C50-4D0E-4E6B-9E67-3F1B2A7C0404}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::placeSymbol};
  WNodeHandle definition{};
  /// For its middle.
  Point place{};
  /// See symbolSizeOf().
  double size = 1;
  /// Given back.
  WNodeHandle instance{};
};

struct IDrawSymbolChangeData {
  static constexpr IID iid = "{9B6A1C50-4D0E-4E6B-9E67-3F1B2A7C0407}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::changeSymbol};
  WNodeHandle definition{};
  SYMBOLDEFPROP properties{};
};

struct IDrawSymbolEditData {
  static constexpr IID iid = "{9B6A1C50-4D0E-4E6B-9E67-3F1B2A7C0408}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::editSymbol};
  WNodeHandle definition{};
};

/// Makes a symbol of the objects, and shows it in their place.
Outcome<WNodeHandle> LogSymbolCreate(const document::Subject& objects, const std::string& name);
Outcome<WNodeHandle> LogSymbolPlace(const document::Subject& document, WNodeHandle definition,
                                    Point place, double size = 1);
/// Instances become the objects that they show.
Outcome<document::Nodes> LogSymbolRevert(const document::Subject& instances);
/// What shows the definitions stays, as ordinary groups.
Result LogSymbolDelete(const document::Subject& definitions);
/// Opens a symbol that is seen on the active page, or else one that is there only meanwhile.
/// LogInsetraStopEdit() closes it.
Result LogSymbolStartEdit(const document::Subject& document, WNodeHandle definition);

/// Whether it is a part of a symbol, which is not edited through its instance.
bool liesInSymbol(WNodeHandle node);

namespace SymbolHelper {

WNodeHandle GetSymbolDefinitionFromSymbolInstance(WNodeHandle instance);
std::size_t GetNumberOfInstances(WNodeHandle definition);
document::Nodes GetDefinitions(const ZAdadTransDoc& document);
/// By its name, in any case. Gone when there is none.
WNodeHandle FindDefinition(const ZAdadTransDoc& document, const std::string& name);

}  // namespace SymbolHelper

namespace SymbolInfoHelper {

/// False for what is no definition.
bool GetDefinitionProp(WNodeHandle definition, SYMBOLDEFPROP& properties);
/// One step of the history.
Result PutDefinitionProp(WNodeHandle definition, const SYMBOLDEFPROP& properties);

}  // namespace SymbolInfoHelper

namespace document {
struct Work;

/// Of a node below the root of symbols.
SYMBOLDEFPROP propertiesOf(const Node& definition);
void setProperties(Draft& draft, NodeId definition, const SYMBOLDEFPROP& properties);
/// The name itself, or the first free one. `of` may have it already.
std::string freeSymbolName(const Version& version, const std::string& wanted, NodeId of = noNode);
std::string newSymbolId();
/// The first instance in which the user can work from where he is; noNode when there is none.
NodeId reachableInstance(const Version& version, NodeId definition);
std::int64_t secondsNow();
/// Symbols that a step changes without opening them, such as all lines of a drawing, tell that to
/// those who follow them in a library. They learn from an open one when that is finished.
void dateSymbols(Draft& draft, const Version& before);

}  // namespace document
namespace document::operations {

Result makeSymbol(Work& work, IDrawSymbolCreateData& data);
Result placeSymbol(Work& work, IDrawSymbolPlaceData& data);
Result revertSymbols(Work& work);
Result deleteSymbols(Work& work);
Result changeSymbol(Work& work, IDrawSymbolChangeData& data);
Result openSymbol(Work& work, IDrawSymbolEditData& data);

}  // namespace document::operations
