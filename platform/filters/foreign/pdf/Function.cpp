/*
 * Turns the function objects of a PDF file into C++ objects that compute numbers from numbers.
 * Function::read looks at the type in the dictionary and builds the fitting class, and severalOf
 * calls it again for functions made of other functions; one damaged part makes the whole result
 * null. Tables and programs can fail while they are built, so wholeOr asks them afterwards and
 * drops those that are not whole. What comes out is const: at() computes from its input alone, and
 * addBends() appends inputs at which the curve may bend or jump.
 */
#include "filters/foreign/pdf/Function.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <qpdf/QUtil.hh>

#include "base/Text.h"
#include "filters/foreign/pdf/Bits.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Lexer.h"

namespace foreign::pdf {

namespace {

using Object = QPDFObjectHandle;
using Numbers = std::vector<double>;
using FunctionPtr = std::shared_ptr<const Function>;

// The limit for the outputs of a table, the stack of a calculator, the members of an array of
// functions and the parts of a deeply nested stitched function. Longer arrays of functions are cut
// there; a table with more outputs is refused.
constexpr std::size_t mostNumbers = 64;
/// Gradients that were sampled have a function for each shade.
constexpr std::size_t mostParts = 4096;

// Ranges hold a low and a high for each value; values without such a pair stay as they are. The
// max is there because std::clamp demands that low is not above high: the reversed pair 1 0 is
// taken as 1 1.
void keepWithin(Numbers& values, const Numbers& ranges) {
  for (std::size_t i = 0; i < values.size() && 2 * i + 1 < ranges.size(); ++i) {
    values[i] = std::clamp(values[i], ranges[2 * i], std::max(ranges[2 * i], ranges[2 * i + 1]));
  }
}

// Also works for intervals that run backwards: 0.25 from 0..1 to 10..0 gives 10 + 0.25 * -10 / 1 =
// 7.5. An interval of no width would divide by zero, so it gives toLow.
double between(double x, double fromLow, double fromHigh, double toLow, double toHigh) {
  return fromHigh == fromLow ? toLow
                             : toLow + (x - fromLow) * (toHigh - toLow) / (fromHigh - fromLow);
}

// Feeds the same input to its parts and strings their outputs together in order: three parts with
// one output each give three numbers.
class Several : public Function {
 public:
  explicit Several(std::vector<FunctionPtr> parts) : parts_(std::move(parts)) {}

  Numbers at(const Numbers& input) const override {
    Numbers output;
    for (const FunctionPtr& part : parts_) {
      const Numbers values = part->at(input);
      output.insert(output.end(), values.begin(), values.end());
    }
    return output;
  }
  void addBends(Numbers& bends) const override {
    for (const FunctionPtr& part : parts_) part->addBends(bends);
  }

 private:
  std::vector<FunctionPtr> parts_;
};

// Goes from start_ to end_ along x to the power of exponent_. From 0 to 1 with exponent 2, an
// input of 0.5 gives 0 + 0.25 * 1 = 0.25.
class Power : public Function {
 public:
  explicit Power(Object dictionary)
      : start_(numbersOf(dictionary.getKey("/C0"))),
        end_(numbersOf(dictionary.getKey("/C1"))),
        domain_(numbersOf(dictionary.getKey("/Domain"))),
        exponent_(dictionary.getKey("/N").isNumber() ? dictionary.getKey("/N").getNumericValue()
                                                     : 1) {
    if (start_.empty()) start_ = {0};
    if (end_.empty()) end_ = {1};
  }

