#!/bin/sh
# Tells as many random stories of a player whose server comes and goes as you like: bench/stories.sh 500
cd "$(dirname "$0")/.." && STORIES=${1:-100} dotnet test tests/Rimvale.Game.Tests --filter-class Rimvale.Game.Tests.StoryTests
