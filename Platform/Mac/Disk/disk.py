"""What the sets of samples in disk.d are made with.

Paths begin with "/" or "~/", folders are made as needed. What lies in the home folder belongs to the person at the Mac,
everything else to the system. Ages are in days: "today" makes no sense on a disk that is made anew all the time.
"""
import json as json_module
import os
import plistlib
import pwd
import shlex
import shutil
import sqlite3
import subprocess
import time

os.environ["LC_ALL"] = "C.UTF-8"  # in Turkish, programs don't know "TIFF" in small letters

person, staff, admin = 501, 20, 80
home = pwd.getpwuid(person).pw_dir
now = time.time()

hidden, restricted, dataless = 0x8000, 0x80000, 0x40000000
flag_names = {"hidden": hidden, "restricted": restricted, "dataless": dataless}

_attributes, _running = [], []
_units = {"K": 10**3, "M": 10**6, "G": 10**9}


def real(path):
    return home + path[1:] if path.startswith("~/") else path


def _owner(path):
    mine = path.startswith((home, f"/private/tmp/claude-{person}", "/Users/Shared/", "/Volumes/Backup/"))
    return (person, staff) if mine else (0, 0)


def folder(path, mode=0o755):
    """Makes a folder and those above it."""
    path = real(path).rstrip("/")
    if not os.path.isdir(path):
        folder(os.path.dirname(path))
        os.mkdir(path, mode)
        os.chown(path, *_owner(path))
    return path


def _finished(path, age, used=None, flags=0, clone=0, clones=0):
    """Owner, dates and attributes of an item whose content is there."""
    os.lchown(path, *_owner(path))
    date = now - age * 86400
    os.utime(path, (date, date), follow_symlinks=False)
    last = 0 if used is None else now - used * 86400
    if not os.path.islink(path):
        _attributes.append(f"{flags} {int(date)} {int(last)} {clone} {clones} {path}\n")
    return path


def file(path, size=0, age=30, text=None, **attributes):
    """A file of the given size whose content no other file has, or of the given text. `used`: days since it was opened;
    `flags`: hidden, restricted, dataless; `clone` and `clones`: a number for the group of clones, and how many they are."""
    path = real(path)
    folder(os.path.dirname(path))
    with open(path, "wb") as out:
        if text is not None:
            out.write(text if isinstance(text, bytes) else text.encode())
        elif attributes.get("flags", 0) & dataless:
            out.truncate(size)  # its content lies in the cloud
        elif size:
            os.posix_fallocate(out.fileno(), 0, size)
            mark = os.fsencode(path)[-size:]
            out.write(mark)
            out.seek(size - len(mark))
            out.write(mark)
    return _finished(path, age, **attributes)


def copy(source, path, age=30, **attributes):
    path = real(path)
    folder(os.path.dirname(path))
    read = os.stat(real(source))
    shutil.copyfile(real(source), path)
    if not os.statvfs(real(source)).f_flag & os.ST_RDONLY:
        os.utime(real(source), ns=(read.st_atime_ns, read.st_mtime_ns))  # copying isn't using
    return _finished(path, age, **attributes)


def link(path, target):
    path = real(path)
    folder(os.path.dirname(path))
    os.symlink(target, path)
    os.lchown(path, *_owner(path))


def plist(path, value, age=30, binary=True):
    return file(path, text=plistlib.dumps(value, fmt=plistlib.FMT_BINARY if binary else plistlib.FMT_XML), age=age)


def json(path, value, age=30):
    return file(path, text=json_module.dumps(value), age=age)


def database(path, script, rows=(), age=1):
    """An SQLite database: a script, then (statement, list of rows) pairs."""
    path = real(path)
    folder(os.path.dirname(path))
    connection = sqlite3.connect(path)
    connection.executescript(script)
    for statement, values in rows:
        connection.executemany(statement, values)
    connection.commit()
    connection.close()
    return _finished(path, age)


def run(*command):
    """Starts a program; the disk is complete when all have ended."""
    if len(_running) >= (os.cpu_count() or 1):
        _wait(_running.pop(0))
    _running.append(subprocess.Popen(command))


def _wait(process):
    if process.wait() != 0:
        raise SystemExit("make-disk: this failed: " + shlex.join(process.args))


def wait():
    while _running:
        _wait(_running.pop())


def made(path, age=30, **attributes):
    """For a file that a program has made."""
    return _finished(real(path), age, **attributes)


def table(path):
    """Reads a set of samples in lines such as

        12M  400d  ~/Library/Caches/org.example.app/Cache.db
        0    2d    ~/Library/Logs/                                     a folder
        3M   90d   ~/Documents/Plan.pdf      | used=200 hidden clone=7 clones=2
        -    5d    ~/notes.txt               | text='some words'
        -    5d    ~/Desktop/Plan copy.pdf   | copy='~/Documents/Plan.pdf'
    """
    with open(path) as lines:
        for number, line in enumerate(lines, 1):
            line = line.split("#", 1)[0].strip() if line.startswith("#") else line.strip()
            if not line:
                continue
            try:
                row, _, options = line.partition("|")
                size, age, name = row.strip().split(None, 2)
                if name.endswith("/"):
                    folder(name)
                    continue
                attributes = {"flags": 0}
                for option in shlex.split(options):
                    key, equals, value = option.partition("=")
                    if not equals:
                        attributes["flags"] |= flag_names[key]
                    else:
                        attributes[key] = value if key in ("text", "copy") else int(value)
                if "copy" in attributes:
                    copy(attributes.pop("copy"), name, int(age.rstrip("d")), **attributes)
                    continue
                size = 0 if size == "-" else int(float(size.rstrip("KMG")) * _units.get(size[-1], 1))
                file(name, size, int(age.rstrip("d")), **attributes)
            except (ValueError, KeyError, TypeError) as error:
                raise SystemExit(f"{path}:{number}: {error!r}") from error


def finish():
    wait()
    subprocess.run(["/usr/libexec/mac/set-attributes"], input=os.fsencode("".join(_attributes)), check=True)
    for volume in ("/", "/Volumes/Backup"):
        subprocess.run(["/usr/libexec/mac/measure-disk", volume], check=True)
