/*
 * Builds readable mail texts from template keys and the arguments the server sends. parse picks
 * the template by the mail's cfgId, and fillTemplate splits the arguments, lets findList replace
 * marked ids by names, and formats the result. Mail that is not from the system is left untouched.
 * A separate check searches a text for listed words.
 */
#include "kite/manager/service/mail_texts.h"

#include <charconv>

#include "kite/config/service/mail.h"
#include "kite/kit/edition.h"
#include "kite/kit/names.h"
#include "kite/kit/text/typed_text.h"

namespace kite {
namespace {

// The whole text must be a number: "12" gives 12, while "12a", an empty text and a number too
// large for 64 bits give none.
std::optional<std::int64_t> numberIn(std::string_view text) {
  std::int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return number;
}

void append(std::string& list, const std::string& part) {
  if (!list.empty()) list += getLang("common_10034") + " ";
  list += part;
}

// Takes the text in the current language, or name_0 where the row has none for it. An unknown id
// gives an empty string.
template <class Row>
std::string serverText(std::int64_t id) {
  const Row* row = config<Row>().find(fitted<std::int32_t>(double(id)));
  if (!row) return {};
  const auto text = row->name.find(languageCode());
  return getLang(text == row->name.end() ? row->name_0 : text->second);
}

// sender and text are fields of the same mail. The title and text hold the arguments on entry and
// the finished words afterwards, so a record may pass through here only once.
void parse(MailRecord& mail, std::string& sender, std::string& text,
           std::string YouJianCfg::* format) {
  constexpr std::int32_t systemSender = 210001;
  if (!checkSystemMail(mail)) return;
  const auto* row = config<YouJianCfg>().find(mail.cfgId);
  // Possible abroad, where mail of sort 2 counts as system mail even without a row. There is no
  // template then, so only the sender is set.
  if (!row) {
    sender = serverText<PZdescCfg>(systemSender);
    return;
  }
  if (mail.sourceType != 1) sender = getLang(row->sender);
  mail.title = fillTemplate(row->heading, mail.title);
  text = fillTemplate(row->*format, text);
}

const NameTable serverNames{NameOrder::ServerTexts, [](std::int32_t id, NameColumn) {
                              return serverText<ServerdescCfg>(id);
                            }};

}  // namespace

std::string fillTemplate(const std::string& formatKey, const std::string& arguments) {
  // Splitting comes before the wide signs are turned back, or a "#" inside an argument would cut
  // it in two. "b#12#x" becomes two arguments: the name of 12, and "x".
  auto pieces = findList(getStringSplit(arguments, "#"));
  constexpr std::string_view wide = "＃";
  for (auto& piece : pieces)
    for (std::size_t at = 0; (at = piece.find(wide, at)) != std::string::npos;)
      piece.replace(at, wide.size(), "#");
  const std::vector<TextPart> parts(pieces.begin(), pieces.end());
  return formatText(getLang(formatKey), std::span<const TextPart>(parts), Digits::Grouped);
}

bool checkSystemMail(const MailRecord& mail) {
  return (mail.cfgId != 0 && config<YouJianCfg>().find(mail.cfgId)) ||
         (isAbroad() && mail.sort == 2);
}

void parseMailInfo(MailRecord& mail) {
  parse(mail, mail.oppsiteName, mail.contentBrief, &YouJianCfg::abstract);
}

void parseMailDetailInfo(MailRecord& mail) {
  parse(mail, mail.sender, mail.content, &YouJianCfg::dec);
}

std::vector<std::string> findList(std::vector<std::string> pieces) {
  // Stops before the last piece, as a marker there has nothing after it to resolve. Such a marker
  // is just removed below.
  for (std::size_t i = 0; i + 1 < pieces.size(); ++i) {
    auto& next = pieces[i + 1];
    if (pieces[i] == "b") next = nameOf(numberIn(next).value_or(0), next);
    if (pieces[i] == "i") next = getItemsName(next);
    if (pieces[i] == "B") next = getPZdesName(next);
  }
  std::erase_if(pieces, [](auto& piece) { return piece == "b" || piece == "i" || piece == "B"; });
  return pieces;
}

std::string getItemsName(std::string_view itemsAndCounts) {
  const auto pieces = getStringSplit(itemsAndCounts, " ");
  std::string names;
  // Pieces go in pairs of id and count, and a missing last count means 1: "101 5 102" gives five
  // of item 101 and one of 102. Items without a name are left out.
  for (std::size_t i = 0; i < pieces.size(); i += 2) {
    const auto name = itemThing(fitted<std::int32_t>(double(numberIn(pieces[i]).value_or(0)))).name;
    const auto count = i + 1 < pieces.size() ? numberIn(pieces[i + 1]).value_or(0) : 1;
    if (!name.empty()) append(names, name + " ×" + grouped(count));
  }
  return names;
}

std::string getPZdesName(std::string_view textIds) {
  std::string texts;
  for (const auto& piece : getStringSplit(textIds, " "))
    if (const auto id = numberIn(piece)) append(texts, serverText<ServercontentCfg>(*id));
  return texts;
}

bool checkLegalContent(std::string_view text) {
  for (const auto& row : config<NeiRongHeFaCfg>())
    if (!row.content.empty() && text.find(row.content) != std::string_view::npos) return true;
  return false;
}

}  // namespace kite
