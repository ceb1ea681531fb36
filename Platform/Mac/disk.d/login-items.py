"""What starts by itself: agents and daemons that really run, and the system's records of them."""
import os
import plistlib

import disk

agents = [  # label, folder, program, extra keys
    ("com.wexbridge.Parlour.updater", "~/Library/LaunchAgents", "/Applications/Parlour.app/Contents/MacOS/Parlour", {"RunAtLoad": True}),
    ("com.quillmere.sync", "~/Library/LaunchAgents", "/Applications/Longhand.app/Contents/MacOS/Longhand", {"StartInterval": 3600}),
    ("com.pellanova.TunnelGate.menu", "/Library/LaunchAgents", "/Applications/Tunnel Gate.app/Contents/MacOS/Tunnel Gate", {"RunAtLoad": True}),
    ("com.pellanova.TunnelGate.daemon", "/Library/LaunchDaemons", "/Library/PrivilegedHelperTools/com.pellanova.TunnelGate.daemon",
     {"KeepAlive": True}),
]
helper = disk.copy("/Applications/Tunnel Gate.app/Contents/MacOS/Tunnel Gate", agents[3][2])
os.chmod(helper, 0o755)
for label, folder, program, more in agents:
    disk.plist(f"{folder}/{label}.plist", {"Label": label, "ProgramArguments": [program], **more}, binary=False)

disk.plist("~/Library/Application Support/com.apple.sharedfilelist/com.apple.LSSharedFileList.SessionLoginItems.sfl3", {"items": [
    {"id": 1, "name": "Fieldnotes", "url": "file:///Applications/Fieldnotes.app/"},
    {"id": 2, "name": "Tidal Player", "url": "file:///Applications/Tidal%20Player.app/"}]})


def archive(records):
    """The keyed archive in which the system keeps its background items."""
    objects = ["$null"]

    def add(value):
        objects.append(value)
        return plistlib.UID(len(objects) - 1)

    def kind(*names):
        return add({"$classname": names[0], "$classes": [*names, "NSObject"]})

    record_class, url_class = kind("ItemRecord"), kind("NSURL")
    none = plistlib.UID(0)

    def archived(record):
        text = {key: add(record[key]) if record.get(key) else none for key in ("identifier", "name", "developerName", "container")}
        url = add({"$class": url_class, "NS.base": none, "NS.relative": add(record["url"])}) if record.get("url") else none
        return add({"$class": record_class, **text, "url": url, "type": record["type"], "disposition": record["disposition"]})

    items = add({"$class": kind("NSArray"), "NS.objects": [archived(record) for record in records]})
    store = add({"$class": kind("BTMUserStore"), "records": items})
    return {"$archiver": "NSKeyedArchiver", "$version": 100000, "$top": {"userStore": store}, "$objects": objects}


def inside(app, name, developer, helpers):
    """The records of an app and of the helpers inside it: (type, identifier, name, path in the app)."""
    container = f"2.{app}"
    return [{"identifier": container, "name": name, "developerName": developer,
             "url": f"file:///Applications/{name.replace(' ', '%20')}.app/", "type": 2, "disposition": 0xB}] + [
        {"identifier": f"{type}.{identifier}", "name": title, "container": container, "type": type, "disposition": 0xB,
         "url": "Contents/Library/" + path} for type, identifier, title, path in helpers]


developers = {"com.wexbridge": "Wexbridge", "com.quillmere": "Quillmere", "com.pellanova": "Pellanova"}
records = [
    {"identifier": f"{'16' if 'Daemons' in folder else '8'}.{label}", "name": os.path.basename(program),
     "developerName": next(name for start, name in developers.items() if label.startswith(start)),
     "url": f"file://{disk.real(folder)}/{label}.plist", "type": 0x10010 if "Daemons" in folder else 0x10008, "disposition": 0xB}
    for label, folder, program, _ in agents
] + [{"identifier": "2.com.brindleworks.DrawingBoard", "name": "Drawing Board", "developerName": "Brindleworks",
      "url": "file:///Applications/Drawing%20Board.app/", "type": 2, "disposition": 0x9}
] + inside("com.harrowgate.SignalTower", "Signal Tower", "Harrowgate", [
    (8, "com.harrowgate.SignalTower.agent", "Tower Agent", "LaunchAgents/com.harrowgate.SignalTower.agent.plist"),
    (4, "com.harrowgate.SignalTower.helper", "Tower Helper", "LoginItems/Tower%20Helper.app/"),
]) + inside("com.example.Gone", "Gone", "Someone", [(4, "com.example.Gone.helper", "Gone Helper", "LoginItems/Gone%20Helper.app/")])
user = "FFFFEEEE-DDDD-CCCC-BBBB-AAAA%08X" % disk.person
disk.plist(f"/private/var/db/com.apple.backgroundtaskmanagement/BackgroundItems-v13-{user}.btm", archive(records))
