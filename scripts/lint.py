"""The checks of scripts/lint."""
import collections
import concurrent.futures
import os
import pathlib
import re
import subprocess
import sys

os.chdir(pathlib.Path(__file__).resolve().parent.parent)
SOURCES = {
    str(path): path.read_text()
    for folder in ("src", "tests", "bench", "fuzz", "cmake")
    for path in sorted(pathlib.Path(folder).rglob("*"))
    if path.suffix in (".h", ".cpp")
}
GAME = {path: text for path, text in SOURCES.items() if path.startswith("src/")}


def with_namespaces(text):
    """Yields each line with its number and the namespaces around it ("" if one is unnamed)."""
    around = []
    for number, line in enumerate(text.splitlines(), 1):
        if opened := re.match(r"namespace ?([\w:]*) \{$", line):
            around.append(opened[1])
        elif around and re.match(r"\}(  // namespace.*)?$", line) and (
                "namespace" in line or around[-1].split("::")[-1] in ("Code", "GameDef")):
            around.pop()
        else:
            yield number, line, around


def definitions():
    """Yields (what, place) for everything that may be defined only once."""
    for path, text in GAME.items():
        overloads = set()
        for number, line, around in with_namespaces(text):
            place = f"{path}:{number}"
            kind = re.match(r"(struct|class|enum class|enum) (\w+)( final)?( :.*| \{.*|$)", line)
            if kind and "" not in around:
                yield "type " + "::".join(around + [kind[2]]), place
            elif kind and kind[1] == "struct" and is_stored(path, kind[2]):
                yield "type server::" + kind[2], place
            name = path.endswith(".h") and function_or_constant(line)
            if name and name not in overloads:
                overloads.add(name)
                yield "::".join(around + [name]), place
            if around and around[-1].split("::")[-1] == "Code" and (code := re.search(r"(\w+) = (\d+);", line)):
                yield "refusal " + code[1], place
                yield "refusal code " + code[2], place
    for key, place in texts():
        yield "text " + key, place


def function_or_constant(line):
    """The linker silently keeps just one of two inline functions or constants of the same name."""
    declared = re.match(r"(?!template|using|return|requires|static_assert)[a-zA-Z][\w:<>,*& ]* "
                        r"(\w+)\(([^()]*)\)(;| \{)", line)
    if declared and not re.search(r"\b(auto|[A-Z]|Row|Message|Part|Req|Mod|Record)\b", declared[2]):
        types = [re.sub(r"\bconst |kite::| \w+( = .*)?$", "", one) for one in declared[2].split(", ")]
        return f"{declared[1]}({', '.join(types)})"
    constant = re.match(r"(?:inline )?(?:constexpr|const) [\w:<>, ]+ (\w+)(\[\])? ?[={]", line)
    return constant and constant[1]


def is_stored(path, name):
    """The server saves its records under the bare names of their types."""
    return path.startswith("src/server/") and re.search(rf"\b(get|all|ofRun)<{name}>", GAME[path])


def texts():
    for path in sorted(pathlib.Path("res/lang/en").rglob("*.txt")):
        for number, line in enumerate(path.read_text().splitlines(), 1):
            if key := re.match(r"(\w+) =", line):
                yield key[1], f"{path}:{number}"


def clashes():
    places = collections.defaultdict(list)
    for what, place in definitions():
        places[what].append(place)
    return [f"{what} is defined twice: {' and '.join(at)}{free_code(what, places)}"
            for what, at in places.items() if at[1:]]


def free_code(what, places):
    """Of the same hundred, if this is a refusal code."""
    if not (code := re.fullmatch(r"refusal code (\d+)\d\d", what)):
        return ""
    free = (f"{code[1]}{n:02}" for n in range(1, 100) if f"refusal code {code[1]}{n:02}" not in places)
    return f"; {next(free, 'no other')} is free"


