/*
 * Runs one curl transfer inside the network's polling and gathers the bytes in a file ending in
 * .part. Each poll() lets curl do what it can at once, with write() storing what arrives, and then
 * reports either the end or new progress. Only a transfer that ended well and whose file was
 * closed and renamed sets _whole; otherwise the destructor deletes the partial file, also when the
 * download is given up halfway.
 */
#include "engine/download.h"

#include <curl/curl.h>

#include <cstdio>

namespace engine {
namespace {

class Transfer : public Download {
 public:
  // The total time has no limit: curl gives up after 15 seconds without a connection or 30 seconds
  // below one byte a second.
  Transfer(Network& network, const std::string& address, const std::string& file,
           std::int64_t mostBytes, Handlers handlers)
      : _path(file), _mostBytes(mostBytes), _handlers(std::move(handlers)) {
    // Certificates are checked by default. An encrypted address never leads to an open one.
    const bool encrypted = address.starts_with("https:");
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, encrypted ? "https" : "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, 15L);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);  // bytes a second, over the seconds below
    set(CURLOPT_LOW_SPEED_TIME, 30L);
    set(CURLOPT_WRITEFUNCTION, &Transfer::write);
    set(CURLOPT_WRITEDATA, this);
    curl_multi_add_handle(_all.get(), _one.get());
    _work = network.everyPoll([this] { return poll(); });
  }

  ~Transfer() override {
    // An easy handle has to leave its multi handle before either is cleaned up, and the members
    // are cleaned up after this body.
    curl_multi_remove_handle(_all.get(), _one.get());
    if (!_whole) std::remove(part().c_str());
  }

 private:
  template <class Value>
  void set(CURLoption option, Value value) {
    curl_easy_setopt(_one.get(), option, value);
  }
  std::string part() const { return _path + ".part"; }

  static std::size_t write(char* bytes, std::size_t, std::size_t size, void* self) {
    auto& transfer = *static_cast<Transfer*>(self);
    transfer._received += std::int64_t(size);
    // A count other than the one given makes curl stop the transfer. _received stays above the
    // limit, by which conclude() knows the reason.
    if (transfer._received > transfer._mostBytes) return 0;
    return std::fwrite(bytes, 1, size, transfer._file.get());
  }

  // At most one handler a call, and nothing after it: it may destroy this object.
  std::size_t poll() {
    // Tested before curl runs, so write() never gets a null file.
    if (!_file) return finish("the file cannot be written");
    int running = 0, left = 0;
    curl_multi_perform(_all.get(), &running);
    if (auto* message = curl_multi_info_read(_all.get(), &left))
      return finish(conclude(message->data.result));
    if (_received == _reported) return 0;
    _reported = _received;
    curl_off_t total = 0;
    curl_easy_getinfo(_one.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
    // Copied, as the handler may destroy this object and _handlers with it while it runs.
    auto progress = _handlers.progress;
    if (progress) progress(_received, std::max<std::int64_t>(total, 0));
    return 1;
  }

  std::string conclude(CURLcode result) {
    if (_received > _mostBytes) return "the file is too large";
    if (result != CURLE_OK) return curl_easy_strerror(result);
    // Closing comes first because it writes out what is still buffered and can fail; release()
    // keeps the pointer from closing the file again.
    _whole = std::fclose(_file.release()) == 0 && std::rename(part().c_str(), _path.c_str()) == 0;
    return _whole ? "" : "the file cannot be written";
  }

  std::size_t finish(const std::string& error) {
    _work.reset();
    auto finished = _handlers.finished;
    if (finished) finished(error);
    return 1;
  }

  std::string _path;
  std::int64_t _mostBytes, _received = 0, _reported = 0;
  bool _whole = false;
  Handlers _handlers;
  // part() reads _path, so _path must be declared before this member.
  std::unique_ptr<std::FILE, int (*)(std::FILE*)> _file{std::fopen(part().c_str(), "wb"),
                                                        &std::fclose};
  std::unique_ptr<CURLM, CURLMcode (*)(CURLM*)> _all{curl_multi_init(), &curl_multi_cleanup};
  std::unique_ptr<CURL, void (*)(CURL*)> _one{curl_easy_init(), &curl_easy_cleanup};
  std::shared_ptr<Network::Work> _work;
};

}  // namespace

std::unique_ptr<Download> Download::start(Network& network, const std::string& address,
                                          const std::string& file, std::int64_t mostBytes,
                                          Handlers handlers) {
  return std::make_unique<Transfer>(network, address, file, mostBytes, std::move(handlers));
}

}  // namespace engine
