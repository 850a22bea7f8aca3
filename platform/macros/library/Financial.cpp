// Loans, savings and depreciation. What is paid is below zero, what is got above.
#include <algorithm>
#include <cmath>
#include <functional>

#include "com/Automation.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

// Division by zero or the logarithm of a negative number ends up here as infinity or NaN, so the
// formulas need no checks of their own for that: a life of 0 in straightLine fails this way.
double finite(double number) {
  if (!std::isfinite(number)) com::fail(E_INVALIDARG);
  return number;
}

/// Where a function is 0, in the neighbourhood of a guess.
double rootOf(const std::function<double(double)>& function, double guess) {
  constexpr int mostSteps = 100;
  constexpr double enough = 1e-12;
  // The secant method needs two points to begin with; the second lies just beside the guess.
  double before = guess, rate = guess + 0.001;
  double valueBefore = function(before);
  for (int i = 0; i < mostSteps; ++i) {
    const double value = function(rate);
    // Equal values give no slope, and the next line would divide by zero. The search then fails.
    if (value == valueBefore) break;
    // Where the line through the last two points crosses zero: values of 4 at 1 and 2 at 2 lead to
    // 2 - 2 * 1 / -2 = 3.
    const double next = rate - value * (rate - before) / (value - valueBefore);
    // A step down goes at most half the way to -1, from 0.1 to -0.45 for instance. So a rate above
    // -1 stays above it, where powers of 1 + rate are defined.
    before = std::exchange(rate, std::max(next, (rate - 1) / 2));
    valueBefore = value;
    if (std::abs(rate - before) < enough) return finite(rate);
  }
  com::fail(E_INVALIDARG);
}

/// A loan or a plan of savings: what it is worth after some payments.
struct Plan {
  double rate;
  bool paysFirst;  // at the beginning of each period

  double growth(double periods) const { return std::pow(1 + rate, periods); }
  /// What payments of 1 come to.
  double sum(double periods) const {
    // The formula would be 0 / 0 at a rate of 0. At 0.1, two payments come to (1.21 - 1) / 0.1 =
    // 2.1, or 2.31 when paid first, as both then bear interest for one more period.
    const double all = rate == 0 ? periods : (growth(periods) - 1) / rate;
    return paysFirst ? all * (1 + rate) : all;
  }
  double future(double periods, double payment, double present) const {
    return -(present * growth(periods) + payment * sum(periods));
  }
  double payment(double periods, double present, double future) const {
    if (periods == 0) com::fail(E_INVALIDARG);
    // Solves future() for the payment: 100 borrowed at 0.1 for one period gives -(0 + 110) / 1 =
    // -110.
    return -(future + present * growth(periods)) / sum(periods);
  }
};

// Works without state: the loan methods solve present * growth + payment * sum + future = 0 for
// one of its parts, and the results pass through finite() or rootOf().
class Financial : public com::Object {
 public:
  Financial() : Object(type()) {}
  static const com::Class& type();

  double future(double rate, double periods, double payment, double present, bool first) {
    return finite(Plan{rate, first}.future(periods, payment, present));
  }
  double present(double rate, double periods, double payment, double future, bool first) {
    const Plan plan{rate, first};
    return finite(-(future + payment * plan.sum(periods)) / plan.growth(periods));
  }
  double payment(double rate, double periods, double present, double future, bool first) {
    return finite(Plan{rate, first}.payment(periods, present, future));
  }
  double interest(double rate, double period, double periods, double present, double future,
                  bool first) {
    if (period < 1 || period >= periods + 1) com::fail(E_INVALIDARG);
    const Plan plan{rate, first};
    const double payment = plan.payment(periods, present, future);
    // Interest is due on what is owed after the period before. future() already turns the sign, so
    // 100 borrowed at 0.1 gives -100 * 0.1 = -10 for period 1.
    if (!first) return finite(plan.future(period - 1, payment, present) * rate);
    // The first payment is made before any time has passed and holds no interest. Later ones bear
    // interest on the balance left after the payment before, which is why that payment is taken
    // into account here.
    return period == 1 ? 0 : finite((plan.future(period - 2, payment, present) - payment) * rate);
  }
  double principal(double rate, double period, double periods, double present, double future,
                   bool first) {
    return payment(rate, periods, present, future, first) -
           interest(rate, period, periods, present, future, first);
  }
  double periods(double rate, double payment, double present, double future, bool first) {
    if (rate == 0) return finite(-(present + future) / payment);
    // With payment / rate as `all`, the equation becomes growth = (all - future) / (all +
    // present). At 0.1, with -110 paid on 100, that is -1100 / -1000 = 1.1, so one period.
    const double all = payment * (first ? 1 + rate : 1) / rate;
    return finite(std::log((all - future) / (all + present)) / std::log(1 + rate));
  }
  double rate(double periods, double payment, double present, double future, bool first,
              double guess) {
    if (periods <= 0) com::fail(E_INVALIDARG);
    // There is no closed formula for the rate, so it is searched for; the result can depend on the
    // guess.
    return rootOf(
        [&](double rate) {
          return Plan{rate, first}.future(periods, payment, present) - future;
        },
        guess);
  }

