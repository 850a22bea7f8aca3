// Values at fixed places of a criteria file. One description of a block serves to write and to read
// it, in all versions of the format.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Geometry.h"
#include "colour/Colour.h"

namespace finding {

/// Versions of the format, as ten times their number.
enum class Format : int { headerless = 70, v8 = 80, v9 = 90, v10 = 100, v12 = 120, now = 125 };

class CriteriaBlock {
 public:
  /// For writing.
  CriteriaBlock() = default;
  CriteriaBlock(std::string_view bytes, Format format) : format_(format), in_(bytes) {}

  bool isReading() const { return in_.data() != nullptr; }
  bool isBefore(Format format) const { return format_ < format; }
  /// False once something was not there, or was no value.
  bool ok() const { return !isDamaged_; }
  void fail() { isDamaged_ = true; }
  const std::string& bytes() const { return out_; }
  std::string_view rest() const { return in_.substr(std::min(at_, in_.size())); }

  /// Calls `content` for a block of a fixed size. An absent one leaves everything as it is.
  template <class Content>
  void item(std::size_t size, Content&& content) {
    if (!isPresent()) return;
    const std::size_t end = position() + size;
    if (isReading() && end > in_.size()) return fail();
    content();
    moveTo(end);
  }
  /// What the word before each block says. The oldest files have none, and all blocks.
  bool isPresent();

  void gap(std::size_t size) { moveTo(position() + size); }

  void flag(bool& value);
  /// Below 0 or beyond the last one is damage.
  template <class Number>
  void choice(Number& value, int count) {
    std::int64_t number = std::int64_t(value);
    word(number, 0, count - 1);
    if (isReading()) value = Number(number);
  }
  template <class Number>
  void number(Number& value, std::int64_t lowest, std::int64_t highest) {
    std::int64_t number = std::int64_t(value);
    word(number, lowest, highest);
    if (isReading()) value = Number(number);
  }
  /// 0 for yes.
  void yesNo(bool& value);
  void real(double& value, double lowest, double highest);
  /// Of wide characters; in old files of single bytes. It ends at the first zero.
  void text(std::string& value, std::size_t capacity);
  /// Twelve bytes. Some colours need more: see the end of the file.
  void colour(colour::Colour& value);
  /// Bytes behind their number.
  void counted(std::string& value);
  void raw(std::string& value, std::size_t size);

 private:
  std::size_t position() const { return isReading() ? at_ : out_.size(); }
  void moveTo(std::size_t end);
  void word(std::int64_t& value, std::int64_t lowest, std::int64_t highest);
  std::string_view take(std::size_t size);

  Format format_ = Format::now;
  std::string_view in_;
  std::size_t at_ = 0;
  std::string out_;
  bool isDamaged_ = false;
};

}  // namespace finding
