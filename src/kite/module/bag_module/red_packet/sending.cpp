// The windows that spend red packets: for whom, how much, and the choice of single players.
#include "kite/event/bag/red_packet.h"
#include "kite/event/service/helper.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/bag/red_packet_manager.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/corps/corps.h"
#include "kite/module/bag_module/red_packet/envelope_module.h"
#include "kite/module/chat_module/chat_entries.h"
#include "kite/module/chat_module/contacts.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/tabs.h"

namespace kite {
namespace {

using namespace engine;

// A number between a minus and a plus button.
NodeRef stepper(const std::string& name, std::int64_t value,
                const std::function<void(int by)>& step) {
  // Each button copies step, because the reference is good only during this call while the button
  // is pressed later. The number itself is drawn once, so step has to see to it that the row is
  // built again.
  const auto button = [&](const char* sign, const char* word, int by) {
    auto made =
        look::button(sign, [step, by] { step(by); },
                     {.kind = look::ButtonKind::Blue, .height = 46, .width = 50, .textSize = 26});
    // Joins the word and the name into one such as lessItems or moreShares, which keeps two
    // steppers in one window apart.
    made->setName(word + name);
    return made;
  };
  return row({.gap = 6}, {button("−", "less", -1),
                          look::inset({.width = 64, .height = 44},
                                      {make<Label>(grouped(value), look::bodyText(22))}),
                          button("+", "more", 1)});
}

// Sends packets of one item, either to a single player or split into shares for the corps or the
// world. The steppers change _itemCount and _shareCount, each change rebuilds the envelope from
// them, and send() passes them on. The window stays open until an answer comes.
class RedSendModule final : public EnvelopeModule {
  const RedSendMod& asked() const { return loadData<RedSendMod>(); }
  std::int64_t owned() const {
    return the<BagManager>().getBaseItemAmount(asked().itemInfo.itemId);
  }
  bool isPersonal() const { return asked().type == PersonalPacket; }
  float height() const override { return isPersonal() ? 560 : 620; }

  void registerAll() override {
    // Serves both answers, since send() uses one of two requests. A result of 0 leaves the window
    // open with its counts unchanged.
    const auto leave = [this](auto& answer) {
      if (answer.result != 0) close();
    };
    on<RedpacketSendRsp>(ifAskedHere(leave));
    on<BagUseRedpacketRsp>(ifAskedHere(leave));
  }

  void doUnLoad(Reopen reopen) override {
    EnvelopeModule::doUnLoad(reopen);
    // The window that asked for the kind of packet stays open beneath this one, so it has to be
    // closed from here.
    closeModule<RedPackTypeMod>();
  }

  Nodes onFlap() override {
    const auto* key = isPersonal()                  ? "bag_1019"
                      : asked().type == WorldPacket ? "bag_1021"
                                                    : "bag_1020";
    return {itemIcon({asked().itemInfo.itemId, 0}, 88),
            make<Label>(getLang("bag_packet_for", getLang(key)), look::titleText(26))};
  }

  Nodes below() override {
    const auto line = [](const char* key, NodeRef value) -> NodeRef {
      return row({.gap = 8},
                 {grow(make<Label>(getLang(key), look::bodyText(21))), std::move(value)});
    };
    const auto* item = BagManager::getItemConfig(asked().itemInfo.itemId);
    // The gold of one item times the number of items: a specialType of 500 with 3 items shows
    // 1500. The value is widened first so that the product is worked out in 64 bits. An item
    // without a config shows 0.
    const std::int64_t gold = item ? std::int64_t(item->specialType) * _itemCount : 0;
    // The line for shares is left out for a personal packet, which goes whole to one player;
    // height() is 60 less in that case.
    return {line("bag_1010", stepper("Items", _itemCount, [this](int by) { stepItems(by); })),
            isPersonal() ? nullptr
                         : line("bag_1011",
                                stepper("Shares", _shareCount, [this](int by) { stepShares(by); })),
            line("bag_1012", row({.gap = 6}, {brassIcon("gold-bar", 32),
                                              make<Label>(grouped(gold), look::titleText(28))})),
            make<Label>(getLang("activity_1117", std::max<std::int64_t>(0, owned() - _itemCount)),
                        look::quietText(18, look::palette::brass1)),
            space(),
            dialogButton("bag_1006", [this] { send(); })};
  }

