#include "print/Printers.h"

#include <algorithm>
#include <cerrno>
#include <memory>

#include "base/FileCopy.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/print.h"
#include "print/Cups.h"

namespace print {

namespace {

/// Printers count in hundredths of a millimetre.
constexpr int step = unitsPerMillimetre / 100;
constexpr int usualMargin = unitsPerInch / 4;

using Destination =
    std::unique_ptr<cups_dest_t, decltype([](cups_dest_t* one) { cupsFreeDests(1, one); })>;

Result failureOf(const std::string& printer) {
  const char* reason = cupsLastErrorString();
  return Result::failure(filled(loadString(texts::printRefused), {printer, reason ? reason : ""}));
}

Paper paperOf(const cups_size_t& size) {
  const Paper paper{size.width * step,
                    size.length * step,
                    {size.left * step, size.top * step, size.right * step, size.bottom * step}};
  return paper.width > paper.height ? paper.turned() : paper;
}

Stock stockOf(cups_dest_t* printer, cups_dinfo_t* about) {
  Stock stock;
  cups_size_t size{};
  const int count = cupsGetDestMediaCount(CUPS_HTTP_DEFAULT, printer, about, 0);
  for (int i = 0; i < count; ++i) {
    if (!cupsGetDestMediaByIndex(CUPS_HTTP_DEFAULT, printer, about, i, 0, &size)) continue;
    if (size.width > 0 && size.length > 0) stock.papers.push_back(paperOf(size));
  }
  if (stock.papers.empty()) return stock;
  const bool hasUsual = cupsGetDestMediaDefault(CUPS_HTTP_DEFAULT, printer, about, 0, &size);
  stock.usual = hasUsual ? paperOf(size) : stock.papers.front();

  ipp_attribute_t* names = cupsFindDestSupported(CUPS_HTTP_DEFAULT, printer, about, CUPS_MEDIA);
  for (int i = 0; i < ippGetCount(names); ++i) {
    const char* name = ippGetString(names, i, nullptr);
    const pwg_media_t* media = name ? pwgMediaForPWG(name) : nullptr;
    if (!media) continue;
    const Paper paper{toUnit(double(media->width) * step), toUnit(double(media->length) * step)};
    if (std::string_view(name).starts_with("custom_min_")) stock.smallest = paper;
    if (std::string_view(name).starts_with("custom_max_")) stock.largest = paper;
  }
  return stock;
}

class Options {
 public:
  Options() = default;
  ~Options() { cupsFreeOptions(count, list); }
  Options(const Options&) = delete;
  Options& operator=(const Options&) = delete;

  void set(const char* name, const std::string& value) {
    count = cupsAddOption(name, value.c_str(), count, &list);
  }

  int count = 0;
  cups_option_t* list = nullptr;
};

/// Jobs that have been begun. Those that are not released by its end are taken back.
class Jobs {
 public:
  Jobs(const Order& order, Progress& progress) : order_(order), progress_(progress) {}
  ~Jobs() {
    for (const int job : jobs_) cupsCancelJob(order_.printer.c_str(), job);
  }
  Jobs(const Jobs&) = delete;
  Jobs& operator=(const Jobs&) = delete;

  /// The job waits until it is released.
  Result add(const Batch& batch, int copies);
  Result release();

 private:
  int create(const Paper& paper, int copies) const;
  Result upload(const InputFile& file) const;

