// Precompiled for the kit, managers and screens; data.h says what belongs here.
#pragma once
#include "data.h"
#include "engine/list.h"
#include "engine/scroll.h"
#include "engine/sprite.h"
#include "kite/game/base_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/base_page.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/kit/things.h"
#include "look/texts.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"
#include "look/widgets/window.h"

namespace precompiled {

// Serves as standard in standard.h does: as it is no template itself, its body makes the compiler
// generate the templates that it uses wherever this header is compiled.
inline void kit(kite::ModuleCfg row) {
  using namespace kite;
  list<engine::NodeRef>();
  list<Need>();
  // One call for each set of argument types, as each set needs code of its own.
  getLang("", 1);
  getLang("", 1, 1);
  getLang("", std::int64_t());
  getLang("", std::string());
  // Copies the row and assigns the copy, so both operations are generated.
  row = ModuleCfg(row);
}

}  // namespace precompiled