  void stepItems(int by) {
    // The limits are tested before the change, so a refused step leaves the count as it was. At 1
    // the minus button only shows a tip, and the upper limit is what the bag holds at this moment.
    if (_itemCount + by < 1) return showTip("bag_1022");
    if (_itemCount + by > owned()) return showTip("activity_1120");
    _itemCount += by;
    refresh();
  }

  void stepShares(int by) {
    // Keeps the shares from fewestPacketShares, where they start, up to mostPacketShares, both
    // included.
    if (_shareCount + by < fewestPacketShares) return showTip("bag_1023");
    if (_shareCount + by > mostPacketShares) return showTip("bag_1024");
    _shareCount += by;
    refresh();
  }

  void send() {
    const auto itemId = asked().itemInfo.itemId;
    auto& packets = the<RedPacketManager>();
    // A single receiver goes out as a list of one, through the same request that
    // GiveRedPacketsModule uses for many. The share count plays no part in it.
    if (isPersonal()) return packets.reqBagUseRedpacketReq(itemId, {{asked().roleId, _itemCount}});
    packets.reqRedpacketSendReq({asked().type, itemId, _itemCount, _shareCount});
  }

  std::int32_t _itemCount = 1, _shareCount = fewestPacketShares;
};
const ModuleRow<RedSendModule, RedSendMod> sendRow;

// Asks for whom a packet is, unless the chat that is on the screen tells.
class RedPackTypeModule final : public DialogModule {
  float width() const override { return 460; }

  NodeRef initUI() override {
    setTitle(getLang("bag_1008"));
    const auto choice = [this](const char* key, RedPacketKind kind) -> NodeRef {
      return row({wideButton(key, [this, kind] { choose(kind); }, look::ButtonKind::Blue)});
    };
    return sheet({note(getLang("bag_1007")), choice("bag_1019", PersonalPacket),
                  choice("bag_1020", CorpsPacket), choice("bag_1021", WorldPacket)});
  }

  void doLoad() override {
    DialogModule::doLoad();
    const auto tab = the<ChatManager>().getCurChannel();
    // A private, world or corps chat already tells for whom the packet is, so the next window
    // opens without a tap. The test relies on the order of the tabs: whatever lies in this range
    // and is neither PrivateTab nor WorldTab counts as corps.
    if (tab >= PrivateTab && tab <= CorpsTab)
      choose(tab == PrivateTab ? PersonalPacket : tab == WorldTab ? WorldPacket : CorpsPacket);
  }

  void choose(RedPacketKind kind) {
    const auto& [item, target] = loadData<RedPackTypeMod>();
    // Tested before any window opens, so a player without a corps stays at the choice and can pick
    // another kind.
    if (kind == CorpsPacket && !the<RoleManager>().isInGroup()) return showTip("teamBattle_1085");
    // A target of 0 means that no player is known yet, so the receivers are picked from a list.
    // With a known target the amount is asked for at once.
    if (kind == PersonalPacket && target == 0) return open(GiveRedPacketsMod{item});
    open(RedSendMod{item, kind, target});
  }
};
const ModuleRow<RedPackTypeModule, RedPackTypeMod> typeRow;

// Hands out packets to several members or friends in one request. _chosen, from person id to
// count, is what the parts share: personLine() shows and changes it, remaining() takes it off the
// stock and send() collects it. It belongs to the tab on the screen and starts empty when the tab
// changes.
class GiveRedPacketsModule final : public DialogModule {
  void registerAll() override {
    // The list also comes whenever a member changes.
    on<CorpsMemberListRsp>([this] {
      // With the other tab open the member list is not on the screen, so the message needs no
      // redraw.
      if (_tab == MembersTab) showPeople(Rows::From::Here);
    });
    on<BagUseRedpacketRsp>(ifAskedHere([this](auto& answer) {
      showTip(answer.result == 1 ? "activity_1118" : "activity_1119");
      // Only a result of 1 closes the window; after any other the choice stays and can be sent
      // again.
      if (answer.result == 1) close();
    }));
  }

