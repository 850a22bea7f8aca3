// Dash patterns and arrowheads: those that the program offers, and those of an outline.
#pragma once

#include "fills/Library.h"
#include "module/automation/coVGOutline.h"

class coVGPeer;

class coVGOutlineStyle : public com::Object {
 public:
  explicit coVGOutlineStyle(OutlineSourcePtr source) : Object(type()), source_(std::move(source)) {}
  /// One of the program's. The unbroken line is 0; enhanced ones begin with 1.
  coVGOutlineStyle(int index, bool isEnhanced)
      : Object(type()), index_(index), isEnhanced_(isEnhanced) {}
  explicit coVGOutlineStyle(const fills::DashPattern& dashes)
      : Object(type()), index_(own), dashes_(dashes) {}
  static const com::Class& type();
  void checkAlive() const override;
  void forEachPart(const std::function<void()>& call) override {
    source_ ? source_->forEachPart(call) : call();
  }

  int index() const;
  bool isEnhanced() const;
  int dashCount() const { return dashes().size() / 2; }
  void setDashCount(int count);
  /// Counted from 1; `side` is 0 for dashes and 1 for the gaps behind them.
  template <int side>
  int length(int index) const;
  template <int side>
  void setLength(int index, int length);

  /// Fails for enhanced ones.
  fills::DashPattern dashes() const;
  void applyTo(fills::Outline& outline) const;

 private:
  static constexpr int own = -1;
  fills::LineStyle preset() const;
  void setDashes(const fills::DashPattern& dashes);

  OutlineSourcePtr source_;
  int index_ = 0;
  bool isEnhanced_ = false;
  fills::DashPattern dashes_;
};

class coVGOutlineStyles : public com::Object {
 public:
  explicit coVGOutlineStyles(bool isEnhanced) : Object(type()), isEnhanced_(isEnhanced) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  /// Counted from 1; among the plain ones 0 is the unbroken line.
  ComPtr<coVGOutlineStyle> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  ComPtr<coVGOutlineStyle> add();
  ComPtr<coVGOutlineStyle> addStyle(ComPtr<coVGOutlineStyle> style);
  void remove(int index);
  /// They are kept as soon as they change.
  void save() {}

 private:
  ComPtr<coVGOutlineStyle> add(const fills::DashPattern& dashes);

  bool isEnhanced_;
};

/// 0 stands for none.
class coVGArrowHead : public com::Object {
 public:
  explicit coVGArrowHead(int index) : Object(type()), index_(index) {}
  coVGArrowHead(OutlineSourcePtr source, bool isStart)
      : Object(type()), source_(std::move(source)), isStart_(isStart) {}
  static const com::Class& type();
  void checkAlive() const override;

  int index() const;
  /// Also of one that is not in the program's list.
  std::shared_ptr<const fills::Arrowhead> arrowhead() const;

 private:
  OutlineSourcePtr source_;
  int index_ = 0;
  bool isStart_ = false;
};

class coVGArrowHeads : public com::Object {
 public:
  coVGArrowHeads() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGArrowHead> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  void remove(int index);
};
