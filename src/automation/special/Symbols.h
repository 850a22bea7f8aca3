// Symbols: one that is placed in a drawing, what it shows, and where that is kept.
#pragma once

#include "module/automation/Collections.h"
#include "module/automation/ShapePart.h"
#include "module/symbols/ISymbolManager.h"

class coVGShapeRange;
class coVGSymbolDefinitions;
class coVGSymbolLibrary;

/// What is drawn once and shown wherever it is placed. It belongs to a drawing, or is an entry of a
/// library file, where only what it says of itself can be changed.
class coVGSymbolDefinition : public DocumentBound {
 public:
  coVGSymbolDefinition(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : DocumentBound(type(), std::move(drawing)), node_(node) {}
  coVGSymbolDefinition(std::string library, std::string name)
      : DocumentBound(type(), nullptr), library_(std::move(library)), name_(std::move(name)) {}
  static const com::Class& type();
  void checkAlive() const override;

  template <auto member>
  std::string text() const {
    return summary().properties.*member;
  }
  template <auto member>
  void setText(const std::string& text);
  bool isLinked() const { return !linkPath().empty(); }
  std::string linkPath() const;
  bool isNested() const { return summary().isNested; }
  bool hasNestedLinks() const;
  template <ISymbolManager::Link state>
  bool isLink() const;
  bool isLocal() const { return library_.empty() && !isLinked(); }
  /// There is only one.
  int kind() const { return 0; }
  /// All of its drawing; fails for one that is shown nowhere.
  ComPtr<coVGSymbolDefinitions> related() const;
  int instanceCount() const;
  /// Null when there are none.
  ComPtr<coVGShapeRange> instances() const;

  void enter() const;
  void leave() const;
  void remove() const;
  /// For coVGSymbolLibrary::paste().
  void copy() const;
  ComPtr<coVGSymbolDefinition> duplicate(const std::string& name) const;
  template <Result (ISymbolManager::*change)(WNodeHandle)>
  void changeLink() const;
  void fixLink(const std::optional<VARIANT>&) const { changeLink<&ISymbolManager::FixLink>(); }

 private:
  SYMBOLSUMMARYINFO summary() const;
  /// Throws for an entry of a library.
  WNodeHandle own() const;

  WNodeHandle node_;
  std::string library_;
  std::string name_;
};

/// Of a drawing, or of a library file. Looked for anew at each call.
class coVGSymbolDefinitions : public DocumentBound {
 public:
  coVGSymbolDefinitions(std::shared_ptr<BoundDrawing> drawing, std::string library)
      : DocumentBound(type(), std::move(drawing)), library_(std::move(library)) {}
  static const com::Class& type();

  /// By its place, counted from 1, or by its name.
  ComPtr<coVGSymbolDefinition> item(const VARIANT& index) const;
  int count() const { return int(list().size()); }
  ComPtr<com::Items> each() const;

 private:
  std::vector<SYMBOLSUMMARYINFO> list() const;
  ComPtr<coVGSymbolDefinition> objectOf(const SYMBOLSUMMARYINFO& summary) const;

  std::string library_;
};

/// All symbols of a drawing, or those of a library file.
class coVGSymbolLibrary : public DocumentBound {
 public:
  explicit coVGSymbolLibrary(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  explicit coVGSymbolLibrary(std::string path)
      : DocumentBound(type(), nullptr), path_(std::move(path)) {}
  static const com::Class& type();

  ComPtr<coVGSymbolDefinitions> definitions() const;
  std::string name() const;
  std::string path() const { return path_; }
  bool isExternal() const { return !drawing(); }
  /// From the list of libraries; the file stays.
  void remove() const;
  /// Deletes the symbols that are shown nowhere.
  void tidy() const;
  /// Null when there is something else on the clipboard.
  ComPtr<coVGSymbolDefinition> paste(const std::string& name) const;

 private:
  std::string path_;
};

/// The libraries that the user has opened.
class coVGSymbolLibraries : public com::Object {
 public:
  coVGSymbolLibraries() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGSymbolLibrary> item(const VARIANT& index) const;
  int count() const { return int(ISymbolManager::instance().GetLibraryCount()); }
  ComPtr<com::Items> each() const;
  /// A library is one file: the flags have nothing to say.
  ComPtr<coVGSymbolLibrary> add(const std::string& path, bool) const;
  /// How many there are then.
  int addWithFlags(const std::string& path, bool, bool) const;
};

/// One that is placed.
class coVGSymbol : public ShapePart {
 public:
  coVGSymbol(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  ComPtr<coVGSymbolDefinition> definition() const;
  /// The objects that it shows take its place.
  ComPtr<coVGShapeRange> revert() const;
};
