// With which inks a grey picture is printed, for macros: those of a bitmap, or of none yet. The
// objects for them read them anew at each call, and hand their changes back.
#pragma once

#include "module/automation/Bound.h"
#include "module/automation/coVGColor.h"
#include "raster/Duotone.h"

enum class kvtDuotoneType : std::int32_t {};
constexpr com::Enumeration::Constant duotoneTypeNames[] = {
    {"kvtMonotone", 0}, {"kvtDuotone", 1}, {"kvtTritone", 2}, {"kvtQuadtone", 3}};
constexpr com::Enumeration duotoneTypeEnumeration{"kvtDuotoneType", duotoneTypeNames};
constexpr const com::Enumeration* enumerationOf(kvtDuotoneType) {
  return &duotoneTypeEnumeration;
}

class DuotoneSource {
 public:
  virtual ~DuotoneSource() = default;
  virtual void checkAlive() const {}
  virtual std::shared_ptr<com::Steps> steps() const { return nullptr; }
  virtual raster::Duotone get() const = 0;
  virtual void set(const raster::Duotone& duotone) = 0;
};
using DuotoneSourcePtr = std::shared_ptr<DuotoneSource>;

/// Inks of no bitmap.
DuotoneSourcePtr freeDuotone(const raster::Duotone& duotone);
/// One ink, black. Cyan, magenta and yellow are the next.
raster::Duotone usualDuotone();

class DuotonePart : public com::Object {
 public:
  void checkAlive() const override { source_->checkAlive(); }
  std::shared_ptr<com::Steps> steps() const override { return source_->steps(); }

 protected:
  DuotonePart(const com::Class& type, DuotoneSourcePtr source)
      : Object(type), source_(std::move(source)) {}

  const DuotoneSourcePtr& source() const { return source_; }

 private:
  DuotoneSourcePtr source_;
};

class coVGDuotoneInk : public DuotonePart {
 public:
  using Handle = raster::Duotone::Handle;

  /// Inks count from 0.
  coVGDuotoneInk(DuotoneSourcePtr source, std::size_t ink)
      : DuotonePart(type(), std::move(source)), ink_(ink) {}
  static const com::Class& type();

  ComPtr<coVGColor> colour();
  void setColour(ComPtr<coVGColor> colour);

  // The curve says how much ink (Y) a darkness (X) gets. Its handles count from 1; the first and
  // the last one stay at the ends.

  int handleCount() const { return int(ink().curve.size()); }
  template <int Handle::*part>
  int handle(int index) const;
  void setHandleX(int index, int x);
  void setHandleY(int index, int y);
  int addHandle(int x, int y);
  bool removeHandle(int index);
  /// 0 where there is none.
  int findHandle(int x, int y) const;
  void resetCurve();
  /// Of a darkness that counts from 1 to 256.
  int curveValue(int index) const;
  std::vector<std::int32_t> curveTable() const;
  /// Both numbers of a handle in one: X in the upper 16 bits.
  std::vector<std::int32_t> handles() const;
  void setHandles(const std::vector<std::int32_t>& handles, int count);

  /// Whether that went well.
  bool loadCurve(const std::string& file);
  bool saveCurve(const std::string& file) const;

 private:
  raster::Duotone::Ink ink() const;
  void set(raster::Duotone::Ink ink);
  void needHandle(int index, int fromEnds = 0) const;

  std::size_t ink_;
};

/// The colour that comes of inks on each other.
class coVGDuotoneOverprint : public DuotonePart {
 public:
  /// Counts from 0, among as many as there are for the number of inks.
  coVGDuotoneOverprint(DuotoneSourcePtr source, int number)
      : DuotonePart(type(), std::move(source)), number_(number) {}
  static const com::Class& type();

  /// Cyan, magenta, yellow and black. Inks on each other may add up to more than 255.
  template <std::size_t place>
  int part() const {
    return parts()[place];
  }
  template <std::size_t place>
  void setPart(int value);
  void setValues(int cyan, int magenta, int yellow, int black);
  ComPtr<coVGColor> colour();
  void setColour(ComPtr<coVGColor> colour);
  void reset();

 private:
  std::array<int, 4> parts() const;
  void set(const std::array<int, 4>& parts);

  int number_;
};

class coVGDuotone : public DuotonePart {
 public:
  explicit coVGDuotone(DuotoneSourcePtr source) : DuotonePart(type(), std::move(source)) {}
  static const com::Class& type();

  raster::Duotone duotone() const { return source()->get(); }

  kvtDuotoneType kind() const { return kvtDuotoneType(inkCount() - 1); }
  void setKind(kvtDuotoneType kind);
  int inkCount() const { return duotone().inkCount; }
  ComPtr<coVGDuotoneInk> ink(int index) const;
  bool usesOverprints() const { return duotone().usesOverprints; }
  void useOverprints(bool on);
  int overprintCount() const;
  /// First those of two inks: 1 and 2, 1 and 3, 1 and 4, 2 and 3, and so on.
  ComPtr<coVGDuotoneOverprint> overprint(int index) const;
  void resetOverprints();
  /// Belongs to no bitmap.
  ComPtr<coVGDuotone> copy() const;
  void copyAssign(ComPtr<coVGDuotone> other);
  /// Whether that went well.
  bool load(const std::string& file);
  bool save(const std::string& file) const;
};
