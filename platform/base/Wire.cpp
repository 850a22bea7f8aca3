/*
 * Turns values into a string of numbered fields and reads them back. The writer puts a tag before
 * the content, the field number times eight plus the type, and fills in the length of a nested
 * message once its content stands. In the reader, next() decodes one field into members, and the
 * getters then interpret these without moving on; bare() instead takes straight from the unread
 * rest. Damage is a flag that stays set, so a caller can read to the end and ask ok() once.
 */
#include "base/Wire.h"

#include <bit>
#include <cmath>

#include "base/Text.h"

namespace wire {
namespace {

// Small negative numbers stay short: 0, -1, 1, -2 become 0, 1, 2, 3.
std::uint64_t folded(std::int64_t value) {
  // The right shift spreads the sign over all 64 bits: for -2 it gives all ones, which flip the
  // doubled value, -4, to 3.
  return (std::uint64_t(value) << 1) ^ std::uint64_t(value >> 63);
}
std::int64_t unfolded(std::uint64_t value) {
  // The lowest bit tells the sign: 3 gives 1 ^ -1, which is -2.
  return std::int64_t(value >> 1) ^ -std::int64_t(value & 1);
}

}  // namespace

std::uint32_t Attachments::add(std::shared_ptr<const void> value) {
  const std::lock_guard lock(mutex_);
  const auto next = static_cast<std::uint32_t>(values_.size());
  // The address is the key. As values_ holds on to the object until take(), no later one can get
  // the same address and be mistaken for it.
  const auto [known, isNew] = numbers_.try_emplace(value.get(), next);
  if (isNew) values_.push_back(std::move(value));
  return known->second;
}

Attachments::Values Attachments::take() {
  const std::lock_guard lock(mutex_);
  numbers_.clear();
  return std::exchange(values_, {});
}

void Writer::varint(std::uint64_t value) {
  // Seven bits go out at a time, lowest first, with the top bit set while more follow: 300 becomes
  // AC 02.
  for (; value >= 0x80; value >>= 7) bytes_ += static_cast<char>(value | 0x80);
  bytes_ += static_cast<char>(value);
}

void Writer::integer(std::uint32_t field, std::int64_t value) {
  varint(std::uint64_t(field) << 3);
  varint(folded(value));
}

void Writer::fixed(std::uint32_t field, std::uint64_t value) {
  varint(std::uint64_t(field) << 3 | 1);
  for (int shift = 0; shift < 64; shift += 8) bytes_ += static_cast<char>(value >> shift);
}

void Writer::real(std::uint32_t field, double value) {
  fixed(field, std::bit_cast<std::uint64_t>(value));
}

void Writer::text(std::uint32_t field, std::string_view bytes) {
  varint(std::uint64_t(field) << 3 | 2);
  varint(bytes.size());
  bytes_ += bytes;
}

void Writer::matrix(std::uint32_t field, const Matrix& m) {
  message(field, [&] {
    std::uint32_t place = 0;
    for (const double value : {m.a, m.b, m.c, m.d, m.e, m.f}) real(++place, value);
  });
}

void Writer::bare(std::int64_t value) {
  varint(folded(value));
}

std::size_t Writer::begin(std::uint32_t field) {
  varint(std::uint64_t(field) << 3 | 2);
  bytes_ += '\0';
  return bytes_.size();
}

// Most messages are shorter than 128 bytes: one byte is kept free for the length, and only longer
// ones are moved to make room.
void Writer::end(std::size_t start) {
  // A length of 300 needs two bytes, so the content moves back by one. An outer message's start
  // stays right meanwhile, because it is an offset that lies before the inner one.
  std::uint64_t length = bytes_.size() - start;
  std::string encoded;
  for (; length >= 0x80; length >>= 7) encoded += static_cast<char>(length | 0x80);
  encoded += static_cast<char>(length);
  bytes_.replace(start - 1, 1, encoded);
}

std::uint64_t Reader::varint() {
  std::uint64_t value = 0;
  for (std::size_t i = 0; i < rest_.size() && i < 10; ++i) {
    const auto byte = static_cast<std::uint8_t>(rest_[i]);
    // Nine bytes carry 63 bits, so a tenth has room for a single one; a larger value would
    // overflow.
    if (i == 9 && byte > 1) break;
    value |= std::uint64_t(byte & 0x7F) << (7 * i);
    if (byte < 0x80) {
      rest_.remove_prefix(i + 1);
      return value;
    }
  }
  damaged_ = true;
  return 0;
}

std::uint64_t Reader::littleEndian(std::size_t size) {
  if (rest_.size() < size) {
    damaged_ = true;
    return 0;
  }
  std::uint64_t value = 0;
  for (std::size_t i = 0; i < size; ++i) {
    value |= std::uint64_t(static_cast<std::uint8_t>(rest_[i])) << (8 * i);
  }
  rest_.remove_prefix(size);
  return value;
}

bool Reader::next() {
  if (atEnd()) return false;
  const std::string_view start = rest_;
  const std::uint64_t tag = varint();
  field_ = static_cast<std::uint32_t>(tag >> 3);
  type_ = static_cast<Type>(tag & 7);
  content_ = {};
  // Field 0 and numbers beyond 32 bits are damage. matrix() relies on this when it takes 1 from
  // the field for its index.
  if (field_ == 0 || tag >> 3 != field_) damaged_ = true;
  switch (type_) {
    case Type::varint:
      number_ = varint();
      break;
    case Type::eightBytes:
      number_ = littleEndian(8);
      break;
    case Type::fourBytes:
      number_ = littleEndian(4);
      break;
    case Type::counted: {
      const std::uint64_t length = varint();
      // Tested before the cut, since remove_prefix() must not go past the end.
      if (length > rest_.size()) {
        damaged_ = true;
        break;
      }
      content_ = rest_.substr(0, length);
      rest_.remove_prefix(length);
      break;
    }
    default:
      damaged_ = true;
  }
  // The tag and any length are part of it, so keep() can hand the field on unchanged.
  whole_ = start.substr(0, start.size() - rest_.size());
  return !damaged_;
}

bool Reader::is(Type type) {
  if (type_ != type) damaged_ = true;
  return !damaged_;
}

std::int64_t Reader::integerBetween(std::int64_t least, std::int64_t most) {
  const std::int64_t value = is(Type::varint) ? unfolded(number_) : 0;
  if (value >= least && value <= most) return value;
  damaged_ = true;
  return least;
}

std::uint64_t Reader::fixed() {
  return is(Type::eightBytes) ? number_ : 0;
}

double Reader::real() {
  const auto value = std::bit_cast<double>(fixed());
  if (std::isfinite(value)) return value;
  damaged_ = true;
  return 0;
}

std::string_view Reader::bytes() {
  return is(Type::counted) ? content_ : std::string_view();
}

std::shared_ptr<const void> Reader::attachment() {
  const auto number = integer<std::uint32_t>();
  if (attachments_ && number < attachments_->size()) return (*attachments_)[number];
  damaged_ = true;
  return nullptr;
}

std::string Reader::text() {
  const std::string_view text = bytes();
  // What was saved must open again, whatever file names have brought into it.
  return isUtf8(text) ? std::string(text) : toUtf8(toUtf32(text));
}

Matrix Reader::matrix() {
  Matrix m;
  double* const places[] = {&m.a, &m.b, &m.c, &m.d, &m.e, &m.f};
  Reader in(bytes());
  // Places whose field is absent keep the default of Matrix, and fields above 6 are passed over.
  while (in.next()) {
    if (in.field() <= 6) *places[in.field() - 1] = in.real();
  }
  if (in.ok()) return m;
  damaged_ = true;
  return {};
}

std::int64_t Reader::bare() {
  const std::int64_t value = unfolded(varint());
  return damaged_ ? 0 : value;
}

}  // namespace wire
