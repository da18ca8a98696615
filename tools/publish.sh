#!/usr/bin/env bash
# Makes downloads that need nothing installed: tools/publish.sh [linux-x64 win-x64 osx-arm64]
# Each lies in out/SYSTEM; the program in it is called Duskline. Ends with an error if one is over 250 MB.
cd "$(dirname "$0")/.." || exit 1
[ $# -gt 0 ] || set -- linux-x64 win-x64 osx-arm64
for system in "$@"; do
  rm -rf "out/$system"
  dotnet publish src/Desktop -c Release -r "$system" --self-contained -o "out/$system" -v quiet --nologo || exit 1
  find "out/$system" -name '*.pdb' -delete
  size=$(du -sm "out/$system" | cut -f1)
  echo "out/$system: $size MB, content $(du -sm "out/$system/content" | cut -f1) MB"
  [ "$size" -lt 250 ] || { echo "Too large: everybody has to download that." >&2; exit 1; }
done
