#include "filters/foreign/PostScript.h"

#include <fcntl.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/apart/Child.h"
#include "filters/foreign/svg/Values.h"
#include "names/texts/drawing.h"

namespace foreign {

namespace {

constexpr std::uint64_t mostMemory = std::uint64_t(4) << 30;
constexpr std::uint64_t mostSeconds = 60;

/// What has been printed into a file stands between words for the printer.
void leaveOutPrinter(std::string& program) {
  if (!isForPrinter(program)) return;
  program.erase(0, program.find("%!PS"));
  program.resize(std::min(program.size(), program.find("\x1B%-12345X")));
}

/// Some programs tell the size of a drawing behind it, where Ghostscript finds it too late: what
/// lies beside a sheet of paper would be lost.
void tellSizeFirst(std::string& program) {
  for (const std::string name : {"%%BoundingBox:", "%%HiResBoundingBox:"}) {
    const std::size_t first = program.find(name);
    if (first == program.npos) continue;
    const auto sizeAt = [&](std::size_t line) {
      const std::size_t begin = line + name.size();
      return program.substr(begin, program.find_first_of("\r\n", begin) - begin);
    };
    const std::string told = sizeAt(first);
    if (trimmed(told) == "(atend)")
      program.replace(first + name.size(), told.size(), sizeAt(program.rfind(name)));
  }
}

/// Only of encapsulated programs does Ghostscript believe the size. Others get a sheet of A4 where
/// they ask for none themselves, and plots of large sheets would lose what lies beside it.
void leaveLargeSheetsWhole(std::string& program) {
  const std::string kind = program.substr(0, program.find_first_of("\r\n"));
  constexpr std::string_view name = "%%BoundingBox:";
  const std::size_t told = program.find(name);
  if (!kind.starts_with("%!PS-Adobe-") || kind.find("EPSF") != kind.npos || told == program.npos)
    return;
  const std::size_t start = told + name.size();
  const std::vector<double> box = svg::numbers(
      std::string_view(program).substr(start, program.find_first_of("\r\n", start) - start));
  if (box.size() == 4 && (box[0] < 0 || box[1] < 0 || box[2] > 596 || box[3] > 843))
    program.insert(kind.size(), " EPSF-3.0");
}

/// Ghostscript draws what is there. People may leave out the last lines, but programs don't.
bool isCutOff(std::string_view program) {
  const std::string_view last =
      program.substr(program.size() - std::min<std::size_t>(program.size(), 512));
  return program.substr(0, 4096).find("%%Creator:") != program.npos &&
         last.find("%%EOF") == last.npos && last.find("showpage") == last.npos;
}

/// Some files have a picture for the screen around the program: only the program is wanted.
Outcome<TemporaryFile> programOf(const InputFile& file, Port& port) {
  const auto start = file.read(0, std::min<std::uint64_t>(file.size(), 12));
  if (!start) return start.result();
  std::uint64_t from = 0;
  std::uint64_t size = file.size();
  if (start->size() == 12 && start->starts_with("\xC5\xD0\xD3\xC6")) {
    from = numberAt<std::uint32_t>(*start, 4);
    size = numberAt<std::uint32_t>(*start, 8);
  }
  constexpr std::uint64_t largest = std::uint64_t(1) << 30;
  if (size > largest) return Result::failure(texts::importTooLarge);
  auto bytes = file.read(from, size);
  auto program = TemporaryFile::create(".eps");
  if (!bytes || !program) return bytes ? program.result() : bytes.result();
  leaveOutPrinter(*bytes);
  if (isCutOff(*bytes)) port.lost(Loss::end);
  tellSizeFirst(*bytes);
  leaveLargeSheetsWhole(*bytes);
  if (Result written = replaceFile(program->path(), *bytes); !written.ok()) return written;
  return program;
}

}  // namespace

Outcome<TemporaryFile> pdfOfPostScript(const InputFile& file, Port& port, Progress& progress) {
  const auto program = programOf(file, port);
  auto pdf = TemporaryFile::create(".pdf");
  if (!program || !pdf) return program ? pdf.result() : program.result();
  const auto input = InputFile::open(program->path());
  if (!input) return input.result();
  // Even when it is told to be safe, it lets a file read and write all temporary files.
  const auto scratch = TemporaryFile::createFolder();
  if (!scratch) return scratch.result();
  const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
  apart::Child child({"gs", "-dSAFER", "-dBATCH", "-dNOPAUSE", "-q", "-dEPSCrop",
                      "-sDEVICE=pdfwrite", "-dCompatibilityLevel=1.7", "-dAutoRotatePages=/None",
                      "-dColorConversionStrategy=/LeaveColorUnchanged",
                      "-dAutoFilterColorImages=false", "-dAutoFilterGrayImages=false",
                      "-dColorImageFilter=/FlateEncode", "-dGrayImageFilter=/FlateEncode",
                      "-dDownsampleColorImages=false", "-dDownsampleGrayImages=false",
                      "-dDownsampleMonoImages=false", "-sOutputFile=" + pdf->path().string(), "-_"},
                     input->descriptor(), nowhere, {"TMPDIR=" + scratch->path().string()});
  close(nowhere);
  if (!child.hasStarted()) return Result::failure(texts::importNoGhostscript);
  child.limit(mostMemory, mostSeconds);
  const auto start = std::chrono::steady_clock::now();
  for (;;) {
    if (const auto end = child.end()) {
      if (*end) return pdf;
      return Result::failure(texts::importFailed);
    }
    if (progress.isCancelled()) {
      return Result::cancelled();
    }
    if (std::chrono::steady_clock::now() - start > std::chrono::seconds(2 * mostSeconds)) {
      return Result::failure(texts::importTooLong);
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
}

}  // namespace foreign