def missing_texts():
    known = {key for key, _ in texts()}
    literal = re.compile(r'\b(?:getLang|showTip|tip)\(\s*"([a-zA-Z]\w*_\w+)"\s*[,)]')
    problems = []
    for path, text in GAME.items():
        for use in literal.finditer(re.sub(r"//.*", "", text)):
            if use[1] not in known:
                problems.append(f"{path} uses the text {use[1]}, which is not in res/lang/en")
    for what, place in definitions():
        if (code := re.fullmatch(r"refusal code (2\d+)", what)) and "error_" + code[1] not in known:
            problems.append(f"{place}: {what} has no text error_{code[1]}")
    return problems


def odd_texts():
    """A choice by number reads {base|bases} and needs the number; settled words hold everywhere."""
    bare = {use for text in GAME.values() for use in re.findall(r'(?<!formatText\()getLang\("(\w+)"\)', text)}
    for path in sorted(pathlib.Path("res/lang/en").rglob("*.txt")):
        for number, line in enumerate(path.read_text().splitlines(), 1):
            if not (text := re.match(r"(\w+) = (.*)", line)):
                continue
            rest = re.sub(r"\{[^{}|]*\|[^{}|]*\}", "", text[2])
            if "{" in rest or "}" in rest:
                yield f"{path}:{number}: a choice by number reads {{base|bases}}"
            elif rest != text[2] and text[1] in bare:
                yield f"{path}:{number}: getLang(\"{text[1]}\") passes no number to choose by"
            if word := re.search(r"recharg\w*|\bsuccess!", text[2], re.I):
                yield f"{path}:{number}: \"{word[0]}\" is not a word of the game; see CONTRIBUTING.md"


def unknown_windows():
    """Windows go by the names of their load data; to open or close any other does nothing."""
    known = {name for text in GAME.values() for name in re.findall(r"^struct (\w+Mod)\b", text, re.M)}
    for path, text in GAME.items():
        for name in re.findall(r'"(\w+Mod)"', re.sub(r"//.*", "", text)):
            if name not in known:
                yield f"{path} names the window {name}, which doesn't exist"


def unknown_icons():
    """Hyphens join the words of an icon's name. Where there is no such icon, its initials are drawn."""
    package = pathlib.Path("node_modules/@iconify-json/game-icons/icons.json")
    if not package.exists():
        return
    known = set(re.findall(r'"([\w-]+)": \{$', package.read_text(), re.M))
    painted = (text for path, text in GAME.items() if path.startswith("src/look/"))
    known.update(re.findall(r'"([\w-]+)"', "".join(painted)))
    users = {path: text for path, text in GAME.items() if re.match("src/kite/(manager|module)/", path)}
    users.update((str(path), path.read_text()) for path in pathlib.Path("res/config").rglob("*.txt"))
    for path, text in users.items():
        for quoted in re.findall(r'"([^"\n]*)"', re.sub(r"(//|--).*", "", text)):
            for name in re.findall(r"(?<![^ +|])[a-z]+(?:-[a-z0-9]+)+(?![^ +|])", quoted):
                if name not in known:
                    yield f"{path} names the icon {name}, which doesn't exist"


def unread_columns():
    """Columns that the code names neither whole nor in two words that it joins. The game would skip them."""
    words = {word for text in GAME.values() for word in re.findall(r"\w+", text)}
    for path in sorted(pathlib.Path("res/config").rglob("*.txt")):
        text = path.read_text()
        explained = set(re.findall(r"\w+", " ".join(re.findall("--.*", text))))
        table = re.sub(r'--.*|"[^"\n]*"', "", text).strip()
        columns = table.split("\n")[0].split() if table.startswith("id") else re.findall(r"(\w+) =", table)
        for name in sorted(set(columns)):
            plain = name.rstrip("0123456789_")
            whole = {name, plain, plain + "_"}
            joined = any(words >= {plain[:i], plain[i:]} for i in range(2, len(plain) - 1))
            if not (joined or whole & words or whole & explained):
                yield f"{path}: nothing reads the column {name}; if that is meant, name it in a comment there"


