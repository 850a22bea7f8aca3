// The palettes at the edge of the main window, and their colours.
#pragma once

#include <filesystem>

#include "colour/WClrPaletteMgr.h"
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

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGPalettes> parent() const;
  std::string name() const;
  void setName(const std::string& name);
  /// 1 when it can be changed, 0 for palettes of the program.
  int isEditable() const;
  /// Its number; 0 for a file of the user's.
  int kind() const;
  std::string fileName() const { return file_.string(); }
  void save();
  /// The object stays that of this palette.
  void saveAs(const std::string& file, const std::string& name, int version);
  void close();

  // Its colours, counted from 1. Those that a macro holds stay the same ones when others come
  // before them, and stand alone once they are removed.

  ComPtr<coVGColors> colors();
  ComPtr<coVGColor> color(int index);
  void setColor(int index, ComPtr<coVGColor> colour);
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
  /// Where a colour is now that a macro holds; below 0 after it was removed.
  struct Place {
    int index;
    colour::Colour last;
  };

  void needEditable() const;
  void change(bool isDone);

  std::filesystem::path file_;
  PaletteID palette_;
  std::vector<std::weak_ptr<Place>> places_;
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
  ComPtr<coVGPalette> open(const std::string& file);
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
