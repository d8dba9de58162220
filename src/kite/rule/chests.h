#pragma once
#include <cstdint>
#include <vector>

namespace kite {

enum class Chest : std::uint8_t { Locked, Waiting, Claimed };

// Chests along a value that grows: stars, points, days. They count from 1.
struct ChestTrack {
  struct Mark {
    std::int64_t at = 0;  // rising; equal ones are fine
    bool claimed = false;
  };
  std::vector<Mark> marks;
  std::int64_t value = 0;

  // A chest that is not reached is locked, whatever the record says of its claim; so is one that
  // does not exist.
  Chest state(int chest) const {
    if (chest < 1 || chest > int(marks.size())) return Chest::Locked;
    const Mark& mark = marks[std::size_t(chest) - 1];
    return value < mark.at ? Chest::Locked : mark.claimed ? Chest::Claimed : Chest::Waiting;
  }
  int waiting() const {
    int count = 0;
    for (int chest = 1; chest <= int(marks.size()); ++chest)
      count += state(chest) == Chest::Waiting;
    return count;
  }
  // 0 to 1, of a bar on which the chests stand at equal distances, the last at its end.
  double fill() const {
    double reached = 0;
    std::int64_t from = 0;
    for (const Mark& mark : marks) {
      if (value < mark.at) {
        if (value > from) reached += double(value - from) / double(mark.at - from);
        break;
      }
      from = mark.at;
      ++reached;
    }
    return marks.empty() ? 0 : reached / double(marks.size());
  }
  // How full a bar is that begins at the first chest.
  double fillFromFirst() const {
    const double count = double(marks.size());
    if (count < 2) return state(1) != Chest::Locked;
    return value <= marks.front().at ? 0 : (fill() * count - 1) / (count - 1);
  }
};

}  // namespace kite
