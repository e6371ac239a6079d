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
END { exit found }
