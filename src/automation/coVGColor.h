// A colour for macros. One that was taken from a fill, a page or a palette is always the one that
// is there now, and hands its changes back.
#pragma once

#include <functional>

#include "colour/Colour.h"
#include "com/Automation.h"
#include "module/automation/LookChoices.h"

class coVGPeer;

class coVGColor : public com::Object {
 public:
  using Colour = colour::Colour;

  explicit coVGColor(Colour colour = {}) : Object(type()), colour_(std::move(colour)) {}
  /// `read` and `write` belong to the owner; `write` throws when it can't take the change over.
  coVGColor(ComPtr<IDispatch> owner, std::function<Colour()> read,
            std::function<void(const Colour&)> write)
      : Object(type()),
        owner_(std::move(owner)),
        read_(std::move(read)),
        write_(std::move(write)) {}
  static const com::Class& type();
  std::shared_ptr<com::Steps> steps() const override { return owner_ ? owner_->steps() : nullptr; }
  void forEachPart(const std::function<void()>& call) override {
    if (!owner_) return call();
    owner_->checkAlive();
    owner_->forEachPart(call);
  }

  /// What has this colour; null for one that stands alone.
  virtual ComPtr<IDispatch> parent() const { return owner_; }
  virtual Colour colour() const { return read_ ? read_() : colour_; }
  virtual void set(const Colour& colour);
  void rgbAssign(int red, int green, int blue) { assign(colour::Model::rgb, {red, green, blue}); }

  // Parts in its own model: coVGColor.cpp.

  kvtColorModel model() const;
  /// Fails for parts that the model can't have.
  void assign(colour::Model model, std::initializer_list<std::int32_t> parts);
  template <colour::Model model>
  void assign3(int first, int second, int third) {
    assign(model, {first, second, third});
  }
  template <colour::Model model, std::size_t place>
  int part() const {
    return partOf(model, place);
  }
  template <colour::Model model, std::size_t place>
  void setPart(int value) {
    setPartOf(model, place, value);
  }
  template <colour::Model model>
  void convertTo() {
    convert(model);
  }
  void assignCmyk(int cyan, int magenta, int yellow, int black);
  void assignBlackOrWhite(bool isWhite);
  bool isWhite() const { return partOf(colour::Model::blackWhite, 0) != 0; }
  void assignGrey(int level) { assign(colour::Model::grey, {level}); }
  void assignRegistration() { set(Colour::registration()); }
  void copyAssign(ComPtr<coVGColor> other);

  // Palettes, names and comparisons: ColorNames.cpp.

  ComPtr<coVGPeer> application() const;
  /// How it is made up, or the name that it was given, or that palettes know it by.
  std::string name(bool isDescription) const;
  virtual std::string givenName() const { return name_; }
  virtual void setName(const std::string& name) { name_ = name; }
  std::string text() const;
  bool assignText(const std::string& text);
  /// The numbers as scripts keep colours: the model, the palette, four components, two that wait.
  void assignScript(int model, int palette, int first, int second, int third, int fourth, int, int);
  void getScriptValues(int& model, int& palette, int& first, int& second, int& third, int& fourth,
                       int& fifth, int& sixth) const;
  /// A palette that is not there leaves the colour as it is.
  void assignFromPalette(int palette, int index, int tint);
  int paletteId() const;
  int paletteIndex() const;
  void setPaletteIndex(int index);
  int tint() const;
  void setTint(int tint);
  void convertToPalette(int palette);
  bool assignFromDialog(int window);
  void blend(ComPtr<coVGColor> other, int percent);
  bool isSame(ComPtr<coVGColor> other) const;
  bool looksSame(ComPtr<coVGColor> other) const;
  int distance(ComPtr<coVGColor> other) const;
  bool isPrintable() const;
  ComPtr<coVGColor> printable() const;
  bool isSpot() const { return colour().isSpot(); }
  bool isCmyk() const { return colour().isCmyk(); }
  bool isGrey() const;
  bool looksWhite() const;
  bool isBlackInkOnly() const;
  /// A colour of which less than all can be printed.
  ComPtr<coVGColor> tintable() const;

 private:
  static std::vector<com::Row> nameRows();

  int partOf(colour::Model model, std::size_t place) const;
  void setPartOf(colour::Model model, std::size_t place, int value);
  void convert(colour::Model model);
  Colour in(colour::Model model) const;
  static void needColour(const ComPtr<coVGColor>& other);

  Colour colour_;
  ComPtr<IDispatch> owner_;
  std::function<Colour()> read_;
  std::function<void(const Colour&)> write_;
  std::string name_;
};
