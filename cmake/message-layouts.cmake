# Writes the source file that compiles how the messages of HEADER travel (kite/data/layout.h).
file(READ ${SOURCE}/${HEADER} text)
string(REGEX MATCHALL "\nstruct [A-Za-z0-9_]+ {" structs "${text}")
set(layouts "")
foreach(struct ${structs})
  string(REGEX REPLACE "\nstruct ([A-Za-z0-9_]+) {" "\\1" name "${struct}")
  string(APPEND layouts "template struct LayoutOf<${name}>;\n")
endforeach()
file(WRITE ${OUTPUT} "#include \"kite/data/layout.h\"
#include \"${HEADER}\"

namespace kite::detail {
${layouts}}  // namespace kite::detail
")
