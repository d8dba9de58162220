#include "kite/event/war/rules.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/module/sheet_window.h"

namespace kite {
namespace {

const auto rules = sheetWindow<TopWarRuleMod>(
    {.title = "topWar_3", .content = [](auto& mod) {
       const char* text = mod.type == 1 ? "capital_rules" : "topWar_rules";
       return sheet({scrollBeyond(720, richText(getLang(text), look::quietText(20)))});
     }});

}  // namespace
}  // namespace kite
