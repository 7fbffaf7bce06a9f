#!/bin/bash
# Plays a match in the real window, with simulated mouse input:
#
#   DISPLAY=:99 bench/play.sh [beginner | ordinary | expert | blind] [FOLDER] [N]
#
# FOLDER is the folder for the player's game. With N, every Nth throw is saved there as a screenshot, with a red ring around the mouse. SIZE
# sets the window's size, such as 1280x720; the default is 1920x1080. The script prints what the game reports about each ball.
skill=${1:-ordinary} data=${2:-/tmp/rimvale-play} every=${3:-0}
# The usual error of the aim (its standard deviation), in points of the view, and the seconds before and during each pull.
case $skill in
    beginner) slip=32 thinks=0.9 pulls=0.8 ;;
    blind) slip=150 thinks=0.3 pulls=0.5 ;;
    expert) slip=4 thinks=0.3 pulls=0.4 ;;
    *) slip=13 thinks=0.6 pulls=0.6 ;;
esac
size=${SIZE:-1920x1080}
percent=$((${size%x*} * 9 < ${size#*x} * 16 ? ${size%x*} * 100 / 1920 : ${size#*x} * 100 / 1080))
cd "$(dirname "$0")/.." || exit 1
mkdir -p "$data"
mkfifo "$data/aim-log" 2>/dev/null
RIMVALE_LOG_AIM=1 src/Rimvale/bin/Release/net10.0/Rimvale --gallery duel --data "$data" --size "$size" >"$data/aim-log" 2>"$data/errors.txt" &
game=$!
trap 'kill $game 2>/dev/null' EXIT

# Prints a random aiming error in pixels, roughly normally distributed.
error() { echo $((((RANDOM + RANDOM + RANDOM) * 2 / 3 - 32767) * slip * 3 / 32767 * percent / 100)); }

balls=0
while read -r what x y _ pullX pullY; do
    echo "$what $x $y $pullX $pullY"
    case $what in
        Won | Lost) sleep 4; break ;;
        card) xdotool mousemove "$x" "$y" mousedown 1 sleep 0.1 mouseup 1 ;;
        ball)
            sleep $thinks
            toX=$((x + pullX + $(error))) toY=$((y + pullY + $(error)))
            xdotool mousemove "$x" "$y" mousedown 1
            for step in 1 2 3 4 5 6; do
                xdotool mousemove $((x + (toX - x) * step / 6)) $((y + (toY - y) * step / 6))
                sleep "$(bc <<<"scale=3; $pulls / 8")"
            done
            ((every && ++balls % every == 0)) && import -window root png:- |
                convert - -fill none -stroke red -strokewidth 4 -draw "circle $toX,$toY $((toX + 30)),$toY" "$data/pull-$balls.png"
            sleep 0.1
            xdotool mouseup 1
            ;;
    esac
done <"$data/aim-log"
