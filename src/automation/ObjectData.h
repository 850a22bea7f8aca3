// The data fields of a drawing, and what its objects say in them.
#pragma once

#include "document/DataFields.h"
#include "module/automation/coVGShape.h"

class coVGDocument;
class coVGPeer;

/// What a field is for. Only macros make a difference of it.
enum class kvtDataType : std::int32_t {};
// DataField keeps these numbers as a plain int, so changing one would change the meaning of the
// types already stored.
constexpr com::Enumeration::Constant dataTypeNames[] = {{"kvtDataTypeText", 0},
                                                        {"kvtDataTypeNumber", 1},
                                                        {"kvtDataTypeDate", 2},
                                                        {"kvtDataTypeOther", 3}};
constexpr com::Enumeration dataTypeEnumeration{"kvtDataType", dataTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtDataType) {
  return &dataTypeEnumeration;
}

class coVGDataFields;

/// By its name, which it keeps for as long as nobody else gives the field another one.
class coVGDataField : public DocumentBound {
 public:
  // Does not look for the name, so an object can be made for a field that does not exist;
  // checkAlive and the lookups find that out.
  coVGDataField(std::shared_ptr<BoundDrawing> drawing, std::string name)
      : DocumentBound(type(), std::move(drawing)), name_(std::move(name)) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGDataFields> parent() const;
  // The name as kept, without a lookup. It therefore still answers when the field is gone.
  const std::string& name() const { return name_; }
  void setName(const std::string& name);
  int formatType() const;
  std::string format() const;
  void setFormat(const std::string& format);
  int width() const;
  void setWidth(int width);
  // `part` is a pointer to a member of DataField, so one template serves many properties. The
  // plain auto returns a copy, never a reference into the document's version.
  template <auto part>
  auto get() const {
    return field().*part;
  }
  // Goes through change(), so reserved fields are refused and each call is an operation of its
  // own. Capturing by reference relies on change() running the callback before it returns.
  template <auto part, class Value>
  void set(Value value) {
    change([&](document::DataField& field) { field.*part = value; });
  }
  kvtDataType dataType() const { return kvtDataType(field().type); }
  void setDataType(kvtDataType type);
  void remove();
  void reorder(int index);
  /// Counted from 1.
  int index() const;

 private:
  const document::DataField& field() const;
  void needOwn() const;
  void change(const std::function<void(document::DataField&)>& change);

  std::string name_;
};

// Keeps no list, only the drawing. Count, Item and the loop read the fields from the document, so
// several of these objects for one drawing show the same.
class coVGDataFields : public DocumentBound {
 public:
  explicit coVGDataFields(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGDocument> parent() const;
  int count() const;
  ComPtr<coVGDataField> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  ComPtr<coVGDataField> add(const std::string& name, const std::string& format, bool isUsual,
                            bool isForAll, bool sumsMembers);
  ComPtr<coVGDataField> addWhole(const std::string& name, int type, const std::string& preset,
                                 const std::string& constraint, const std::string& target,
                                 const std::string& format, bool isUsual, bool isForAll,
                                 bool sumsMembers, int width);
  bool isPresent(const std::string& name) const;
};

class coVGDataItems;

// One object's entry in one field. It stores no value, only the shape and the name of the field,
// and unlike coVGDataField it has no way to follow a renaming.
class coVGDataItem : public com::Object {
 public:
  coVGDataItem(ComPtr<coVGShape> shape, std::string field)
      : Object(type()), shape_(std::move(shape)), field_(std::move(field)) {}
  static const com::Class& type();
  // Only the shape is checked, and it must not be null. A missing field shows itself through
  // definition().
  void checkAlive() const override { shape_->checkAlive(); }
  std::shared_ptr<com::Steps> steps() const override { return shape_->steps(); }

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGDataItems> parent() const;
  VARIANT value() const;
  void setValue(const VARIANT& value);
  ComPtr<coVGDataField> field() const;
  void clear();
  std::string shown() const;

 private:
  const document::DataField& definition() const;

  ComPtr<coVGShape> shape_;
  std::string field_;
};

// The entries of one object as a list. Which fields belong to it is worked out by names() at each
// call, so setting or clearing data can change the count and shift the places; a loop that clears
// entries by number should run backwards.
class coVGDataItems : public com::Object {
 public:
  explicit coVGDataItems(ComPtr<coVGShape> shape) : Object(type()), shape_(std::move(shape)) {}
  static const com::Class& type();
  void checkAlive() const override { shape_->checkAlive(); }
  std::shared_ptr<com::Steps> steps() const override { return shape_->steps(); }

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGShape> parent() const { return shape_; }
  // Builds the whole list of names just to count it, as does each access by number. Fetch the
  // count once before a long loop that changes nothing.
  int count() const { return int(names().size()); }
  ComPtr<coVGDataItem> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  // Without a value the field is only added to the object; nothing is written into it here.
  ComPtr<coVGDataItem> add(ComPtr<coVGDataField> field, const std::optional<VARIANT>& value);
  void copyFrom(ComPtr<coVGShape> source);
  void clear();

 private:
  /// The fields in which the object says something, and those that are offered for every one.
  std::vector<std::string> names() const;

  ComPtr<coVGShape> shape_;
};
