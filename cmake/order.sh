# Sourced by ./test: names the includes that run against the order of the folders, which stands in folders.txt.
includesAgainstOrder() {
  git grep --untracked -E '^#include "[^"]+/' -- '*.h' '*.cpp' ':!*Tests.cpp' ':!*Testing.*' ':!Tests' |
    awk -F'[:"]' '
      function place(path,  parts, count) {  # of its folder in the list; 0 for files that stand beside the folders
        count = split(path, parts, "/")
        if (parts[1] in places) return places[parts[1]]
        if (count > 2 && !((parts[1] "/" parts[2]) in places)) unlisted[parts[1] "/" parts[2]]
        return places[parts[1] "/" parts[2]] + 0
      }
      NR == FNR { if (!/^#/) places[$0] = FNR; next }
      place($3) > place($1) && place($1) { print $1 " includes " $3 }
      END { for (folder in unlisted) print folder " is missing there" }
    ' cmake/folders.txt -
}
