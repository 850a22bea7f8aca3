#include "filters/foreign/pdf/File.h"

#include <algorithm>
#include <functional>

#include "base/Deflate.h"
#include "base/Digest.h"
#include "base/Text.h"

namespace foreign::pdf {

namespace {

/// So many objects are packed together at most.
constexpr std::size_t mostTogether = 100;

std::string hexadecimal(char byte) {
  constexpr char digits[] = "0123456789ABCDEF";
  const auto value = static_cast<unsigned char>(byte);
  return {digits[value >> 4], digits[value & 15]};
}

/// The file as it grows, and where its objects lie in it.
class Output {
 public:
  Output(const Sink& sink, std::size_t count) : sink_(sink), places_(count + 1) {}

  const Result& result() const { return result_; }
  std::size_t length() const { return length_; }

  void put(std::string_view bytes) {
    if (result_) result_ = sink_(bytes);
    length_ += bytes.size();
    digests_ += std::to_string(std::hash<std::string_view>()(bytes));
  }
  void stream(std::size_t number, const std::string& entries, std::string_view bytes) {
    places_[number] = {1, length_};
    put(std::to_string(number) + " 0 obj\n<<" + entries + "/Length " +
        std::to_string(bytes.size()) + ">>stream\n");
    put(bytes);
    put("\nendstream\nendobj\n");
  }
  /// Objects without bytes of their own lie in a stream together.
  void packed(const std::vector<std::pair<std::size_t, std::string>>& objects) {
    const std::size_t stream = places_.size();
    std::string starts;
    std::string texts;
    for (std::size_t i = 0; i < objects.size(); ++i) {
      places_[objects[i].first] = {2, stream, i};
      starts += std::to_string(objects[i].first) + ' ' + std::to_string(texts.size()) + ' ';
      texts += objects[i].second + '\n';
    }
    places_.emplace_back();
    this->stream(stream,
                 "/Type/ObjStm/Filter/FlateDecode/N " + std::to_string(objects.size()) + "/First " +
                     std::to_string(starts.size()),
                 deflated(starts + texts));
  }
  /// The last stream tells where all objects lie.
  void end(const std::string& entries) {
    const std::size_t start = length_;
    const std::size_t last = places_.size();
    places_.push_back({1, start});
    std::string table;
    for (const Place& each : places_) {
      table += char(each.kind);
      for (int shift = 32; shift >= 0; shift -= 8) table += char(each.place >> shift);
      table += char(each.index);
    }
    const std::string identity = '<' + sha256(digests_).substr(0, 32) + '>';
    stream(last,
           "/Type/XRef/Filter/FlateDecode/W[1 5 1]/Size " + std::to_string(places_.size()) +
               "/ID[" + identity + identity + ']' + entries,
           deflated(table));
    put("startxref\n" + std::to_string(start) + "\n%%EOF\n");
  }

 private:
  struct Place {
    /// 1 for a place in the file, 2 for the stream that it lies in.
    int kind = 0;
    std::size_t place = 0;
    std::size_t index = 0;
  };

