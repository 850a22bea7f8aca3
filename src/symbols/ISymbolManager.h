// Symbols beyond a single drawing: the library files that the user has opened, and what drawings
// take from them. A library is a drawing that holds nothing but symbols.
//
// A symbol that was taken from a library knows it, and can be brought up to date with it.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "document/operations/Symbols.h"
#include "module/docview/WVGDoc.h"

/// What a list shows of a definition.
struct SYMBOLSUMMARYINFO {
  /// In the drawing or in the library's.
  document::NodeId definition = document::noNode;
  SYMBOLDEFPROP properties = {};
  /// It shows other symbols.
  bool isNested = false;
};

class ISymbolManager {
 public:
  static ISymbolManager& instance();

  std::vector<SYMBOLSUMMARYINFO> EnumDocumentDefinitions(const document::Version& version) const;
  /// How often a definition is placed, on pages and in other symbols.
  std::size_t CountPlaces(const document::Version& version, document::NodeId definition) const;
  /// Fails for a file that is gone or no library.
  Outcome<std::vector<SYMBOLSUMMARYINFO>> EnumLibraryDefinitions(const std::string& path);
  /// As it is on the disk now.
  Outcome<document::Version> ReadLibrary(const std::string& path);

  // The list of libraries, which is kept between runs. Places count from 1.
  std::vector<std::string> libraries() const;
  std::size_t GetLibraryCount() const { return libraries().size(); }
  std::string GetLibraryPath(std::size_t place) const;
  Result AddLibrary(const std::string& path);
  Result RemoveLibrary(const std::string& path);
  /// By its path, or by its name without folder and ending; the path comes back.
  bool FindLibrary(std::string& path) const;

  /// Writes all symbols of a drawing into a library.
  Result SaveLibrary(const WVGDoc& document, const std::string& path);

  /// Changes what a symbol of a library says of itself, in the file.
  Result PutLibraryProp(const std::string& path, const std::string& name,
                        const SYMBOLDEFPROP& properties);

  /// Places a symbol: of the drawing itself when `library` is empty.
  Outcome<WNodeHandle> PlaceSymbol(WVGDoc& document, const std::string& name,
                                   const std::string& library, Point place);

  Outcome<WNodeHandle> DuplicateDefinition(WNodeHandle definition, const std::string& name);

  // Links to libraries. Each is a step of its own.
  enum class Link { none, current, outdated, broken };
  Link CheckLink(WNodeHandle definition);
  /// How its library calls it, whatever its name is here; empty for one that has none.
  std::string GetNameInLibrary(const SYMBOLDEFPROP& symbol);
  /// A symbol of a library that was changed there since it came into the drawing; null for others.
  WNodeHandle FindOutdated(const WVGDoc& document, const std::string& name,
                           const std::string& library);
  /// The symbol belongs to the drawing alone from now on.
  Result BreakLink(WNodeHandle definition);
  Result UpdateLink(WNodeHandle definition);
  /// Looks for the symbol in the other libraries of the list.
  Result FixLink(WNodeHandle definition);

 private:
  struct Library {
    std::filesystem::file_time_type time;
    document::Version version;
  };

  void write(const std::vector<std::string>& paths) const;

  std::map<std::string, Library> read_;
};
