/*
 * Checks the markup of chat lines along its whole way: typed words and share payloads become
 * spans, spans become drawn pieces, and a tap on a piece opens a window, sends a request or shows
 * a tip. The drawing and composing tests compare texts from tables of cases. The tapping tests
 * follow a span directly, without drawing it first, and look at the screen or at the requests
 * sent.
 */
#include "chat/chat_client.h"
#include "engine/browser.h"
#include "kite/config/equip/commander_equip.h"
#include "kite/event/officer/officer.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/armory/equip_manager.h"
#include "kite/manager/armory/xika_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/chat/chat_text.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/service/report.h"
#include "kite/module/chat_module/compose_box.h"

namespace kite {
namespace {

struct Markup : testing::Test, ChatClient {
  // The pieces between bars, with the links in braces.
  static std::string drawn(std::string_view markup) {
    std::string all;
    for (const auto& piece : generateWordMsgToTable(markup).pieces)
      all += (all.empty() ? "" : "|") + (piece.touchable ? "{" + piece.text + "}" : piece.text);
    return all;
  }
};

TEST_F(Markup, DrawsWellFormedSpansAndShowsTheOthersAsText) {
  // A closing tag ends the open span whatever its letter, so a p span may close with i, and the
  // nested p tag cuts the s span off early. A span whose fields don't fit, such as emoji 9999,
  // stays as text and loses its closing tag. Position 50048 is 50 times 1000 plus 48 and is drawn
  // as (50,48).
  const std::pair<const char*, const char*> cases[] = {
      {"<p>1001#A#0xffffff</i> hi", "{A}| hi"},
      {"<p>1001#A</p>", "A"},
      {"x<p>1001#A", "x<p>1001#A"},
      {"<e>1</e><p>1001#A#0xffffff", "[smile]|{A}"},
      {"<s>a<p>1#B</p>#0xff0000</s>", "a<p>1|#0xff0000</s>"},
      {"<Q>z</Q><ab>y</ab>", "<Q>z|<ab>y"},
      {"<e>9999</e>", "<e>9999"},
      {"<i>20000001#5</i>", "{Gold ×5}"},
      {"<I>20000001 2 7 1 20000003</I>", "Gold ×2, Iron ×1"},
      {"<n>#ff000012</n>", "12"},
      {"<u>a#b#c</u>", "<u>a#b#c"},
      {"<j>../secret.png</j>", "<j>../secret.png"},
      {"<g>99##hi</g>", "hi"},
      {"<g>99#1#hi</g>", "hi"},
      {"<g>7777#x</g>", "<g>7777#x"},
      {"<g>1#<u>x#y#5</g>", "＜u>x| is recruiting: y |{View corps}"},
      {"<a>7777</a>", ""},
      {"<t>50048#Mine#3#0#</t>", "{Mine Lv 3 (50,48)}"},
      {"<t>50048#Mine#99999#0#</t>", "<t>50048#Mine#99999#0#"},
      {"<c>7777#Nobody#1#1#0</c>", "<c>7777#Nobody#1#1#0"},
      {"<E>999#x</E>", "<E>999#x"},
      {"<E>100#1#Cap#0#3#50</E>", "{Cap Lv 50}"},
      {"<E>100#1#Cap#2#3#50</E>", "{Cap(2) Lv 50}"},
      {"<H>5#zhende#nope</H>", "<H>5#zhende#nope"},
      {"<z>1#1#2#Bob#4#f#c#9K#10000000002##</z>", "{I attacked the base of Bob (power lost: 9K)}"},
      {"<z>1#1#2#Bob#4#f#c#9K#10000000002</z>", "<z>1#1#2#Bob#4#f#c#9K#10000000002"},
      {"<z>4#1#2#Bob#Al#2#Mine#c#c#9K#10000000002</z>",
       "{Al raided the mine of Bob (power lost: 9K)}"},
      {"<z>4#1#2#Bob#Al#2#Mine#c#c#9K#17</z>", "{Al attacked Mine}"},
      {"<z>1#1#2#Bob#3#Harbor#c#9K#17##</z>", "{I attacked Harbor (power lost: 9K)}"},
      {"<z>2#1#2#Bob#21#f#c#9K#10000000002#5#</z>", "{Bob raided my convoy (power lost: 9K)}"},
      {"<x>1#1#2#Bob#7#(5,4)#20</x>", "{Scout report: convoy of Bob Lv 7 (5,4)}"},
      {"<x>2#1#2#Bob#7</x>", "{I was scouted by Bob Lv 7 }"},
  };
  for (const auto& [markup, expected] : cases) EXPECT_EQ(drawn(markup), expected) << markup;
}

TEST_F(Markup, LetsNothingTypedBecomeASpan) {
  const SpanWords words{{"[a]", "<e>1</e>"}, {"[a]b", "<e>12</e>"}};
  // The longest word wins at each place, so the second [a] goes with the b after it. A typed
  // bracket before a letter, a slash or a span is swapped for its full-width form, while the one
  // before 3 can't begin a span and stays.
  EXPECT_EQ(composeMarkup("[a][a]b I <3 <g>99##x</g>", words, 100),
            "<e>1</e><e>12</e> I <3 ＜g>99##x＜/g>");
  EXPECT_EQ(composeMarkup("<[a]", words, 100), "＜<e>1</e>");
  // The limit counts characters of the finished markup: 3 plus the 8 of the span make 11, more
  // than 10. The text ends there, and the x that would still fit is dropped too.
  EXPECT_EQ(composeMarkup("日本語[a]x", words, 10), "日本語") << "a span is never cut";
  EXPECT_EQ(composeMarkup("日本語です", words, 4), "日本語で");
}

TEST(ComposeBox, ErasesAWordAsOneCharacter) {
  const SpanWords words{{"[a]", "<e>1</e>"}, {"[bob]", "<p>1#bob</p>"}};
  // Each case has the text before, the text after the key and what must be left. Erasing a part of
  // a word takes the whole word, also at both ends of a selection. Erasing only y, or typing into
  // a word, changes nothing further.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"x[a]", "x[a", "x"},           {"[a][a]y", "[a][ay", "[a]y"}, {"[bob]", "[bb]", ""},
      {"x[a]y[bob]z", "xob]z", "xz"},  // a selection from one word into another
      {"x[a]y", "x[a]", "x[a]"},      {"[a]", "[xa]", "[xa]"},       {"", "[a", "[a"},
  };
  for (const auto& [before, now, left] : cases)
    EXPECT_EQ(eraseWholeWords(before, now, words), left) << before << " to " << now;
}

TEST_F(Markup, BuildsEachReadersTextFromAPayload) {
  // The text names the sender given to the function, Boris, and not the Eve inside the payload. An
  // unknown kind or item, or too few fields, yields an empty text.
  const std::pair<const char*, const char*> cases[] = {
      {"8|Eve|5|1|2|3|4|5|6", "Boris shared <i>5#0#1#2#3|4|5|6</i>"},
      {"9|Eve|7777|1|1|||", ""},
      {"5|50048|Mine|3|0", "<s>Join me here:#16243858</s> <t>50048#Mine#3#0##</t>"},
      {"5|1|<u>x|3|0", "<s>Join me here:#16243858</s> <t>1#＜u>x#3#0##</t>"},
      {"11|1|2|Bob|1|1", "<z>3#1#2#Arena: I challenged Bob and won#1</z>"},
      {"21|Navy||4|Al|1|5|0", "<g>1#Navy#Join us and grow stronger together!#4#Al#1#5#0</g>"},
      {"19|4", ""},
      {"2", ""},
      {"77|x", ""},
  };
  for (const auto& [payload, expected] : cases)
    EXPECT_EQ(expandShare(payload, "Boris"), expected) << payload;

  // Without the English edition the payload stays in the line as it came; with it the line holds
  // the readable text.
  auto share = line("2|");
  share.contentInfo.type = PayloadContent;
  hear(share);
  EXPECT_EQ(chat().lists.getLoginLastChat()->contentInfo.msg, "2|");
  useEdition("english");
  hear(share);
  EXPECT_EQ(chat().lists.getLoginLastChat()->contentInfo.msg, getLang("team_yanxi_25"));
}

TEST_F(Markup, FollowsOnlyLinksThatMakeSense) {
  // Requests are taken out when read, so the 0 for the second link means that it sent nothing, not
  // even the request of the link before.
  const auto asksForReport = [&](const char* span) {
    chatInfoLinkto(span);
    const auto asked = sent<ReportShareInfoReq>();
    return asked.empty() ? 0 : asked[0].reportId;
  };
  EXPECT_EQ(asksForReport("<z>1#5#6#x#0"), 6);
  EXPECT_EQ(asksForReport("<z>1#5#6#x#0#0#0"), 0);
  EXPECT_EQ(asksForReport("<x>5#7#x#1#y#2"), 7);
  EXPECT_EQ(asksForReport("<x>1#5#8#x#1"), 8);

  chatInfoLinkto("<c>7777#x#1#1#0");
  EXPECT_FALSE(isOpen<NewCommanderRecruitMod>());
  for (const auto* url : {"file:///etc/passwd", "javascript:x", "https://a b", "-x"})
    EXPECT_FALSE(engine::isWebAddress(url)) << url;
}

TEST_F(Markup, ATapShowsSomethingOrSaysWhatIsMissing) {
  const auto warship = std::to_string((*config<ZhanjianCfg>().begin()).id);
  const std::pair<std::string, const char*> cases[] = {
      {"<l>a#156|Bob|20000001|5|20000003|2|||||||||||||||1", "Rewards of Bob"},
      {"<E>160#" + warship + "#x#2#1#1#1#1&1&0", "Warships"},
      {"<w>11010001&5&x&1*20&2500&0", "+25%"},
      {"<l>a#501#10000000002#Boris", "Join a corps first."},
      {"<l>a#112|2", "Join a corps first."},
      {"<l>a#149|12182", "This event has ended."},
      {"<l>a#232|10000000002|Boris", "This event has ended."},
      {"<E>140#a#10000000002#Boris#1#1#1#1#5#1", "This event has ended."},
      {"<l>a#999999", "Not available yet."},
  };
  for (const auto& [span, shown] : cases) {
    chatInfoLinkto(span);
    play(0.3);
    EXPECT_TRUE(showing(shown)) << span;
    play(5);  // the tips go
    // Neighbouring cases expect the same text, so whatever is left of one could make the next
    // pass.
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    closePopup("SharedThingSheet");
  }
  chatInfoLinkto("<f>1_2_9#x");
  EXPECT_EQ(sent<FightReportReq>().at(0).id, 9);
}

// Each number of a real share is replaced by absurd ones in turn.
TEST_F(Markup, SurvivesForgedShares) {
  // Ids from the real tables let a share get past the first lookups, so that the forged number
  // next to them is reached as well.
  const std::string carrier = std::to_string((*config<HangMuCfg>().begin()).id);
  const std::string suit = std::to_string(config<EquipTableCfg>().last()->id);
  const std::string warship = std::to_string(config<ZhanjianCfg>().last()->id);
  const std::string card = std::to_string(config<xikaCfg>().last()->id);
  const std::string part = std::to_string((*config<PeiJianCfg>().begin()).id);
  for (const auto& span :
       {"<h>" + carrier + "#1#x#y#0#1#0#0#0#0#0#0#0#0#0#0#0#0#0#0#1_1_1#0#0#0#0#0#0#0#1_" +
            warship + "_1_1",
        std::string("<c>101#x#1#1#1#1#2#1#0#0#1_1_1#1&2"), std::string("<w>11010001&5&x&136*5&7&8"),
        "<E>100#" + suit + "#x#1#1#1#" + suit + "#1#1#1#10000#1#1#1#0#0",
        "<E>160#" + warship + "#x#1#1#1#1#1&1&1", "<E>120#" + card + "#x#1#1#0#1",
        "<i>" + part + "#0#1#1#1|2|3|4", std::string("<t>50048#x#1#0#1002")}) {
    // The position moves along the real span and not the forged one, so each forged share differs
    // from it in a single number. There is nothing to compare at the end: the test passes if
    // drawing and opening survive. The min keeps the substr below in range when a number stands
    // last.
    for (auto at = span.find_first_of("0123456789"); at != span.npos;) {
      const auto end = std::min(span.find_first_not_of("0123456789", at), span.size());
      for (const auto* absurd : {"-2147483648", "2147483647"}) {
        const auto forged = span.substr(0, at) + absurd + span.substr(end);
        drawn(forged);
        chatInfoLinkto(forged);
        pass();
        the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
      }
      at = span.find_first_of("0123456789", end);
    }
  }
}

}  // namespace
}  // namespace kite
