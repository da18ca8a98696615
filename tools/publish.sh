#!/usr/bin/env bash
# Makes the downloads, which need nothing installed: tools/publish.sh [linux-x64 win-x64 osx-arm64]
# They lie in out/, and what is packed into each in out/SYSTEM. Ends with an error if one unpacks to over 250 MB.
cd "$(dirname "$0")/.." || exit 1
[ $# -gt 0 ] || set -- linux-x64 win-x64 osx-arm64
command -v zip >/dev/null || { echo "Please install: zip" >&2; exit 1; }
version=$(dotnet msbuild src/Desktop -getProperty:Version) || exit 1

# Five lines for who unpacks it: how it starts, and where progress lies.
about() { # about START PROGRESS
  printf '%s\n' "Duskline $version" "$1" "Progress, settings and the log lie in $2" \
    "Move the mouse to aim, hold its button to lean out and fire, let go to duck." \
    "NOTICES.txt says with whose work the game is built."
}

linux() {
  about "Start: the program Duskline. add-to-menu.sh puts it among your programs." "~/.local/share/Duskline" >README.txt
  # Opened from this folder, it finds the program beside itself.
  cat >Duskline.desktop <<'END'
[Desktop Entry]
Type=Application
Name=Duskline
Comment=A third-person cover shooter
Exec=sh -c "exec \\"\\$(dirname \\"\\$1\\")/Duskline\\"" sh %k
Icon=duskline
StartupWMClass=Duskline
Categories=Game;ActionGame;
END
  cat >add-to-menu.sh <<'END'
#!/bin/sh
# Puts Duskline among your programs. Run it again when you have moved this folder.
here=$(cd "$(dirname "$0")" && pwd)
programs=${XDG_DATA_HOME:-$HOME/.local/share}/applications
mkdir -p "$programs" &&
  awk -v here="$here" '
    /^Exec=/ { $0 = "Exec=\"" here "/Duskline\"" }
    /^Icon=/ { $0 = "Icon=" here "/icon.png" }
    { print }' "$here/Duskline.desktop" >"$programs/duskline.desktop" &&
  echo "Duskline stands among your programs."
END
  chmod +x Duskline add-to-menu.sh
}

windows() {
  about "Start: Duskline.exe" "%LocalAppData%\\Duskline" | sed 's/$/\r/' >README.txt
}

mac() {
  local inside=Duskline.app/Contents
  mkdir $inside/Resources
  cp ../../../src/Desktop/icon.icns $inside/Resources
  cp $inside/MacOS/NOTICES.txt .
  about "Start: Duskline. If macOS refuses: System Settings, Privacy & Security, Open Anyway." \
    "~/Library/Application Support/Duskline" >README.txt
  cat >$inside/Info.plist <<END
<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
  <dict>
    <key>CFBundleName</key><string>Duskline</string>
    <key>CFBundleIdentifier</key><string>game.duskline</string>
    <key>CFBundleExecutable</key><string>Duskline</string>
    <key>CFBundleIconFile</key><string>icon</string>
    <key>CFBundlePackageType</key><string>APPL</string>
    <key>CFBundleShortVersionString</key><string>$version</string>
    <key>CFBundleVersion</key><string>$version</string>
    <key>LSApplicationCategoryType</key><string>public.app-category.action-games</string>
    <key>NSHighResolutionCapable</key><true/>
  </dict>
</plist>
END
  chmod +x $inside/MacOS/Duskline
}

for system in "$@"; do
  name=Duskline-$version-$system
  folder=out/$system
  game=$folder/Duskline
  case $system in
    win-*) finish=windows archive=$name.zip program=$game ;;
    osx-*) finish=mac archive=$name.zip program=$game/Duskline.app/Contents/MacOS ;;
    *) finish=linux archive=$name.tar.gz program=$game ;;
  esac
  rm -rf "$folder" "out/$archive"
  dotnet publish src/Desktop -c Release -r "$system" --self-contained -o "$program" -v quiet --nologo || exit 1
  find "$folder" -name '*.pdb' -delete
  (cd "$game" && $finish) || exit 1
  case $archive in
    *.zip) (cd "$folder" && zip -qr "../$archive" Duskline) ;;
    *) tar -C "$folder" --owner=0 --group=0 -czf "out/$archive" Duskline ;;
  esac || exit 1
  size=$(du -sm "$folder" | cut -f1)
  echo "out/$archive: $(du -m "out/$archive" | cut -f1) MB, unpacked $size MB"
  [ "$size" -lt 250 ] || { echo "Too large: everybody has to download that." >&2; exit 1; }
done
