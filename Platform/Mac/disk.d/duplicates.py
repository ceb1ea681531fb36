# Files that exist more than once, of every kind and above 1 MB, and look-alikes that aren't copies.
import os

from disk import copy, file, real

M = 10**6

# Plain copies of every kind; the one outside of Downloads, or the first to come, is the one to keep.
film = file("~/Movies/Boat trip.mp4", 6 * M, age=300, used=200)
copy(film, "~/Desktop/Boat trip.mp4", age=60)
copy(film, "~/Downloads/Boat trip (1).mp4", age=20)
picture = file("~/Pictures/Holidays/Lighthouse at dusk.jpg", 3 * M, age=500)
copy(picture, "~/Pictures/For the wall/Lighthouse.jpg", age=90)
paper = file("~/Documents/Insurance/Policy.pdf", 2 * M, age=700)
copy(paper, "~/Downloads/Policy.pdf", age=700)
copy(paper, "~/Documents/Scans/Policy, signed.pdf", age=650)
archive = file("~/Documents/Old projects/Website.zip", 4 * M, age=800)
copy(archive, "~/Downloads/Website.zip", age=810)
model = file("~/Documents/Workshop/Bookshelf.step", 1500 * 1000, age=150)
copy(model, "~/Documents/Workshop/Bookshelf copy.step", age=149)

# The Music app's own copy has to stay; the one beside it may go.
song = file("~/Music/Music/Media.localized/Music/Harbour Choir/Ferry home.m4a", 3 * M, age=400)
copy(song, "~/Music/From a friend/Ferry home.m4a", age=410)
copy(song, "~/Downloads/Ferry home.m4a", age=420)
# CapCut's, too.
clip = file("~/Movies/CapCut/User Data/Projects/Waves.mov", 5 * M, age=80)
copy(clip, "~/Movies/Waves.mov", age=82)

# One copy has another name (a hard link), so removing it frees nothing.
talk = file("~/Documents/Talks/Tides.key", 2500 * 1000, age=250)
os.link(talk, real("~/Desktop/Tides, latest.key"))
copy(talk, "~/Documents/Talks/Archive/Tides 2024.key", age=240)

# Two clones share their storage, a third copy has its own; and a clone whose other half the search doesn't see.
poster = file("~/Pictures/Poster/Poster.tiff", 5 * M, age=120, clone=901, clones=2)
copy(poster, "~/Pictures/Poster/Poster copy.tiff", age=119, clone=901, clones=2)
copy(poster, "~/Desktop/Poster for print.tiff", age=100)
map_ = file("~/Documents/Maps/Coast.pdf", 1800 * 1000, age=220, clone=902, clones=2)
copy(map_, "~/Documents/Maps/Coast, north.pdf", age=210)
copy(map_, "/Users/Shared/Coast.pdf", age=220, clone=902, clones=2)

# None of these may be listed: clones of each other alone, the same size and ends with another middle, and copies in a
# working tree.
sketch = file("~/Pictures/Sketches/Bridge.psd", 3500 * 1000, age=50, clone=903, clones=2)
copy(sketch, "~/Pictures/Sketches/Bridge copy.psd", age=49, clone=903, clones=2)
for number, name in enumerate(("Garden, first draft.mov", "Garden, second draft.mov")):
    file(f"~/Movies/Drafts/{name}", text=b"a" * M + bytes([number]) + b"a" * M, age=30)
data = file("~/Projects/Weather/measurements.bin", 2 * M, age=15)
copy(data, "~/Projects/Weather/backup/measurements.bin", age=14)
file("~/Projects/Weather/.git/HEAD", text="ref: refs/heads/main\n", age=15)