  const Sink& sink_;
  Result result_;
  std::size_t length_ = 0;
  std::string digests_;
  std::vector<Place> places_;
};

}  // namespace

std::string nameText(std::string_view name) {
  std::string text = "/";
  for (const char c : name) {
    const bool isPlain =
        c > ' ' && c < 127 && std::string_view("#()<>[]{}/%").find(c) == std::string_view::npos;
    text += isPlain ? std::string(1, c) : '#' + hexadecimal(c);
  }
  return text;
}

std::string stringText(std::string_view bytes) {
  if (std::ranges::any_of(bytes, [](char c) { return c < ' ' || c == 127; })) {
    std::string text = "<";
    for (const char c : bytes) text += hexadecimal(c);
    return text + '>';
  }
  std::string text = "(";
  for (const char c : bytes) {
    if (c == '(' || c == ')' || c == '\\') text += '\\';
    text += c;
  }
  return text + ')';
}

std::string wordsText(std::string_view words) {
  if (std::ranges::all_of(words, [](char c) { return c >= ' ' && c < 127; }))
    return stringText(words);
  std::string bytes = "\xFE\xFF";
  for (const char16_t unit : toUtf16(words)) bytes += {char(unit >> 8), char(unit)};
  return stringText(bytes);
}

File::File()
    : root_(dictionary()),
      pages_(dictionary("/Type/Pages")),
      resources_(dictionary()),
      information_(dictionary()) {
  add(root_, "/Type/Catalog/Pages" + pages_.text());
}

Reference File::store(Stored object) {
  objects_.push_back(std::move(object));
  return Reference(objects_.size());
}

Reference File::dictionary(std::string entries) {
  return store({std::move(entries)});
}

void File::add(Reference dictionary, std::string_view entries) {
  objects_[dictionary.number() - 1].text += entries;
}

Reference File::stream(std::string_view bytes, std::string entries, const std::string& filter) {
  entries += "/Filter" + (filter.empty() ? "/FlateDecode" : filter);
  return store(
      {std::move(entries), true, true, filter.empty() ? deflated(bytes) : std::string(bytes)});
}

Reference File::addPage(std::string entries) {
  const Reference page = dictionary("/Type/Page/Parent" + pages_.text() + std::move(entries));
  allPages_ += page.text();
  ++pageCount_;
  return page;
}

std::string File::function(const std::string& program, std::size_t from, std::size_t to) {
  std::string& known = functions_[program];
  if (!known.empty()) return known;
  std::string range;
  for (std::size_t i = 0; i < std::max(from, to); ++i) range += "0 1 ";
  return known = stream(program, "/FunctionType 4/Domain[" + range.substr(0, 4 * from) +
                                     "]/Range[" + range.substr(0, 4 * to) + "]")
                     .text();
}

std::string File::profiledSpace(const std::string& device, int parts,
                                const colour::Profile& profile) {
  std::string& known = profiles_[profile.bytes()];
  if (known.empty()) {
    const std::string_view bytes(reinterpret_cast<const char*>(profile.bytes().data()),
                                 profile.bytes().size());
    known = "[/ICCBased" +
            stream(bytes, "/N " + std::to_string(parts) + "/Alternate" + device).text() + ']';
  }
  return known;
}

std::string File::name(const std::string& kind, Reference object) {
  const std::string name = "/R" + std::to_string(++count_);
  lists_[kind] += name + object.text();
  return name + ' ';
}

std::string File::name(const std::string& kind, const std::string& text) {
  std::string& known = names_[{kind, text}];
  if (known.empty()) known = name(kind, store({text, false}));
  return known;
}

Result File::write(const Sink& sink, std::string remark) {
  // Behind a break it would be read as a part of the file.
  std::erase_if(remark, [](char c) { return c == '\n' || c == '\r'; });
  add(pages_, "/Count " + std::to_string(pageCount_) + "/Kids[" + allPages_ + ']');
  for (const auto& [kind, list] : lists_) add(resources_, kind + "<<" + list + ">>");

  Output output(sink, objects_.size());
  // The bytes of the second line tell other programs that the file is no text.
  output.put("%PDF-1.7\n%\xBF\xF7\xA2\xFE\n");
  if (!remark.empty()) output.put('%' + remark + '\n');
  std::vector<std::pair<std::size_t, std::string>> together;
  for (std::size_t i = 0; i < objects_.size() && output.result(); ++i) {
    Stored& each = objects_[i];
    if (each.isStream) {
      // Nobody needs their memory after that.
      output.stream(i + 1, each.text, std::exchange(each.bytes, std::string()));
      continue;
    }
    together.emplace_back(i + 1, each.isDictionary ? "<<" + each.text + ">>" : each.text);
    if (together.size() < mostTogether) continue;
    output.packed(together);
    together.clear();
  }
  if (!together.empty()) output.packed(together);
  output.end("/Root" + root_.text() + "/Info" + information_.text());
  return output.result();
}

}  // namespace foreign::pdf
