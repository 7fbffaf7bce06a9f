#!/bin/sh
# Runs the test with random stories of a player whose server comes and goes. The argument is the number of stories: bench/stories.sh 500
cd "$(dirname "$0")/.." && STORIES=${1:-100} dotnet test tests/Rimvale.Game.Tests --filter-class Rimvale.Game.Tests.StoryTests