  Numbers at(const Numbers& input) const override {
    Numbers x{input.empty() ? 0 : input.front()};
    keepWithin(x, domain_);
    // A fractional power of a negative number is not a number, so negatives count as 0 here. With
    // exponent 1 they stay as they are.
    const double part = exponent_ == 1 ? x[0] : std::pow(std::max(x[0], 0.0), exponent_);
    Numbers output;
    for (std::size_t i = 0; i < std::min(start_.size(), end_.size()); ++i) {
      output.push_back(start_[i] + part * (end_[i] - start_[i]));
    }
    return output;
  }
  void addBends(Numbers& bends) const override {
    // With exponent 1 the curve is straight and has no bends. Otherwise seven points, from 0.125
    // to 0.875, stand for it.
    for (int i = 1; i < 8 && exponent_ != 1; ++i) bends.push_back(i / 8.0);
  }

 private:
  Numbers start_;
  Numbers end_;
  Numbers domain_;
  double exponent_;
};

// Splits its domain at bounds_ and maps each piece to the interval that directions_ holds for its
// part. With domain 0 1, bound 0.5 and directions 0 1 1 0, an input of 0.75 falls into part 1 and
// reaches it as 0.5.
class Stitched : public Function {
 public:
  Stitched(Object dictionary, std::vector<FunctionPtr> parts)
      : parts_(std::move(parts)),
        bounds_(numbersOf(dictionary.getKey("/Bounds"))),
        directions_(numbersOf(dictionary.getKey("/Encode"))),
        domain_(numbersOf(dictionary.getKey("/Domain"))) {
    if (domain_.size() < 2) domain_ = {0, 1};
    // at() indexes without checks, so there must be one bound fewer than parts and two directions
    // for each part. parts_ must not be empty, or size() - 1 would wrap around; read sees to that,
    // as severalOf gives null for an empty array.
    bounds_.resize(parts_.size() - 1, domain_[1]);
    directions_.resize(parts_.size() * 2, 1);
  }

  Numbers at(const Numbers& input) const override {
    Numbers x{input.empty() ? 0 : input.front()};
    keepWithin(x, domain_);
    std::size_t part = 0;
    while (part < bounds_.size() && x[0] >= bounds_[part]) ++part;
    return parts_[part]->at(
        {between(x[0], low(part), high(part), directions_[2 * part], directions_[2 * part + 1])});
  }
  void addBends(Numbers& bends) const override {
    // Parts tell their bends in their own inputs. With the intervals swapped, between() takes
    // these back to the inputs of this function: for directions 0 1 and a piece from 0.5 to 1, an
    // inner bend at 0.5 becomes 0.75.
    for (std::size_t part = 0; part < parts_.size(); ++part) {
      Numbers inner;
      parts_[part]->addBends(inner);
      for (const double x : inner) {
        bends.push_back(
            between(x, directions_[2 * part], directions_[2 * part + 1], low(part), high(part)));
      }
      if (part > 0) {
        // The colour may jump there.
        bends.push_back(low(part) - 1e-7);
        // at() gives the bound itself to this part, so the point just below is needed to show how
        // the part before ends. For a bound of 0.5 the two are 0.4999999 and 0.5.
        bends.push_back(low(part));
      }
    }
  }

 private:
  double low(std::size_t part) const { return part == 0 ? domain_[0] : bounds_[part - 1]; }
  double high(std::size_t part) const { return part < bounds_.size() ? bounds_[part] : domain_[1]; }

