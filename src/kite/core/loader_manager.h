#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "kite/core/disposable.h"

namespace kite {

enum class LoaderType {
  NONE,
  WEB_SYNC,  // a web request
  WEB_ASYNC,
  LOADER_SYNC,  // one file
  LOADER_ASYNC,
  BATCH_SYNC,  // many files, and unpacking
  BATCH_ASYNC,
};

// What to fetch or unpack, and where to.
struct LoaderData {
  std::string loaderUrl;
  std::string saveUrl = {};
  std::string loaderId = {};
  std::int64_t totalSize = 0;  // bytes expected
  LoaderType loaderType = LoaderType::NONE;
  std::int64_t doneSize = 0;  // bytes so far, in an event of progress
  std::string content = {};   // the answer to a web request
};

// Carries out one piece of work and reports its events, a batch's under the first URL. They come
// later than the call, and their handler may destroy the loader.
class Loader {
 public:
  using Handler = std::function<void(std::string_view eventType, const LoaderData& data)>;
  virtual ~Loader() = default;
  virtual void load(const LoaderData& data, bool isLast) = 0;
  virtual void decompress(const LoaderData& data, bool isLast) = 0;
};

// Web requests, downloads and unpacking: one loader for each URL, with the callbacks of whoever
// asked first, until its work has ended.
class LoaderManager : public Disposable {
 public:
  static constexpr std::string_view LOADER_ERROR = "Loader_Error";
  static constexpr std::string_view LOADER_PROGRESS = "Loader_Progress";
  static constexpr std::string_view LOADER_SUCCESS = "Loader_Success";
  static constexpr std::string_view DECOMPRESS_ERROR = "Decompress_Error";
  static constexpr std::string_view DECOMPRESS_PROGRESS = "Decompress_Progress";
  static constexpr std::string_view DECOMPRESS_SUCCESS = "Decompress_Success";

  using NewLoader = std::function<std::unique_ptr<Loader>(Loader::Handler)>;
  struct Callbacks {
    Loader::Handler progressFunc = {}, completeFunc = {}, errorFunc = {};
  };
  enum class Mode { Sync, Async };

  explicit LoaderManager(NewLoader newLoader) : _newLoader(std::move(newLoader)) {}
  void dispose() override;

  void request(const std::string& url, Mode mode, Callbacks callbacks,
               std::int64_t totalSize = 10240);
  void load(const std::string& loaderUrl, const std::string& saveUrl, Mode mode,
            Callbacks callbacks);
  void loadBatch(std::vector<LoaderData> loaderDatas, Mode mode, Callbacks callbacks);
  void decompressBatch(std::vector<LoaderData> loaderDatas, Callbacks callbacks);
  void decompress(const std::string& file, Callbacks callbacks);
  void clear(const std::string& loaderUrl) { _loaders.erase(loaderUrl); }
  void clear() { _loaders.clear(); }

 private:
  struct Record {
    std::shared_ptr<Callbacks> callbacks;
    std::unique_ptr<Loader> loader;
  };
  Loader& createLoader(const std::string& url, Callbacks callbacks);
  void onLoaderHandler(std::string_view eventType, const LoaderData& data);

  NewLoader _newLoader;
  std::unordered_map<std::string, Record> _loaders;
};

}  // namespace kite
