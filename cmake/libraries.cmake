# Everything from outside, in one place. Only src/engine may include it.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(LIBRARIES REQUIRED IMPORTED_TARGET
                  sdl2 SDL2_image SDL2_mixer cairo freetype2 sqlite3 libcurl libarchive
                  libsodium opus)