  std::vector<FunctionPtr> parts_;
  Numbers bounds_;
  Numbers directions_;
  Numbers domain_;
};

/// A table of samples, with straight lines from one to the next.
class Sampled : public Function {
 public:
  // Fills samples_ last, so an early return leaves it empty and isWhole() says false.
  explicit Sampled(Object stream) {
    Object dictionary = stream.getDict();
    domain_ = numbersOf(dictionary.getKey("/Domain"));
    range_ = numbersOf(dictionary.getKey("/Range"));
    encode_ = numbersOf(dictionary.getKey("/Encode"));
    decode_ = numbersOf(dictionary.getKey("/Decode"));
    const Numbers sizes = numbersOf(dictionary.getKey("/Size"));
    const int bits = dictionary.getKey("/BitsPerSample").getIntValueAsInt();
    const std::size_t outputs = range_.size() / 2;
    std::size_t count = outputs;
    for (const double size : sizes) {
      sizes_.push_back(static_cast<std::size_t>(std::clamp(size, 1.0, 1e6)));
      count *= sizes_.back();
      // The test stands inside the loop so that the product of many large sizes is caught before
      // it can wrap around in 64 bits.
      if (count > 10'000'000) return;
    }
    if (sizes_.empty() || sizes_.size() > 4 || domain_.size() < 2 * sizes_.size() || outputs == 0 ||
        outputs > mostNumbers || bits < 1 || bits > 32) {
      return;
    }
    // Without an encoding the domain covers the whole table: a size of 5 gives 0..4.
    if (encode_.size() < 2 * sizes_.size()) {
      encode_.clear();
      for (const std::size_t size : sizes_) {
        encode_.insert(encode_.end(), {0, static_cast<double>(size - 1)});
      }
    }
    if (decode_.size() < range_.size()) decode_ = range_;

    const std::string bytes = contentOf(stream);
    // Ten samples of 12 bits need 15 bytes; a shorter table is refused before the loop reads from
    // it.
    if (bytes.size() * 8 < count * static_cast<std::size_t>(bits)) return;
    // Samples are kept as 0..1, and at() stretches them to decode_ later. With 8 bits, 255 becomes
    // 1 and 51 becomes 0.2.
    const double largest = std::pow(2.0, bits) - 1;
    Bits given(bytes);
    samples_.reserve(count);
    for (std::size_t i = 0; i < count; ++i) {
      const std::uint32_t sample = given.next(bits);
      samples_.push_back(static_cast<float>(static_cast<double>(sample) / largest));
    }
  }

  bool isWhole() const { return !samples_.empty(); }

  // Mixes the samples around the input. With one input, size 3, domain 0 1 and no encoding given,
  // 0.25 becomes place 0.5, so samples 0 and 1 count one half each. Missing inputs count as 0,
  // surplus ones are dropped.
  Numbers at(const Numbers& input) const override {
    Numbers x = input;
    x.resize(sizes_.size());
    keepWithin(x, domain_);
    const std::size_t outputs = range_.size() / 2;
    Numbers output(outputs);
    for (std::size_t i = 0; i < x.size(); ++i) {
      x[i] = std::clamp(
          between(x[i], domain_[2 * i], domain_[2 * i + 1], encode_[2 * i], encode_[2 * i + 1]),
          0.0, static_cast<double>(sizes_[i] - 1));
    }
    // Each corner of the cell around the place counts as much as it is near.
    for (std::size_t corner = 0; corner < std::size_t(1) << x.size(); ++corner) {
      double weight = 1;
      std::size_t place = 0;
      std::size_t step = 1;
      for (std::size_t i = 0; i < x.size(); ++i) {
        const auto low = static_cast<std::size_t>(x[i]);
        const double part = x[i] - static_cast<double>(low);
        // Bit i of corner chooses the lower or the upper neighbour along input i. Over the corners
        // the weights add up to 1.
        const bool isUpper = corner >> i & 1;
        weight *= isUpper ? part : 1 - part;
        // The first input runs fastest: with sizes 3 and 2, the sample at 2, 1 has place 2 + 1 * 3
        // = 5. At the end of the table there is no upper neighbour, so the last sample is taken
        // again, with weight 0.
        place += std::min(low + isUpper, sizes_[i] - 1) * step;
        step *= sizes_[i];
      }
      for (std::size_t k = 0; weight > 0 && k < outputs; ++k) {
        output[k] += weight * samples_[place * outputs + k];
      }
    }
    for (std::size_t k = 0; k < outputs; ++k) {
      output[k] = between(output[k], 0, 1, decode_[2 * k], decode_[2 * k + 1]);
    }
    keepWithin(output, range_);
    return output;
  }
  void addBends(Numbers& bends) const override {
    // Size 5 over domain 0 1 makes four steps and gives 0.25, 0.5 and 0.75. Larger tables are told
    // in 255 steps at most.
    const std::size_t steps = std::min<std::size_t>(sizes_.front() - 1, 255);
    for (std::size_t i = 1; i < steps; ++i) {
      bends.push_back(between(static_cast<double>(i) / static_cast<double>(steps), 0, 1, domain_[0],
                              domain_[1]));
    }
  }

