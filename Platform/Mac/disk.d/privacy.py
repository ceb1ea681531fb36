"""No app has Full Disk Access at first, as on every Mac."""
import disk

disk.run("/usr/libexec/mac/full-disk-access", "refuse")