  const Order& order_;
  Progress& progress_;
  std::vector<int> jobs_;
};

int Jobs::create(const Paper& paper, int copies) const {
  constexpr const char* sides[] = {CUPS_SIDES_ONE_SIDED, CUPS_SIDES_TWO_SIDED_PORTRAIT,
                                   CUPS_SIDES_TWO_SIDED_LANDSCAPE};
  Options options;
  options.set(CUPS_COPIES, std::to_string(copies));
  options.set("multiple-document-handling", order_.isCollated
                                                ? "separate-documents-collated-copies"
                                                : "separate-documents-uncollated-copies");
  options.set("collate", order_.isCollated ? "true" : "false");
  options.set(CUPS_SIDES, sides[int(order_.sides)]);
  // The sheets are laid out already.
  options.set("print-scaling", "none");
  if (const pwg_media_t* media = pwgMediaForSize(paper.width / step, paper.height / step)) {
    options.set(CUPS_MEDIA, media->pwg);
  }
  return cupsCreateJob(CUPS_HTTP_DEFAULT, order_.printer.c_str(), order_.title.c_str(),
                       options.count, options.list);
}

Result Jobs::upload(const InputFile& file) const {
  const auto send = [this](std::string_view bytes) {
    return cupsWriteRequestData(CUPS_HTTP_DEFAULT, bytes.data(), bytes.size()) ==
                   HTTP_STATUS_CONTINUE
               ? Result()
               : failureOf(order_.printer);
  };
  return readInPieces(file, send, progress_);
}

Result Jobs::add(const Batch& batch, int copies) {
  const auto file = InputFile::open(batch.file);
  if (!file) return file.result();
  const int job = create(batch.paper, copies);
  if (job == 0) return failureOf(order_.printer);
  jobs_.push_back(job);
  const char* printer = order_.printer.c_str();
  constexpr int moreFollows = 0;
  if (cupsStartDocument(CUPS_HTTP_DEFAULT, printer, job, order_.title.c_str(), CUPS_FORMAT_PDF,
                        moreFollows) != HTTP_STATUS_CONTINUE) {
    return failureOf(order_.printer);
  }
  const Result uploaded = upload(*file);
  const ipp_status_t status = cupsFinishDocument(CUPS_HTTP_DEFAULT, printer);
  if (progress_.isCancelled()) return Result::cancelled();
  return status > IPP_STATUS_OK_CONFLICTING ? failureOf(order_.printer) : uploaded;
}

/// A last document that is empty tells the queue that a job is whole.
Result Jobs::release() {
  const char* printer = order_.printer.c_str();
  for (const int job : jobs_) {
    constexpr int isLast = 1;
    if (cupsStartDocument(CUPS_HTTP_DEFAULT, printer, job, nullptr, nullptr, isLast) !=
            HTTP_STATUS_CONTINUE ||
        cupsFinishDocument(CUPS_HTTP_DEFAULT, printer) > IPP_STATUS_OK_CONFLICTING) {
      return failureOf(order_.printer);
    }
  }
  jobs_.clear();
  return {};
}

}  // namespace

std::vector<Printer> printers() {
  if (!hasCups()) return {};
  cups_dest_t* all = nullptr;
  const int count = cupsGetDests(&all);
  std::vector<Printer> found;
  for (int i = 0; i < count; ++i) {
    const cups_dest_t& each = all[i];
    if (each.instance) continue;
    const char* info = cupsGetOption("printer-info", each.num_options, each.options);
    found.push_back({each.name, info && *info ? info : each.name, each.is_default != 0});
  }
  cupsFreeDests(count, all);
  return found;
}

Outcome<Abilities> abilitiesOf(const std::string& name) {
  if (!hasCups()) return Result::failure(texts::printNoService);
  const Destination printer(
      cupsGetNamedDest(CUPS_HTTP_DEFAULT, name.empty() ? nullptr : name.c_str(), nullptr));
  if (!printer) return Result::failure(filled(loadString(texts::printGone), {name}));
  Abilities abilities;
  const char* state = cupsGetOption("printer-state", printer->num_options, printer->options);
  abilities.isStopped = state && std::atoi(state) == IPP_PSTATE_STOPPED;
  if (cups_dinfo_t* about = cupsCopyDestInfo(CUPS_HTTP_DEFAULT, printer.get())) {
    abilities.stock = stockOf(printer.get(), about);
    abilities.printsBothSides = cupsCheckDestSupported(CUPS_HTTP_DEFAULT, printer.get(), about,
                                                       CUPS_SIDES, CUPS_SIDES_TWO_SIDED_PORTRAIT);
    cupsFreeDestInfo(about);
  }
  return abilities;
}

Margins marginsOf(std::int32_t width, std::int32_t height) {
  const Outcome<Abilities> abilities = abilitiesOf({});
  if (abilities && !abilities->stock.papers.empty()) {
    if (const auto paper = abilities->stock.holding(width, height)) return paper->margins;
  }
  return {usualMargin, usualMargin, usualMargin, usualMargin};
}

Result send(const std::vector<Batch>& batches, const Order& order, Progress& progress) {
  if (!hasCups()) return Result::failure(texts::printNoService);
  // A job has one size of paper, so that a whole copy of several sizes is several jobs.
  const int rounds = order.isCollated && batches.size() > 1 ? order.copies : 1;
  Jobs jobs(order, progress);
  for (int round = 0; round < rounds; ++round) {
    for (const Batch& batch : batches) {
      if (Result added = jobs.add(batch, order.copies / rounds); !added) return added;
    }
  }
  return jobs.release();
}

}  // namespace print
