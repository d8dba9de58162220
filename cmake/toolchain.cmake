# Compiler cache, linker, warnings and the kinds of build.
find_program(CCACHE ccache)
if(CCACHE)
  # Paths below the source folder count as relative, so that several checkouts share one cache.
  set(CMAKE_CXX_COMPILER_LAUNCHER
      ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1 ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

add_compile_options(-Wall -Wextra -Wshadow=local -fno-char8_t)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  # ccache needs this to cache files that use a precompiled header.
  add_compile_options(-fpch-preprocess -Wno-missing-field-initializers)
  # The compiler collects its garbage only from half a gigabyte on, which few files reach.
  add_compile_options(--param=ggc-min-heapsize=524288)
else()
  add_compile_options(-Wno-missing-field-initializers -Wno-undefined-var-template)
endif()

if(KITE_CHECKED)
  add_compile_definitions(KITE_CHECKED=1)
  set(CMAKE_CXX_FLAGS_RELEASE "-O1 -g1")
else()
  set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")
endif()

if(KITE_SANITIZE)
  # Checks are calls, not copies of their code: that compiles much faster.
  add_compile_options(-fno-omit-frame-pointer -fsanitize=address,undefined
                      -fno-sanitize-recover=undefined
                      --param=asan-instrumentation-with-call-threshold=0)
  add_link_options(-fsanitize=address,undefined)
endif()

if(KITE_FUZZ)
  add_compile_options(-fsanitize-coverage=trace-pc,trace-cmp)
endif()
