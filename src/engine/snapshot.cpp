/*
 * Has the picture painted in memory and returns whether saving those pixels worked.
 */
#include "engine/snapshot.h"

#include "engine/pixels.h"

namespace engine {

bool savePicture(const PictureRef& picture, double density, const std::string& pngPath) {
  return savePixels(paintPixels(*picture, density), pngPath);
}

}  // namespace engine
