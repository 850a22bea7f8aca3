#include "filters/foreign/pdf/File.h"

#include <qpdf/Buffer.hh>
#include <qpdf/Pipeline.hh>
#include <qpdf/QPDFWriter.hh>
#include <stdexcept>

#include "base/Deflate.h"

namespace foreign::pdf {

namespace {

/// Hands on what the library writes. After a failure the rest is dropped: the library has
/// destructors that write, so nothing may be thrown here.
class ToSink : public Pipeline {
 public:
  explicit ToSink(const Sink& sink) : Pipeline("file", nullptr), sink_(sink) {}

  void write(unsigned char const* data, size_t size) override {
    bytes_.append(reinterpret_cast<const char*>(data), size);
    if (bytes_.size() >= std::size_t(1) << 20) flush();
  }
  void finish() override { flush(); }

  Result result;

 private:
  void flush() {
    if (result.ok()) result = sink_(bytes_);
    bytes_.clear();
  }

  const Sink& sink_;
  std::string bytes_;
};

}  // namespace

File::File() {
  file_.emptyPDF();
  resources_ = indirect(Object::newDictionary());
}

Object File::stream(std::string_view bytes, Object dictionary, const std::string& filter) {
  Object made = Object::newStream(&file_);
  made.replaceDict(dictionary);
  made.replaceStreamData(filter.empty() ? deflated(bytes) : std::string(bytes),
                         Object::newName(filter.empty() ? "/FlateDecode" : filter),
                         Object::newNull());
  return made;
}

std::string File::function(const std::string& program, std::size_t from, std::size_t to) {
  std::string& known = functions_[program];
  if (!known.empty()) return known;
  std::string range;
  for (std::size_t i = 0; i < std::max(from, to); ++i) range += "0 1 ";
  const Object made =
      stream(program, parsed("<</FunctionType 4/Domain[" + range.substr(0, 4 * from) + "]/Range[" +
                             range.substr(0, 4 * to) + "]>>"));
  return known = made.getObjGen().unparse(' ') + " R";
}

std::string File::name(const std::string& kind, const Object& object) {
  if (!resources_.hasKey(kind)) resources_.replaceKey(kind, Object::newDictionary());
  const std::string name = "/R" + std::to_string(++count_);
  resources_.getKey(kind).replaceKey(name, object);
  return name + ' ';
}

std::string File::name(const std::string& kind, const std::string& text) {
  std::string& known = names_[{kind, text}];
  if (known.empty()) known = name(kind, indirect(linked(text)));
  return known;
}

Result File::write(const Sink& sink) {
  ToSink pipeline(sink);
  try {
    QPDFWriter writer(file_);
    writer.setOutputPipeline(&pipeline);
    writer.setMinimumPDFVersion("1.7");
    writer.setObjectStreamMode(qpdf_o_generate);
    writer.write();
    pipeline.finish();
  } catch (const std::exception& failure) {
    return Result::failure(failure.what());
  }
  return pipeline.result;
}

}  // namespace foreign::pdf