 private:
  Numbers domain_;
  Numbers range_;
  Numbers encode_;
  Numbers decode_;
  std::vector<std::size_t> sizes_;
  std::vector<float> samples_;
};

/// A small program that works on a stack.
class Calculator : public Function {
 public:
  explicit Calculator(Object stream)
      : domain_(numbersOf(stream.getDict().getKey("/Domain"))),
        range_(numbersOf(stream.getDict().getKey("/Range"))) {
    const std::string text = contentOf(stream);
    Lexer lexer(text);
    Token token;
    if (lexer.next(token) && token.text == "{") isWhole_ = read(lexer, program_, 0);
  }

  bool isWhole() const { return isWhole_ && !range_.empty(); }

  // The inputs are the first contents of the stack, the last one on top. Outputs are taken from
  // the top: for three outputs and only 0.2 0.4 on the stack, the result is 0, 0.2, 0.4.
  Numbers at(const Numbers& input) const override {
    Numbers stack = input;
    keepWithin(stack, domain_);
    const std::size_t outputs = range_.size() / 2;
    run(program_, stack);
    Numbers output(outputs);
    const std::size_t count = std::min(outputs, stack.size());
    std::copy(stack.end() - static_cast<std::ptrdiff_t>(count), stack.end(),
              output.end() - static_cast<std::ptrdiff_t>(count));
    // Must come before keepWithin: comparisons with NaN are false, so std::clamp would let it
    // through.
    for (double& value : output) value = std::isfinite(value) ? value : 0;
    keepWithin(output, range_);
    return output;
  }
  void addBends(Numbers& bends) const override {
    if (domain_.size() < 2) return;
    for (int i = 1; i < 16; ++i) bends.push_back(between(i / 16.0, 0, 1, domain_[0], domain_[1]));
  }

 private:
  struct Step {
    std::string operation;  ///< empty for a number
    double number = 0;
    std::vector<Step> first;
    std::vector<Step> second;
  };

  /// Up to the bracket that ends the block.
  static bool read(Lexer& lexer, std::vector<Step>& steps, int depth) {
    if (depth > 16) return false;
    // Blocks wait here for the word that claims them: one for if, two for ifelse. Any other number
    // of waiting blocks, or one left over at the closing bracket, makes the program invalid.
    std::vector<std::vector<Step>> blocks;
    Token token;
    while (lexer.next(token)) {
      if (token.text == "}" && token.kind == Token::Kind::close) return blocks.empty();
      if (token.kind == Token::Kind::open) {
        if (!read(lexer, blocks.emplace_back(), depth + 1)) return false;
      } else if (token.kind == Token::Kind::number) {
        steps.push_back({{}, token.number, {}, {}});
      } else {
        Step step{token.text, 0, {}, {}};
        const std::size_t needed = token.text == "if" ? 1 : token.text == "ifelse" ? 2 : 0;
        if (blocks.size() != needed) return false;
        if (needed > 0) step.first = std::move(blocks[0]);
        if (needed > 1) step.second = std::move(blocks[1]);
        blocks.clear();
        steps.push_back(std::move(step));
      }
    }
    return false;
  }

