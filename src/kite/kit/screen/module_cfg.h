#pragma once
#include <any>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <source_location>
#include <string_view>
#include <vector>

#include "kite/core/reflect.h"
#include "kite/kit/screen/layer_manager.h"

namespace kite {

class Modulable;

enum class Reopen : std::uint8_t { No, Yes };
enum class OpenEffect : std::uint8_t { None, FromLeft, FromRight, Transition };

// Load data by field name, as links and tables give it.
using LoadValues = std::vector<std::pair<std::string, std::int64_t>>;

// A row of the module table: how a screen opens and closes.
struct ModuleCfg {
  int number = 0;  // under which links and configuration open it; 0: they do not
  LAYER onLayer = FRAME_LAYER;
  // Transition: the first time through "OpenEffectMod". No screen has an effect yet.
  OpenEffect openEffect = OpenEffect::None;
  bool isDelay = false;  // told to the transition
  int audioId = 0;       // sounds at every opening
  // Milliseconds that the closed screen is kept with all it shows, at most five minutes. 0: it is
  // made anew each time; below 0: it is kept for good.
  std::int64_t aliveTime = 0;
  bool keepsWhenReopened = false;  // asked for again while it is open, it stays the same object
  std::vector<std::string_view> closeWhenOpen = {};  // closed, in this order, before it opens
  std::vector<std::string_view> openWhenClose = {};  // opened before it closes
  bool exitClose = true;                             // the back key may close it

  std::function<std::unique_ptr<Modulable>()> create = {};  // absent: without arguments
  std::string_view moduleName = {};                         // that of the load data
  std::function<std::any(const LoadValues&)> loadData = {};
  // Whether load data names the point from which the screen was opened, in a field `startPos`.
  bool (*hasStartPos)(const std::any& loadData) = nullptr;
};

using ModuleTable = std::map<std::string_view, ModuleCfg>;
ModuleTable& moduleTable();
void addModule(ModuleCfg row, std::source_location where);

// Puts a screen into the module table, at the end of its source file:
//   const ModuleRow<BagModule, BagMod> row{{.number = 3}};
template <class Module, class LoadData>
struct ModuleRow {
  ModuleRow(ModuleCfg row = {}, std::source_location where = std::source_location::current()) {
    row.moduleName = typeName<LoadData>();
    if constexpr (std::is_default_constructible_v<Module>) {
      if (!row.create) row.create = [] { return std::unique_ptr<Modulable>(new Module()); };
    }
    row.loadData = [](const LoadValues& values) {
      LoadData filled{};
      forEachField(filled, [&](std::string_view name, auto& field) {
        if constexpr (std::is_arithmetic_v<std::remove_reference_t<decltype(field)>>) {
          for (const auto& [key, value] : values) {
            if (key == name) field = std::remove_reference_t<decltype(field)>(value);
          }
        }
      });
      return std::any(filled);
    };
    if constexpr (requires(LoadData data) { data.startPos.has_value(); }) {
      row.hasStartPos = [](const std::any& loadData) {
        const auto* given = std::any_cast<LoadData>(&loadData);
        return given && given->startPos.has_value();
      };
    }
    addModule(std::move(row), where);
  }
};

}  // namespace kite
