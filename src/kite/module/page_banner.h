#pragma once
#include "look/festive/banner.h"

namespace kite {

// Heads a page with a painted banner. Tall phones have more room for it. The corner is for a help
// button.
engine::NodeRef pageBanner(const std::string& recipe, look::festive::BannerTexts texts,
                           engine::NodeRef corner = {}, float onUsualPhone = 164);

}  // namespace kite