  // A step runs at most once, as there are no loops. Popping from an empty stack gives 0, and
  // truth is kept as 1 or 0.
  static void run(const std::vector<Step>& steps, Numbers& stack) {
    const auto pop = [&] {
      if (stack.empty()) return 0.0;
      const double top = stack.back();
      stack.pop_back();
      return top;
    };
    const auto whole = [](double x) {
      return static_cast<std::int64_t>(std::clamp(x, -2147483648.0, 2147483647.0));
    };
    constexpr double degree = std::numbers::pi / 180;
    for (const Step& step : steps) {
      const std::string& name = step.operation;
      // A copy can nearly double the stack, so its size is tested before each step. The return
      // leaves only this block, but the block around it makes the same test before its next step.
      if (stack.size() > mostNumbers) return;
      if (name.empty()) {
        stack.push_back(step.number);
      } else if (name == "if") {
        if (pop() != 0) run(step.first, stack);
      } else if (name == "ifelse") {
        run(pop() != 0 ? step.first : step.second, stack);
      } else if (name == "true" || name == "false") {
        stack.push_back(name == "true");
      } else if (name == "pop") {
        pop();
      } else if (name == "exch") {
        if (stack.size() > 1) std::swap(stack.back(), stack.end()[-2]);
      } else if (name == "dup") {
        stack.push_back(stack.empty() ? 0 : stack.back());
      } else if (name == "copy") {
        const auto count = static_cast<std::size_t>(std::max<std::int64_t>(whole(pop()), 0));
        if (count > stack.size()) return;
        // Copied out first, since a vector must not insert a range of its own elements: growing
        // would move them away.
        const Numbers top(stack.end() - static_cast<std::ptrdiff_t>(count), stack.end());
        stack.insert(stack.end(), top.begin(), top.end());
      } else if (name == "index") {
        const auto place = static_cast<std::size_t>(std::max<std::int64_t>(whole(pop()), 0));
        stack.push_back(place < stack.size() ? stack[stack.size() - 1 - place] : 0);
      } else if (name == "roll") {
        // The turns lie on top of the count. The double remainder makes negative turns positive:
        // for a b c and count 3, one turn gives c a b, and -1 becomes 2 and gives b c a.
        const std::int64_t turns = whole(pop());
        const std::int64_t count = whole(pop());
        if (count <= 0 || static_cast<std::size_t>(count) > stack.size()) continue;
        std::rotate(stack.end() - count, stack.end() - (turns % count + count) % count,
                    stack.end());
      } else {
        // The upper operand comes off first, so 7 2 sub reaches ofTwo as a = 7 and b = 2. An
        // unknown name takes two numbers and leaves 0.
        const double b = pop();
        if (name == "abs") {
          stack.push_back(std::abs(b));
        } else if (name == "neg") {
          stack.push_back(-b);
        } else if (name == "ceiling") {
          stack.push_back(std::ceil(b));
        } else if (name == "floor") {
          stack.push_back(std::floor(b));
        } else if (name == "round") {
          stack.push_back(std::floor(b + 0.5));
        } else if (name == "truncate" || name == "cvi") {
          stack.push_back(std::trunc(b));
        } else if (name == "cvr") {
          stack.push_back(b);
        } else if (name == "sqrt") {
          stack.push_back(std::sqrt(std::max(b, 0.0)));
        } else if (name == "sin") {
          stack.push_back(std::sin(b * degree));
        } else if (name == "cos") {
          stack.push_back(std::cos(b * degree));
        } else if (name == "ln") {
          stack.push_back(std::log(b));
        } else if (name == "log") {
          stack.push_back(std::log10(b));
        } else if (name == "not") {
          stack.push_back(b == 0);
        } else {
          stack.push_back(ofTwo(name, pop(), b));
        }
      }
    }
  }

