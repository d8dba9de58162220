#pragma once
#include <cstdint>

// What a troop is put together for, and how.
namespace kite {

// Which carriers can lead a troop. March: those at home, also where the troop defends the base.
// Fight: all of them, also while they are away.
enum class AttackType : std::uint8_t { March = 1, Fight };
// What the officers are wanted for. Some that may not leave still defend the base.
enum class Formation : std::uint8_t { Attack, HomeDefence };
// How much of a stored troop is placed. Available: what the player can field now. Whole: all of it,
// since it fights without leaving, and keeps its units and officers wherever they are by now.
enum class Placing : std::uint8_t { Available, Whole };
enum class PageType : std::uint8_t { Attack = 1, Stored, Defence, ReadOnly };

}  // namespace kite