  NodeRef initUI() override {
    setTitle(getLang("bag_1005"));
    _list->setPlaceholder(make<Label>(getLang("people_none"), look::quietText()));
    _tabs = look::tabs({getLang("team_1001"), getLang("mail_btnLabel_friend")}, [this](int tab) {
      // exchange stores the new tab and gives back the old one, so the choice is dropped only on a
      // real change. Picking the same tab again keeps it.
      if (std::exchange(_tab, tab) != tab) _chosen.clear();
      showPeople(Rows::From::Top);
    });
    _tabs->setSelectedIndex(MembersTab);
    askForContacts();
    return column({.gap = 10, .padding = 16, .across = Align::Fill, .height = 720},
                  {_tabs, grow(_list), row({.gap = 10}, {grow(_left), _send})});
  }

  void showPeople(Rows::From from) {
    _list->show(contactsOf(_tab), from);
    // Runs after the list has its new records, which it reads. Without it, a person who has left
    // the list would still take packets off remaining(), although send() goes by the rows and
    // would leave him out.
    std::erase_if(_chosen, [this](auto& choice) {
      return std::ranges::count(_list->records(), choice.first, &PersonInfo::id) == 0;
    });
    refresh();
  }

  void doRefresh() override {
    _left->setText(getLang("activity_1117", remaining()));
    _send->setGray(_list->count() == 0);
  }

  void doUnLoad(Reopen reopen) override {
    DialogModule::doUnLoad(reopen);
    _chosen.clear();
    closeModule<RedPackTypeMod>();
  }

  std::int64_t remaining() const {
    auto left = the<BagManager>().getBaseItemAmount(loadData<GiveRedPacketsMod>().info.itemId);
    // Chosen packets count as gone before they are sent: 10 owned with 3 and 4 chosen leave 3. The
    // result stops at 0 in case the bag has shrunk since the choice.
    for (const auto& [id, count] : _chosen) left -= count;
    return std::max<std::int64_t>(0, left);
  }

  NodeRef personLine(const PersonInfo& person, int at) {
    constexpr int mostForOne = 99;
    const auto step = [this, person, at](int by) {
      // The lookup adds a count of 0 for a person not chosen before, so the first step needs no
      // case of its own.
      auto& count = _chosen[person.id];
      if (count + by < 0 || count + by > mostForOne) return;
      // A step is 1 or -1 and remaining() is at least 0, so taking a packet back passes here even
      // when none are left.
      if (by > remaining()) return showTip("activity_1120");
      count += by;
      refresh();
      // Only this row is made again, to show its new count; the refresh before it updates the
      // number left over.
      _list->replace(at, person);
    };
    return personRow(person, {stepper(person.name, _chosen[person.id], step)});
  }

  void send() {
    std::vector<Key64Int32> receivers;
    // Drawing a row already puts a 0 into _chosen, so having an entry does not make someone a
    // receiver. The count has to be above 0.
    for (const auto& person : _list->records())
      if (_chosen[person.id] > 0) receivers.push_back({person.id, _chosen[person.id]});
    if (receivers.empty()) return showTip("activity_1121");
    the<RedPacketManager>().reqBagUseRedpacketReq(loadData<GiveRedPacketsMod>().info.itemId,
                                                  receivers);
  }

  const Ref<List<PersonInfo>> _list = make<List<PersonInfo>>(
      ListStyle{.gap = 8},
      [this](const PersonInfo& person, int at) { return personLine(person, at); });
  const Ref<Label> _left = make<Label>("", look::bodyText(20));
  const Ref<look::Button> _send = wideButton("bag_1006", [this] { send(); });
  Ref<look::Tabs> _tabs;
  int _tab = 0;
  std::map<std::int64_t, std::int32_t> _chosen;
};
const ModuleRow<GiveRedPacketsModule, GiveRedPacketsMod> giveRow;

void onRedPackClick(const ChatTarget& shown) {
  // Without a packet in the bag there is nothing to pick from, so a tip takes the place of the
  // helper window. Otherwise the roleId of the chat goes along as the target.
  if (RedPacketManager::getOwnedPackets().empty()) return showTip("bag_1028");
  open(HelperMod{RedPacketManager::helperTopic, shown.roleId});
}

const ChatButtonEntry chatButton{
    {.name = "chat_packet",
     .icon = "envelope",
     .order = 30,
     .pressed = onRedPackClick,
     .isOffered = [](auto& shown) { return shown.channel != KuaFu1Tab; }}};

}  // namespace
}  // namespace kite
