#pragma once
#include <string>
#include <vector>

#include "kite/message/service/mail.h"

// Turns the ids and arguments in the server's texts into words.
namespace kite {

bool checkSystemMail(const MailRecord& mail);
// Fill in the template of a system mail, for the list and for reading. Other mails stay as sent.
void parseMailInfo(MailRecord& mail);
void parseMailDetailInfo(MailRecord& mail);

// Resolves the markers among arguments: "b" before an id that has a name, "i" before items with
// their counts, "B" before ids of server texts.
std::vector<std::string> findList(std::vector<std::string> pieces);
// The text of a key, filled with arguments that are separated by "#" and may hold such markers. A
// "#" within an argument is sent as "＃".
std::string fillTemplate(const std::string& formatKey, const std::string& arguments);
std::string getItemsName(std::string_view itemsAndCounts);
std::string getPZdesName(std::string_view textIds);

bool checkLegalContent(std::string_view text);  // true: it holds words of gold trading

}  // namespace kite
