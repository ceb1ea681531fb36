"""What two browsers remember."""
import struct

import disk

sites = [("https://www.example.org/", "Example"), ("https://news.example.com/today", "News"), ("https://maps.example.net/", "Maps"),
         ("https://www.example.org/recipes/soup", "Soup"), ("https://shop.example.com/chairs", "Chairs")]
chrome_epoch = 11_644_473_600  # seconds between 1601 and 1970
visited = [int((disk.now - number * 7000 + chrome_epoch) * 1e6) for number in range(60)]


def profile(key, visits):
    root = f"~/Library/Application Support/Google/Chrome/{key}"
    disk.database(root + "/History", """
        CREATE TABLE urls(id INTEGER PRIMARY KEY AUTOINCREMENT, url LONGVARCHAR, title LONGVARCHAR, visit_count INTEGER DEFAULT 0 NOT NULL,
            typed_count INTEGER DEFAULT 0 NOT NULL, last_visit_time INTEGER NOT NULL, hidden INTEGER DEFAULT 0 NOT NULL);
        CREATE TABLE visits(id INTEGER PRIMARY KEY AUTOINCREMENT, url INTEGER NOT NULL, visit_time INTEGER NOT NULL, from_visit INTEGER,
            transition INTEGER DEFAULT 0 NOT NULL, segment_id INTEGER, visit_duration INTEGER DEFAULT 0 NOT NULL);
        CREATE TABLE keyword_search_terms(keyword_id INTEGER NOT NULL, url_id INTEGER NOT NULL, term LONGVARCHAR NOT NULL,
            normalized_term LONGVARCHAR NOT NULL);
        CREATE TABLE downloads(id INTEGER PRIMARY KEY, guid VARCHAR NOT NULL, current_path LONGVARCHAR NOT NULL,
            target_path LONGVARCHAR NOT NULL, start_time INTEGER NOT NULL, received_bytes INTEGER NOT NULL, total_bytes INTEGER NOT NULL);
        CREATE TABLE downloads_url_chains(id INTEGER NOT NULL, chain_index INTEGER NOT NULL, url LONGVARCHAR NOT NULL,
            PRIMARY KEY(id, chain_index));
        CREATE TABLE segments(id INTEGER PRIMARY KEY, name VARCHAR, url_id INTEGER NON NULL);
        CREATE TABLE segment_usage(id INTEGER PRIMARY KEY, segment_id INTEGER NOT NULL, time_slot INTEGER NOT NULL, visit_count INTEGER DEFAULT 0 NOT NULL);
        """, [
        ("INSERT INTO urls(url, title, visit_count, last_visit_time) VALUES (?, ?, 1, ?)",
         [(sites[i % 5][0] + f"?page={i}", sites[i % 5][1], visited[i]) for i in range(visits)]),
        ("INSERT INTO visits(url, visit_time) VALUES (?, ?)", [(i + 1, visited[i]) for i in range(visits)]),
        ("INSERT INTO keyword_search_terms VALUES (2, ?, ?, ?)", [(1, "Soup Recipe", "soup recipe"), (5, "Chair", "chair")]),
        ("INSERT INTO downloads VALUES (?, ?, ?, ?, ?, 60000000, 60000000)",
         [(1, "0a1b", disk.home + "/Downloads/Map tiles.zip", disk.home + "/Downloads/Map tiles.zip", visited[3])]),
        ("INSERT INTO downloads_url_chains VALUES (1, 0, ?)", [("https://maps.example.net/tiles.zip",)])])
    disk.database(root + "/Cookies", "CREATE TABLE cookies(creation_utc INTEGER NOT NULL, host_key TEXT NOT NULL, name TEXT NOT NULL, value TEXT NOT NULL);",
                  [("INSERT INTO cookies VALUES (?, ?, 'session', 'x')", [(visited[i], sites[i][0][8:-1]) for i in range(5)])])
    disk.database(root + "/Web Data", """
        CREATE TABLE autofill(name VARCHAR, value VARCHAR, value_lower VARCHAR, date_created INTEGER DEFAULT 0, date_last_used INTEGER DEFAULT 0,
            count INTEGER DEFAULT 1, PRIMARY KEY(name, value));""",
                  [("INSERT INTO autofill(name, value, value_lower) VALUES (?, ?, ?)", [("city", "Springfield", "springfield"), ("q", "Soup", "soup")])])
    disk.json(root + "/Preferences", {"account_info": [], "profile": {"name": key}})
    disk.file(root + "/Sessions/Session_13390000000000000", 80_000, 1)
    disk.file(root + "/IndexedDB/https_maps.example.net_0.indexeddb.leveldb/000003.log", 2_000_000, 5)
    disk.file(root + "/Local Storage/leveldb/000005.ldb", 500_000, 5)


profile("Default", 40)
profile("Profile 1", 12)
disk.json("~/Library/Application Support/Google/Chrome/Local State", {"profile": {"info_cache": {
    "Default": {"name": "Home", "user_name": ""}, "Profile 1": {"name": "Work", "user_name": ""}}}})

disk.database("~/Library/Safari/History.db", """
    CREATE TABLE history_items(id INTEGER PRIMARY KEY AUTOINCREMENT, url TEXT NOT NULL UNIQUE, domain_expansion TEXT, visit_count INTEGER NOT NULL);
    CREATE TABLE history_visits(id INTEGER PRIMARY KEY AUTOINCREMENT, history_item INTEGER NOT NULL, visit_time REAL NOT NULL, title TEXT);""",
              [("INSERT INTO history_items(url, visit_count) VALUES (?, 1)", [(url,) for url, _ in sites])])
disk.plist("~/Library/Safari/Downloads.plist", {"DownloadHistory": [{"DownloadEntryURL": "https://maps.example.net/tiles.zip"}]})
disk.plist("~/Library/Safari/RecentlyClosedTabs.plist", {"ClosedTabOrWindowPersistentStates": [{"PersistentStateType": 0}] * 3})
disk.plist("~/Library/Safari/Bookmarks.plist", {"Title": "", "Children": []})
container = "~/Library/Containers/com.apple.Safari/Data/Library"
disk.plist(container + "/Preferences/com.apple.Safari.plist", {"RecentWebSearches": [{"SearchString": "soup"}, {"SearchString": "chair"}]})
page = struct.pack(">I", 256) + struct.pack("<I", 4) + bytes(24)
disk.file(container + "/Cookies/Cookies.binarycookies", text=b"cook" + struct.pack(">II", 1, len(page)) + page)
disk.file(container + "/WebKit/WebsiteData/Default/salt", 3_000_000, 5)

recent = "~/Library/Application Support/com.apple.sharedfilelist/com.apple.LSSharedFileList."
for kind, urls in {"RecentApplications": ["file:///Applications/Fieldnotes.app/", "file:///Applications/Longhand.app/"],
                   "RecentDocuments": [f"file://{disk.home}/Documents/Handbook.pdf"], "RecentServers": ["smb://server.example.org/share"]}.items():
    disk.plist(f"{recent}{kind}.sfl3", {"items": [{"id": number + 1, "name": url.rstrip("/").rsplit("/", 1)[-1].removesuffix(".app"), "url": url}
                                                  for number, url in enumerate(urls)]})
disk.plist(recent + "ApplicationRecentDocuments/com.quillmere.longhand.sfl3", {"items": []})
