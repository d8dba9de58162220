#include <filesystem>

#include "app/program_parts.h"
#include "app/tour.h"
#include "engine/voice.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/message/service/cheat.h"
#include "look/sheet.h"
#include "server/main/guide.h"

// The steps of tours that need the whole program: its server, its clients and their phones.
namespace app {

std::unique_ptr<Tour> Program::newTour() {
  Parts& p = *_parts;
  auto step = [this] { this->step(); };
  auto picture = [&p, &folder = _options.pictures](const std::string& name) {
    p.window->draw(p.shown->stage());
    std::filesystem::create_directories(folder);
    return p.window->save(folder + "/" + name + ".png");
  };
  auto tour = std::make_unique<Tour>(Tour::World{p.shown->stage(), step, picture});
  // The server goes away and comes back, with all it knew.
  tour->addStep("server", [&p](const std::string& what) {
    if (what == "stop")
      p.server = nullptr;
    else if (what == "guides")
      return p.server->change(server::guideNewcomers) == 0;
    else
      p.startServer();
    return true;
  });
  tour->addStep("client", [&p](const std::string& what) {
    if (what == "restart") p.shown->restart();
    return what == "restart";
  });
  tour->addStep("greetings", [&p](const std::string&) {
    p.shown->allowGreetings();
    return true;
  });
  // As the first step of a tour it gives the first client its name.
  tour->addStep("as", [&p, &tour = *tour, began = p.clock.seconds()](const std::string& name) {
    if (p.clock.seconds() == began && p.devices.contains(firstDevice)) {
      auto first = p.devices.extract(firstDevice);
      first.key() = name;
      p.devices.insert(std::move(first));
    }
    p.show(name);
    tour.playOn(p.shown->stage());
    return true;
  });
  // What the phone's services answer to an operation from now on.
  tour->addStep("sdk", [&p](const std::string& line) {
    const auto space = line.find(' ');
    p.shown->sdk().answers[line.substr(0, space)] =
        space == line.npos ? "" : line.substr(space + 1);
    return true;
  });
  // Stands in for the microphone from now on: a steady tone, or no microphone at all.
  tour->addStep("microphone", [&p](const std::string& what) {
    engine::useTestMicrophone(what == "tone" ? p.settings.writable + "/tone.raw" : "");
    return what == "tone" || what == "none";
  });
  // Breaks the chat's connection, or waits for it. It is made in the background, in real time.
  tour->addStep("chat", [step](const std::string& what) {
    auto& chat = kite::the<kite::ChatNet>();
    if (what == "cut") {
      chat.close();
      kite::dispatchEvent(kite::EventName::NET_CONNECT_CLOSED{"cut"}, kite::ChatNet::channel);
      return true;
    }
    const auto isUp = [&] {
      return chat.isConnected() && kite::the<kite::ChatReportNet>().isConnected();
    };
    for (int frames = 0; frames < 600 && !isUp(); ++frames) {
      sleep(0.002);
      step();
    }
    step();
    return what == "connected" && isUp();
  });
  // Seconds in which nothing is drawn, as on a phone that sleeps.
  tour->addStep("sleep", [&p, step](const std::string& seconds) {
    p.clock.advance(std::atof(seconds.c_str()));
    step();
    return true;
  });
  // A line of the developer console; only checked builds answer it.
  tour->addStep("cheat", [step](const std::string& line) {
    const bool sent = kite::request(kite::CheatReq{line});
    step();
    kite::the<kite::ModuleManager>().close("RoleLevelChangeMod");  // it would be in every picture
    return sent;
  });
  // A window by its module name, for those that no way leads to yet.
  tour->addStep("open", [&p](const std::string& moduleName) {
    if (const auto* row = kite::the<kite::ModuleManager>().getModuleCfg(moduleName))
      p.opened.insert(row->moduleName);
    kite::the<kite::ModuleManager>().open(moduleName);
    return kite::the<kite::ModuleManager>().isOpen(moduleName);
  });
  // Every widget on one sheet, over everything else.
  tour->addStep("widgets", [&p](const std::string&) {
    p.shown->stage().root().add(
        look::widgetSheet()->setSize(p.shown->stage().size())->setAnchor(0, 0), 1);
    return true;
  });
  return tour;
}

}  // namespace app
