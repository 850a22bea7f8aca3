// Several attributes of text in one object. Those that a text hands out read and change that text;
// others carry what a macro puts into them until it gives them to a text.
#pragma once

#include "module/automation/text/TextAttributes.h"
#include "module/automation/text/coVGTextRange.h"

class TextRecord : public com::Object {
 public:
  /// Where it belongs to, looked for anew each time.
  using Home = std::function<ComPtr<coVGTextRange>()>;

  com::Units units() const override;
  std::shared_ptr<com::Steps> steps() const override;

  void belongTo(Home home) { home_ = std::move(home); }
  /// What it has to say; the attributes that it leaves alone are not set.
  TXT_SetAttributes attributes() const;
  void giveTo(const coVGTextRange& range) const;

 protected:
  TextRecord(const com::Class& type, text::Fields fields)
      : Object(type), fields_(std::move(fields)) {}

  template <const auto& attribute>
  static com::Row field(const char* name) {
    using Value = typename std::remove_cvref_t<decltype(attribute)>::Value;
    return com::property(name, &TextRecord::get<attribute>, &TextRecord::put<attribute, Value>);
  }

  template <const auto& attribute>
  auto get() const {
    return attribute.of(attributes(), units());
  }
  template <const auto& attribute, class Value>
  void put(Value value) {
    // What stands for a mixture leaves the text as it is.
    const bool isLeft = (!hasNoMixture && value == attribute.mixed) || attribute.leavesAlone(value);
    if (home_) {
      if (!isLeft) home_()->template set<attribute>(value);
      return;
    }
    const text::Fields others = own_.set - attribute.fields;
    if (!isLeft) attribute.put(own_, value, units());
    own_.set = isLeft ? others : others | attribute.fields;
  }
  bool isOfText() const { return bool(home_); }
  /// For records all of whose members always count.
  void setAll() {
    own_.set = fields_;
    hasNoMixture = true;
  }

 private:
  text::Fields fields_;
  TXT_SetAttributes own_;
  Home home_;
  bool hasNoMixture = false;
};

struct StructFontProperties : TextRecord {
  StructFontProperties();
  static const com::Class& type();

 private:
  /// Room for two objects that macros keep with it, each until another takes its place.
  template <std::size_t place>
  ComPtr<IDispatch> kept() const {
    return kept_[place];
  }
  template <std::size_t place>
  void keep(ComPtr<IDispatch> object) {
    if (object) kept_[place] = std::move(object);
  }

  std::array<ComPtr<IDispatch>, 2> kept_;
};
struct StructAlignProperties : TextRecord {
  StructAlignProperties();
  static const com::Class& type();
};
struct StructSpaceProperties : TextRecord {
  StructSpaceProperties();
  static const com::Class& type();

 private:
  void setLineSpacingType(int type);
};
struct StructHyphenationSettings : TextRecord {
  StructHyphenationSettings();
  static const com::Class& type();
};
