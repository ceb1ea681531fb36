"""Sessions of the Claude Code tool: two archived, one in use, each with its temporary folder."""
import hashlib

import disk


def session(identifier, title, is_archived, hours):
    disk.json(f"~/Library/Application Support/Claude/claude-code-sessions/account/project/local_{identifier}.json", {
        "cliSessionId": identifier, "title": title, "isArchived": is_archived,
        "lastActivityAt": int((disk.now - hours * 3600) * 1000)})
    key = int.from_bytes(hashlib.sha256(identifier.encode()).digest()[:8], "big") % 10**12
    disk.file(f"/private/tmp/claude-{disk.person}/s/{key:012d}/scratch/output.bin", 3_000_000, hours / 24)


session("5d0e1c7a-0001", "Fix the parser", True, 50)
session("5d0e1c7a-0002", "Write the release notes", True, 200)
session("5d0e1c7a-0003", "Weather app", False, 2)