  /// What payments at the end of each period are worth today.
  double netPresent(double rate, const std::vector<double>& values) {
    if (values.empty() || rate == -1) com::fail(E_INVALIDARG);
    double sum = 0;
    // Going from last to first discounts a later value once more with each round: 110 and 121 at
    // 0.1 give 121 / 1.1 = 110, then 220 / 1.1 = 200.
    for (std::size_t i = values.size(); i-- > 0;) sum = (sum + values[i]) / (1 + rate);
    return finite(sum);
  }
  double internalRate(const std::vector<double>& values, double guess) {
    checkSigns(values);
    return rootOf([&](double rate) { return netPresent(rate, values); }, guess);
  }
  double modifiedRate(const std::vector<double>& values, double financeRate, double reinvestRate) {
    checkSigns(values);
    std::vector<double> got, paid;
    // Zeros fill the gaps, so that each amount keeps its period in both lists.
    for (const double value : values) {
      got.push_back(std::max(value, 0.0));
      paid.push_back(std::min(value, 0.0));
    }
    const double periods = double(values.size());
    // What was got is carried forward to the last period, what was paid back to the first, hence
    // periods - 1 below. For -100 and 121 the gain is 1.21 and the rate 0.21. checkSigns makes
    // sure of two values at least, so that root exists.
    const double gain = -netPresent(reinvestRate, got) * std::pow(1 + reinvestRate, periods) /
                        (netPresent(financeRate, paid) * (1 + financeRate));
    return finite(std::pow(gain, 1 / (periods - 1)) - 1);
  }

  double straightLine(double cost, double salvage, double life) {
    return finite((cost - salvage) / life);
  }
  double sumOfYears(double cost, double salvage, double life, double period) {
    if (salvage < 0 || period < 1 || period > life) com::fail(E_INVALIDARG);
    return finite((cost - salvage) * (life - period + 1) * 2 / (life * (life + 1)));
  }
  double decliningBalance(double cost, double salvage, double life, double period, double factor) {
    if (cost < 0 || salvage < 0 || period < 1 || period > life || factor <= 0)
      com::fail(E_INVALIDARG);
    // A factor above the life would leave a negative share; with 0 the whole value goes in the
    // first period.
    const double kept = std::max(1 - factor / life, 0.0);
    const auto after = [&](double periods) {
      // The value stops at the salvage: 1000 with salvage 200, life 4 and factor 2 goes 500, 250,
      // 200, 200, which writes off 500, 250, 50 and 0. The inner min keeps a salvage above the
      // cost from raising the value.
      return std::max(cost * std::pow(kept, periods), std::min(salvage, cost));
    };
    return finite(after(period - 1) - after(period));
  }

 private:
  /// Something has to be paid and something got.
  static void checkSigns(const std::vector<double>& values) {
    // Zeros count for neither side, and an empty list fails as well.
    if (std::ranges::none_of(values, [](double value) { return value > 0; }) ||
        std::ranges::none_of(values, [](double value) { return value < 0; }))
      com::fail(E_INVALIDARG);
  }
};

const com::Class& Financial::type() {
  using F = Financial;
  using com::method;
  static const com::Class type(
      "Financial", {
                       method("FV", &F::future, "Rate, NPer, Pmt, PV=0, Due=0"),
                       method("PV", &F::present, "Rate, NPer, Pmt, FV=0, Due=0"),
                       method("Pmt", &F::payment, "Rate, NPer, PV, FV=0, Due=0"),
                       method("IPmt", &F::interest, "Rate, Per, NPer, PV, FV=0, Due=0"),
                       method("PPmt", &F::principal, "Rate, Per, NPer, PV, FV=0, Due=0"),
                       method("NPer", &F::periods, "Rate, Pmt, PV, FV=0, Due=0"),
                       method("Rate", &F::rate, "NPer, Pmt, PV, FV=0, Due=0, Guess=0.1"),
                       method("NPV", &F::netPresent, "Rate, ValueArray"),
                       method("IRR", &F::internalRate, "ValueArray, Guess=0.1"),
                       method("MIRR", &F::modifiedRate, "ValueArray, FinanceRate, ReinvestRate"),
                       method("SLN", &F::straightLine, "Cost, Salvage, Life"),
                       method("SYD", &F::sumOfYears, "Cost, Salvage, Life, Period"),
                       method("DDB", &F::decliningBalance, "Cost, Salvage, Life, Period, Factor=2"),
                   });
  return type;
}

}  // namespace

ComPtr<IDispatch> makeFinancial() {
  return makeCom<Financial>();
}

}  // namespace macros::library
