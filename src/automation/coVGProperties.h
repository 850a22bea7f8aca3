// Values that macros attach to a drawing, a page, a layer or a shape, each by a name and a number
// of their own. They are stored with the drawing and copied with the object.
#pragma once

#include "module/automation/Bound.h"

class coVGProperties : public DocumentBound {
 public:
  enum class Owner { node, drawing };

  coVGProperties(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node, Owner owner = Owner::node)
      : DocumentBound(type(), std::move(drawing)), node_(node), owner_(owner) {}
  static const com::Class& type();
  void checkAlive() const override;

  /// Null when there is none.
  VARIANT item(const std::string& name, int id) const;
  void setItem(const std::string& name, int id, const VARIANT& value);
  VARIANT itemAt(int index) const;
  ComPtr<com::Items> each() const;
  /// Counted from 1; -1 when there is none.
  int find(const std::string& name, int id) const;
  int count() const;
  void getKey(int index, std::string& name, int& id) const;
  void remove(const std::string& name, int id);
  void removeAt(int index);
  void putFile(const std::string& name, int id, const std::string& file);
  void getFile(const std::string& name, int id, const std::string& file) const;

 private:
  struct Record;
  using Records = std::vector<Record>;

  Records records() const;
  const Record& recordAt(const Records& records, int index) const;
  void keep(const Records& records);
  void put(Record record);
  /// Their numbers among the properties of the node begin behind it.
  int base() const { return owner_ == Owner::drawing ? 30'000 : 20'000; }

  WNodeHandle node_;
  Owner owner_;
};