  static double ofTwo(const std::string& name, double a, double b) {
    const auto bits = [](double x) { return static_cast<std::int32_t>(std::clamp(x, -2e9, 2e9)); };
    if (name == "add") return a + b;
    if (name == "sub") return a - b;
    if (name == "mul") return a * b;
    if (name == "div") return b == 0 ? 0 : a / b;
    if (name == "idiv") return b == 0 ? 0 : std::trunc(a / b);
    if (name == "mod") return b == 0 ? 0 : std::fmod(a, b);
    if (name == "exp") return std::pow(a, b);
    if (name == "atan") {
      // For -1 0 atan, atan2 gives -90 degrees, which becomes 270.
      const double angle = std::atan2(a, b) * 180 / std::numbers::pi;
      return angle < 0 ? angle + 360 : angle;
    }
    if (name == "eq") return a == b;
    if (name == "ne") return a != b;
    if (name == "gt") return a > b;
    if (name == "ge") return a >= b;
    if (name == "lt") return a < b;
    if (name == "le") return a <= b;
    if (name == "and") return bits(a) & bits(b);
    if (name == "or") return bits(a) | bits(b);
    if (name == "xor") return bits(a) ^ bits(b);
    // Powers of two replace real shifts, which are undefined for large or negative counts: 3 2
    // gives 12, and 5 -1 gives 2.5, rounded down to 2.
    if (name == "bitshift")
      return b >= 0 ? bits(a) * std::pow(2.0, b) : std::floor(a * std::pow(2.0, b));
    return 0;
  }

  Numbers domain_;
  Numbers range_;
  std::vector<Step> program_;
  bool isWhole_ = false;
};

// Callers go on with parts; the returned first part is only the sign of success. Null means that a
// member was damaged or that there was none.
FunctionPtr severalOf(Object array, int depth, std::vector<FunctionPtr>& parts,
                      std::size_t most = mostNumbers) {
  for (int i = 0; i < std::min<int>(array.getArrayNItems(), most); ++i) {
    parts.push_back(Function::read(array.getArrayItem(i), depth + 1));
    if (!parts.back()) return nullptr;
  }
  return parts.empty() ? nullptr : parts.front();
}

template <class Kind>
FunctionPtr wholeOr(std::shared_ptr<Kind> function) {
  return function->isWhole() ? function : nullptr;
}

}  // namespace

std::vector<double> numbersOf(Object array) {
  Numbers numbers;
  if (!array.isArray()) return numbers;
  for (int i = 0; i < array.getArrayNItems(); ++i) {
    Object item = array.getArrayItem(i);
    // Other items become 0 and are not skipped, so that the numbers after them keep their places
    // in pairs.
    numbers.push_back(item.isNumber() ? item.getNumericValue() : 0);
  }
  return numbers;
}

std::string textOf(Object name) {
  // The name comes with its slash, which is cut off. Bytes that are valid UTF-8 stay; others are
  // converted from the Windows code page.
  const std::string text = name.getName().substr(1);
  return isUtf8(text) ? text : QUtil::win_ansi_to_utf8(text);
}

FunctionPtr Function::read(Object object, int depth) {
  // Ends the recursion for functions that contain themselves or lie too deep; the null then
  // spreads to the outermost one.
  if (depth > 8) return nullptr;
  std::vector<FunctionPtr> parts;
  if (object.isArray()) {
    return severalOf(object, depth, parts) ? std::make_shared<Several>(std::move(parts)) : nullptr;
  }
  Object dictionary = object.isStream() ? object.getDict() : object;
  if (!dictionary.isDictionary() || !dictionary.getKey("/FunctionType").isInteger()) return nullptr;
  switch (dictionary.getKey("/FunctionType").getIntValueAsInt()) {
    case 0:
      return object.isStream() ? wholeOr(std::make_shared<Sampled>(object)) : nullptr;
    case 2:
      return std::make_shared<Power>(dictionary);
    case 3:
      // Only the two outer levels may have mostParts parts. Below them the smaller limit keeps
      // nested lists from multiplying.
      if (!dictionary.getKey("/Functions").isArray() ||
          !severalOf(dictionary.getKey("/Functions"), depth, parts,
                     depth < 2 ? mostParts : mostNumbers)) {
        return nullptr;
      }
      return std::make_shared<Stitched>(dictionary, std::move(parts));
    case 4:
      return object.isStream() ? wholeOr(std::make_shared<Calculator>(object)) : nullptr;
    default:
      return nullptr;
  }
}

}  // namespace foreign::pdf
