#pragma once
#include "engine/settings.h"
#include "kite/game/game.h"
#include "kite/rule/role/edition.h"

// What differs between the editions of the game; all of it follows from one table.
namespace kite {

// A row of the edition table. `--edition NAME` chooses one; tests call useEdition.
struct EditionRow {
  std::string_view name;
  bool abroad = true;
  GameDef::Language language = GameDef::DOMESTIC;
  bool worldwide = false;    // the variant of an edition that is sold everywhere
  bool vorqa16 = false;      // the product build with rewards and shops of its own
  bool fantiLayout = false;  // spacing and headers made for traditional Chinese
};

inline constexpr EditionRow editions[] = {
    {.name = "domestic", .abroad = false},
    {.name = "vorqa16", .abroad = false, .vorqa16 = true},
    {.name = "english", .language = GameDef::ENGLISH},
    {.name = "spanish", .language = GameDef::SPAIN},
    {.name = "german", .language = GameDef::GERMAN},
    {.name = "french", .language = GameDef::FRENCH},
    {.name = "russian", .language = GameDef::RUSSIAN},
    {.name = "japanese", .language = GameDef::JAPAN},
    {.name = "traditional", .language = GameDef::FANTI, .fantiLayout = true},
    {.name = "traditional-global",
     .language = GameDef::FANTI,
     .worldwide = true,
     .fantiLayout = true},
};

const EditionRow* findEdition(std::string_view name);
// The edition that the settings of the running game name.
const EditionRow& currentEdition();
// Switches the running game to another edition, which must exist.
void useEdition(std::string_view name);

inline bool isAbroad() { return currentEdition().abroad; }
inline int languageCode() { return currentEdition().language; }
// The overseas editions that a publisher runs: all but Japanese and Chinese.
inline bool isPublisherEdition() { return isAbroad() && languageCode() < 10; }
inline bool isJapan() { return languageCode() == GameDef::JAPAN; }
// The traditional-Chinese edition. Set 2 only decides about layout.
inline bool isFanti(int set = 1) {
  return set == 2 ? currentEdition().fantiLayout : languageCode() == GameDef::FANTI;
}
inline bool isFantiGloal() { return isFanti() && currentEdition().worldwide; }
inline bool isvorqa16() { return currentEdition().vorqa16; }

}  // namespace kite
