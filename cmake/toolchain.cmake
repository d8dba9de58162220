# Compiler cache, linker, warnings and the kinds of build.
if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  message(FATAL_ERROR "${CMAKE_BINARY_DIR} was made for another compiler: remove it")
endif()

# With large pages of memory the compiler needs less time.
set(uncached env GLIBC_TUNABLES=glibc.malloc.hugetlb=1)
set(CMAKE_CXX_COMPILER_LAUNCHER ${uncached})
find_program(CCACHE ccache)
if(CCACHE)
  # Paths below the source folder count as relative, so that several checkouts share one cache.
  list(APPEND CMAKE_CXX_COMPILER_LAUNCHER
       CCACHE_SLOPPINESS=pch_defines,time_macros
       CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1
       ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

add_compile_options(-Wall -Wextra -fno-char8_t
                    -Wno-missing-field-initializers -Wno-missing-designated-field-initializers
                    -Wno-undefined-var-template -Wno-overloaded-virtual -Wno-deprecated-declarations)
set(CMAKE_PCH_PROLOGUE "")  # precompiled headers are warned of like all others
# Without the header's own path, which would tie the cache to one checkout.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
list(APPEND CMAKE_CXX_COMPILE_OPTIONS_CREATE_PCH -fpch-codegen)
add_link_options(-Wl,--gc-sections)  # unused inline functions may call what no library has

# What draws, reads and reckons is always optimized. Features are compiled far more often than they
# run, so builds for tests leave them as they are written.
set(CMAKE_CXX_FLAGS_RELEASE -g1)
if(KITE_CHECKED)
  add_compile_definitions(KITE_CHECKED=1)
  add_compile_options(-Werror)
  add_compile_options(-fPIC)  # for the library that all tests share
  set(platformSpeed -O1)
  set(featureSpeed -O0)
  if(KITE_FUZZ)
    set(featureSpeed -O1)
  endif()
else()
  set(platformSpeed -O2)
  set(featureSpeed -O2)
endif()

if(KITE_SANITIZE)
  # Checks are calls, not copies of their code: that compiles much faster.
  add_compile_options(-fno-omit-frame-pointer -fsanitize=address,undefined
                      -fno-sanitize-recover=undefined -fsanitize-address-outline-instrumentation)
  add_link_options(-fsanitize=address,undefined)
endif()

# A server may send any number. For players, a sum that its type can't hold wraps around; the fuzzer
# tries the game as they get it. The sanitizers of all other tests still report such a sum.
if(KITE_FUZZ OR NOT KITE_CHECKED)
  add_compile_options(-fwrapv)
endif()

if(KITE_FUZZ)
  add_compile_options(-fsanitize=fuzzer-no-link)
  add_link_options(-fsanitize=fuzzer-no-link)
endif()
