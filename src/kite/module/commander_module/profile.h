#pragma once
#include "engine/node.h"

// What is about the player himself, on the page of his commander.
namespace kite {

void showRoleChangeInfo(const engine::Owner& owner);  // another name, or his profile
void showMorale(const engine::Owner& owner);
// To the publisher's account centre; nothing in editions without one.
engine::NodeRef accountButton();

}  // namespace kite
