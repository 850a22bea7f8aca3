// Where a shape leads to on web pages, and the name by which links lead to it.
#pragma once

#include "com/Dispatch.h"
#include "module/automation/ShapePart.h"

/// Where a click follows the link: anywhere on the shape, or in the rectangle around it.
enum class kvtURLRegion : std::int32_t { usual, rectangle, shape };
constexpr com::Enumeration::Constant urlRegionNames[] = {
    {"kvtURLRegionDefault", 0}, {"kvtURLRegionRectangle", 1}, {"kvtURLRegionShape", 2}};
constexpr com::Enumeration urlRegionEnumeration{"kvtURLRegion", urlRegionNames};
constexpr const com::Enumeration* enumerationOf(kvtURLRegion) {
  return &urlRegionEnumeration;
}

class coVGURL : public ShapePart {
 public:
  coVGURL(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node);
  static const com::Class& type();

  std::string address() const;
  void setAddress(const std::string& address);
  std::string targetFrame() const;
  void setTargetFrame(const std::string& frame);
  std::string comment() const;
  void setComment(const std::string& comment);
  std::string bookmark() const;
  void setBookmark(const std::string& name);
  kvtURLRegion region() const;
  void setRegion(kvtURLRegion region);
};