def unused_functions():
    """Functions that nothing names, not even a test. scripts/fixed-names lists those that stay."""
    fixed = set(pathlib.Path("scripts/fixed-names").read_text().split())
    declared = collections.defaultdict(list)
    named = collections.Counter()
    function = re.compile(r" *(?!return |else |throw |new |using |delete )(?:[\w:\[\]]+(?:<.*?>)*[&*]* )+"
                          r"[&*]*(?:\w+::)*(\w+)\(")
    for path, text in SOURCES.items():
        for number, line in enumerate(re.sub(r"//.*", "", text).splitlines(), 1):
            named.update(re.findall(r"\w+", line))
            found = function.match(line)
            if found and (path.endswith(".h") or line[0] != " "):
                declared[found[1]].append(f"{path}:{number}")
    ours = re.compile(r"src/(app|engine|look|server|kite/rule|kite/kit|kite/manager)/.*\.h:")
    unused = {name: places[0] for name, places in declared.items()
              if named[name] == len(places) and any(map(ours.match, places))}
    return [f"{place}: nothing uses {name}()" for name, place in unused.items() if name not in fixed] + [
        f"scripts/fixed-names: there is no {name}() any more" for name in sorted(fixed - set(declared))]


def saved_names(fix):
    """Saved games know parts, records and deadlines by name. scripts/saved-names lists them all."""
    path = pathlib.Path("scripts/saved-names")
    saved = set(path.read_text().split())
    code = "\n".join(re.sub("//.*", "", text) for file, text in GAME.items() if file.startswith("src/server/"))
    if lost := saved - set(re.findall(r'(?:struct |<|")(\w+)', code)):
        return [f"scripts/saved-names: there is no {name} any more, so players lose what is saved by this name; "
                "rename it back, or delete the line if nobody will miss it" for name in sorted(lost)]

    parts = re.findall(r"\b(?:get|read|all|ofRun|readRun|ofToday|readToday)<(\w+)>\(", code)
    used = set(parts) & set(re.findall(r"struct (\w+)", code)) | set(re.findall(r'\bdue\("(\w+)"', code))
    due = set(re.findall(r"\bdue\((\w+),", code))
    used.update(name for constant, name in re.findall(r'(\w+) = "(\w+)"[,;]', code) if constant in due)
    if fix:
        path.write_text("\n".join(sorted(saved | used)) + "\n")
        return []
    return [f"scripts/saved-names lacks {name}; run scripts/lint --fix" for name in sorted(used - saved)]


def unformatted(fix):
    def check(paths):
        mode = ["-i"] if fix else ["--dry-run"]
        said = subprocess.run(["clang-format-19", *mode, *paths], capture_output=True, text=True)
        return set(re.findall(r"^(\S+?):\d+:\d+: warning", said.stderr, re.M))

    # A file is checked again only after it has changed.
    stamp = pathlib.Path("build/formatted")
    since = stamp.stat().st_mtime if stamp.exists() else 0
    paths = [path for path in SOURCES if os.path.getmtime(path) >= since]
    with concurrent.futures.ThreadPoolExecutor(os.cpu_count()) as pool:
        found = set().union(*pool.map(check, [paths[i:i + 40] for i in range(0, len(paths), 40)]))
    if not found:
        stamp.parent.mkdir(exist_ok=True)
        stamp.touch()
    return [f"{path} is not formatted; run scripts/lint --fix" for path in sorted(found)]


fix = "--fix" in sys.argv
problems = (unformatted(fix) + clashes() + missing_texts() + list(odd_texts()) + list(unknown_windows())
            + list(unknown_icons()) + list(unread_columns()) + unused_functions() + saved_names(fix))
print("\n".join(problems), end="\n" if problems else "")
sys.exit(1 if problems else 0)
