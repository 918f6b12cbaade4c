#pragma once

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <vector>

// Times some work against the bare cost of what it has to do at least, and reports how many times longer it takes.
// Both run by turns, so that a busy machine slows both alike.
template<typename Bare, typename Work>
void reportRatio(benchmark::State &state, double limit, Bare &&bare, Work &&work)
{
    using Clock = std::chrono::steady_clock;
    const auto seconds = [](auto &&body) {
        const auto start = Clock::now();
        body();
        return std::chrono::duration<double>(Clock::now() - start).count();
    };
    std::vector<double> ratios;
    for (auto _ : state) {
        const double bareCost = seconds(bare);
        const double cost = seconds(work);
        state.SetIterationTime(cost);
        ratios.push_back(cost / bareCost);
    }
    std::nth_element(ratios.begin(), ratios.begin() + ratios.size() / 2, ratios.end());
    state.counters["ratio"] = ratios[ratios.size() / 2];
    state.counters["limit"] = limit;
}
