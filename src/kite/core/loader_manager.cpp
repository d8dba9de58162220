/*
 * Keeps one record for each URL, with a loader and the callbacks to tell. The public methods fill
 * in the data and pass it to the loader from createLoader(). Its events come back through
 * onLoaderHandler(), which finds the record by the URL in the event, so a batch must be kept under
 * the same first URL that its loader reports.
 */
#include "kite/core/loader_manager.h"

#include "engine/files.h"
#include "engine/log.h"

namespace kite {
namespace {

// What follows a "?" can name the player.
void logUrl(std::string text, const std::string& url) {
  engine::logRoutine(text + url.substr(0, url.find('?')));
}

// A batch that was fetched is unpacked next.
bool endsWork(std::string_view eventType, LoaderType type) {
  const bool batch = type == LoaderType::BATCH_SYNC || type == LoaderType::BATCH_ASYNC;
  // Loader_Success of a batch keeps the record, so its loader and callbacks are still there for
  // the unpacking. Any error and Decompress_Success end the work.
  return eventType == LoaderManager::LOADER_SUCCESS ? !batch : !eventType.ends_with("Progress");
}

}  // namespace

void LoaderManager::dispose() {
  clear();
  Disposable::dispose();
}

void LoaderManager::request(const std::string& url, Mode mode, Callbacks callbacks,
                            std::int64_t totalSize) {
  logUrl("LoaderManager:request-->url = ", url);
  auto type = mode == Mode::Async ? LoaderType::WEB_ASYNC : LoaderType::WEB_SYNC;
  createLoader(url, std::move(callbacks)).load({url, {}, url, totalSize, type}, true);
}

void LoaderManager::load(const std::string& loaderUrl, const std::string& saveUrl, Mode mode,
                         Callbacks callbacks) {
  logUrl("LoaderManager:load-->loaderUrl = ", loaderUrl);
  auto type = mode == Mode::Async ? LoaderType::LOADER_ASYNC : LoaderType::LOADER_SYNC;
  createLoader(loaderUrl, std::move(callbacks))
      .load({loaderUrl, saveUrl, engine::fileName(loaderUrl), 0, type}, true);
}

void LoaderManager::loadBatch(std::vector<LoaderData> loaderDatas, Mode mode, Callbacks callbacks) {
  // The first entry names the record, so an empty batch has none, and none of its callbacks is
  // ever called.
  if (loaderDatas.empty()) return;
  auto& loader = createLoader(loaderDatas[0].loaderUrl, std::move(callbacks));
  for (auto& data : loaderDatas) {
    logUrl("LoaderManager:loadBatch-->loaderUrl = ", data.loaderUrl);
    data.loaderId = engine::fileName(data.loaderUrl);
    data.loaderType = mode == Mode::Async ? LoaderType::BATCH_ASYNC : LoaderType::BATCH_SYNC;
    // The loop must go by reference, since the address tells which element is the last. Only that
    // one lets the loader report success.
    loader.load(data, &data == &loaderDatas.back());
  }
}

void LoaderManager::decompressBatch(std::vector<LoaderData> loaderDatas, Callbacks callbacks) {
  if (loaderDatas.empty()) return;
  // After loadBatch() with the same first URL the record still exists. Its loader then does the
  // unpacking, and its callbacks are told instead of the ones given here.
  auto& loader = createLoader(loaderDatas[0].loaderUrl, std::move(callbacks));
  for (auto& data : loaderDatas) {
    data.loaderId = engine::fileName(data.loaderUrl);
    loader.decompress(data, &data == &loaderDatas.back());
  }
}

void LoaderManager::decompress(const std::string& file, Callbacks callbacks) {
  // The one path serves as URL and as save path, so it names both the record and the archive.
  decompressBatch({{file, file, {}, 0, LoaderType::BATCH_ASYNC}}, std::move(callbacks));
}

Loader& LoaderManager::createLoader(const std::string& url, Callbacks callbacks) {
  auto [record, added] = _loaders.try_emplace(url);
  if (added) {
    record->second.callbacks = std::make_shared<Callbacks>(std::move(callbacks));
    // The guard silences the handler once this manager is disposed.
    record->second.loader = _newLoader(guard(
        [this](std::string_view type, const LoaderData& data) { onLoaderHandler(type, data); }));
  }
  return *record->second.loader;
}

void LoaderManager::onLoaderHandler(std::string_view eventType, const LoaderData& data) {
  auto found = _loaders.find(data.loaderUrl);
  // The record may have been cleared in the meantime, and then nobody is told.
  if (found == _loaders.end()) return;
  // Taken out before the call, so that a retry from within it gets a loader of its own.
  Record ended;
  // Shared ownership keeps the callbacks alive when the one that is called clears its own URL.
  auto callbacks = found->second.callbacks;
  if (endsWork(eventType, data.loaderType)) {
    ended = std::move(found->second);
    _loaders.erase(found);
  }
  auto& call = eventType.ends_with("Progress")  ? callbacks->progressFunc
               : eventType.ends_with("Success") ? callbacks->completeFunc
                                                : callbacks->errorFunc;
  if (call) call(eventType, data);
}

}  // namespace kite
