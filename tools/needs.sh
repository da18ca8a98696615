#!/usr/bin/env bash
# Installs what a fresh machine lacks to show a window: GL and X libraries, and a virtual screen where there is none.
# Says what it does; does nothing where everything is there.

# The .NET SDK is the one thing that people bring themselves.
if ! command -v dotnet >/dev/null; then
  echo "Duskline needs the .NET 10 SDK (the command 'dotnet')." >&2
  exit 1
fi

[ "$(uname -s)" = Linux ] || return 0 2>/dev/null || exit 0

missing=()
need() { # need PACKAGE FILE: the package that brings a library
  ldconfig -p 2>/dev/null | grep -q "$2" || missing+=("$1")
}
need libgl1 libGL.so.1
need libgl1-mesa-dri libGLX_mesa.so.0
need libglx-mesa0 libGLX_mesa.so.0
need libx11-6 libX11.so.6
need libxcursor1 libXcursor.so.1
need libxrandr2 libXrandr.so.2
need libxinerama1 libXinerama.so.1
need libxi6 libXi.so.6
need libfontconfig1 libfontconfig.so.1
if [ -z "${DISPLAY:-}${WAYLAND_DISPLAY:-}" ] || [ "${NEEDS_SCREEN:-}" = virtual ]; then
  command -v Xvfb >/dev/null || missing+=(xvfb)
  command -v xdotool >/dev/null || missing+=(xdotool)
fi

if [ ${#missing[@]} -gt 0 ]; then
  if ! command -v apt-get >/dev/null; then
    echo "Please install: ${missing[*]} (names as in Debian)" >&2
    exit 1
  fi
  echo "Installing what is missing: ${missing[*]}"
  as_root=()
  [ "$(id -u)" = 0 ] || as_root=(sudo)
  export DEBIAN_FRONTEND=noninteractive
  "${as_root[@]}" apt-get update -qq >/dev/null &&
    "${as_root[@]}" apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null || {
    echo "Could not install ${missing[*]}" >&2
    exit 1
  }
fi
