#!/bin/sh
# Holds the includes below a folder to its rooms.txt: check-arrows.sh FOLDER
set -eu
cd "$1"

awk '/^[a-z]/ { sub(":", "", $1); for (i = 2; i <= NF; ++i) print $1, $i }' rooms.txt | tsort >/dev/null

grep -rn --include='*.h' --include='*.cpp' '^#include "' -- */ | awk '
    function library(path) { sub("/.*", "", path); return path }
    function room(path,    part) {
        sub(/\.(h|cpp)$/, "", path)
        split(path, part, "/")
        return (part[1] "/" part[2]) in uses ? part[1] "/" part[2] : part[1]
    }
    function names(user, used,    count, name, i) {
        count = split(uses[user], name, " ")
        for (i = 1; i <= count; ++i) {
            if (name[i] == used || name[i] == library(used))
                return 1
            if (library(name[i]) == library(user) && library(used) == library(user) && names(name[i], used))
                return 1
        }
        return 0
    }
    FILENAME == "rooms.txt" {
        if (split($0, line, ":") == 2 && /^[a-z]/)
            uses[line[1]] = line[2]
        if (/^[a-z]*\//)
            divided[library($1)]
        next
    }
    {
        split($0, place, ":")
        split($0, quoted, "\"")
        user = room(place[1])
        used = quoted[2]
        if (used !~ "/") {
            used = place[1]
            sub("[^/]*$", quoted[2], used)
        }
        used = room(used)
        if (user in divided)
            fault = "its folder has no line in src/rooms.txt"
        else if (quoted[2] ~ /\.\./)
            fault = "an include names its file from src/"
        else if (user == used || names(user, used) || uses[user] !~ /only/ && names(library(user), used))
            next
        else
            fault = user " may not use " used " (src/rooms.txt)"
        print "src/" place[1] ":" place[2] ": error: " fault
        failed = 1
    }
    END { exit failed }' rooms.txt -
