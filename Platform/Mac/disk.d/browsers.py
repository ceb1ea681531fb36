"""What two browsers remember."""
import struct

import disk

sites = [("https://www.example.org/", "Example"), ("https://news.example.com/today", "News"), ("https://maps.example.net/", "Maps"),
         ("https://www.example.org/recipes/soup", "Soup"), ("https://shop.example.com/chairs", "Chairs")]
chrome_epoch = 11_644_473_600  # seconds between 1601 and 1970
visited = [int((disk.now - number * 7000 + chrome_epoch) * 1e6) for number in range(60)]


def profile(key, visits, preferences, unknown=""):
    """`unknown`: what a newer Chrome keeps in its history that nobody else knows."""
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
        CREATE TABLE meta(key LONGVARCHAR NOT NULL UNIQUE PRIMARY KEY, value LONGVARCHAR);
        """ + unknown, [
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
            count INTEGER DEFAULT 1, PRIMARY KEY(name, value));
        CREATE TABLE credit_cards(guid VARCHAR PRIMARY KEY, name_on_card VARCHAR, expiration_month INTEGER, expiration_year INTEGER,
            card_number_encrypted BLOB);
        CREATE TABLE addresses(guid VARCHAR PRIMARY KEY, use_count INTEGER NOT NULL DEFAULT 0);
        CREATE TABLE address_type_tokens(guid VARCHAR, type INTEGER, value VARCHAR, PRIMARY KEY(guid, type));""", [
        ("INSERT INTO autofill(name, value, value_lower) VALUES (?, ?, ?)", [("city", "Springfield", "springfield"), ("q", "Soup", "soup")]),
        ("INSERT INTO credit_cards VALUES ('c1', 'The Cardholder', 4, 2031, ?)", [(b"v10" + bytes(range(32)),)]),
        ("INSERT INTO addresses VALUES ('a1', 7)", [()]),
        ("INSERT INTO address_type_tokens VALUES ('a1', ?, ?)", [(33, "Springfield"), (35, "12345")])])
    disk.json(root + "/Bookmarks", {"version": 1, "roots": {"bookmark_bar": {"type": "folder", "name": "Bookmarks bar", "children": [
        {"type": "url", "name": name, "url": url} for url, name in sites]}}})
    disk.json(root + "/Preferences", {"profile": {"name": key}, **preferences})
    for folder in ("Sessions", "Sessions_Encrypted"):
        disk.file(f"{root}/{folder}/Session_13390000000000000", 80_000, 1)
        disk.file(f"{root}/{folder}/Tabs_13390000000000000", 12_000, 1)
    # What goes with a history
    disk.database(root + "/Favicons", "CREATE TABLE favicons(id INTEGER PRIMARY KEY, url LONGVARCHAR NOT NULL);",
                  [("INSERT INTO favicons(url) VALUES (?)", [(url + "favicon.ico",) for url, _ in sites])])
    disk.database(root + "/Top Sites", "CREATE TABLE top_sites(url LONGVARCHAR PRIMARY KEY, url_rank INTEGER, title LONGVARCHAR);",
                  [("INSERT INTO top_sites VALUES (?, ?, ?)", [(url, rank, name) for rank, (url, name) in enumerate(sites)])])
    for name in ("Favicons-journal", "Top Sites-journal"):
        disk.file(f"{root}/{name}")
    disk.file(root + "/Visited Links", 131_072, 1)
    disk.file(root + "/IndexedDB/https_maps.example.net_0.indexeddb.leveldb/000003.log", 2_000_000, 5)
    disk.file(root + "/Local Storage/leveldb/000005.ldb", 500_000, 5)


signed_out = {"account_info": []}
signed_in = {"account_info": [{"email": "reader@example.org"}], "sync": {"keep_everything_synced": True}}
profile("Default", 40, signed_out)
profile("Profile 1", 12, signed_out)
profile("Profile 2", 25, signed_in)
profile("Profile 3", 8, signed_out, "CREATE TABLE page_summaries(url_id INTEGER PRIMARY KEY, summary LONGVARCHAR);")
disk.json("~/Library/Application Support/Google/Chrome/Local State", {"profile": {"info_cache": {
    "Default": {"name": "Home", "user_name": ""}, "Profile 1": {"name": "Work", "user_name": ""},
    "Profile 2": {"name": "Family", "user_name": "reader@example.org", "is_consented_primary_account": True},
    "Profile 3": {"name": "Beta", "user_name": ""}}}})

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
for app in ("com.quillmere.longhand", "com.tarnwell.fieldnotes", "com.apple.textedit", "com.apple.preview"):
    disk.plist(f"{recent}ApplicationRecentDocuments/{app}.sfl3", {"items": []})
