/*
 * Fetches and unpacks queued entries, one at a time, as work that the network polls. A poll either
 * starts a download, whose callbacks then report its progress and end, or moves the unpacker on by
 * one step. Both ways lead to finish(), which takes the front entry off the queue so that a later
 * poll can start the next.
 */
#include "kite/core/file_loader.h"

#include <filesystem>

#include "engine/archive.h"
#include "engine/download.h"

namespace kite {
namespace {

// The cast comes before the shift because 2 << 30 does not fit a 32-bit int.
constexpr std::int64_t largestFile = std::int64_t(2) << 30, largestAnswer = 4 << 20;

bool isWebRequest(const LoaderData& data) {
  return data.loaderType == LoaderType::WEB_SYNC || data.loaderType == LoaderType::WEB_ASYNC;
}

// Works off its entries one after the other. A report is the last thing that a step does, since
// its handler may destroy the loader.
class FileLoader final : public Loader {
 public:
  FileLoader(engine::Network& network, const engine::Files& files, Handler handler)
      : _network(network), _files(files), _handler(std::move(handler)) {}

  void load(const LoaderData& data, bool isLast) override { add({data, false, isLast}); }
  void decompress(const LoaderData& data, bool isLast) override { add({data, true, isLast}); }

 private:
  struct Entry {
    LoaderData data;
    bool unpacks, isLast;
  };

  void add(Entry entry) {
    if (_url.empty()) _url = entry.data.loaderUrl;
    const auto isSame = [&](const Entry& other) {
      return other.unpacks == entry.unpacks && other.data.loaderUrl == entry.data.loaderUrl;
    };
    if (std::ranges::any_of(_entries, isSame)) return;  // a second caller shares the work
    _entries.push_back(std::move(entry));
    if (!_work) _work = _network.everyPoll([this] { return step(); });
  }

  std::size_t step() {
    // A running download moves on through its own callbacks, so this poll has nothing to do until
    // finish() has cleared it.
    if (_entries.empty() || _download) return 0;
    _entries.front().unpacks ? unpack() : fetch();
    return 1;
  }

  void fetch() {
    static int answers = 0;
    const auto& data = _entries.front().data;
    const bool isWeb = isWebRequest(data);
    // The answer to a web request goes through a numbered file that finish() reads and removes.
    // All loaders share the counter, so two requests at once do not write to the same file.
    _path = _files.writable(isWeb ? "answer" + std::to_string(++answers) : data.saveUrl);
    if (_path.empty()) return finish(false);
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(_path).parent_path(), ignored);
    _download = engine::Download::start(
        _network, data.loaderUrl, _path, isWeb ? largestAnswer : largestFile,
        {.progress =
             [this](std::int64_t received, std::int64_t total) {
               progress(LoaderManager::LOADER_PROGRESS, received, total);
             },
         .finished = [this](const std::string& error) { finish(error.empty()); }});
  }

  void unpack() {
    using State = engine::Unpacker::State;
    if (!_unpacker) {
      const std::filesystem::path archive = _files.writable(_entries.front().data.saveUrl);
      // The target folder is the archive's path without its extension, so without one both would
      // have the same path. An empty path, which stands for a refused one, has no extension either
      // and fails here too.
      if (!archive.has_extension()) return finish(false);
      _unpacker = engine::Unpacker::open(archive, archive.parent_path() / archive.stem(), {});
    }
    const auto state = _unpacker->step();
    if (state != State::Working) return finish(state == State::Done);
    progress(LoaderManager::DECOMPRESS_PROGRESS, _unpacker->position(), _unpacker->size());
  }

  void progress(std::string_view event, std::int64_t done, std::int64_t total) {
    auto data = _entries.front().data;
    data.doneSize = done;
    // Without a known total the event keeps the size that the caller gave.
    if (total > 0) data.totalSize = total;
    report(event, std::move(data));
  }

  void finish(bool isGood) {
    // If _download stayed set, step() would never get to the next entry.
    _download.reset();
    _unpacker.reset();
    auto [data, unpacks, isLast] = std::move(_entries.front());
    _entries.pop_front();
    if (!isGood) {
      // Entries behind a failed one are dropped, so a batch that fails reports one error and no
      // success.
      _entries.clear();
      return report(unpacks ? LoaderManager::DECOMPRESS_ERROR : LoaderManager::LOADER_ERROR, data);
    }
    if (!unpacks && isWebRequest(data)) {
      data.content = engine::readFile(_path).value_or("");
      std::remove(_path.c_str());
    }
    // Of a batch of three files, the first two end silently and the third reports success for all.
    if (isLast)
      report(unpacks ? LoaderManager::DECOMPRESS_SUCCESS : LoaderManager::LOADER_SUCCESS, data);
  }

  void report(std::string_view event, LoaderData data) {
    data.loaderUrl = _url;
    // The copy keeps the function alive while it runs, even if it destroys this loader and
    // _handler with it.
    const auto handler = _handler;
    handler(event, data);
  }

  engine::Network& _network;
  const engine::Files& _files;
  const Handler _handler;
  std::string _url;   // of the first entry, under which all events are reported
  std::string _path;  // of the file that is being fetched
  std::deque<Entry> _entries;
  std::unique_ptr<engine::Download> _download;
  std::unique_ptr<engine::Unpacker> _unpacker;
  std::shared_ptr<engine::Network::Work> _work;
};

}  // namespace

LoaderManager::NewLoader fileLoaders(engine::Network& network, const engine::Files& files) {
  return [&](Loader::Handler handler) {
    return std::make_unique<FileLoader>(network, files, std::move(handler));
  };
}

}  // namespace kite
