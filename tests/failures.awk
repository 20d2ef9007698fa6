# Names what failed in ctest's log: the tests, and those in which memory leaked or a program ended.
function note(text) { Findings = Findings "\n    " text }
/ Testing: / { Program = $NF; Findings = "" }
/^\[  FAILED  \] .*\(.* ms\)$/ || /^FAIL!/ || /^SUMMARY: / || / runtime error: / { note($0) }
# The outermost place in the tests of each trace of calls.
/^ *#[0-9]+ .* (\.\/)?tests\// { Place = $0; sub(/.* in /, "", Place) }
/^$/ && Place { note(Place); Place = "" }
/^Test Failed/ { print Program Findings }
