# Everything from outside, in one place. Only src/engine may include it.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
pkg_check_modules(LIBRARIES REQUIRED IMPORTED_TARGET
                  sdl2 SDL2_image SDL2_ttf SDL2_mixer cairo sqlite3 libcurl libarchive)
