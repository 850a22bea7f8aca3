#include <benchmark/benchmark.h>

#include "macros/Project.h"

namespace {

void run(benchmark::State& state, const std::string& text) {
  macros::Runtime runtime({});
  macros::Project project(runtime);
  if (const auto fault = project.compile({{.name = "Module1", .text = text}}))
    return state.SkipWithError(fault->text.c_str());
  for (auto _ : state) {
    const auto outcome = project.run("Module1", "Main");
    if (outcome.fault) return state.SkipWithError(outcome.fault->text.c_str());
    benchmark::DoNotOptimize(outcome.result);
  }
}

void macro_typed_loop(benchmark::State& state) {
  run(state, R"(Function Main() As Double
  Dim i As Long, sum As Double
  For i = 1 To 1000000
    sum = sum + i * 0.5
    If i Mod 3 = 0 Then sum = sum - 1
  Next
  Main = sum
End Function)");
}
BENCHMARK(macro_typed_loop)->Unit(benchmark::kMillisecond);

void macro_variant_loop(benchmark::State& state) {
  run(state, R"(Function Main()
  For i = 1 To 1000000
    sum = sum + i * 0.5
    If i Mod 3 = 0 Then sum = sum - 1
  Next
  Main = sum
End Function)");
}
BENCHMARK(macro_variant_loop)->Unit(benchmark::kMillisecond);

void macro_sieve(benchmark::State& state) {
  run(state, R"(Function Main() As Long
  Dim isComposite(1000000) As Boolean, i As Long, k As Long
  For i = 2 To 1000000
    If Not isComposite(i) Then
      Main = Main + 1
      If i <= 1000 Then
        For k = i * i To 1000000 Step i
          isComposite(k) = True
        Next
      End If
    End If
  Next
End Function)");
}
BENCHMARK(macro_sieve)->Unit(benchmark::kMillisecond);

void macro_fib(benchmark::State& state) {
  run(state, R"(Function Main() As Long
  Main = Fib(27)
End Function
Function Fib(ByVal n As Long) As Long
  If n < 2 Then
    Fib = n
  Else
    Fib = Fib(n - 1) + Fib(n - 2)
  End If
End Function)");
}
BENCHMARK(macro_fib)->Unit(benchmark::kMillisecond);

void macro_append(benchmark::State& state) {
  run(state, R"(Function Main() As Long
  Dim i As Long, s As String
  For i = 1 To 100000
    s = s & "x"
  Next
  Main = Len(s)
End Function)");
}
BENCHMARK(macro_append)->Unit(benchmark::kMillisecond);

}  // namespace
