# Large files of every kind and age, beside those of files.files: one that the Music app manages, one with two names, one
# whose name isn't valid UTF-8.
import os

from disk import file, real

M = 10**6
file("~/Pictures/Harbour panorama.tiff", 60 * M, age=30, used=12)
file("~/Documents/Exhibition catalogue.pdf", 56 * M, age=500, used=150)
file("~/Documents/Measurements/Tide levels.dat", 54 * M, age=260, used=230)
file("~/Music/Music/Media.localized/Music/Harbour Choir/Tide.m4a", 58 * M, age=700, used=3)

film = file("~/Movies/Lighthouse, long version.mov", 120 * M, age=200, used=60)
os.link(film, real("~/Desktop/Lighthouse.mov"))

file(os.fsdecode(b"~/Downloads/Caf\xe9 recordings.wav"), 53 * M, age=95, used=90)
