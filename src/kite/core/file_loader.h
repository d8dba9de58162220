#pragma once
#include "engine/files.h"
#include "engine/socket.h"
#include "kite/core/loader_manager.h"

namespace kite {

// The loaders of the running game. Save paths lie below the writable folder; any other fails. An
// archive "a/b.zip" is unpacked into the folder "a/b". No mode blocks: events come in later frames.
LoaderManager::NewLoader fileLoaders(engine::Network& network, const engine::Files& files);

}  // namespace kite
