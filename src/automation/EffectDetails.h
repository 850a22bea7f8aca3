// What can be set for a live effect. Each kind keeps its settings in a record; objects for macros
// read that anew at each call, and say what becomes of it.
#pragma once

#include <functional>

#include "base/Each.h"
#include "base/Meanwhile.h"
#include "fills/Fountain.h"
#include "module/automation/coVGColor.h"
#include "module/automation/coVGEffect.h"
#include "module/automation/coVGPeer.h"
#include "names/texts/macros.h"

/// Of the effect that shows there; none when it has gone.
template <class Record>
std::optional<Record> readEffect(const WVGDoc& document, const EffectPlace& place);
/// In a group each object has its own.
template <class Record>
Result changeEffect(WVGDoc& document, const EffectPlace& place, const Each<Record>& each);

template <class Record>
class EffectDetails : public com::Object {
 public:
  void checkAlive() const override {
    effect_->checkAlive();
    record();
  }
  com::Units units() const override { return effect_->units(); }
  std::shared_ptr<com::Steps> steps() const override { return effect_->steps(); }
  void forEachPart(const std::function<void()>& call) override {
    const std::vector<ComPtr<coVGEffect>> members = effect_->members();
    if (members.size() < 2) return call();
    for (const ComPtr<coVGEffect>& member : members) {
      const Meanwhile here(effect_, member);
      call();
    }
  }

  ComPtr<coVGPeer> application() const { return effect_->application(); }
  ComPtr<coVGEffect> parent() const { return effect_; }
  Record record() const {
    auto record = readEffect<Record>(effect_->document(), effect_->place());
    if (!record) failAsGone();
    return *record;
  }

 protected:
  EffectDetails(const com::Class& type, ComPtr<coVGEffect> effect)
      : Object(type), effect_(std::move(effect)) {}

  const coVGEffect& effect() const { return *effect_; }
  ComPtr<coVGShape> shape(const WNodeHandle& node) const {
    return coVGShape::reached(effect_->drawing(), node, coVGShape::Way::byItself);
  }
  /// As an Each is made: the edit gets copies of the values that it needs.
  template <class Edit, class... Values>
  void change(Edit edit, Values... values) const {
    need(changeEffect(effect_->document(), effect_->place(),
                      Each<Record>(edit, std::move(values)...)));
  }

  // Members for the fields of the record.

  template <auto member>
  auto get() const {
    return record().*member;
  }
  template <auto member, int least, int most>
  void setNumber(int value) {
    needWithin("Value", value, least, most);
    change([](Record& own, int to) { own.*member = to; }, value);
  }
  template <auto member>
  void setFlag(bool on) {
    change([](Record& own, bool isOn) { own.*member = isOn; }, on);
  }
  template <auto member, class Choice>
  Choice choice() const {
    return Choice(record().*member);
  }
  template <auto member>
  using Own = std::remove_cvref_t<decltype(std::declval<Record>().*member)>;
  template <auto member, class Choice, int last>
  void choose(Choice choice) {
    needWithin("Value", int(choice), 0, last);
    change([](Record& own, Choice chosen) { own.*member = Own<member>(chosen); }, choice);
  }
  template <auto member>
  com::Width length() const {
    return record().*member;
  }
  template <auto member>
  void setLength(com::Width length) {
    needPositive("Value", length);
    change([](Record& own, std::int32_t to) { own.*member = to; }, std::int32_t(length));
  }
  template <auto member>
  double degrees() const {
    return toDegrees(record().*member);
  }
  template <auto member>
  void setDegrees(double degrees) {
    change([](Record& own, Angle angle) { own.*member = angle; }, angleOf(degrees));
  }
  template <auto member>
  ComPtr<coVGColor> colour() {
    const ComPtr<EffectDetails> self(this);
    const auto now = [self] {
      self->checkAlive();
      return self->record().*member;
    };
    const auto set = [self](const colour::Colour& colour) {
      self->checkAlive();
      self->change([](Record& own, const colour::Colour& to) { own.*member = to; }, colour);
    };
    return makeCom<coVGColor>(self, now, set);
  }
  template <auto member>
  void setColour(ComPtr<coVGColor> colour) {
    if (!colour || colour->colour().isNone()) com::fail(E_FAIL, texts::automationNoColour);
    change([](Record& own, const colour::Colour& to) { own.*member = to; }, colour->colour());
  }

  // The rows for these.

  using D = EffectDetails;
  template <auto member, int least, int most>
  static com::Row numberRow(const char* name) {
    return com::property(name, &D::template get<member>,
                         &D::template setNumber<member, least, most>);
  }
  template <auto member>
  static com::Row flagRow(const char* name) {
    return com::property(name, &D::template get<member>, &D::template setFlag<member>);
  }
  template <auto member, class Choice, int last = int(lastValue(Own<member>()))>
  static com::Row choiceRow(const char* name) {
    return com::property(name, &D::template choice<member, Choice>,
                         &D::template choose<member, Choice, last>);
  }
  /// How two colours become one another; they have no others between them.
  template <auto member>
  static com::Row colourWayRow() {
    return choiceRow<member, kvtFountainFillBlendType, int(fills::FountainBlend::anticlockwise)>(
        "ColorBlendType");
  }
  template <auto member>
  static com::Row lengthRow(const char* name) {
    return com::property(name, &D::template length<member>, &D::template setLength<member>);
  }
  template <auto member>
  static com::Row angleRow(const char* name) {
    return com::property(name, &D::template degrees<member>, &D::template setDegrees<member>);
  }
  template <auto member>
  static com::Row colourRow(const char* name) {
    return com::property(name, &D::template colour<member>, &D::template setColour<member>);
  }
  static std::vector<com::Row> commonRows() {
    return {com::property("Application", &D::application), com::property("Parent", &D::parent)};
  }

 private:
  ComPtr<coVGEffect> effect_;
};
