#pragma once
#include <memory>
#include <span>
#include <string>

#include "app/program.h"
#include "engine/folder_lock.h"

namespace app {

// Both return a sentence for the player when something is wrong, and else nothing.
std::string readOptions(std::span<const std::string> arguments, Options& options);
// Chooses, makes and locks the folder in which the game is kept, starting from the one that the
// settings name. A fresh start moves the old game aside.
std::string claimFolder(Options& options, std::unique_ptr<engine::FolderLock>& lock);

}  // namespace app
