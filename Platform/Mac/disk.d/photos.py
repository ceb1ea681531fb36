"""Photos, some of them nearly the same: another exposure, another crop, a smaller copy."""
import disk

variants = {"": [], " 2": ["-modulate", "104"], " edited": ["-modulate", "100,130", "-shave", "12x9"], " small": ["-resize", "50%"]}
scenes = [("Beach", 11, "#2a6f97-#ffd6a5"), ("Forest", 23, "#1b4332-#b7e4c7"), ("Harbour", 37, "#03045e-#caf0f8"), ("Market", 41, "#9d0208-#ffe169"),
          ("Meadow", 53, "#386641-#f2e8cf"), ("Station", 67, "#22223b-#f2e9e4")]

photos = []
for number, (name, seed, colours) in enumerate(scenes):
    for suffix, change in list(variants.items())[:4 - number % 3]:
        path = disk.real(f"~/Pictures/Holiday/{name}{suffix}.jpg")
        disk.folder("~/Pictures/Holiday")
        disk.run("convert", "-size", "640x480", "-seed", str(seed), f"plasma:{colours}", "-blur", "3x2", *change, "-quality", "88", path)
        photos.append((path, 300 - number))
disk.wait()
for path, age in photos:
    disk.made(path, age)
disk.copy("~/Pictures/Holiday/Beach.jpg", "~/Desktop/Beach.jpg", 10)
disk.copy("~/Pictures/Holiday/Beach.jpg", "~/Pictures/Photos Library.photoslibrary/originals/0/0A1B.jpg", 300)
