"""Features of macOS that take enough memory to be mentioned: the moving wallpaper, and Siri."""
import apps
import disk

for label, contents, program in [
        ("com.apple.wallpaper.agent", "/System/Library/ExtensionKit/Extensions/WallpaperAerialsExtension.appex/Contents",
         "MacOS/WallpaperAerialsExtension"),
        ("com.apple.assistantd", "/System/Library/PrivateFrameworks/AssistantServices.framework/Versions/A", "Support/assistantd")]:
    apps.program(f"{contents}/{program}", label, "Software Signing")
    disk.file(f"{contents}/Resources/HoldsMemory", text="40")
    disk.plist(f"/System/Library/LaunchAgents/{label}.plist",
               {"Label": label, "Program": f"{contents}/{program}", "KeepAlive": True}, binary=False)
apps.finish()
