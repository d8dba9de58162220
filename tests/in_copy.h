#pragma once
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <functional>
#include <string>

// Plays on in a copy of the program, which leaves this one as it is, and returns what that tells. A
// copy that breaks off, or takes more than a minute of its own time, is named.
inline std::string inCopy(const std::string& name, const std::function<std::string()>& play) {
  constexpr rlim_t seconds = 60;
  int ends[2];
  if (pipe(ends) != 0) return "No pipe";
  std::string told;
  if (const pid_t copy = fork(); copy == 0) {
    // Of its own time, since the machine may have other work. The alarm ends one that waits.
    const rlimit most{seconds, seconds};
    setrlimit(RLIMIT_CPU, &most);
    alarm(unsigned(10 * seconds));
    const std::string all = play();
    for (std::size_t sent = 0; sent < all.size();) {
      const auto size = ::write(ends[1], all.data() + sent, all.size() - sent);
      if (size < 0) std::abort();
      sent += std::size_t(size);
    }
    _exit(0);
  } else {
    ::close(ends[1]);
    char text[4096];
    for (ssize_t size; (size = ::read(ends[0], text, sizeof text)) > 0;)
      told.append(text, std::size_t(size));
    ::close(ends[0]);
    int status = 0;
    waitpid(copy, &status, 0);
    if (status != 0) told += name + " broke off\n";
  }
  return told;
}
