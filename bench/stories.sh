#!/bin/sh
# Runs the test that plays random stories, in which the server is unreachable at times. The argument is their number: bench/stories.sh 500
cd "$(dirname "$0")/.." && STORIES=${1:-100} dotnet test tests/Rimvale.Game.Tests --filter-class Rimvale.Game.Tests.StoryTests
