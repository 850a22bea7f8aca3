// The form in which values are stored: numbered fields, each with its own length, so that a reader
// can keep the fields that it does not know and hand them on. The bytes are those of protocol
// buffers.
//
//   wire::Writer out;                            wire::Reader in(bytes);
//   out.integer(1, width);                       while (in.next()) {
//   out.message(2, [&] { write(out, colour); });   switch (in.field()) {
//                                                    case 1: width = in.integer<int>(); break;
//                                                    case 2: colour = read(in.bytes()); break;
//                                                    default: in.keep(unknown);
//                                                  }
//                                                }
//                                                if (!in.ok()) ...  // the bytes are damaged
#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/Geometry.h"

namespace wire {

/// Large values that many messages hold, such as the images of a drawing: the messages only name
/// their number, and whoever writes the messages stores each value once. For any number of threads.
class Attachments {
 public:
  using Values = std::vector<std::shared_ptr<const void>>;

  /// The number of a value, from 0. One that was added before keeps its number.
  std::uint32_t add(std::shared_ptr<const void> value);
  Values take();

 private:
  std::mutex mutex_;
  std::unordered_map<const void*, std::uint32_t> numbers_;
  Values values_;
};

class Writer {
 public:
  /// Without attachments, all that is written stands in the bytes themselves.
  explicit Writer(Attachments* attachments = nullptr) : attachments_(attachments) {}
  Attachments* attachments() const { return attachments_; }

  const std::string& bytes() const { return bytes_; }
  std::string take() { return std::move(bytes_); }

  /// Any whole number, small ones in few bytes.
  void integer(std::uint32_t field, std::int64_t value);
  /// A number whose bits are spread evenly: identifiers and hashes.
  void fixed(std::uint32_t field, std::uint64_t value);
  void real(std::uint32_t field, double value);
  void text(std::uint32_t field, std::string_view bytes);
  void matrix(std::uint32_t field, const Matrix& matrix);

  /// A field whose content is written by `content`, with this writer.
  template <std::invocable Content>
  void message(std::uint32_t field, Content content) {
    const std::size_t start = begin(field);
    content();
    end(start);
  }

  /// Bare numbers without a field, for the inside of a message that is one long row of them.
  void bare(std::int64_t value);

  /// Fields that another reader kept.
  void kept(std::string_view fields) { bytes_ += fields; }

 private:
  std::size_t begin(std::uint32_t field);
  void end(std::size_t start);
  void varint(std::uint64_t value);

  Attachments* attachments_;
  std::string bytes_;
};

/// Reads field by field. Whatever does not fit - a cut end, a field of another type, a number out
/// of range - makes ok() false for good; the values read then are empty.
class Reader {
 public:
  /// Bytes and attachments must outlive the reader.
  explicit Reader(std::string_view bytes, const Attachments::Values* attachments = nullptr)
      : attachments_(attachments), rest_(bytes) {}

  /// Goes to the next field; false at the end and after damage.
  bool next();
  bool ok() const { return !damaged_; }
  /// For a reader of values that finds a value impossible.
  void fail() { damaged_ = true; }

  std::uint32_t field() const { return field_; }

  template <std::integral Number = std::int64_t>
  Number integer() {
    return static_cast<Number>(integerBetween(
        std::numeric_limits<Number>::min(),
        std::int64_t(std::min<std::uint64_t>(std::numeric_limits<Number>::max(),
                                             std::numeric_limits<std::int64_t>::max()))));
  }
  std::int64_t integerBetween(std::int64_t least, std::int64_t most);
  std::uint64_t fixed();
  /// Infinity and "not a number" are damage.
  double real();
  std::string_view bytes();
  /// A reader of the message in this field.
  Reader inside() { return Reader(bytes(), attachments_); }
  /// The value whose number stands in this field.
  std::shared_ptr<const void> attachment();
  /// Well-formed UTF-8.
  std::string text();
  Matrix matrix();

  /// Adds the whole field, as it came, to those that are not known here.
  void keep(std::string& unknown) const { unknown += whole_; }

  /// The next of a row of bare numbers.
  std::int64_t bare();
  bool atEnd() const { return rest_.empty() || damaged_; }

 private:
  enum class Type : std::uint8_t { varint = 0, eightBytes = 1, counted = 2, fourBytes = 5 };

  bool is(Type type);
  std::uint64_t varint();
  std::uint64_t littleEndian(std::size_t size);

  const Attachments::Values* attachments_;
  std::string_view rest_;
  std::string_view whole_;
  std::string_view content_;
  std::uint64_t number_ = 0;
  std::uint32_t field_ = 0;
  Type type_ = Type::varint;
  bool damaged_ = false;
};

}  // namespace wire
