#!/usr/bin/env bash
# Plays all servers that the game can talk to, on this machine, and prints how to start the game with them.
# They are the ones of the tests: accounts, copies of progress, mail, news. Ctrl+C ends them, and they forget everybody.
cd "$(dirname "$0")/.." || exit 1
dotnet build tests/Servers -c Release -v quiet --nologo || exit 1
exec dotnet tests/Servers/bin/Release/net10.0/Duskline.Servers.dll
