// The palettes at the edge of the main window, and their colours.
#pragma once

#include <filesystem>

#include "colour/WClrPaletteMgr.h"
#include "module/automation/LookChoices.h"
#include "module/automation/coVGColor.h"

class coVGColors;
class coVGPalettes;
class coVGPeer;

/// Stands for a palette as long as that is shown.
class coVGPalette : public com::Object {
 public:
  explicit coVGPalette(const std::filesystem::path& file);
  ~coVGPalette() override;
  static const com::Class& type();
  void checkAlive() const override;

  const std::filesystem::path& file() const { return file_; }
  /// Whether it is shown; its colours can be read all the same.
  bool isOpen() const;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGPalettes> parent() const;
  std::string name() const;
  void setName(const std::string& name);
  /// 1 when it can be changed, 0 for palettes of the program.
  int isEditable() const;
  /// 0 for a file of the user's.
  kvtPaletteID kind() const;
  std::string fileName() const { return file_.string(); }
  void save();
  /// The object stays that of this palette. Version 0 keeps spot colours as process colours.
  void saveAs(const std::string& file, const std::string& name, int version);
  void close();

  // Its colours, counted from 1.

  ComPtr<coVGColors> colors();
  /// The same object each time, as long as a macro holds it. It stays that colour when others come
  /// before it, and stands alone once that is removed or the palette is closed.
  ComPtr<coVGColor> color(int index);
  void setColor(int index, ComPtr<coVGColor> colour);
  void setEntry(int index, const colour::PaletteEntry& entry);
  void addColor(ComPtr<coVGColor> colour);
  void insertColor(int index, ComPtr<coVGColor> colour);
  void removeColor(int index);
  int colorCount() const;
  /// Whether any two are different.
  bool hasDifferentColors() const;
  // 0 when there is none.
  int findColor(ComPtr<coVGColor> colour) const;
  int findColorByName(const std::string& name) const;
  int matchColor(ComPtr<coVGColor> colour) const;

 private:
  class Entry;

  /// Counted from 0.
  colour::PaletteEntry entry(int place) const;
  void needEditable() const;
  void change(bool isDone);

  std::filesystem::path file_;
  void release();

  PaletteID palette_;
  /// Those that macros hold. They hold the palette.
  std::vector<Entry*> entries_;
};

class coVGColors : public com::Object {
 public:
  explicit coVGColors(ComPtr<coVGPalette> palette) : Object(type()), palette_(std::move(palette)) {}
  static const com::Class& type();
  void checkAlive() const override { palette_->checkAlive(); }

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGPalette> parent() const { return palette_; }
  ComPtr<coVGColor> item(int index) const { return palette_->color(index); }
  ComPtr<com::Items> each() const;
  int count() const { return palette_->colorCount(); }

 private:
  ComPtr<coVGPalette> palette_;
};

class coVGPalettes : public com::Object {
 public:
  coVGPalettes() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  /// By place, counted from 1, or by name.
  ComPtr<coVGPalette> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  ComPtr<coVGPalette> open(const std::string& fileOrName);
  /// One of the program's, by its number.
  ComPtr<coVGPalette> openFixed(int number);
  ComPtr<coVGPalette> createFromDocument(const std::string& name, const std::string& file,
                                         bool overwrites);
  ComPtr<coVGPalette> createFromSelection(const std::string& name, const std::string& file,
                                          bool overwrites);
  ComPtr<coVGPalette> create(const std::string& name, const std::string& file, bool overwrites);

 private:
  ComPtr<coVGPalette> create(const std::string& name, const std::string& file, bool overwrites,
                             std::vector<colour::PaletteEntry> colours);
};

/// Null when it is not shown.
ComPtr<coVGPalette> paletteForNewColours();
