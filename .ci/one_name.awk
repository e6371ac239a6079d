# Two classes with one name: the linker mixes them up without a word, and memory is overwritten. Names them with their files.
# Reads the layout that clang-format gives the code: what belongs to a namespace begins at the start of a line.
FNR == 1 { depth = 0 }
/^(inline )?namespace/ { space = NF > 1 ? $NF "::" : "unnamed" }
/^(class|struct) [A-Za-z_0-9]+( final)?( :.*)?$/ {
    name = ""
    for (i = 1; i <= depth; ++i) name = name within[i]
    if (name !~ /unnamed/ && (name = name $2) in files && files[name] != FILENAME) {
        print "two classes are called " name ": " files[name] ", " FILENAME
        found = 1
    }
    files[name] = FILENAME
}
/^[^ ].*{$|^{$/ { within[++depth] = space; space = "" }
/^}/ { --depth }
# A file's constant with the name of a header's: those that are compiled together with it take it for the header's.
/^(inline )?(constexpr|const) / {
    for (rest = $0; match(rest, /[A-Za-z_0-9]+(\[[^\]]*\])?( =|{)/); rest = substr(rest, RSTART + RLENGTH)) {
        name = substr(rest, RSTART, RLENGTH)
        sub(/[^A-Za-z_0-9].*/, "", name)
        if (FILENAME ~ /\.h$/) shared[name] = FILENAME
        else own[name] = FILENAME
    }
}
END {
    for (name in own)
        if (name in shared) {
            print "two constants are called " name ": " shared[name] ", " own[name]
            found = 1
        }
    exit found
}
